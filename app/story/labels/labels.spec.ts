/*
 * Tests labels from two sides: the geometry functions with plain numbers, and the state, services
 * and components together on a sample story. The second group opens a story on a new bench before
 * each test, swaps the engine's markers for plain objects in a shared map, and renders the overlay
 * in a box of 800 by 600. A test then dispatches actions or fires DOM events, waits for rendering
 * to settle, and reads the store, the DOM or the recorded events. Where positions matter,
 * placement is run by hand through a helper before looking.
 */
import { type ComponentFixture, TestBed } from "@angular/core/testing";
import { ErrandType } from "@app/engine/camera/camera.records";
import { SetCamera } from "@app/engine/camera/engine-camera.actions";
import { CameraService } from "@app/engine/camera/camera.service";
import { EngineRendererService } from "@app/engine/engine-renderer.service";
import { UpdateNodeVariants, UpdateNodesChecked } from "@app/engine/nodes/engine-nodes.actions";
import { ClickNode, FlyToObject, SetActiveTool, ToggleLabels } from "@app/engine/engine.actions";
import type { GraphNode } from "@app/engine/nodes/graph";
import { MarkerService } from "@app/engine/scene/marker.service";
import type { LabelAnatomyQuestion } from "../quiz/quiz-question";
import { createQuestion } from "../quiz/create-question";
import { QuizQuestionType } from "../quiz/quiz-question";
import { QuizActions } from "../quiz/quiz.actions";
import { QuizState } from "../quiz/quiz.state";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { Tool } from "@app/core/records/tool";
import { Actions, ofActionDispatched } from "@ngxs/store";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { CONTEXT_LABEL_ID, FlyToChapterErrand, Label, LabelTheme, PinType } from "./label";
import {
  AddLabel,
  RemoveLabel,
  SelectLabel,
  SetContextLabel,
  SetLabel,
  SetLabelOffset,
  SetLabels,
  SetLabelsShown,
} from "./labels.actions";
import { LabelsState } from "./labels.state";
import { copyRecord } from "@app/core/undo/state-patch";
import { SelectChapterByChapterId, SetReadystate } from "../chapters/story-chapters.actions";
import { StudioLabelsService } from "./studio-labels.service";
import { createStory } from "../testing/sample-stories";
import { createStoryBench } from "../testing/story-bench";
import { UndoService } from "../undo/undo.service";
import { ContextLabelComponent } from "./view/context-label.component";
import { avoidPins, getBoxTransform, getLabelScale, getTagPosition, getWire, keepInside } from "./view/label-geometry";
import { LabelPlacementService } from "./view/label-placement.service";
import { LabelsComponent } from "./view/labels.component";

/**
 * Object.assign writes the theme and the further fields last, so they win over whatever the
 * constructor has set.
 */
const at = (theme: LabelTheme, more: Partial<Label> = {}) => Object.assign(new Label("A"), { theme, ...more });

describe("label geometry", () => {
  const studio = at(LabelTheme.StudioNext);
  const note = at(LabelTheme.Annotation);
  const context = at(LabelTheme.Context, { id: CONTEXT_LABEL_ID, pinType: PinType.None, hideWire: true });
  // With a wire, the sign of x picks the side: 32 gives 32 + 20 = 52, while -32 gives -32 - 100 +
  // 20 = -112 for a tag 100 wide, and 0 counts as left. The context tag ignores the sign: -32 + 20
  // = -12. Read from right to left, its span from 52 to 152 is mirrored and so starts at -152.
  it.each([
    ["right of its wire", studio, [32, 10], false, [52, 16]],
    ["left of its wire", studio, [-32, 10], false, [-112, 16]],
    ["left for no way to either side", studio, [0, 10], false, [-80, 16]],
    ["right of an annotation's wire", note, [32, 10], false, [54, 20]],
    ["left of an annotation's wire", note, [-32, 10], false, [-114, 20]],
    ["right without pin and wire", context, [-32, 0], false, [-12, 6]],
    ["mirrored where one reads to the left", context, [32, 0], true, [-152, 6]],
  ] as const)("hangs the tag %s", (_, label, offset, isRightToLeft, expected) => {
    expect(getTagPosition(label, offset, 100, isRightToLeft)).toEqual(expected);
  });

  it("leads the wire to the tag, and to the line under a tall title", () => {
    // Offsets of 30 and 40 give a length of 50; the title height of 36 has no effect with this
    // theme.
    expect(getWire(studio, [30, 40], 36)).toEqual({ length: 50, angle: Math.atan2(40, 30) });
    // An annotation's wire runs on past its offset: 22 plus half of the title's 36 is 40.
    expect(getWire(note, [0, 22], 36)).toEqual({ length: 40, angle: Math.PI / 2 });
  });

  // Shifts are vertical, and negative ones go up. The first pin is level with the tag but at x
  // 200, beyond the right edge of 100, so it is not in the way.
  it.each([
    ["free", [[200, 50]], 0],
    ["over a pin", [[50, 55]], -19],
    ["over a pin at the upper edge", [[50, 35]], 19],
    [
      "over two pins",
      [
        [50, 45],
        [60, 75],
      ],
      59,
    ],
    [
      "without room",
      [
        [50, 20],
        [50, 50],
        [50, 80],
        [50, 110],
      ],
      0,
    ],
  ])("moves a tag that stands %s", (_, pins, shift) => {
    // The tag is 30 high and ends up 14 away from a pin. For a pin at 55 its bottom moves from 60
    // to 41. For one at 35 its top moves from 30 to 49, because going up would put it at -9. Pins
    // at 45 and 75 send the top to 89, and the bottom at 119 is still within 140. Pins 30 apart
    // leave no gap of 30 + 2 * 14 = 58, so the tag stays.
    const box = { left: 0, right: 100, top: 30, bottom: 60 };
    expect(avoidPins(box, pins as [number, number][], 140)).toBe(shift);
  });

  it("grows with wide canvases", () => {
    // A scale other than 0 wins over the canvas width, as 1.5 does here; 0 leaves the choice to
    // the width.
    expect([getLabelScale(0, 2880), getLabelScale(0, 1000), getLabelScale(1.5, 2880)]).toEqual([2, 1, 1.5]);
    expect(getBoxTransform(2)).toBe("translate(-16px, -16px) scale(2)");
    // The box reaches from 10 before its position to 100 after it, within a width of 300.
    // Positions are therefore held between 10 and 200: 290 comes back to 200 and 5 moves up to 10.
    expect([keepInside(50, -10, 100, 300), keepInside(290, -10, 100, 300), keepInside(5, -10, 100, 300)]).toEqual([
      50, 200, 10,
    ]);
  });
});

describe("labels on the model", () => {
  let bench: Awaited<ReturnType<typeof createStoryBench>>;
  let fixture: ComponentFixture<LabelsComponent>;
  let events: unknown[][];
  // Holds the fake markers by label id, so that a test can move, cover or clip a label by writing
  // to its entry. A marker made again for the same id replaces the old entry.
  const markers = new Map<string, { screenPosition: number[]; occluded: boolean; clipped: boolean }>();

  const element = () => fixture.nativeElement as HTMLElement;
  // The id has to be in the list. If several chapters share it, the first one in list order is
  // returned, whatever chapter is shown.
  const getLabel = (id: string) => bench.store.selectSnapshot(LabelsState.getLabels).find((label) => label.id === id)!;
  // Rendering has to settle first, so that labels added or removed by the last action are taken
  // into account when places are computed.
  const place = async () => {
    await fixture.whenStable();
    TestBed.inject(LabelPlacementService).placeLabels();
  };
  const isVisible = () =>
    [...element().querySelectorAll("app-generic-label")].map(
      (label) => (label as HTMLElement).style.visibility === "visible",
    );
  // Plays a whole mouse gesture that starts at 100, 100. With 0, 0 the move is left out, which
  // makes it a click. The events bubble, so handlers on parent elements get them too.
  const drag = (target: Element, x: number, y: number) => {
    const fire = (type: string, clientX: number, clientY: number) =>
      target.dispatchEvent(
        new PointerEvent(type, {
          clientX,
          clientY,
          pointerId: 1,
          pointerType: "mouse",
          buttons: type === "pointerup" ? 0 : 1,
          bubbles: true,
        }),
      );
    fire("pointerdown", 100, 100);
    if (x || y) fire("pointermove", 100 + x, 100 + y);
    fire("pointerup", 100 + x, 100 + y);
  };

  beforeEach(async () => {
    bench = await createStoryBench();
    await bench.open(createStory());
    // Each label gets a visible marker at 100, 100. The map and the caller share the same object,
    // so a later change in a test reaches the label at the next placement.
    vi.spyOn(TestBed.inject(MarkerService), "createMarker").mockImplementation(({ id }) => {
      const marker = { id, screenPosition: [100, 100], occluded: false, clipped: false };
      markers.set(id, marker);
      return marker as never;
    });
    vi.spyOn(TestBed.inject(CameraService), "getDirection").mockReturnValue([0, 0, 1]);
    events = [];
    // Keeps the whole argument list, the event's name first. The array is renewed before the
    // component exists, so it also holds what the first placement reports.
    vi.spyOn(TestBed.inject(ApplicationEventService), "fireEvent").mockImplementation((...event) => {
      events.push(event);
    });
    bench.store.dispatch(new SetReadystate("chapter-1", { model: true, animation: true }));
    fixture = TestBed.createComponent(LabelsComponent);
    // Fixed to the window's corner with a known size, the canvas has edges that tests can count
    // on, such as x 800 at the right.
    Object.assign(element().style, { position: "fixed", inset: "0", width: "800px", height: "600px" });
    await place();
  });
  afterEach(() => vi.restoreAllMocks());

  it("hides what is behind the body or off the canvas, but never the chosen label", async () => {
    expect(isVisible()).toEqual([true, true]);
    const [apex, wall] = [markers.get("label-1")!, markers.get("label-2")!];
    apex.occluded = wall.occluded = true;
    await place();
    expect(isVisible()).toEqual([false, false]);
    // Being chosen lifts the rule about the body for label-1 alone; label-2 is just as covered and
    // stays hidden.
    TestBed.inject(StudioLabelsService).selectLabel(getLabel("label-1"));
    await place();
    expect(isVisible()).toEqual([true, false]);
    // At x 800 the point has reached the right edge, which hides even the chosen label. The other
    // one is no longer covered, but being clipped is enough to hide it.
    apex.screenPosition = [800, 100];
    wall.occluded = false;
    wall.clipped = true;
    await place();
    expect(isVisible()).toEqual([false, false]);
  });

  it("builds hundreds of labels bit by bit, also when they are switched on again", async () => {
    // These 150 and the story's own two make the 152 expected below.
    const more = Array.from({ length: 150 }, (_, index) =>
      Object.assign(new Label(`Label ${index}`), { id: `more-${index}`, chapterId: "chapter-1", shown: true }),
    );
    const count = () => element().querySelectorAll("app-generic-label").length;
    bench.store.dispatch(new SetLabels([...bench.store.selectSnapshot(LabelsState.getLabels), ...more]));
    await expect.poll(count).toBe(152);
    bench.store.dispatch(new ToggleLabels(false));
    await fixture.whenStable();
    expect(count()).toBe(0);
    bench.store.dispatch(new ToggleLabels(true));
    // A single synchronous pass builds 100 labels. The other 52 follow later, so the full count
    // has to be polled for.
    fixture.detectChanges();
    expect(count()).toBe(100);
    await expect.poll(count).toBe(152);
  });

  it("changes a label in its own chapter alone, even if another chapter has one with the same id", () => {
    // Shares its id with a label of the shown chapter but differs in title and offset, so a change
    // that went by id alone would show.
    const namesake = Object.assign(new Label("Elsewhere"), {
      id: "label-1",
      chapterId: "chapter-2",
      shown: true,
      offset: [1, 1],
    });
    // Added without an undo record, so undoAll at the end leaves it in the list.
    bench.store.dispatch(new AddLabel(namesake, false));
    const describe = () => {
      const labels = bench.store.selectSnapshot(LabelsState.getLabels).filter(({ id }) => id === "label-1");
      // Their order means something within a chapter only.
      return labels.map(({ title, shown, offset: [x] }) => `${title} ${shown} ${x}`).sort();
    };
    // Three ways to address a label: by its record, by a list of records and by a bare id. The
    // last one names no chapter, so the selected chapter decides.
    bench.store.dispatch([
      new SetLabel(copyRecord(getLabel("label-1"), { title: "Here" })),
      new SetLabelsShown([getLabel("label-1")], false),
      new SetLabelOffset("label-1", [5, 5]),
    ]);
    expect(describe()).toEqual(["Elsewhere true 1", "Here false 5"]);
    bench.store.dispatch(new RemoveLabel(namesake));
    expect(describe()).toEqual(["Here false 5"]);
    // Takes back the removal alone, since that was the last step recorded.
    void TestBed.inject(UndoService).undo();
    expect(describe()).toEqual(["Elsewhere true 1", "Here false 5"]);
    // Of the first three changes only the offset was recorded: x goes from 5 back to 32, while the
    // new title and the hidden state remain.
    void TestBed.inject(UndoService).undoAll();
    expect(describe()).toEqual(["Elsewhere true 1", "Here false 32"]);
  });

  it("reports a place once, until it changes", async () => {
    const moves = () => events.filter(([name]) => name === ApplicationEvent.LabelsMoved);
    // The placement in the setup has reported each of the story's two labels once.
    expect(moves()).toHaveLength(2);
    await place();
    expect(moves()).toHaveLength(2);
    markers.get("label-1")!.screenPosition = [120, 130];
    await place();
    const moved = { labelId: "label-1", canvasPosition: [120, 130], occluded: false };
    expect(moves().slice(2)).toEqual([[ApplicationEvent.LabelsMoved, moved]]);
  });

  it("brings the camera back after a label that moved it, and after no other", async () => {
    let returns = 0;
    // Counts SetCamera from whatever source, including the one that this test dispatches itself
    // further down.
    TestBed.inject(Actions)
      .pipe(ofActionDispatched(SetCamera))
      .subscribe(() => returns++);
    // Without states the label has no flight, so closing it has nothing to return from.
    bench.store.dispatch(new SetLabel(copyRecord(getLabel("label-2"), { states: [] })));
    // Opens and closes a label and returns the running total, not the count of this visit. The
    // sequence 0, 1, 1 thus means that only label-1 caused a return.
    const visit = async (id: string) => {
      for (const label of [getLabel(id), undefined]) {
        bench.store.dispatch(new SelectLabel(label));
        await fixture.whenStable();
      }
      return returns;
    };
    expect([await visit("label-2"), await visit("label-1"), await visit("label-2")]).toEqual([0, 1, 1]);

    // Nor after the reader has left the label's view for another one.
    bench.store.dispatch(new SelectLabel(getLabel("label-1")));
    await fixture.whenStable();
    // Plays the reader who moves on, and itself raises the total from 1 to 2. The camera has then
    // left the view of label-1, so the visit to label-2 must add nothing.
    bench.store.dispatch(new SetCamera(getLabel("label-1").cameraPosition));
    expect(await visit("label-2")).toBe(2);
  });

  it("opens by pointer and keyboard and flies where the label says, once", async () => {
    const flights: string[] = [];
    TestBed.inject(Actions)
      .pipe(ofActionDispatched(FlyToObject))
      .subscribe(({ objectId }: FlyToObject) => flights.push(objectId));
    const [label] = element().querySelectorAll<HTMLElement>("app-generic-label");
    // A double click opens it too.
    for (let click = 1; click <= 2; click++) drag(label.querySelector("app-label-pin")!, 0, 0);
    await place();
    expect(bench.store.selectSnapshot(LabelsState.getSelectedLabelId)).toBe("label-1");
    // Two clicks make one flight: the second neither flies again nor closes the label.
    expect(flights).toEqual(["demo-left"]);
    // Moving the tag of an open label leaves the camera alone.
    drag(label.querySelector(".title")!, 20, -10);
    await place();
    // The drag by 20, -10 is added to the offset of 32, 0 that the label had.
    expect([getLabel("label-1").offset, flights.length]).toEqual([[52, -10], 1]);
    void TestBed.inject(UndoService).undo();
    // The undo above is not awaited, so its effect has to be waited for.
    await vi.waitFor(() => expect(getLabel("label-1").offset).toEqual([32, 0]));
    // dispatchEvent returns false once a handler has prevented the default, so true means that the
    // key press was left to the browser.
    const press = (target: Element) =>
      target.dispatchEvent(new KeyboardEvent("keydown", { key: "Enter", bubbles: true, cancelable: true }));
    // A link in the label's text is followed; the label stays as it is.
    expect(press(label.querySelector(".title")!)).toBe(true);
    expect(bench.store.selectSnapshot(LabelsState.getSelectedLabelId)).toBe("label-1");
    // On the label element itself Enter works as a switch, and as the label is open, it closes.
    press(label);
    expect(bench.store.selectSnapshot(LabelsState.getSelectedLabelId)).toBeUndefined();
    expect(events.map(([name]) => name)).toContain(ApplicationEvent.HotspotsPicked);
  });

  it("flies to the object that the pin was dragged to, until that is undone", async () => {
    const pick = vi.spyOn(TestBed.inject(EngineRendererService), "pick");
    // The pick reports demo-lung wherever the pin is dropped, so the distance of the drag only has
    // to be more than zero.
    pick.mockReturnValue({ objectId: "demo-lung", barycentric: [1, 0, 0], worldPos: [1, 2, 3], triIndex: 6 } as never);
    // The object that the pin sits on and the goal of the flight are stored separately. They have
    // to change together, and a single undo has to bring both back.
    const getTarget = () => [getLabel("label-1").objectId, getLabel("label-1").states?.[1].errands[0].value];
    drag(element().querySelector("app-label-pin")!, 50, 50);
    expect(getTarget()).toEqual(["demo-lung", "demo-lung"]);
    void TestBed.inject(UndoService).undo();
    await vi.waitFor(() => expect(getTarget()).toEqual(["demo-left", "demo-left"]));
  });

  it("gets a new marker when its object's variant changes, and only then", async () => {
    bench.store.dispatch(new SetLabel(copyRecord(getLabel("label-2"), { objectId: "demo-lung" })));
    await fixture.whenStable();
    // mockClear forgets the calls so far but keeps the fake implementation. Markers made for the
    // move to demo-lung are thereby left out of the count.
    const createMarker = vi.mocked(TestBed.inject(MarkerService).createMarker).mockClear();
    for (const change of [new UpdateNodeVariants({ "demo-lung": 1 }), new UpdateNodesChecked(true, ["demo-lung"])]) {
      bench.store.dispatch(change);
      await fixture.whenStable();
    }
    expect(createMarker.mock.calls.map(([{ id }]) => id)).toEqual(["label-2"]);
  });

  it("leaves the camera to the reader while a label stays open, and closes it with its chapter", async () => {
    const moves: object[] = [];
    TestBed.inject(Actions)
      .pipe(ofActionDispatched(FlyToObject, SetCamera))
      .subscribe((move: object) => moves.push(move));
    const label = getLabel("label-1");
    // Hiding and showing, be it all labels or just this one, must neither close the open label nor
    // start its flight again.
    for (const action of [
      new SelectLabel(label),
      new ToggleLabels(false),
      new ToggleLabels(true),
      new SetLabelsShown([label], false),
      new SetLabelsShown([label], true),
    ]) {
      bench.store.dispatch(action);
      await fixture.whenStable();
    }
    // A second overlay that comes and goes while the label is open must not affect the selection
    // or the camera either.
    const overlayInAR = TestBed.createComponent(LabelsComponent);
    await overlayInAR.whenStable();
    overlayInAR.destroy();
    expect([bench.store.selectSnapshot(LabelsState.getSelectedLabelId), moves.length]).toEqual(["label-1", 1]);
    // Changing the chapter closes the label without bringing the camera back, and returning to the
    // chapter does not open it again. The one move counted is still the flight at the start.
    for (const id of ["chapter-2", "chapter-1"]) {
      bench.store.dispatch(new SelectChapterByChapterId(id));
      await fixture.whenStable();
    }
    expect([bench.store.selectSnapshot(LabelsState.getSelectedLabelId), moves.length]).toEqual([undefined, 1]);
  });

  it("makes labels like the last one, and names a chosen object", async () => {
    const node = { id: "demo-lung", label: "Lung" } as GraphNode;
    const hit = { objectId: "demo-lung", barycentric: [1, 0, 0], worldPos: [1, 2, 3], triIndex: 6 } as never;
    // This is the last label of the chapter, which the next one made takes after.
    bench.store.dispatch(
      new SetLabel(copyRecord(getLabel("label-2"), { hideWire: true, pinType: PinType.Sequential })),
    );
    bench.store.dispatch(new SetActiveTool(Tool.Label));
    bench.store.dispatch(new ClickNode(node, new MouseEvent("click"), hit));
    // New labels go to the end of the list. The offset is 20 instead of 32 because the hidden wire
    // is taken over along with the kind of pin.
    const added = bench.store.selectSnapshot(LabelsState.getChapterLabels).at(-1)!;
    expect(added).toMatchObject({
      title: "Lung",
      objectId: "demo-lung",
      primitiveIndex: 6,
      pinType: PinType.Sequential,
      offset: [20, 0],
      chapterId: "chapter-1",
      states: [
        { errands: [new FlyToChapterErrand()] },
        { errands: [{ type: ErrandType.flyToObject, value: "demo-lung" }] },
      ],
    });
    expect(bench.store.selectSnapshot(LabelsState.getSelectedLabelId)).toBe(added.id);
    // The editor says what the label does: one that follows another without a flight has none, either.
    bench.store.dispatch([
      new SetLabel(copyRecord(added, { states: [] })),
      new ClickNode(node, new MouseEvent("click"), hit),
    ]);
    const next = bench.store.selectSnapshot(LabelsState.getChapterLabels).at(-1)!;
    // The first record was read before its states were emptied, so it still has flyTo set. The
    // label made afterwards follows the emptied one.
    expect([added.flyTo, next.flyTo, next.states?.[1]?.errands]).toEqual([true, false, []]);
    const getContextLabel = () => bench.store.selectSnapshot(LabelsState.getContextLabel)?.title;
    bench.store.dispatch(new UpdateNodesChecked(true, ["demo-lung"]));
    // With the shift key the click gives the object a context label, which appears only after a
    // while.
    bench.store.dispatch(new ClickNode(node, new MouseEvent("click", { shiftKey: true }), hit));
    await vi.waitFor(() => expect(getContextLabel()).toBe("Lung"));
    // A click that hits no node clears both the name and the selection.
    bench.store.dispatch(new ClickNode(null, null, null));
    expect([getContextLabel(), bench.store.selectSnapshot(LabelsState.getSelectedLabelId)]).toEqual([
      undefined,
      undefined,
    ]);
  });

  it("names a clicked object while the reader hides the labels, but not where the page has none or a question is open", async () => {
    const { store } = bench;
    const isNamed = async (labels: object) => {
      // Replaces one slice of the store and keeps the others, so the context label set below
      // survives from case to case.
      store.reset({ ...store.snapshot(), viewUI: { ui: { labels }, visible: {} } });
      await fixture.whenStable();
      return !!element().querySelector("app-context-label");
    };
    store.dispatch([new ToggleLabels(false), new SetContextLabel(new Label("Lung"))]);
    expect(await isNamed({ enable: true, shown: false })).toBe(true);
    expect(await isNamed({ enable: false, shown: false })).toBe(false);
    expect(await isNamed({ enable: true, shown: true })).toBe(false);
    const question = createQuestion(QuizQuestionType.MultipleChoice)!;
    question.chapterId = "chapter-1";
    store.dispatch([new QuizActions.SetQuestions([question]), new QuizActions.SetQuizActive(true)]);
    store.dispatch(new QuizActions.SetActiveQuestion(question.id));
    // The settings equal those of the first case, so the open question alone makes the difference.
    expect(await isNamed({ enable: true, shown: false })).toBe(false);
  });

  it("leaves the second tap of a double tap to the model, though an object's name covers it", async () => {
    const named = TestBed.createComponent(ContextLabelComponent);
    named.componentRef.setInput("label", Object.assign(new Label("Lung"), { objectId: "demo-lung" }));
    named.detectChanges();
    const isInert = () => (named.nativeElement as HTMLElement).querySelector("app-generic-label")!.matches("[inert]");
    // The label starts out inert, so pointer events go to what lies under it, and becomes usable
    // by itself a little later.
    expect(isInert()).toBe(true);
    await expect.poll(isInert).toBe(false);
  });

  it("asks for names on the model and shows how well they were chosen", async () => {
    const question = createQuestion(QuizQuestionType.LabelAnatomy) as LabelAnatomyQuestion;
    question.chapterId = "chapter-1";
    // The index gives the values: option-0 is the liver and option-1 the aorta.
    question.data.options = ["Liver", "aorta"].map((title, index) => ({
      value: `option-${index}`,
      label: Object.assign(new Label(title), { id: `quiz-${index}`, objectId: "demo-lung", offset: [32, 0] }),
    }));
    bench.store.dispatch([
      new QuizActions.SetQuestions([question]),
      new QuizActions.SetQuizActive(true),
      new QuizActions.SetActiveQuestion(question.id),
    ]);
    await place();
    expect(element().querySelectorAll("app-story-label")).toHaveLength(0);
    const selects = element().querySelectorAll<HTMLSelectElement>("app-quiz-label select");
    // The sorting ignores case; by character code "Liver" would come before "aorta".
    expect(Array.from(selects[0].options, ({ text }) => text.trim())).toEqual(["Select", "aorta", "Liver"]);
    selects[1].value = "option-0";
    selects[1].dispatchEvent(new Event("change"));
    // Answers go by position, one for each option. The second select belongs to the aorta, and the
    // first has not been touched.
    const submission = { questionId: question.id, answer: ["", "option-0"] };
    expect(bench.store.selectSnapshot(QuizState.getActiveSubmission)).toEqual(submission);
    bench.store.dispatch(new QuizActions.SetActiveSubmission({ ...submission, answer: ["option-0", "option-0"] }));
    // Liver for both is right at the first place and wrong at the second, so both kinds of text
    // appear.
    bench.store.dispatch(new QuizActions.SubmitQuestionAnswer({ ...submission, answer: ["option-0", "option-0"] }));
    await place();
    const results = Array.from(element().querySelectorAll("app-quiz-label .body"), ({ textContent }) =>
      textContent?.replace(/\s+/g, " ").trim(),
    );
    expect(results).toEqual(["Liver.", "You selected Liver. This is the aorta."]);

    // The submissions are cleared while the quiz is off. When the question opens again, its
    // selects must not show the earlier choices.
    bench.store.dispatch([
      new QuizActions.SetQuizActive(false),
      new QuizActions.SetActiveSubmission(),
      new QuizActions.ClearSubmissions(),
      new QuizActions.SetQuizActive(true),
      new QuizActions.SetActiveQuestion(question.id),
    ]);
    await place();
    const choices = element().querySelectorAll<HTMLSelectElement>("app-quiz-label select");
    expect(Array.from(choices, ({ value }) => value)).toEqual(["", ""]);
  });

  it("finds a tag's place among the eight around the pin, and the flight that an editor chose", () => {
    const service = TestBed.inject(StudioLabelsService);
    const label = getLabel("label-1");
    // Gives the name of the place, or undefined if the offset fits none. The steps are 32 with a
    // wire and 20 without, so 32, -32 is a place only while the wire is shown.
    const place = (offset: number[], hideWire = false) =>
      service.findLabelPosition(copyRecord(label, { offset, hideWire }))?.[0];
    expect([place([32, -32]), place([32, -32], true), place([20, 0], true), place([7, 7])]).toEqual([
      "topRight",
      undefined,
      "right",
      undefined,
    ]);
    // Reads the second state, which is where the flight is kept.
    const errands = (change: Partial<Label>) => service.labelFlyToToStates(copyRecord(label, change)).states[1].errands;
    expect(errands({ flyTo: false })).toEqual([]);
    // A flight to a camera adds no errand here, whereas without a chosen target the label's own
    // object becomes the goal.
    expect(errands({ flyTo: true, flyToTarget: ErrandType.flyToCamera })).toEqual([]);
    expect(errands({ flyTo: true, flyToTarget: undefined, objectId: "demo-skin" })).toMatchObject([
      { value: "demo-skin" },
    ]);
    service.updateChapterLabelIndex(0, 1);
    expect(bench.store.selectSnapshot(LabelsState.getChapterLabels).map(({ id }) => id)).toEqual([
      "label-2",
      "label-1",
    ]);
  });
});
