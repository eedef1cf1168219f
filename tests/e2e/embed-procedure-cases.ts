// One row for each call, in the order in which they run against the sample heart: a row may rely on those before it.
import assert from "node:assert/strict";
import { isDeepStrictEqual } from "node:util";
import type { Answer, Embedded } from "./embedding-page.ts";
import { HEART_ID, until } from "./pages.ts";

/**
 * Marks a row whose procedure gives no answer. `Embedded.call` would wait 80 seconds on such a
 * procedure and then reject, so these rows must be told apart from the ones that answer null. A
 * symbol equals nothing but itself, so no value that comes back from the page can match it.
 */
export const NO_ANSWER = Symbol("no answer");

/** Parameters or expectations that depend on earlier answers are functions. */
export type Case = [name: string, params: unknown, answer: unknown, effect?: () => Promise<unknown>];

/**
 * The rows lean on the tree behind these ids: the mitral valve has the valves as its parent, so
 * selecting the valves is expected to select the mitral valve as well, and hiding them to hide the
 * aortic valve.
 */
const VENTRICLE = "heart-left_ventricle";
const ATRIUM = "heart-left_atrium";
const VALVES = "heart-heart_valves";
const MITRAL = "heart-mitral_valve";
const AORTIC = "heart-aortic_valve";
/**
 * The centre of the 800 by 500 frame that `embeddingMarkup` makes by default. A pick here is
 * expected to hit the heart, while one at 1, 1 misses it and answers null.
 */
const MIDDLE = { x: 400, y: 250 };
const NOT_ACTIVE = { error: "quiz mode is not active" };

/**
 * Compares the listed fields and lets the answer hold more, at any depth. `has({})` therefore
 * accepts whatever object comes back.
 */
const has = (part: object) => (answer: Answer) => assert.partialDeepStrictEqual(answer, part);
/**
 * Rounds the numbers at any depth to two decimals by way of a JSON copy: 1.23456 becomes 123.456,
 * then 123, then 1.23. The copy also turns -0 into 0, which a strict comparison would otherwise
 * tell apart.
 */
const rounded = (value: unknown): unknown =>
  JSON.parse(JSON.stringify(value, (_, entry) => (typeof entry === "number" ? Math.round(entry * 100) / 100 : entry)));

/**
 * Builds the rows at once, before a single call has run. Whatever depends on an earlier answer
 * must therefore sit inside a function: read directly, `kept["pick"].position` would throw here,
 * because nothing has been kept yet.
 */
export function getCases(viewer: Embedded): Case[] {
  // Answers that later rows use, by key. The rows share this record across the groups, so a row
  // that reads a key must come after the one that fills it.
  const kept: Record<string, Answer> = {};
  // Makes a check that stores the answer before testing it, so the answer is there for later rows
  // even when `check` throws.
  const keep = (key: string, check?: (answer: Answer) => void) => (answer: Answer) => {
    kept[key] = answer;
    check?.(answer);
  };

  /** Asks until the answer is as wanted. */
  const sees = (name: string, params: unknown, holds: (answer: Answer) => unknown) => () =>
    until(`${name} shows the effect`, async () => !!holds(await viewer.call(name, params)), 30_000);
  // Polls the whole scene and passes on its map from object id to state. The predicate's result is
  // read as true or false, so a bare field such as `selected` will do.
  const objects = (holds: (objects: Answer) => unknown) => sees("scene.info", {}, (info) => holds(info.objects));
  // Passes undefined when there is no label with this id, which is how the row that destroys the
  // note sees that it is gone. Annotations are looked up here by their `annotationId`.
  const label = (id: string, holds: (label: Answer) => unknown) => sees("labels.info", {}, (all) => holds(all[id]));
  // Holds at once when there are no labels at all, because `every` is true for an empty list.
  const allLabels = (shown: boolean) =>
    sees("labels.info", {}, (all) => Object.values<Answer>(all).every((entry) => entry.shown === shown));
  // Searches the payloads kept by `Embedded.record`, which must have been started for this name
  // beforehand. Payloads from earlier rows count too, so the predicate is what ties the effect to
  // this call. An event not heard so far has no list, and the polling goes on.
  const hears =
    (name: string, holds: (payload: Answer) => unknown = () => true) =>
    () =>
      until(`${name} is heard`, async () => !!(await viewer.getHeard())[name]?.some(holds), 30_000);
  // Looks at the document and not at what can be seen: "attached" also holds for a hidden element.
  // With `:visible` in the selector, "detached" means that no visible match is left, though hidden
  // ones may stay.
  const shows =
    (selector: string, state: "attached" | "detached" = "attached") =>
    () =>
      viewer.frame.locator(selector).first().waitFor({ state });
  // Compares the position alone, so a change of zoom that leaves the camera in place goes
  // unnoticed. The key must have been filled by an earlier row.
  const isAt = (camera: Answer, key: string) =>
    isDeepStrictEqual(rounded(camera.position), rounded(kept[key].position));
  const cameraAt = (key: string) => sees("camera.info", {}, (camera) => isAt(camera, key));
  // Waits until the camera has left the position last kept under "camera", so that key must hold
  // where it stood before the call.
  const cameraMoves = async () => {
    await sees("camera.info", {}, (camera) => !isAt(camera, "camera"))();
    // Moves the reference along for the next row. Without this, the pan row would pass on the move
    // that the orbit row had already made.
    kept["camera"] = await viewer.call("camera.info");
  };
  // Reads the chapter from a fresh capture of the scene, so it also shows that a capture follows
  // the timeline.
  const inChapter = (id: string) => sees("scene.capture", {}, ({ activeChapterId }) => activeChapterId === id);
  const windowIs = (name: string) => sees("ui.getWindow", {}, (open) => open === name);
  // Compares with the exact spelling that comes back: a row sets "fade" and expects "Fade".
  // Setting "Hide" is expected to leave "Select" in force until `dissect.setEnabled` turns it on,
  // and to give "Select" again once that is turned off.
  const clickMode = (tool: string) => sees("scene.getClickMode", {}, (mode) => mode === tool);
  // Uses page coordinates, which equal those of the viewer as long as the frame sits in the page's
  // top left corner. `drag(40, 40)` goes from 600, 250 to 640, 290. The three steps give the
  // viewer moves in between, not a single jump.
  const drag = async (x: number, y: number) => {
    await viewer.page.mouse.move(600, 250);
    await viewer.page.mouse.down();
    await viewer.page.mouse.move(600 + x, 250 + y, { steps: 3 });
    await viewer.page.mouse.up();
  };

  // These rows build on each other. Selecting the valves keeps the atrium selected, and `replace`
  // then drops both. A translation is absolute: x 500 takes the model away from the middle, and x
  // 0, not -500, brings it back, which later picks there need. An opacity given as 50 is read back
  // as 0.5.
  const scene: Case[] = [
    ["scene.metadata", {}, has({ title: "Heart", chapters: [{ id: "chapter-beat", isAnimated: true }] })],
    [
      "xandu.info",
      {},
      ({ apiFunctions, apiEvents, version }: Answer) => {
        // `toSorted` returns a copy. Sorting in place would compare the list with itself and pass
        // for any order.
        assert.deepEqual(apiFunctions, apiFunctions.toSorted());
        // Pins the numbers of public functions and events, so adding or removing one means
        // changing 105 or 51 here.
        assert.deepEqual([apiFunctions.length, apiEvents.length, typeof version], [105, 51, "string"]);
        // Names that must stay out of the public list. Two of them still answer: later rows call
        // `timeline.query` and `focus.focusObject`.
        for (const hidden of ["apiEvents.on", "timeline.query", "focus.focusObject"])
          assert.ok(!apiFunctions.includes(hidden));
      },
    ],
    [
      "scene.info",
      {},
      has({ name: "Heart", objects: { [MITRAL]: { parent: VALVES, selected: false, children: [] } } }),
    ],
    [
      "scene.info",
      { objectId: VENTRICLE },
      ({ objects }: Answer) => assert.ok(objects[VENTRICLE].description && !objects[MITRAL]),
    ],
    ["scene.info", { chapterId: "none" }, ({ objects }: Answer) => assert.deepEqual(objects, {})],
    ["xandu.canvasInfo", {}, has({ height: 500, viewportWidth: 800 })],
    ["scene.pick", MIDDLE, keep("pick", has({ mode: "query", canvasPosition: MIDDLE })), hears("scene.picked")],
    ["scene.pick", { x: 1, y: 1 }, null],
    ["ui.getWorldPosition", MIDDLE, (position: Answer) => assert.deepEqual(position, kept["pick"].position)],
    ["ui.getWorldPosition", { x: 1, y: 1 }, null],
    ["scene.getCanvasPos", () => ({ worldPos: Object.values(kept["pick"].position) }), [MIDDLE.x, MIDDLE.y]],
    ["scene.selectObjects", { [ATRIUM]: true }, true, hears("scene.objectsSelected", (map) => map[ATRIUM])],
    ["scene.selectObjects", { [VALVES]: true }, true, objects((all) => all[MITRAL].selected && all[ATRIUM].selected)],
    [
      "scene.selectObjects",
      { [VENTRICLE]: true, replace: true },
      true,
      objects((all) => all[VENTRICLE].selected && !all[ATRIUM].selected),
    ],
    [
      "scene.showObjects",
      { [VALVES]: false, [MITRAL]: true },
      true,
      objects((all) => all[MITRAL].shown && !all[AORTIC].shown),
    ],
    ["scene.isolateObject", ATRIUM, true, objects((all) => all[ATRIUM].shown && !all[VENTRICLE].shown)],
    ["scene.isolateObject", VENTRICLE, true, objects((all) => all[VENTRICLE].shown && !all[ATRIUM].shown)],
    ["scene.colorObject", { objectId: VENTRICLE, tintColor: [0, 1, 0], opacity: 50 }, true],
    ["scene.getColor", { objectId: VENTRICLE }, has({ tintColor: [0, 1, 0], opacity: 0.5 })],
    [
      "scene.colorObjects",
      { [ATRIUM]: { saturation: -1 } },
      true,
      sees("scene.getColor", { objectId: ATRIUM }, (paint) => paint.saturation === -1),
    ],
    [
      "scene.uncolorObject",
      { objectId: VENTRICLE },
      true,
      sees("scene.getColor", { objectId: VENTRICLE }, (paint) => !paint.tintColor),
    ],
    ["scene.reset", {}, true, objects((all) => all[ATRIUM].shown && !all[VENTRICLE].selected)],
    [
      "scene.transformObject",
      { objectId: "heart-root", translate: { x: 500 } },
      true,
      sees("scene.pick", MIDDLE, (pick) => !pick),
    ],
    [
      "scene.transformObject",
      { objectId: "heart-root", translate: { x: 0 } },
      true,
      sees("scene.pick", MIDDLE, (pick) => pick),
    ],
    ["scene.disableHighlight", {}, true],
    ["scene.enableHighlight", {}, true],
    ["scene.getHighlightColor", {}, { brightness: 0.15, contrast: -0.5, saturation: -1, tintColor: [0, 0.8, 1] }],
    ["scene.setHighlightColor", { tintColor: [1, 0, 0], contrast: "much" }, true],
    ["scene.enableXray", {}, true, hears("scene.xrayEnabled")],
    ["scene.disableXray", {}, true, hears("scene.xrayDisabled")],
    ["scene.getVariantSchemas", {}, {}],
    ["scene.getPositions", {}, []],
    ["scene.setBaseDirectory", "models/", true],
    ["native.setSdkOffline", true, true],
    ["scene.setClickMode", "fade", true, clickMode("Fade")],
    ["scene.setClickMode", "Hide", true, clickMode("Select")],
    ["dissect.setEnabled", { enable: true }, true],
    ["scene.getClickMode", {}, "Hide"],
    ["dissect.setEnabled", {}, true, clickMode("Select")],
    ["pick.multi.setEnabled", { enable: true }, true],
    ["pick.single.setEnabled", {}, true],
  ];

  // The first answer is kept twice: "start" stays as the place to which resets return, while
  // "camera" follows each move. With pitch and yaw both locked a drag must leave the camera at the
  // start, yet in pan mode the same locks let it move. Chapter cameras are switched off before the
  // next chapter is opened, so the camera is expected to stay put there, and on again afterwards.
  const camera: Case[] = [
    ["camera.info", {}, (answer: Answer) => void (kept["start"] = kept["camera"] = answer)],
    ["camera.orbit", {}, true, cameraAt("start")],
    ["camera.orbit", { yaw: 30, pitch: 5 }, true, cameraMoves],
    ["camera.pan", { x: 2 }, true, cameraMoves],
    ["camera.zoom", 0.5, true, sees("camera.info", {}, ({ zoom }) => Math.abs(zoom - 0.5) < 0.01)],
    [
      "camera.set",
      { position: { x: 0, y: 130, z: 60 } },
      true,
      hears("camera.updated", ({ position }) => Math.abs(position.z - 60) < 0.01),
    ],
    ["camera.set", { objectId: ATRIUM }, true, cameraMoves],
    ["focus.focusObject", { objectId: VENTRICLE, select: true }, true, objects((all) => all[VENTRICLE].selected)],
    ["camera.reset", {}, true, cameraAt("start")],
    ["camera.setMouseVelocity", { orbit: 12 }, true],
    ["camera.setTouchVelocity", { orbit: 3 }, true],
    ["camera.setKeyboardVelocity", { orbit: 1 }, true],
    ["camera.setMomentum", { enabled: false }, true],
    ["camera.lockPitch", true, true],
    ["camera.lockYaw", true, true, () => drag(40, 40).then(cameraAt("start"))],
    [
      "camera.setCameraMode",
      "pan",
      true,
      () => drag(40, 0).then(sees("camera.info", {}, (now) => !isAt(now, "start"))),
    ],
    ["camera.setCameraMode", "Pan", true],
    ["camera.lockPitch", false, true],
    ["camera.lockYaw", false, true],
    ["camera.reset", {}, true, cameraAt("start")],
    ["camera.disableChapterCamera", {}, true],
    [
      "timeline.nextChapter",
      {},
      true,
      () => hears("timeline.chapterTransition", (turn) => turn.currentChapter === 1)().then(cameraAt("start")),
    ],
    ["camera.enableChapterCamera", {}, true],
    ["timeline.previousChapter", {}, true, inChapter("chapter-beat")],
  ];

  // Time 18 is expected back as 2 with an end time of 16, since 18 - 16 = 2. The speeds "fast" and
  // 0 are refused with false, and 2 is the one read back. The coronary chapter must be open before
  // the stored positions are read. The last row returns to the first chapter, where the next group
  // starts.
  const timeline: Case[] = [
    [
      "timeline.query",
      {},
      ({ chapters }: Answer) => assert.ok(chapters[0].description && chapters[0].annotations[0].title),
    ],
    ["timeline.set", {}, true],
    ["timeline.set", { time: 18 }, true],
    ["timeline.info", {}, has({ time: 2, startTime: 0, endTime: 16, playing: false, chapters: ["chapter-beat"] })],
    ["timeline.setPlaybackSpeed", "fast", false],
    ["timeline.setPlaybackSpeed", 0, false],
    ["timeline.setPlaybackSpeed", 2, true],
    ["timeline.getPlaybackSpeed", {}, 2],
    ["timeline.play", { time: 47.5 }, true, () => hears("timeline.completed")().then(inChapter("chapter-valves"))],
    ["timeline.play", { time: 33, loop: true }, true, sees("timeline.info", {}, ({ playing }) => playing)],
    ["timeline.pause", {}, true, sees("timeline.info", {}, ({ playing }) => !playing)],
    ["timeline.set", { chapterId: "chapter-coronary" }, true],
    ["timeline.play", {}, true, inChapter("chapter-coronary")],
    ["scene.getPositions", {}, (positions: Answer) => void (kept["stored"] = positions[1].camera)],
    [
      "positions.info",
      {},
      (positions: Answer) => assert.deepEqual(positions[1].camera.location.eye, kept["stored"].position),
    ],
    ["positions.set", { index: 1 }, true, cameraAt("stored")],
    ["positions.set", { index: 99 }, false],
    ["timeline.set", { chapterId: "chapter-beat" }, true],
  ];

  // The row sends one flat colour, [255, 0, 0], and expects it back as two equal stops, each with
  // an alpha of 1.
  const red = {
    colors: [
      [255, 0, 0, 1],
      [255, 0, 0, 1],
    ],
    gradientType: "linear",
  };
  // Rows that change the viewer for good are undone by a later one, as blocked input would hold up
  // everything after it. The preset string holds two colours of four numbers, 0,0,255,1 and
  // 0,0,0,1, so the third number of the captured list is 255. Display options are expected to
  // outlast a change of chapter, until they are reset.
  const ui: Case[] = [
    ["input.disable", {}, true, shows(".view-page__blocker")],
    ["input.enable", {}, true, shows(".view-page__blocker", "detached")],
    ["ui.setBackground", { colors: [255, 0, 0], gradientType: "linear" }, true],
    ["ui.getBackground", {}, has(red)],
    [
      "ui.presetBackground",
      { colors: "0,0,255,1,0,0,0,1" },
      true,
      sees("scene.capture", {}, ({ background }) => background.at(-1).background.colors[2] === 255),
    ],
    ["ui.snapshot", {}, (url: Answer) => assert.match(url, /^data:image\/jpeg;base64,.{2000}/)],
    [
      "scene.snapshot",
      { width: 120, height: 90, fileType: "png" },
      (url: Answer) => {
        // Drops the "data:" prefix up to the comma and decodes the rest into the bytes of the
        // image.
        const file = Buffer.from(url.split(",")[1], "base64");
        // A PNG starts with an 8-byte signature, then the 4-byte length and 4-byte type of its
        // header chunk. The width therefore stands at byte 16 and the height at byte 20, both
        // big-endian.
        assert.deepEqual([file.readUInt32BE(16), file.readUInt32BE(20)], [120, 90]);
      },
    ],
    ["ui.snapshot", { width: 1e6 }, null],
    ["ui.getWindow", {}, "None"],
    ["ui.setOndemand", { enabled: true }, true, hears("ui.windowUpdated", (name) => name === "OnDemand")],
    ["ui.setOndemand", { enabled: false }, true, windowIs("None")],
    ["ui.setLoadingExperience", "hand", true, shows("app-hand-loader")],
    ["ui.setLoadingExperience", undefined, true, windowIs("None")],
    ["ui.setTutorial", { enabled: true }, true, windowIs("Tutorial")],
    ["ui.setTutorial", { enabled: false }, true, windowIs("None")],
    ["ui.setScrollCaptureMode", "do_not_capture", true],
    ["ui.setDisplay", { nav: false }, { nav: false }, hears("ui.updated", ({ nav }) => nav === false)],
    ["ui.setDisplay", { menu: false }, { menu: false }, shows("app-view-toolbar", "detached")],
    ["timeline.set", { chapterId: "chapter-chambers" }, true],
    ["ui.getDisplay", {}, has({ nav: false, help: true })],
    ["ui.resetDisplay", {}, NO_ANSWER, shows("app-view-toolbar")],
    ["timeline.set", { chapterId: "chapter-beat" }, true, sees("ui.getDisplay", {}, ({ nav }) => nav)],
  ];

  // A new hotspot's id is expected to be one more than the number listed at the start. The type
  // "circle-plus" comes back split into type "circle" and pin type "plus". An update that names an
  // unknown object answers true but changes nothing, so the title stays "Atrium". A title of 101
  // characters is dropped while the description beside it is taken. An empty list means every
  // label to `labels.show`, but none to `labels.hide`.
  const labels: Case[] = [
    ["hotspots.info", {}, keep("hotspots", has([{ id: 1, chapterScope: 0 }, { id: 2 }]))],
    ["hotspots.info", 9999, null],
    ["hotspots.types", {}, ["circle", "circle-plus", "circle-minus", "label", "circle-label"]],
    ["hotspots.create", { title: "Spot" }, null],
    ["hotspots.create", { title: "Spot", objectId: "nothing" }, null],
    [
      "hotspots.create",
      () => ({
        title: "Spot",
        objectId: VENTRICLE,
        position: kept["pick"].position,
        type: "circle-plus",
        data: { a: 1 },
      }),
      keep("spot", (id) => assert.equal(id, kept["hotspots"].length + 1)),
    ],
    ["hotspots.info", () => kept["spot"], has({ title: "Spot", type: "circle", data: { a: 1 }, shown: true })],
    ["hotspots.update", () => ({ id: kept["spot"], title: "Dot" }), has({ title: "Dot", pinType: "plus" })],
    ["hotspots.hide", 1, true, sees("hotspots.info", {}, ([first, second]) => !first.shown && second.shown)],
    ["hotspots.show", {}, true, allLabels(true)],
    ["hotspots.destroy", () => kept["spot"], has({ title: "Dot" })],
    ["hotspots.destroy", () => kept["spot"], null],
    ["annotations.create", { objectId: "nothing" }, null],
    [
      "annotations.create",
      { annotationId: "note", title: "Note", objectId: ATRIUM },
      has({ annotationId: "note", objectId: ATRIUM }),
      hears("annotations.created", ({ annotationId }) => annotationId === "note"),
    ],
    ["annotations.update", { annotationId: "note", hideWire: true }, true, label("note", ({ hideWire }) => hideWire)],
    ["annotations.setTitle", { annotationId: "note", title: "Atrium" }, true],
    ["annotations.setDescription", { annotationId: "note", description: "Takes blood" }, true],
    ["annotations.update", { annotationId: "note", objectId: "nothing", title: "Lost" }, true],
    ["annotations.info", {}, has({ note: { title: "Atrium", description: "Takes blood" } })],
    ["annotations.hide", {}, true, allLabels(false)],
    ["annotations.show", {}, true, allLabels(true)],
    [
      "annotations.setLabelsShown",
      { annotations: { note: true }, replace: true },
      NO_ANSWER,
      sees("labels.info", {}, (all) => Object.values<Answer>(all).filter(({ shown }) => shown).length === 1),
    ],
    ["annotations.setShown", {}, true, allLabels(true)],
    ["annotations.destroy", "note", true, label("note", (found) => !found)],
    ["annotations.setEnabled", { enable: false }, NO_ANSWER, shows("app-story-label:visible", "detached")],
    ["labels.setEnabled", { enable: true }, NO_ANSWER, shows("app-story-label")],
    ["labels.create", { title: "Nowhere" }, null],
    ["labels.create", { title: "Nowhere", objectId: "nothing" }, null],
    [
      "labels.create",
      { labelId: "own", objectId: VENTRICLE, title: "Own" },
      has({ labelId: "own", flyTo: true, occludable: false, labelOffset: [-32, 0] }),
      shows("app-story-label:has-text('Own')"),
    ],
    ["labels.create", { labelId: "own", objectId: VENTRICLE }, null],
    [
      "labels.update",
      { labelId: "own", title: "x".repeat(101), description: "Pumps", flyTo: false },
      has({ title: "Own", description: "Pumps", flyTo: false }),
    ],
    ["labels.update", { labelId: "none" }, null],
    ["labels.canvasUpdate", { labelId: "own", canvasPosition: [1, 1] }, null],
    [
      "labels.canvasUpdate",
      { labelId: "own", canvasPosition: [MIDDLE.x, MIDDLE.y] },
      ({ labelOffset, canvasPosition: [x, y] }: Answer) => {
        // The label was created with the offset [-32, 0], so the move is expected to put it on the
        // other side of its point.
        assert.deepEqual(labelOffset, [32, 0]);
        // The point may come back slightly off: 402, 252 is 2.83 pixels away and passes, while
        // 403, 250 is exactly 3 away and fails.
        assert.ok(Math.hypot(x - MIDDLE.x, y - MIDDLE.y) < 3);
      },
    ],
    ["labels.info", ["own"], (found: Answer) => assert.deepEqual(Object.keys(found), ["own"])],
    ["labels.hide", ["own"], true, hears("labels.hidden", ({ labelId }) => labelId === "own")],
    ["labels.show", [], true, allLabels(true)],
    ["labels.hide", [], true, allLabels(true)],
    ["labels.setScale", { scale: 1.5 }, NO_ANSWER],
    ["labels.select", "own", NO_ANSWER, hears("labels.selected", ({ labelId }) => labelId === "own")],
    ["labels.destroy", "own", { labelId: "own" }],
    ["labels.destroy", "own", null],
  ];

  // The first two rows must run before `quiz.enter`, as they expect the refusal. The answer id to
  // submit is taken from the kept quiz, so its parameters are a function. Question numbers count
  // from 1 and include both ends: 2 to 2 leaves the second question alone.
  const quiz: Case[] = [
    ["quiz.currentQuestion", {}, NOT_ACTIVE],
    ["quiz.submit", {}, NOT_ACTIVE],
    [
      "quiz.info",
      {},
      keep("quiz", has({ active: false, questions: [{ questionId: "question-wall" }], submissions: [] })),
    ],
    ["quiz.enter", {}, true, hears("quiz.entered", ({ active }) => active)],
    ["quiz.currentQuestion", {}, has({ question: { questionType: "multiple-choice" } })],
    [
      "quiz.submit",
      () => ({ questionId: "question-wall", answerIds: [kept["quiz"].questions[0].answerId] }),
      has({ submissions: [{ correct: true }] }),
      hears("quiz.answerSubmitted", ({ correct }) => correct),
    ],
    ["quiz.next", {}, has({ question: { questionId: "question-find", answerId: "" } })],
    ["quiz.previous", {}, has({ question: { questionId: "question-wall" }, submission: { correct: true } })],
    ["quiz.select", "question-names", has({ questionId: "question-names" })],
    ["quiz.reset", {}, ({ active, submissions }: Answer) => assert.deepEqual([active, submissions], [false, []])],
    [
      "quiz.set",
      { startNumber: 2, endNumber: 2 },
      ({ questions }: Answer) =>
        assert.deepEqual(
          questions.map(({ questionId }: Answer) => questionId),
          ["question-find"],
        ),
    ],
    ["quiz.exit", {}, true, hears("quiz.exited")],
  ];

  // The first rows change the chapter, a part's visibility, the selection, the camera and the
  // labels, so that the capture holds something of each. Loading the skull then replaces the
  // heart, and the restore has to bring all of it back. The last restore takes another form, with
  // objects as a map by id.
  const stories: Case[] = [
    ["timeline.set", { chapterId: "chapter-chambers" }, true, shows("app-story-label")],
    ["scene.showObjects", { [VENTRICLE]: false }, true],
    ["scene.selectObjects", { [MITRAL]: true }, true],
    ["camera.orbit", { yaw: 50 }, true],
    ["labels.create", { labelId: "kept", objectId: ATRIUM, title: "Kept" }, has({ labelId: "kept" })],
    ["camera.info", {}, keep("captured camera")],
    [
      "scene.capture",
      {},
      keep("capture", has({ storyId: HEART_ID, objects: [{ objectId: VENTRICLE, hidden: true }] })),
    ],
    ["ui.setQuizLock", true, true],
    [
      "scene.load",
      "production/maleAdult/skull_quiz",
      null,
      sees("quiz.info", {}, ({ active, questions }) => active && questions.length === 3),
    ],
    [
      "scene.info",
      {},
      ({ objects }: Answer) => assert.ok(objects["body-mandible"] && !objects[VENTRICLE]),
      sees("scene.pick", MIDDLE, (pick) => pick),
    ],
    [
      "scene.restore",
      () => kept["capture"],
      true,
      async () => {
        // The helpers return functions, hence the second pair of brackets. Without it nothing
        // would be polled, and the row would pass whatever the scene holds.
        await objects((all) => !all[VENTRICLE].shown && all[MITRAL].selected)();
        // These three only read the viewer, so they can poll side by side.
        await Promise.all([
          inChapter("chapter-chambers")(),
          cameraAt("captured camera")(),
          label("kept", (found) => found)(),
        ]);
      },
    ],
    [
      "scene.restore",
      { engineVersion: "1", objects: { [ATRIUM]: {} }, timeline: { rootName: `${HEART_ID}.json` } },
      true,
      async () => {
        // The restored state names the atrium alone, and the parts it leaves out are expected to
        // be hidden.
        await objects((all) => all[ATRIUM].shown && !all[VENTRICLE].shown)();
        // The label "kept" came back with the restore before this one, so an empty answer shows
        // that a restore also removes what its state does not list.
        assert.deepEqual(await viewer.call("labels.info"), {});
      },
    ],
  ];

  // With true, at least one object must be hidden; with false, none may be.
  const hidesSome = (hides: boolean) =>
    objects((all) => Object.values<Answer>(all).some(({ shown }) => !shown) === hides);
  // Position 0 hides nothing, while -5 and 1 each hide something. The rows return to a fully shown
  // model in between, so that each hiding is seen to come from its own call.
  const layers: Case[] = [
    ["scene.load", "test/layered", null, hidesSome(false)],
    ["scene.getLayers", {}, (found: Answer) => assert.ok(found.length === 1 && found[0].length > 1)],
    ["scene.setLayersSliderPosition", { position: -5, record: true }, true, hidesSome(true)],
    ["scene.reset", {}, true, hidesSome(false)],
    [
      "ui.setDisplay",
      { skinLayers: false },
      has({}),
      sees("ui.getDisplay", {}, (ui) => ui.visibilityLayersMode === "single"),
    ],
    ["scene.setLayersSliderPosition", { position: 1 }, true, hidesSome(true)],
    ["scene.setLayersSliderPosition", { position: 0 }, true, hidesSome(false)],
  ];

  // The order of the groups matters. The label rows use the point picked in the scene rows, and
  // the story rows need the heart. The layers come last because they load another model and do not
  // bring the heart back.
  return [...scene, ...camera, ...timeline, ...ui, ...labels, ...quiz, ...stories, ...layers];
}
