/*
 * Drives whole stories against an in-memory server and checks what becomes visible: which chapter
 * is active, which objects and meshes show, and what the timeline does to them. Most cases take
 * the same path: describe chapters and libraries as plain data, build a story through the shared
 * helper, await an activation, set the current time, then read scene nodes, materials or recorded
 * events. Failures and delays are staged by marking requests as broken or by replacing a server
 * method before the story asks for anything. The stories share one list that is emptied after each
 * case, and the console is silenced but still counted.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { makeFakeServer, makeStoryDocument } from "../../testing/sample-story";
import { ServerDestroyedError } from "../assets/asset-server";
import { LegacyLightNode } from "../lights";
import type { LegacyMaterial } from "../materials";
import type { KestrovaneAnatomyObject } from "./anatomy-object";
import { KestrovaneStory } from "./story";
import type { ChapterDefinition, StoryDocument } from "./story-document";

/**
 * Holds the stories that makeStory builds until the hook after each case destroys them, so a case
 * may fail halfway and still leave nothing running.
 */
const stories: KestrovaneStory[] = [];

/**
 * Each call without a server gets a fresh fake one, so requests and broken assets don't carry
 * over. The listener is attached before any activation, which lets `changes` hold the full
 * sequence of chapter switches.
 */
function makeStory(chapters: ChapterDefinition[], more: Partial<StoryDocument> = {}, server = makeFakeServer()) {
  const story = new KestrovaneStory(server, makeStoryDocument(chapters, more));
  const changes: number[] = [];
  story.on("changechapter", (index: number) => changes.push(index));
  stories.push(story);
  // Looks the object up at the time of the call and adds the `demo-` prefix, so cases can write
  // the short name.
  const object = (name: string) =>
    story.anatomySceneGraph.anatomyObjects.get(`demo-${name}`) as KestrovaneAnatomyObject;
  return { story, server, changes, object };
}

/**
 * One flag is enough for a whole branch: with it the first case expects body, heart, left and
 * right to be shown, while the flag for the lung gives body and lung.
 */
const heart = { showObjects: { "demo-heart": true } };
const lung = { showObjects: { "demo-lung": true } };
/**
 * Keeps the order of the object map, so the lists that cases compare with depend on the order of
 * the scene graph as well as on the flags.
 */
const shownIn = ({ anatomySceneGraph }: KestrovaneStory) =>
  [...anatomySceneGraph.anatomyObjects.values()].filter(({ shown }) => shown).map(({ displayName }) => displayName);

beforeEach(() => {
  // Silenced because several cases provoke failures on purpose. The spies also record calls, which
  // lets cases assert how many errors were reported, or that there were none.
  vi.spyOn(console, "warn").mockImplementation(() => {});
  vi.spyOn(console, "error").mockImplementation(() => {});
});
afterEach(() => {
  // `splice(0)` empties the list and hands back its content in one go, so a story isn't destroyed
  // again after the next case. A case may already have destroyed its own story, so `destroy` has
  // to bear a second call.
  for (const story of stories.splice(0)) story.destroy();
  vi.restoreAllMocks();
});

describe("KestrovaneStory", () => {
  it("shows a chapter once it has loaded, with its objects, lights and camera", async () => {
    const { story, changes, object } = makeStory([heart, { ...lung, properties: { "camera.optics.fov": 90 } }]);
    // Before the first activation there is no chapter, and the index is -1 rather than 0.
    expect([story.activeChapter, story.activeChapterIndex]).toEqual([undefined, -1]);
    const chapter = await story.activateChapter(1);
    expect(chapter).toBe(story.activeChapter);
    expect(changes).toEqual([1]);
    expect(shownIn(story)).toEqual(["body", "lung"]);
    expect(object("lung").renderables[0].meshNode?.visible).toBe(true);
    // The left chamber isn't shown in this chapter, so its mesh hasn't been loaded: only the
    // lung's branch was needed.
    expect(object("left").renderables[0].meshNode).toBeUndefined();
    expect([...chapter.environmentNode.children].filter((node) => node instanceof LegacyLightNode)).toHaveLength(4);
    // The property is in degrees and the camera holds radians: 90 becomes π/2.
    expect((story.camera as never as { fov: number }).fov).toBeCloseTo(Math.PI / 2);
    expect(story.cameraController.maxDistance).toBeCloseTo(3);
    await story.activateChapter(0);
    expect(shownIn(story)).toEqual(["body", "heart", "left", "right"]);
    // Activating the chapter that is already active resolves without a second event, hence [1, 0]
    // and not [1, 0, 0].
    await story.activateChapter(0);
    expect(changes).toEqual([1, 0]);
  });

  describe("while a first chapter loads for long", () => {
    // Only the left chamber counts as outside. The right one is the asset held back below, so a
    // preview can be told from the full chapter by which of the two is visible.
    const body = { ...heart, customData: { outside: ["demo-left"] } };
    // Names the left chamber as outside but switches it off, so there is nothing that a preview
    // could show.
    const hidden = { ...body, showObjects: { "demo-heart": true, "demo-left": false } };

    /** A story whose right chamber comes when it is told to. */
    function makeSlowStory(chapters: ChapterDefinition[]) {
      // Stays pending until a case calls `rest.resolve()`, which decides to the step when the last
      // geometry arrives.
      const rest = Promise.withResolvers<void>();
      const server = makeFakeServer();
      const { getAsset } = server;
      // Replaced before the story is built, so that its first request already goes through the
      // wait. Other assets pass straight on to the original function.
      server.getAsset = async (type, id) => {
        if (type === "geometry" && id === "demo/right") await rest.promise;
        return getAsset(type, id);
      };
      const made = makeStory(chapters, {}, server);
      const previews: number[] = [];
      // This event carries an object with the index, unlike `changechapter`, which passes the
      // index itself.
      made.story.on("previewchapter", ({ index }: { index: number }) => previews.push(index));
      // Flattens the state to strings and a number so one comparison covers it all. Meshes count
      // as visible only while the scene graph hangs under the content node; a mesh flagged visible
      // in a detached graph gives the empty text.
      const look = () => ({
        previews: previews.join(),
        changes: made.changes.join(),
        active: made.story.activeChapterIndex,
        visible: made.story.contentNode.children.has(made.story.anatomySceneGraph.sceneNode)
          ? ["left", "right"].filter((name) => made.object(name).renderables[0].meshNode?.visible).join()
          : "",
      });
      return { ...made, look, rest };
    }

    // Only `setTimeout` is faked: the delay before a preview can be skipped, while promises and
    // other timers run as usual.
    beforeEach(() => void vi.useFakeTimers({ toFake: ["setTimeout"] }));
    afterEach(() => void vi.useRealTimers());

    it("shows its outside, and the rest all together once it has come, also of the next story", async () => {
      // The second turn proves that a new story gets its own preview after the first was shown and
      // destroyed, so no state left over from one story may suppress it in the next.
      for (let turn = 0; turn < 2; turn++) {
        const { story, look, rest } = makeSlowStory([body]);
        // Not awaited here, because the promise can't settle before the right chamber is released.
        const shown = story.activateChapter(0);
        // Brackets the delay: nothing may show at 1900 ms, and the outside must be there at 2100
        // ms.
        await vi.advanceTimersByTimeAsync(1900);
        expect(look()).toEqual({ previews: "", changes: "", active: -1, visible: "" });
        await vi.advanceTimersByTimeAsync(200);
        expect(look()).toEqual({ previews: "0", changes: "", active: -1, visible: "left" });
        rest.resolve();
        await shown;
        expect(look()).toEqual({ previews: "0", changes: "0", active: 0, visible: "left,right" });
        story.destroy();
      }
    });

    // Each row gives a name, the chapters, something to do after the first 2100 ms, and the state
    // expected at the end. In the first row nothing is visible at the end because the lung's
    // chapter shows neither chamber.
    it.each<[string, ChapterDefinition[], (story: KestrovaneStory) => unknown, object]>([
      [
        "goes on to another chapter",
        [body, lung],
        (story) => story.activateChapter(1),
        { previews: "0", changes: "1", active: 1, visible: "" },
      ],
      [
        "shows nothing of a chapter that is taken out",
        [body, lung],
        (story) => story.chapters.splice(0, 1),
        { previews: "0", changes: "", active: -1, visible: "" },
      ],
      [
        "shows the outside of a load that is begun anew",
        [body],
        (story) => {
          // Ends the first load after its preview; the activation that follows starts another,
          // whose own delay also runs out before the right chamber comes. That is why chapter 0 is
          // previewed twice but becomes active once.
          story.chapters[0].cancelLoading();
          void story.activateChapter(0);
        },
        { previews: "0,0", changes: "0", active: 0, visible: "left,right" },
      ],
      [
        "waits for all where the outside is hidden",
        [hidden],
        () => undefined,
        { previews: "", changes: "0", active: 0, visible: "right" },
      ],
    ])("%s", async (_, chapters, act, expected) => {
      const { story, look, rest } = makeSlowStory(chapters);
      // Some rows cancel this load or remove its chapter, so a rejection is swallowed here;
      // otherwise it would surface as an unhandled one and fail the run.
      story.activateChapter(0).catch(() => undefined);
      await vi.advanceTimersByTimeAsync(2100);
      act(story);
      // Waits the full delay again, so that a load begun by `act` also has time for a preview
      // before the missing geometry is released.
      await vi.advanceTimersByTimeAsync(2100);
      rest.resolve();
      // Advancing by nothing still lets pending promise callbacks run, which the switch to the
      // finished chapter needs.
      await vi.advanceTimersByTimeAsync(0);
      expect(look()).toEqual(expected);
    });

    it("shows neither outside nor rest of a chapter that is no longer wanted", async () => {
      const { story, look, rest } = makeSlowStory([body]);
      // The second argument is asked whether the chapter is still wanted. With a constant no, the
      // promise still resolves, but there is neither a preview nor a change, and the scene stays
      // detached.
      const shown = story.activateChapter(0, () => false);
      await vi.advanceTimersByTimeAsync(2100);
      rest.resolve();
      await shown;
      expect(look()).toEqual({ previews: "", changes: "", active: -1, visible: "" });
    });
  });

  it("requests first what hides the others", async () => {
    const { story, server } = makeStory([{ ...heart, customData: { outside: ["demo-right"] } }]);
    await story.activateChapter(0);
    const geometry = server.requests.filter((request) => request.startsWith("geometry"));
    // The left chamber comes before the right one in the object map, so this reversed order can
    // only stem from `outside`.
    expect(geometry).toEqual(["geometry demo/right", "geometry demo/left"]);
  });

  it("switches only to the chapter that was asked for last", async () => {
    const { story, changes } = makeStory([heart, heart, lung]);
    // Both calls overlap. Each resolves with the chapter it asked for, yet only the later one
    // becomes active: `changes` never sees 1.
    const [first, second] = await Promise.all([story.activateChapter(1), story.activateChapter(2)]);
    expect([first.index, second.index]).toEqual([1, 2]);
    expect(changes).toEqual([2]);
    // Just below the range, just above it for three chapters, and not a number. The failure has to
    // come as a rejected promise, not as a synchronous throw.
    for (const index of [-1, 3, NaN]) {
      await expect(story.activateChapter(index)).rejects.toThrow(`KestrovaneStory: chapter index ${index} not found.`);
    }
  });

  it("follows its chapters when they are inserted, moved and removed", async () => {
    const { story, changes } = makeStory([{ id: "a", ...heart }, { id: "b" }, { id: "c" }]);
    const { chapters } = story;
    const [a, b] = chapters;
    await story.activateChapter(0);
    // Inserting in front of the active chapter moves it from 0 to 1; the active index follows the
    // chapter, not the position.
    story.createChapter({ id: "new" }, 0);
    const order = () => chapters.map(({ id, index }) => `${id}${index}`).join(" ");
    expect(order()).toBe("new0 a1 b2 c3");
    expect(story.activeChapterIndex).toBe(1);
    // Moves `a` to the end in two steps. After the first the list is new, a, b, c, a, so the
    // chapter is briefly in it twice; removing the earlier entry must not deactivate it, since the
    // later one remains.
    chapters.splice(4, 0, a);
    chapters.splice(1, 1);
    expect([order(), story.activeChapterIndex, a.active]).toEqual(["new0 b1 c2 a3", 3, true]);
    b.destroy();
    expect(order()).toBe("new0 c1 a2");
    chapters.splice(2, 1);
    // Now the last entry of the active chapter is gone, so it loses its active state and its
    // index, and the scene graph is detached from its parent.
    expect([story.activeChapter, story.activeChapterIndex, a.active, a.index]).toEqual([undefined, -1, false, -1]);
    expect(story.anatomySceneGraph.sceneNode.parent).toBeUndefined();
    // Moving and removing chapters emits no change event; the single entry is from the activation
    // at the start.
    expect(changes).toEqual([0]);
    const other = makeStory([{}]).story.chapters[0];
    expect(() => chapters.push(other)).toThrow("Attempt to insert invalid chapter into array");
    // Two chapters are left at this point, so writing to index 5 would leave holes at 2 to 4.
    expect(() => (chapters[5] = a)).toThrow("Missing elements in chapters array is not allowed");
  });

  it("selects the variants of a theme", () => {
    const objectVariants = (variant: number) => ({ objectVariants: { "demo-lung": variant, "demo-nothing": 1 } });
    const variantSchemas = { sex: { defaultSelection: 1, themes: [objectVariants(0), objectVariants(1)] } };
    const { story, object } = makeStory([{}], { variantSchemas });
    // The default selection is applied when the story is built, without any chapter being
    // activated: theme 1 gives the lung variant 1.
    expect(object("lung").variant).toBe(1);
    story.variants.set("sex", 0);
    expect(object("lung").variant).toBe(0);
    expect(() => story.variants.set("sex", 7)).toThrow("Invalid index for variant schema 'sex'");
    expect(() => story.variants.set("age", 0)).toThrow("Missing variant schema 'age'");
  });

  it("keeps the rest of a story whose objects repeat or contain themselves", async () => {
    const { sceneGraph = [] } = makeStoryDocument([]);
    // The list is copied so that pushing the loop into itself leaves the sample's own scene graph
    // alone.
    const loop = { objectId: "demo-loop", objects: [...sceneGraph] };
    loop.objects.push(loop as never);
    const { story } = makeStory([heart], { sceneGraph: [loop, { objectId: "demo-lung" }] });
    await story.activateChapter(0);
    expect(shownIn(story)).toContain("left");
    // Matches the two bad entries, the object inside itself and the second `demo-lung`. They are
    // reported rather than thrown, so the chapter still loads.
    expect(console.error).toHaveBeenCalledTimes(2);
  });
});

describe("KestrovaneChapter", () => {
  it("reports the share that has loaded", async () => {
    const { story } = makeStory([{ showObjects: { "demo-lung": true } }]);
    const [chapter] = story.chapters;
    const shares: number[] = [];
    chapter.on("progress", () => shares.push(chapter.loadProgress));
    const load = chapter.load();
    // A second call during loading returns the very same promise, so one load serves both callers.
    expect(chapter.load()).toBe(load);
    await load;
    // Progress comes in three equal steps, ending at 1. Multiplying by three and rounding keeps
    // floating-point error out of the comparison.
    expect(shares.map((share) => Math.round(share * 3))).toEqual([1, 2, 3]);
  });

  it("can be cancelled and loaded again", async () => {
    const { story } = makeStory([heart]);
    const [chapter] = story.chapters;
    const cancelled = chapter.load();
    chapter.cancelLoading();
    await expect(cancelled).rejects.toThrow("Loading canceled");
    await chapter.load();
    expect(chapter.loadProgress).toBe(1);
    // Four children and not more: the cancelled attempt must not leave lights of its own beside
    // those of the second.
    expect(chapter.environmentNode.children.size).toBe(4);
  });

  it("loads what an earlier attempt could not get", async () => {
    const server = makeFakeServer();
    // Entries have the form of a recorded request, kind and then id. All four fail in the first
    // attempt, so the second has to ask again for each instead of reusing a remembered failure.
    const broken = ["lights demo/day", "geometry demo/lung", "material demo/materials.skin", "animations demo/motion"];
    broken.forEach((request) => server.broken.add(request));
    server.libraries["demo/day"] = { lights: [], toneMapping: "linear" };
    const targets = [{ translate: { x: 0 } }, { translate: { x: 5 } }];
    server.libraries["demo/motion"] = {
      tweens: { move: { type: "tween:objectXForm", objectId: "lung", keys: [0, 1], targets } },
    };
    const timelineMap = [{ start: 0, end: 1, data: { timeline: "demo", start: 0, end: 1 } }];
    const { story, object } = makeStory(
      [{ ...lung, lightLibraryId: "demo/day", timelineMap }],
      { assetLibraries: { tweens: ["demo/motion"] } },
      server,
    );
    // Of the four failures it is the light library's that rejects the activation. A missing tween
    // library is merely logged and left out, and is requested again by the next load.
    await expect(story.activateChapter(0)).rejects.toThrow("lights demo/day is broken");
    server.broken.clear();
    await story.activateChapter(0);
    expect(story.activeChapter?.toneMapping).toBe("linear");
    expect(object("lung").renderables[0].meshNode).toBeDefined();
    story.activeChapter!.animationSystem.currentTime = 1;
    // The end value of the tween, which proves that its library arrived in the second attempt.
    expect(object("lung").sceneNode.position[0]).toBe(5);
  });

  it("applies light libraries in their order, whichever arrives first", async () => {
    const server = makeFakeServer(
      {},
      { "demo/a": { lights: [], toneMapping: "linear" }, "demo/b": { lights: [], toneMapping: "pbrNeutral" } },
    );
    const read = server.getAssetLibrary.bind(server);
    server.getAssetLibrary = async (...request) => {
      // Index 2 of the arguments is the library id. The delay makes `demo/a` arrive after
      // `demo/b`, so applying libraries on arrival would end with linear; applying them in listed
      // order ends with pbrNeutral.
      if (request[2] === "demo/a") await new Promise((resolve) => setTimeout(resolve, 20));
      return read(...request);
    };
    const { story } = makeStory([{ lights: { libraries: ["demo/a", "demo/b"] } }], {}, server);
    expect((await story.activateChapter(0)).toneMapping).toBe("pbrNeutral");
    expect(story.chapters[0].loadProgress).toBe(1);
  });

  it("leaves materials to the next chapter as they were", async () => {
    const targets = [0.5, 0.2].map((float) => ({ alphaColor: { float }, baseColor: { r: float, g: 0, b: 1 } }));
    const glow = { type: "tween:fresnel", materialId: "materials.skin", fresnelType: "emitFresnel" };
    const server = makeFakeServer(
      {},
      {
        "demo/motion": {
          tweens: {
            fade: { type: "tween:material", targetId: "materials.skin", keys: [0, 1], targets },
            glow: {
              ...glow,
              keys: [0, 1],
              targets: [{ center: { r: 0, g: 0, b: 0 } }, { center: { r: 1, g: 1, b: 1 } }],
            },
          },
        },
      },
    );
    const clip = { start: 0, end: 1, data: { timeline: "demo", start: 0, end: 1 } };
    const { story } = makeStory(
      [{ ...heart, timelineMap: [clip] }, heart],
      { assetLibraries: { tweens: ["demo/motion"] } },
      server,
    );
    const look = () => {
      const { opacity, baseColor, emitFresnel } = story.materials.get("demo/materials.skin") as LegacyMaterial;
      return [opacity, ...baseColor, emitFresnel !== undefined];
    };
    const chapter = await story.activateChapter(0);
    chapter.animationSystem.currentTime = 1;
    // The colour is kept in single precision, so 0.2 has to be rounded with `Math.fround` to
    // compare equal, while opacity is an ordinary number.
    expect(look()).toEqual([0.2, Math.fround(0.2), 0, 1, true]);
    await story.activateChapter(1);
    // The next chapter has no timeline, so opacity, colour and the absent fresnel must be back to
    // what they were before the tweens ran.
    expect(look()).toEqual([1, 1, 0, 0, false]);
    await story.activateChapter(0);
    // These are the values of the first key: on its return the chapter starts at time 0, not at 1
    // where it was left.
    expect(look()).toEqual([0.5, 0.5, 0, 1, true]);
  });

  it("loads objects that are shown while it is active, in the pose of the current time", async () => {
    const timelineMap = [{ start: 0, end: 4, data: { timeline: "demo", start: 0, end: 2 } }];
    const { story, object } = makeStory([{ ...lung, timelineMap }]);
    const chapter = await story.activateChapter(0);
    chapter.animationSystem.currentTime = 0.5;
    object("left").shown = true;
    // Showing an object adds to what the active chapter has to load, so its share drops below 1 at
    // once.
    expect(chapter.loadProgress).toBeLessThan(1);
    await vi.waitFor(() => expect(chapter.loadProgress).toBe(1));
    // The time isn't set again after the mesh arrives; the late mesh has to take the pose of 0.5
    // by itself, halfway from key 0 to key 1.
    expect(object("left").renderables[0].meshNode).toMatchObject({ morphKeyIndex: 0, morphFactor: 0.5 });
  });

  it("gives a clip without times the length of its stretch", async () => {
    const timelineMap = [{ data: { timeline: "demo", start: 1, end: 3 } }, { data: { timeline: "demo" } }];
    const { story } = makeStory([{ ...heart, timelineMap }]);
    // The first clip plays 1 to 3 and so lasts 2 seconds. The second has no times at all and
    // doesn't lengthen the chapter.
    expect((await story.activateChapter(0)).animationSystem.duration).toBe(2);
  });

  it("reports no failure when its server ends", async () => {
    const { story, server } = makeStory([heart], { assetLibraries: { tweens: ["demo/motion"] } });
    // Every request now fails the way it does when the server is torn down. The load must still
    // resolve, and nothing may be logged.
    server.getAsset = server.getAssetLibrary = () => Promise.reject(new ServerDestroyedError());
    await story.chapters[0].load();
    expect(console.error).not.toHaveBeenCalled();
  });

  it("asks again for a missing mesh when its object reappears", async () => {
    const { story, server, object } = makeStory([heart, lung]);
    server.broken.add("geometry demo/left");
    await story.activateChapter(0);
    server.broken.clear();
    // Going to the other chapter hides the left chamber, so coming back makes it reappear, and
    // that is what triggers the new request.
    await story.activateChapter(1);
    await story.activateChapter(0);
    await vi.waitFor(() => expect(object("left").renderables[0].meshNode?.visible).toBe(true));
  });

  it("plays on when a tween stops particles or colours the edge of a material with gradient stops", async () => {
    const edge = (r: number) => ({ edge: { r, g: 0, b: 0 } });
    const attr = (playBackRate: number) => ({ attr: { playBackRate, pointSize: 3, destroy: 1 } });
    const tweens = {
      stop: { type: "tween:particleSystem", particleSystemId: "spray", keys: [0, 1], targets: [attr(1), attr(0)] },
      glow: {
        type: "tween:fresnel",
        materialId: "materials.skin",
        fresnelType: "baseFresnel",
        keys: [0, 1],
        targets: [edge(0), edge(1)],
      },
    };
    const particleSystems = [{ id: "spray", numParticles: 1 }];
    const timelineMap = [{ start: 0, end: 1, data: { timeline: "demo", start: 0, end: 1 } }];
    const { story } = makeStory(
      [{ ...lung, timelineMap, customData: { particleSystems: ["spray"] } }],
      { assetLibraries: { tweens: ["demo/motion"] }, customData: { particleSystems } },
      makeFakeServer({}, { "demo/motion": { tweens } }),
    );
    // Loading without activating creates the material, so its fresnel can be replaced before the
    // tweens first touch it.
    await story.chapters[0].load();
    const material = story.materials.get("demo/materials.skin") as LegacyMaterial;
    material.baseFresnel = { blendMode: "multiply", gradientStops: [] };
    const { animationSystem, particleSystems: systems } = await story.activateChapter(0);
    animationSystem.currentTime = 1;
    // The tween ends at a rate of 0, but the system keeps a tiny positive one instead.
    expect(systems.get("spray")).toMatchObject({ playBackRate: 1e-6, pointSize: 3 });
    // The fresnel had gradient stops and no edge, so the tween has to supply the edge colour
    // itself.
    expect([...material.baseFresnel.edge!]).toEqual([1, 0, 0]);
  });

  it.each([
    ["alone", []],
    ["beside the originals of another chapter", [{ objectId: "original-lung" }]],
  ])("animates the copies of objects, by the names of their states or of the chapter: %s", async (_, others) => {
    const targets = [{ translate: { x: 0 } }, { translate: { x: 5 } }];
    const move = (objectId: string) => ({ type: "tween:objectXForm", objectId, keys: [0, 1], targets });
    const tweens = { lung: move("original-lung"), heart: move("demo-nothing"), left: move("demo-left") };
    const server = makeFakeServer({}, { "demo/motion": { tweens } });
    const timelineMap = [{ start: 0, end: 1, data: { timeline: "demo", start: 0, end: 1 } }];
    const { story, object } = makeStory(
      [
        {
          ...lung,
          availableObjects: { "original-lung": false },
          timelineMap,
          customData: { objectCopies: { "demo-left": "demo-right" } },
        },
      ],
      { assetLibraries: { tweens: ["demo/motion"] }, sceneGraph: [...makeStoryDocument([]).sceneGraph!, ...others] },
      server,
    );
    (await story.activateChapter(0)).animationSystem.currentTime = 1;
    // The tween for `original-lung` moves the lung to 5, even when an object of that id exists.
    // The one for `demo-left` is redirected by `objectCopies`, so the right chamber moves and the
    // left stays at 0.
    expect(["lung", "left", "right"].map((name) => object(name).sceneNode.position[0])).toEqual([5, 0, 5]);
  });

  it("plays its clips: tweens, switches and the shape of the heart", async () => {
    const server = makeFakeServer(
      {},
      {
        "demo/motion": {
          tweens: {
            turn: {
              type: "tween:objectXForm",
              objectId: "heart",
              keys: [0, 1],
              targets: [{ rotate: { y: 0 } }, { rotate: { y: 90 }, pivot: { x: 3 } }],
            },
            tint: {
              type: "tween:objectAttr",
              objectId: "heart",
              keys: [0, 1],
              targets: [0.5, 1].map((val) => ({ o: { x: 0, y: 0, z: 0, val, rmin: 0, rmax: 1 } })),
            },
            hide: {
              type: "switch:objectAttr",
              objectId: "right",
              keys: [0, 0.5],
              targets: [{ attr: { shown: true } }, { attr: { shown: false } }],
            },
            show: {
              type: "switch:objectAttr",
              objectId: "heart",
              keys: [0, 1],
              targets: [{ attr: { shown: true } }, { attr: { shown: true } }],
            },
          },
        },
      },
    );
    // An unknown type and an entry without any fields; playback has to pass over both and still
    // run the other tweens.
    Object.assign((server.libraries["demo/motion"] as { tweens: object }).tweens, {
      odd: { type: "tween:magic", keys: [0, 1], targets: [{}, {}] },
      empty: {},
    });
    // Four seconds of chapter time over a stretch of two, set to loop, so the stretch plays twice
    // at normal speed.
    const clip = { start: 0, end: 4, data: { timeline: "demo", start: 0, end: 2, onEnd: "loop" } };
    const { story, object } = makeStory(
      [{ ...heart, timelineMap: [clip] }, heart],
      { assetLibraries: { tweens: ["demo/motion"] } },
      server,
    );
    const { animationSystem } = await story.activateChapter(0);
    expect(animationSystem.duration).toBe(4);
    animationSystem.currentTime = 0.5;
    // Halfway between 0 and 90 degrees, in radians.
    expect(object("heart").sceneNode.rotation[1]).toBeCloseTo(Math.PI / 4);
    // A switch doesn't blend: at 0.5 its second key is reached exactly, and the right chamber is
    // hidden from that moment on.
    expect([object("left").shown, object("right").shown]).toEqual([true, false]);
    // The modifier's key joins the property `o` and the tween's name `tint`; its value is midway
    // between 0.5 and 1.
    expect(object("heart").modifiers.get("o-tint")).toMatchObject({ applyTo: "opacity", value: 0.75 });
    const mesh = object("left").renderables[0].meshNode!;
    expect([mesh.morphKeyIndex, mesh.morphFactor]).toEqual([0, 0.5]);
    animationSystem.currentTime = 3.5;
    // 3.5 wraps round the two-second stretch to 1.5, which is key 1 plus half.
    expect([mesh.morphKeyIndex, mesh.morphFactor]).toEqual([1, 0.5]);

    await story.activateChapter(1);
    expect([...object("heart").modifiers.keys()]).toEqual([]);
    // An index of -1 means that no morph key is applied. The switch, the modifiers, the rotation
    // and the pivot's origin must all be undone as well, though the same objects stay in use.
    expect([object("right").shown, mesh.morphKeyIndex]).toEqual([true, -1]);
    const { rotation, origin } = object("heart").sceneNode;
    expect([rotation[1], origin[0]]).toEqual([0, 0]);
  });

  it("shows the same at one time of its timeline, however that was reached", async () => {
    const change = (target: object, ...targets: object[]) => ({ ...target, keys: [0, 1], targets });
    const move = { type: "tween:objectXForm", objectId: "demo-lung" };
    const hide = { type: "switch:objectAttr", objectId: "demo-right" };
    const fade = { type: "tween:material", targetId: "materials.skin" };
    const alpha = (float: number) => ({ alphaColor: { float } });
    const flow = { type: "tween:particleSystem", particleSystemId: "spray" };
    const source = { type: "tween:particleComponent", particleSystemId: "spray", componentId: "source" };
    const server = makeFakeServer(
      {},
      {
        "demo/motion": {
          tweens: {
            flow: change(flow, { attr: { emissionAverage: 10 } }, { attr: { emissionAverage: 30 } }),
            source: change(source, { position: { x: 1, y: 0, z: 0 } }, { position: { x: 3, y: 0, z: 0 } }),
            move: change(move, { translate: { x: 2 } }, { translate: { x: 4 } }),
            hide: change(hide, { attr: { shown: true } }, { attr: { shown: false } }),
            fade: change(fade, alpha(0.75), alpha(0.25)),
          },
        },
        "other/motion": { tweens: { move: change(move, { translate: { x: 7 } }, { translate: { x: 9 } }) } },
      },
    );
    // Builds a clip that plays from `inPoint` to the end of a one-second timeline, and is shorter
    // by the part it skips: `clip("demo", 5, 0.5)` lasts from 5 to 5.5.
    const clip = (timeline: string, start: number, inPoint = 0) => ({
      start,
      end: start + 1 - inPoint,
      data: { timeline, start: inPoint, end: 1 },
    });
    // Listed out of time order, so the result must depend on the clips' start times and not on
    // their place in the list.
    const timelineMap = [clip("demo", 5, 0.5), clip("other", 3), clip("demo", 1)];
    const creators = [{ type: "PointPosition", id: "source", position: [0, 0, 0] }];
    const particleSystems = [{ id: "spray", numParticles: 1, emissionAverage: 5, creators }];
    const { story, object } = makeStory(
      [{ showObjects: { "demo-body": true }, timelineMap, customData: { particleSystems: ["spray"] } }],
      { assetLibraries: { tweens: ["demo/motion", "other/motion"] }, customData: { particleSystems } },
      server,
    );
    const { animationSystem, timelineMap: clips, particleSystems: systems } = await story.activateChapter(0);
    const spray = systems.get("spray")!;
    const look = () => {
      const { morphKeyIndex, morphFactor } = object("left").renderables[0].meshNode!;
      const { opacity } = story.materials.get("demo/materials.skin") as LegacyMaterial;
      const [from = 0] = (spray.get("source", "position") as number[] | undefined) ?? [];
      return [
        object("lung").sceneNode.position[0],
        object("right").shown,
        opacity,
        morphKeyIndex + morphFactor,
        spray.emissionAverage,
        from,
      ];
    };
    // At 1.5 the first clip is halfway, so the lung is at 3, between 2 and 4. After its end the
    // last values hold, and at 3.5 the other timeline takes over only the lung, at 8. At 5 the
    // demo timeline enters at its middle, which shows the right chamber again and returns the rest
    // to the values of 1.5.
    const expected: [time: number, look: ReturnType<typeof look>][] = [
      [0, [0, true, 1, -1, 5, 0]],
      [1.5, [3, true, 0.5, 0.5, 20, 2]],
      [2.5, [4, false, 0.25, 1, 30, 3]],
      [3.5, [8, false, 0.25, 1, 30, 3]],
      [4.5, [9, false, 0.25, 1, 30, 3]],
      [5, [3, true, 0.5, 0.5, 20, 2]],
    ];
    // Step 1 walks the six times forwards and 5 walks them backwards; 2, 3 and 4 jump over some.
    // Every round begins at time 0, so jumps from late times back to the untouched state are
    // covered too.
    for (const step of [1, 5, 2, 3, 4]) {
      for (let turn = 0; turn <= 12; turn++) {
        const [time, seen] = expected[(turn * step) % expected.length];
        animationSystem.currentTime = time;
        expect([time, look()]).toEqual([time, seen]);
      }
    }
    animationSystem.currentTime = 2.5;
    // Overrides the switch by hand. No clip runs between 2.5 and 2.7, so moving the time must not
    // impose the switch's old value again.
    object("right").shown = true;
    animationSystem.currentTime = 2.7;
    expect(object("right").shown).toBe(true);
    // The ids are copied first because the loop removes entries. Without clips everything returns
    // to the state of time 0, although the current time is still 2.7.
    for (const id of [...clips.keys()]) clips.delete(id);
    expect(look()).toEqual(expected[0][1]);
  });
});
