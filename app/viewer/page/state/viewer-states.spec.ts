/*
 * Drives the viewer's states through a real NGXS store, and checks the functions that turn display
 * parameters into interface settings. The first group dispatches actions and reads the outcome
 * back from snapshots; its store is built anew for each test, so steps build on one another within
 * a test but not across tests. Its last test only borrows the injector, because the search for
 * transitions works on the chapters it is given. The second group needs no store: settings are
 * converted, merged in layers and then applied to the default entries.
 */
import { provideHttpClient } from "@angular/common/http";
import { TestBed } from "@angular/core/testing";
import { QuizQuestionType } from "@app/story/quiz/quiz-question";
import { Store, provideStore } from "@ngxs/store";
import { beforeEach, describe, expect, it } from "vitest";
import { TransitionService } from "../transition.service";
import {
  allUIConfig,
  applyUIConfig,
  chapterUIConfig,
  displayParamsToUIConfig,
  mergeUIConfig,
  quizUIConfig,
  uiToDisplayParams,
} from "./view-ui-config";
import { ViewUIActions } from "@app/core/view/view-ui.actions";
import { ViewUIElement, ViewUIStatus, defaultViewUI } from "@app/core/view/view-ui.elements";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewWindow } from "@app/core/view/view.records";
import { ViewState } from "./view.state";

describe("the viewer's states", () => {
  let store: Store;
  beforeEach(() => {
    // The tour's test leaves its flag in the browser's storage, which outlives a TestBed. Cleared
    // before the store exists, so that getTutorialSeen can start out false.
    localStorage.clear();
    TestBed.configureTestingModule({
      providers: [provideStore([ViewState, ViewUIState], { developmentMode: false }), provideHttpClient()],
    });
    store = TestBed.inject(Store);
  });

  // Several windows can be open at once. A fresh state has the loader open, so the tutorial opened
  // here stays behind it until the loader closes.
  it("shows the open window with the lowest value", () => {
    const shown = () => store.selectSnapshot(ViewState.getOpenWindow);
    store.dispatch(new ViewActions.OpenWindow(ViewWindow.Tutorial));
    expect(shown()).toBe(ViewWindow.Loader);
    store.dispatch(new ViewActions.CloseWindow());
    expect(shown()).toBe(ViewWindow.Tutorial);
    // CloseWindow without an argument takes away the window on show: here the tutorial, although
    // the whiteboard was opened after it. Toggling the whiteboard once more leaves no window,
    // which reads as null.
    store.dispatch([new ViewActions.ToggleWindow(ViewWindow.Whiteboard), new ViewActions.CloseWindow()]);
    expect(shown()).toBe(ViewWindow.Whiteboard);
    store.dispatch(new ViewActions.ToggleWindow(ViewWindow.Whiteboard));
    expect(shown()).toBeNull();
    store.dispatch(new ViewActions.ResetViewState());
    expect(shown()).toBe(ViewWindow.Loader);
  });

  it("turns the tour's pages within their number and remembers that it was seen", () => {
    const page = () => store.selectSnapshot(ViewState.getTutorial).pageIndex;
    expect(store.selectSnapshot(ViewState.getTutorialSeen)).toBe(false);
    // The page size is the number of pages in the tour, and a started tour stands at -1, before
    // its first page.
    store.dispatch([new ViewActions.SetTutorial({ pageSize: 2 }), new ViewActions.StartTutorial(true)]);
    expect(page()).toBe(-1);
    // From -1, three steps forward give 0, 1, 1; three steps back then give 0, 0, 0. Going back
    // ends at the first page and doesn't return to -1.
    store.dispatch([1, 2, 3].map(() => new ViewActions.TutorialNext()));
    expect(page()).toBe(1);
    store.dispatch([1, 2, 3].map(() => new ViewActions.TutorialPrevious()));
    expect(page()).toBe(0);
    expect(localStorage.getItem("gettingStartedTutorial")).toBe("true");
  });

  it("keeps its entries apart from what was handed in", () => {
    const entry = { status: ViewUIStatus.Show, enable: true };
    store.dispatch(new ViewUIActions.SetUI({ media: entry }));
    // Changed after the dispatch on purpose: if the state held the caller's object instead of a
    // copy, its entry would now read enable: false.
    entry.enable = false;
    expect(store.selectSnapshot(ViewUIState.getUIEntry(ViewUIElement.Media))).toEqual({ status: "show", enable: true });
    expect(store.selectSnapshot(ViewUIState.getUIEntry(ViewUIElement.Help))).toEqual(defaultViewUI.help);
    store.dispatch(new ViewUIActions.ToggleVisible({ help: true }));
    const flags = [ViewUIElement.Help, ViewUIElement.Media, ViewUIElement.ContextMenu].map((element) =>
      store.selectSnapshot(ViewUIState.getVisible(element)),
    );
    // Visibility has three outcomes, and undefined is not the same as false here. Code that needs
    // a boolean has to convert it.
    expect(flags).toEqual([true, false, undefined]);
  });

  it("finds the first transition on the way, in the direction of travel", () => {
    const transition = (duration: number) => ({ camera: null, fadeColor: "#000", duration });
    const chapters = [
      { id: "a", transitions: { post: transition(0) } },
      { id: "b", transitions: { pre: transition(4) } },
      { id: "c", transitions: { post: transition(2), pre: transition(3) } },
      { id: "d", transitions: { pre: { camera: null, fadeColor: "", duration: 1 } } },
    ] as never[];
    const service = TestBed.inject(TransitionService);
    // Start and target, one letter each. From a to d, a's duration is 0 and b has no "post", so
    // c's 2 is found. From d to a, d's has neither camera nor colour, so c's 3 comes before b's 4.
    // From a to b only a is looked at; "aa" passes no chapter, and x is not in the list.
    const ways = { ad: 2, da: 3, ba: 4, ab: undefined, aa: undefined, xa: undefined };
    for (const [way, duration] of Object.entries(ways)) {
      // The search answers null when it finds nothing; the optional chaining turns that into the
      // undefined of the table.
      expect(service.searchChapterTransitions(way[0]!, way[1]!, chapters)?.duration, way).toBe(duration);
    }
  });
});

describe("interface settings", () => {
  it("reads an embedding page's wishes", () => {
    // Parameters, and the part of the result that matters. A named media mode beats what the
    // single controls imply: playPause: false alone gives "none", but together with media: "small"
    // it stays "small". The text "false" is no boolean, so help remains undefined, and help: true
    // survives all: false.
    const cases: [Record<string, unknown>, Record<string, unknown>][] = [
      [
        { info: false, tour: true },
        { column: false, drawer: false, titleOnly: false, pagination: true, xrLoader: "none", help: undefined },
      ],
      [{ nav: false, zoomIn: true }, { camera: true }],
      [{ help: "false" }, { help: undefined }],
      [
        { all: false, help: true },
        { help: true, legend: true, loader: "none", media: "none", tools: false, anatomyLabels: undefined },
      ],
      [{ xrLoader: true }, { xrLoader: "ar" }],
      [{ media: "small", playPause: false }, { media: "small" }],
      [{ playPause: false }, { media: "none" }],
      [{ scrubber: false }, { media: "small" }],
      [{ "scrubber.chapters": true }, { media: "full" }],
      [
        { visibilityLayersMode: "single", skinLayers: true },
        { visibilityLayersMode: "group", skinLayers: true },
      ],
    ];
    for (const [params, expected] of cases) expect(displayParamsToUIConfig(params)).toMatchObject(expected);
    expect(uiToDisplayParams(defaultViewUI)).toMatchObject({
      info: true,
      infoExpand: false,
      xrLoader: "none",
      xray: false,
    });
  });

  it("lays quiz over chapter over the base, and shows the panel with the questions", () => {
    expect(chapterUIConfig({})).toBeNull();
    const chapter = chapterUIConfig({ config: { audio: "none", info: false, nav: true } });
    const layers = [quizUIConfig({ type: QuizQuestionType.MultipleChoice }), chapter, allUIConfig(true)];
    // The strongest layer comes first, since a value that is already there is kept: the column
    // stays true for the quiz although the chapter says info: false, and the base only fills what
    // is left, such as undo.
    const config = layers.reduce((all, layer) => mergeUIConfig(all!, layer), {})!;
    expect(config).toMatchObject({
      tools: false,
      search: false,
      audio: false,
      column: true,
      camera: true,
      undo: true,
    });
    const ui = applyUIConfig(defaultViewUI, config);
    expect([ui.search?.enable, ui.column?.enable, ui.undo?.enable, ui.columnToggle?.enable]).toEqual([
      false,
      true,
      true,
      true,
    ]);
    // The defaults are shared, so applying a configuration must not write into them.
    expect(defaultViewUI.search?.enable).toBe(true);
  });

  it("falls back to defaults, not to what was", () => {
    const off = applyUIConfig(defaultViewUI, allUIConfig(false));
    // An empty configuration after everything was switched off: help returns because its default
    // is on, while the label list stays off because that is its default.
    const back = applyUIConfig(off, {});
    expect(back.help?.enable).toBe(true);
    expect(back.labelList?.enable).toBe(false);
    expect(back.loader).toMatchObject({ enable: true, template: "none" });
    expect(applyUIConfig(back, { skinLayers: true }).visibilityLayers?.layersMode).toBe("group");
  });
});
