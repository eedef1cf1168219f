/*
 * Runs the viewer's page services against an NGXS store built from the engine, story and page
 * states. A test calls ViewService or dispatches actions, then reads the outcome from selectors,
 * from ViewUIService or from recorded actions. The shared setup gives every test a new injector,
 * three chapters and a wide window; tests about nodes, transitions or quizzes add their own state
 * on top. Within a test the steps build on what the earlier ones left in the store, so their order
 * matters.
 */
import { provideHttpClient } from "@angular/common/http";
import { provideHttpClientTesting } from "@angular/common/http/testing";
import { TestBed } from "@angular/core/testing";
import { provideRouter } from "@angular/router";
import { SetProgress } from "@app/engine/loading/engine-progress.actions";
import {
  InitNodes,
  SetActiveChapter,
  SetFoundNode,
  UpdateNodesChecked,
  UpdateNodesSelected,
} from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { Fade, FlyToObject, SetEngineChapter, SetEnginePosition } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { loadEngineLibrary } from "@app/engine/engine-library";
import { engineStates } from "@app/engine/engine-states";
import { type GraphNode, createGraphNode } from "@app/engine/nodes/graph";
import type { NodeState } from "@app/engine/nodes/node-state";
import { CameraService } from "@app/engine/camera/camera.service";
import { ClearChapterCameraPositions, SetCamera, SetZoomed } from "@app/engine/camera/engine-camera.actions";
import { EngineCameraState } from "@app/engine/camera/engine-camera.state";
import { PositionsService } from "@app/stage/positions.service";
import { QuizActions } from "@app/story/quiz/quiz.actions";
import { UndoState } from "@app/story/undo/undo.state";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import type { Chapter } from "@app/story/chapters/chapter";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { createContentBlock } from "@app/story/blocks/content-blocks";
import { Label } from "@app/story/labels/label";
import { SelectLabel, SetLabels } from "@app/story/labels/labels.actions";
import { SelectChapter, SelectChapterByChapterId, SetChapters } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { storyStates } from "@app/story/story-states";
import { ReducedMotionState } from "@app/ui/reduced-motion.state";
import { Tool } from "@app/core/records/tool";
import { Actions, Store, ofActionDispatched, provideStore } from "@ngxs/store";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { ChapterPaginationComponent } from "@app/viewer/panels/chapters/chapter-pagination.component";
import { StructureFinder } from "@app/viewer/panels/tree/structure-finder";
import { LayoutState } from "./layout.state";
import { MediaState } from "./media.state";
import { allUIConfig } from "./view-ui-config";
import { ViewUIElement, ViewUIStatus } from "@app/core/view/view-ui.elements";
import { InfoLayout, ViewUIService } from "./view-ui.service";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ViewActions } from "@app/core/view/view.actions";
import { ContentMode, ViewLayout, ViewWindow } from "@app/core/view/view.records";
import { BookmarksState } from "@app/bookmarks/bookmarks.state";
import { ViewService } from "./view.service";
import { ViewState } from "./view.state";

const { Show, Hide, Collapse } = ViewUIStatus;

const pageStates = [BreakpointState, LayoutState, ReducedMotionState, ViewState, ViewUIState, MediaState];

/**
 * Nodes start shown, pickable and unchecked, so getShown lists both test nodes until a test hides
 * one, and getChecked starts empty.
 */
const createNodeState = (objectId: string): NodeState => ({
  objectId,
  checked: false,
  selected: false,
  paint: {},
  pickable: true,
  shown: true,
  shownSetByTween: false,
  available: true,
  variant: 0,
});

/**
 * The text and the name decide what a chapter has to say: an empty text leaves one block with
 * empty markdown, and the name falls back to the id unless one is passed. The cast to never
 * switches off type checking, so a field newly required by Chapter is not reported here.
 */
function createChapter(id: string, text: string, displayName = id): Chapter {
  const block = { ...createContentBlock(ContentBlockType.RichText), markdown: text };
  return { id, displayName, contentBlocks: [block], legend: [], labels: [], readyState: {}, ui: {} } as never;
}

describe("the viewer's controller", () => {
  let store: Store;
  let view: ViewService;
  let ui: ViewUIService;

  // Gives the browser window and the engine's position the same size, so code reading either one
  // agrees. Mocked getters fire no resize event and the breakpoint is not touched, so a test that
  // depends on the breakpoint dispatches it itself.
  const setWindow = (width: number, height: number) => {
    vi.spyOn(window, "innerWidth", "get").mockReturnValue(width);
    vi.spyOn(window, "innerHeight", "get").mockReturnValue(height);
    const size = { width, height, viewportWidth: width, viewportHeight: height };
    store.dispatch(new SetEnginePosition({ ...size, position: "fixed", left: 0, top: 0, scale: 1, visibility: 0 }));
  };
  // Yields undefined, not a status, for an element that has no entry in the UI state.
  const getStatus = (element: ViewUIElement) => store.selectSnapshot(ViewUIState.getUI)[element]?.status;

  beforeEach(() => {
    // Comes before the injector is built, so that nothing stored by an earlier test can reach the
    // states of this one.
    localStorage.clear();
    TestBed.configureTestingModule({
      providers: [
        provideStore([...engineStates, ...storyStates, BookmarksState, ...pageStates], { developmentMode: false }),
        provideHttpClient(),
        provideHttpClientTesting(),
        provideRouter([]),
        // There is no engine whose camera could be asked.
        { provide: PositionsService, useValue: { getCamera: () => ({}) } },
      ],
    });
    store = TestBed.inject(Store);
    view = TestBed.inject(ViewService);
    ui = TestBed.inject(ViewUIService);
    // One chapter for each amount of content: "one" has text and a name, "two" only its name, and
    // "three" neither, as its name is a single space.
    const chapters = [createChapter("one", "Text"), createChapter("two", ""), createChapter("three", "", " ")];
    store.dispatch([new SetChapters(chapters), new SelectChapter(chapters[0])]);
    // With progress reported for the selected chapter and no window open, the page starts
    // uncovered; the tests on visibility rely on that.
    store.dispatch([new SetProgress(1, "one", 1), new ViewActions.SetWindows([])]);
    view.setUI({ baseUIConfig: allUIConfig(true) });
    setWindow(1440, 900);
    store.dispatch(new ViewActions.SetHorizontalBreakpoint(4));
    // Runs last so that the statuses start from the configuration, window size and breakpoint set
    // just above.
    view.resetUI();
  });
  // Puts back the real window getters and the spied service members, which would otherwise keep
  // their mocked values in the next test.
  afterEach(() => vi.restoreAllMocks());

  it("puts the info panel beside or below the model by the window's shape", () => {
    // At breakpoint 2 both sides count: 1000 × 600 still gives the drawer, 1000 × 430 is flat
    // enough for the column, and 700 × 430 is too narrow for it again. At breakpoint 3 even a
    // square window gets the column.
    const cases: [width: number, height: number, breakpoint: number, layout: InfoLayout][] = [
      [800, 1000, 2, InfoLayout.Drawer],
      [1000, 600, 2, InfoLayout.Drawer],
      [1000, 430, 2, InfoLayout.Column],
      [700, 430, 2, InfoLayout.Drawer],
      [1000, 1000, 3, InfoLayout.Column],
    ];
    for (const [width, height, breakpoint, layout] of cases) {
      setWindow(width, height);
      store.dispatch(new ViewActions.SetHorizontalBreakpoint(breakpoint));
      // The size is passed as the message, so a failure inside the loop tells which case broke.
      expect(ui.getViewLayout(ViewLayout.Default), `${width} × ${height}`).toBe(layout);
    }
    expect(ui.getViewLayout(ViewLayout.ColumnOnly)).toBe(InfoLayout.Column);
  });

  it("shows an info panel only where the chapter has something to say", () => {
    // Reads both elements anew on each call, as a pair in the order column, title only.
    const look = () => [ViewUIElement.Column, ViewUIElement.TitleOnly].map((element) => ui.isVisible(element));
    expect([ui.getChapterVisibility(), ...look()]).toEqual(["full", true, false]);
    const [, two, three] = store.selectSnapshot(StoryChaptersSelectors.getStoryChapters);
    store.dispatch(new SelectChapter(two));
    expect([ui.getChapterVisibility(), ...look()]).toEqual(["titleOnly", false, true]);
    // A name of nothing but a space counts as no name, so the result is "none" and not
    // "titleOnly".
    store.dispatch(new SelectChapter(three));
    expect(ui.getChapterVisibility()).toBe("none");
  });

  it("hides everything while the first chapter loads or a window covers the page", () => {
    expect(ui.isUIHidden()).toBe(false);
    // SetWindows replaces the list of open windows, so each pass tests one window by itself.
    for (const openWindow of [ViewWindow.Loader, ViewWindow.Tutorial, ViewWindow.Whiteboard, ViewWindow.OnDemand]) {
      store.dispatch(new ViewActions.SetWindows([openWindow]));
      expect(ui.isUIHidden(), ViewWindow[openWindow]).toBe(true);
    }
    const [, two] = store.selectSnapshot(StoryChaptersSelectors.getStoryChapters);
    // The loader covers the page only for the first chapter: the same window that hid the UI with
    // chapter one selected leaves it visible with chapter two.
    store.dispatch([new ViewActions.SetWindows([ViewWindow.Loader]), new SelectChapter(two)]);
    expect(ui.isUIHidden()).toBe(false);
    store.dispatch(new ViewActions.SetWindows([ViewWindow.Tutorial]));
    view.resetUI();
    // Collapsing the statuses into a set checks them together: a single element with another
    // status adds a second member, and an empty UI state would give an empty set, so both fail.
    expect(new Set(Object.values(store.selectSnapshot(ViewUIState.getUI)).map(({ status }) => status))).toEqual(
      new Set([Hide]),
    );
  });

  it("lets search and layers share one place, and remembers how the person left the column", () => {
    view.toggleSearch();
    expect(getStatus(ViewUIElement.Search)).toBe(Show);
    // Opening the layers collapses the search instead of hiding it, so the search stays within
    // reach.
    view.toggleLayers();
    expect([getStatus(ViewUIElement.Search), getStatus(ViewUIElement.VisibilityLayers)]).toEqual([Collapse, Show]);
    // The column was open, so this toggle collapses it. The reset then keeps that choice, but
    // collapses the layers that were open.
    view.toggleColumn();
    view.resetUI();
    expect([getStatus(ViewUIElement.Column), getStatus(ViewUIElement.VisibilityLayers)]).toEqual([Collapse, Collapse]);
  });

  it("opens the drawer for a label that has more to tell than its name", () => {
    setWindow(500, 900);
    const block = createContentBlock(ContentBlockType.RichText, { markdown: "More" });
    // Both labels belong to chapter one and differ in one point: the first gets a content block
    // below, the second keeps none.
    const labels = ["full", "bare"].map((id) => Object.assign(new Label(id), { id, chapterId: "one" }));
    labels[0].contentBlocks = [block];
    store.dispatch(new SetLabels(labels));
    // The const assertions keep each pair a tuple. Without them label and status would both have
    // the union of the two types, and SelectLabel would not accept the label.
    for (const [label, status] of [[labels[0], Show] as const, [labels[1], Collapse] as const]) {
      store.dispatch(new SelectLabel(label));
      // The content mode turns to LabelInfo for either label; the content blocks decide just
      // whether the drawer opens or stays collapsed.
      view.toggleLabelInfo(true);
      expect(getStatus(ViewUIElement.Drawer)).toBe(status);
      expect(store.selectSnapshot(ViewState.getContentMode)).toBe(ContentMode.LabelInfo);
    }
    // Dispatched without a label, this clears the selection before the info is switched off, which
    // then hides the drawer and brings back the chapter's content.
    store.dispatch(new SelectLabel());
    view.toggleLabelInfo(false);
    expect(getStatus(ViewUIElement.Drawer)).toBe(Hide);
    expect(store.selectSnapshot(ViewState.getContentMode)).toBe(ContentMode.ChapterInfo);
  });

  it("lets the UI configuration of higher priority win", () => {
    // Search is off because the client's false beats the true of both chapter and base. Camera is
    // named by neither client nor chapter, so the base configuration decides and it stays on.
    view.setUI({
      clientUIConfig: { search: false },
      chapterUIConfig: { search: true },
      baseUIConfig: allUIConfig(true),
    });
    expect(ui.isUIEnabled(ViewUIElement.Search)).toBe(false);
    expect(ui.isUIEnabled(ViewUIElement.Camera)).toBe(true);
  });

  describe("clicks on the model", () => {
    const heart: GraphNode = createGraphNode("heart");
    const liver: GraphNode = createGraphNode("liver");
    const getChecked = () => store.selectSnapshot(EngineNodesState.getCheckedNodeIds);
    const getShown = () =>
      Object.values(store.selectSnapshot(EngineNodesState.getNodes))
        .filter(({ shown }) => shown)
        .map(({ objectId }) => objectId);

    // Runs after the outer setup, which has created the store. The nodes are filed under a chapter
    // id, and the active chapter has to be that same id for the selectors to find them.
    beforeEach(() => {
      const nodes = Object.fromEntries(["heart", "liver"].map((id) => [id, createNodeState(id)]));
      store.dispatch([new InitNodes({ one: nodes }), new SetActiveChapter("one")]);
    });

    it("select one object, more with Shift, and none beside the model", () => {
      view.delegateNodeClick(heart);
      expect(getChecked()).toEqual(["heart"]);
      view.delegateNodeClick(liver, { shiftKey: true });
      expect(getChecked()).toEqual(["heart", "liver"]);
      // Null stands for a click beside the model. With Shift it keeps the two checked objects,
      // without Shift it clears them.
      view.delegateNodeClick(null, { shiftKey: true });
      expect(getChecked()).toHaveLength(2);
      view.delegateNodeClick(null);
      expect(getChecked()).toEqual([]);
      // A second plain click on the object that is already the only checked one unchecks it.
      view.delegateNodeClick(heart);
      view.delegateNodeClick(heart);
      expect(getChecked()).toEqual([]);
    });

    it("keep what was found by name until a second one, and the whole of it while it is revealed", () => {
      // Recreates the state after a search: both nodes checked and a found node recorded. The undo
      // count is read after the checks are dispatched, so it marks the point that separates later
      // steps from earlier ones. Without revealedIds the result counts as found but not revealed.
      const find = (revealedIds?: string[]) => {
        store.dispatch([new UpdateNodesSelected(), new UpdateNodesChecked(false)]);
        store.dispatch(new UpdateNodesChecked(true, ["heart", "liver"]));
        store.dispatch(
          new SetFoundNode({
            objectId: "organs",
            revealedIds,
            undoCount: store.selectSnapshot(UndoState.getUndoCount),
          }),
        );
      };
      const click = (node: GraphNode) => {
        view.delegateNodeClick(node);
        return getChecked();
      };
      find();
      // Nothing is revealed here, so the first click narrows the two checked nodes to the heart
      // and the second unchecks it. Array elements are evaluated from left to right, which fixes
      // the order of the clicks.
      expect([click(heart), click(heart)]).toEqual([["heart"], []]);
      find(["heart", "liver"]);
      const both = ["heart", "liver"];
      // While both are revealed, a click on one of them keeps the whole set checked, and so does
      // moving on to the other. Clicking the liver twice in a row clears the set.
      expect([click(heart), click(liver), click(liver)]).toEqual([both, both, []]);
      // Undo takes back newer steps, then what was revealed, and then the steps before.
      view.hideNode(heart);
      find(["liver"]);
      view.fadeNode(liver);
      const undo = () => {
        view.undo();
        return [getChecked(), getShown(), store.selectSnapshot(UndoState.getUndoCount)];
      };
      // Hiding the heart came before the find, fading the liver after it. The first undo takes
      // back the fade and leaves a count of 1. The second drops what was found and unchecks it
      // without using up a step, so the count stays 1 and the heart stays hidden.
      expect([undo(), undo()]).toEqual([
        [both, ["liver"], 1],
        [[], ["liver"], 1],
      ]);
    });

    it("send the camera back when what was found is hidden again, unless something else moves it", async () => {
      await loadEngineLibrary();
      // Angular creates a service when it is first injected. The instance is not used here; the
      // line makes sure that it exists and can react to the actions below.
      TestBed.inject(StructureFinder);
      store.dispatch(new SetEngineChapter("one"));
      const flights = vi.fn();
      TestBed.inject(Actions).pipe(ofActionDispatched(SetCamera)).subscribe(flights);
      // Reveals the heart, clicks beside the model and dispatches the other actions in the same
      // turn. The timer then lets a deferred camera flight go out before counting. The result is
      // the total of flights so far, not those of this call.
      const deselect = async (...others: object[]) => {
        store.dispatch(new SetFoundNode({ objectId: "heart", revealedIds: ["heart"], undoCount: 0 }));
        view.delegateNodeClick(null);
        store.dispatch(others);
        await new Promise((resolve) => setTimeout(resolve));
        return flights.mock.calls.length;
      };
      // A flight to another object in the same turn suppresses the way back, so the total stays 0;
      // without a rival the second call raises it to 1.
      expect([await deselect(new FlyToObject("liver")), await deselect()]).toEqual([0, 1]);
      const point = { x: 0, y: 0, z: 0 };
      // This camera move is itself recorded and raises the total to 2. The total is still 2 after
      // the next call, so that one sent no flight of its own.
      store.dispatch(new SetCamera({ eye: point, look: point, up: point }));
      expect(await deselect()).toBe(2);
    });

    it("do what the chosen tool does", () => {
      view.selectTool(Tool.Hide);
      view.delegateNodeClick(heart);
      expect(getShown()).toEqual(["liver"]);
      // With multi-pick on, a click checks the liver although the Hide tool is still chosen, so
      // the liver stays visible.
      store.dispatch(new ViewActions.SetMultiPickModeEnabled(true));
      view.delegateNodeClick(liver);
      expect([getShown(), getChecked()]).toEqual([["liver"], ["liver"]]);
    });

    it("answer the quiz while one runs", () => {
      store.dispatch(new QuizActions.SetQuizActive(true));
      // While a quiz runs, choosing Select results in the Quiz tool.
      view.selectTool(Tool.Select);
      expect(store.selectSnapshot(EngineSelectors.getActiveTool)).toBe(Tool.Quiz);
      // What is checked is the learner's answer.
      store.dispatch(new UpdateNodesChecked(true, ["heart"]));
      // Neither the click beside the model nor the one with Shift may change the answer. The Hide
      // tool still works during a quiz: the liver disappears while the heart stays checked.
      view.delegateNodeClick(null);
      view.delegateNodeClick(liver, { shiftKey: true });
      view.selectTool(Tool.Hide);
      view.delegateNodeClick(liver);
      expect([getShown(), getChecked()]).toEqual([["heart"], ["heart"]]);
    });
  });

  it("stays within the story's chapters, and in a quiz where it is", async () => {
    const getId = () => store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
    view.previousChapter("test");
    // Lets pending promise callbacks run first; otherwise the check could pass merely because a
    // wrong selection had not happened yet.
    await Promise.resolve();
    expect(getId()).toBe("one");
    const chapters = store.selectSnapshot(StoryChaptersSelectors.getStoryChapters);
    await view.selectChapter(chapters[2]);
    view.nextChapter("test");
    await Promise.resolve();
    expect(getId()).toBe("three");
    // From here on even a direct choice of an existing chapter is ignored, so the selection stays
    // at "three".
    store.dispatch(new QuizActions.SetQuizActive(true));
    await view.selectChapter(chapters[0]);
    expect(getId()).toBe("three");
  });

  it("follows the last choice when a transition is interrupted", async () => {
    const transition = (duration: number) => ({ camera: null, fadeColor: "#000000", duration });
    const chapters = ["one", "two", "three"].map((id) => ({
      ...createChapter(id, ""),
      transitions: { pre: transition(0.01), post: transition(0.1) },
    }));
    // Selects the middle chapter and reports it as the engine's chapter too, so that there is a
    // neighbour on either side and a view to leave.
    store.dispatch([new SetChapters(chapters), new SelectChapter(chapters[1]), new SetEngineChapter("two")]);
    const getCamera = vi.spyOn(TestBed.inject(PositionsService), "getCamera");
    // Deliberately not awaited: the way to "three" must still be under way when "one" is chosen.
    // Both promises are awaited together, so the checks run after the abandoned transition has
    // ended as well.
    const forwards = view.selectChapter(chapters[2]);
    await Promise.all([view.selectChapter(chapters[0]), forwards]);
    expect(store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId)).toBe("one");
    // The second time it would be the transition's camera.
    expect(getCamera).toHaveBeenCalledTimes(1);
  });

  it("counts from the chapter that is coming, and takes the camera along when the user turns back", async () => {
    const post = { camera: null, fadeColor: "#000000", duration: 0.05 };
    const chapters = ["one", "two", "three"].map((id) => ({ ...createChapter(id, ""), transitions: { post } }));
    store.dispatch([new SetChapters(chapters), new SelectChapter(chapters[0]), new SetEngineChapter("one")]);
    // A fixed location makes the camera recognisable when it turns up in a SetCamera action.
    const location = { eye: { x: 0, y: 0, z: 9 }, look: { x: 0, y: 0, z: 0 }, up: { x: 0, y: 1, z: 0 } };
    vi.spyOn(TestBed.inject(PositionsService), "getCamera").mockReturnValue({ location });
    const getId = () => store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
    const cameras: SetCamera[] = [];
    const actions = TestBed.inject(Actions).pipe(ofActionDispatched(SetCamera));
    const subscription = actions.subscribe((action: SetCamera) => cameras.push(action));
    // Both calls happen in one turn, while "one" is still selected. Going back counts from "two",
    // the chapter that is coming, and therefore leads to "one"; counted from the selected chapter
    // there would be nothing before it.
    view.nextChapter("test");
    view.previousChapter("test");
    await new Promise((resolve) => setTimeout(resolve, 100));
    expect([getId(), cameras.map(({ camera }) => camera)]).toEqual(["one", [location]]);
    // This time the change is complete before turning back. The recorded cameras add up, so 2
    // means that this return sent one more.
    view.nextChapter("test");
    await vi.waitFor(() => expect(getId()).toBe("two"));
    view.previousChapter("test");
    await vi.waitFor(() => expect([getId(), cameras.length]).toEqual(["one", 2]));
    const pagination = TestBed.createComponent(ChapterPaginationComponent);
    // The collection is live, so it also contains buttons that later change detection adds, and
    // each spread below reads the current ones.
    const buttons = (pagination.nativeElement as HTMLElement).getElementsByTagName("button");
    const looks: boolean[][] = [];
    // The first step does nothing, so that the look before any click is recorded too. The two
    // clicks follow without waiting for a transition.
    for (const step of [() => undefined, () => view.nextChapter("test"), () => view.nextChapter("test")]) {
      step();
      pagination.detectChanges();
      looks.push([...buttons].map(({ disabled }) => !disabled));
    }
    // Each pair tells whether the backward and the forward button can be used.
    const [back, on] = [
      [true, false],
      [false, true],
    ];
    // The selection is still "one" while the buttons already follow the target: forward only at
    // "one", both at "two", backward only at "three".
    expect([getId(), looks]).toEqual(["one", [on, [true, true], back]]);
    await expect.poll(getId).toBe("three");
    subscription.unsubscribe();
  });

  it("leaves a chapter alone that somebody else selects during a transition", async () => {
    const post = { camera: null, fadeColor: "#000000", duration: 0.02 };
    const chapters = ["one", "two", "three"].map((id) => ({ ...createChapter(id, ""), transitions: { post } }));
    store.dispatch([new SetChapters(chapters), new SelectChapter(chapters[0])]);
    // Left pending so that the next dispatch falls into the transition. Awaiting it afterwards
    // gives the transition its chance to overwrite the foreign selection, which it must not take.
    const turned = view.selectChapter(chapters[1]);
    store.dispatch(new SelectChapterByChapterId("three"));
    await turned;
    expect(store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId)).toBe("three");
  });

  it("uncovers the view when another story opens during a transition", () => {
    const post = { camera: null, fadeColor: "#000000", duration: 0.02 };
    const chapters = ["one", "two"].map((id) => ({ ...createChapter(id, ""), transitions: { post } }));
    store.dispatch([new SetChapters(chapters), new SelectChapter(chapters[0])]);
    const colors: string[] = [];
    const fades = TestBed.inject(Actions).pipe(ofActionDispatched(Fade));
    const subscription = fades.subscribe(({ color }: Fade) => colors.push(color));
    view.nextChapter("test");
    view.cancelStory();
    view.cancelStory();
    // The first entry is the transition's own colour and the second comes from cancelling. The
    // second cancelStory adds none, because no transition is left to uncover.
    expect(colors).toEqual(["#000000", ""]);
    subscription.unsubscribe();
  });

  it("remembers no camera for a chapter that was skipped before its own view showed", async () => {
    const getRemembered = () => [...store.selectSnapshot(EngineCameraState.getChapterCameraPositions).keys()];
    const [one, two, three] = store.selectSnapshot(StoryChaptersSelectors.getStoryChapters);
    store.dispatch([new ClearChapterCameraPositions(), new SetEngineChapter("one")]);
    // The engine's chapter stays "one" throughout, so leaving "two" for "three" remembers nothing:
    // the view of "two" was never shown.
    await view.selectChapter(two);
    await view.selectChapter(three);
    expect(getRemembered()).toEqual(["one"]);
    store.dispatch(new SetEngineChapter("three"));
    // Now the engine does show "three", but a camera in flight is not a position worth keeping, so
    // leaving the chapter adds no entry.
    const isFlying = vi.spyOn(TestBed.inject(CameraService), "isFlying", "get").mockReturnValue(true);
    await view.selectChapter(one);
    expect(getRemembered()).toEqual(["one"]);
    isFlying.mockReturnValue(false);
    // A label's close-up ends with the label.
    store.dispatch([new SelectChapter(three), new SetZoomed(true)]);
    await view.selectChapter(one);
    expect(getRemembered()).toEqual(["one"]);
    // With neither a flight nor a close-up in the way, the same step finally remembers "three".
    store.dispatch([new SelectChapter(three), new SetZoomed(false)]);
    await view.selectChapter(one);
    expect(getRemembered()).toEqual(["one", "three"]);
  });

  it("returns the drawer to a running quiz instead of hiding it", () => {
    const getDrawer = () => [store.selectSnapshot(ViewState.getContentMode), getStatus(ViewUIElement.Drawer)];
    setWindow(400, 800);
    store.dispatch(new QuizActions.SetQuizActive(true));
    // Opening and closing the layers borrows the drawer. Closing gives it back to the quiz, still
    // open, whereas closing a label's info without a quiz hides it.
    view.toggleLayers(true);
    view.toggleLayers(false);
    expect(getDrawer()).toEqual([ContentMode.Quiz, Show]);
    view.toggleDrawer();
    expect(getDrawer()).toEqual([ContentMode.Quiz, Collapse]);
    // Opens the drawer again, so that the next call has something it could wrongly hide.
    view.toggleDrawer();
    view.toggleNodeInfo(false);
    expect(getDrawer()).toEqual([ContentMode.Quiz, Show]);
  });

  it("reads how far a style moves an element", () => {
    // The element has to be part of the document, because browsers compute no usable style for a
    // detached one.
    const element = document.body.appendChild(document.createElement("div"));
    // The depth of a 3D move is dropped, and an element that is not transformed gives null, not a
    // move by zero.
    for (const [transform, moved] of [
      ["translate(10px, 20px)", { x: 10, y: 20 }],
      ["translate3d(10px, 20px, 5px)", { x: 10, y: 20 }],
      ["none", null],
    ] as const) {
      element.style.transform = transform;
      expect(view.getComputedTransform(element)).toEqual(moved);
    }
    // The document outlives the test, so the element has to be taken out by hand.
    element.remove();
  });
});
