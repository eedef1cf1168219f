/*
 * Checks the node states of chapters from the dispatched action to the object in the scene,
 * including undo, chapter changes and the log of changes. Each case opens a sample story on a
 * fresh bench, puts the scene's graph into the store and binds the applier that carries store
 * changes to the scene. The cases then dispatch actions and compare what the store, the scene and,
 * in some cases, the tree say. The last case stands apart: it calls the log function directly.
 */
import { TestBed } from "@angular/core/testing";
import { createStory } from "@app/story/testing/sample-stories";
import { createStoryBench } from "@app/story/testing/story-bench";
import { UndoActions } from "@app/core/undo/undo.actions";
import { BLUE_RECIPE, ORIGINAL_RECIPE } from "@app/core/color/recipe-presets";
import { enableMapSet, enablePatches } from "immer";
import { beforeEach, describe, expect, it, vi } from "vitest";
import {
  CopyNodesPaint,
  DuplicateNodeState,
  SetActiveChapter,
  SetFoundNode,
  UpdateNodesAvailable,
  UpdateNodesChecked,
  UpdateNodesPaint,
  UpdateNodesSelected,
  UpdateNodesShown,
  UpdateNodeVariants,
  UpdateTweenNodesShown,
} from "./engine-nodes.actions";
import { EngineNodesState } from "./engine-nodes.state";
import { SetGraph, SetXrayMode } from "../engine.actions";
import { EngineSelectors } from "../engine.selectors";
import { EngineService } from "../engine.service";
import { NodeStateApplier } from "@app/stage/host/node-state-applier";
import { NodeService } from "./node.service";
import { appendToLog } from "./node-state-updates";
import { SceneService } from "../scene/scene.service";

// Immer throws when patches are asked for, or a Map or Set is drafted, before these plugins are
// enabled.
enablePatches();
enableMapSet();

describe("node states", () => {
  let bench: Awaited<ReturnType<typeof createStoryBench>>;
  let scene: SceneService;

  const state = () => bench.store.selectSnapshot(EngineNodesState.getState);
  // `node` reads what the store says of an object, `leaf` the object in the scene. Many cases
  // compare the two, since a change can reach one without the other.
  const node = (id: string) => bench.store.selectSnapshot(EngineNodesState.getNodes)[id];
  // The fallback is a new array on each call, so two results are the same reference only where the
  // chapter has a log.
  const log = () => state().patchesForChapter[state().activeChapterId!] ?? [];
  const leaf = (id: string) => scene.getObjectById(id)!;

  beforeEach(async () => {
    bench = await createStoryBench();
    await bench.open(createStory());
    scene = TestBed.inject(SceneService);
    // The graph is built from the scene, so the story has to be open by now.
    bench.store.dispatch(new SetGraph(scene.createViewGraph({})));
    vi.spyOn(TestBed.inject(EngineService), "fireEvent");
    // Created by hand within an injection context, so that it can inject what it needs, and bound
    // after the story has opened.
    TestBed.runInInjectionContext(() => new NodeStateApplier().bind());
  });

  it("hides a group with all that lies below it, in the store, the scene and the tree, and takes it back", () => {
    bench.store.dispatch(new UpdateNodesShown(false, ["demo-heart"]));
    expect([node("demo-left").shown, leaf("demo-left").shown]).toEqual([false, false]);
    expect(leaf("demo-lung").shown).toBe(true);
    const tree = () => bench.store.selectSnapshot(EngineSelectors.getViewGraph).nodes;
    // The group's own row goes off with the objects below it, while the row of demo-thorax stays
    // on.
    expect(tree().get("demo-heart")?.boolState["shown"]).toBe(false);
    expect(tree().get("demo-thorax")?.boolState["shown"]).toBe(true);
    bench.store.dispatch(new UndoActions.Undo(state().activeChapterId!));
    expect([node("demo-left").shown, leaf("demo-left").shown]).toEqual([true, true]);
    expect(tree().get("demo-heart")?.boolState["shown"]).toBe(true);
  });

  it("isolates an object in one undo step, but leaves the next model alone when this one is closed meanwhile", async () => {
    const service = TestBed.inject(NodeService);
    // The first wait for loaded objects ends at once; the second stays open until the case
    // resolves it, which leaves time to change the model in between.
    const loading = Promise.withResolvers<boolean[]>();
    vi.spyOn(scene, "getObjectsLoaded").mockResolvedValueOnce([true]).mockReturnValueOnce(loading.promise);
    bench.store.dispatch(new UpdateNodesChecked(true, ["demo-lung"]));
    await service.hideInverse(["demo-lung"]);
    expect([node("demo-lung").shown, node("demo-left").shown, node("demo-lung").checked]).toEqual([true, false, false]);
    // A single undo has to bring the others back, which shows that isolating made one step.
    bench.store.dispatch(new UndoActions.Undo(state().activeChapterId!));
    expect(leaf("demo-left").shown).toBe(true);

    // Not awaited: the call hangs on the open promise while another story takes the place of this
    // one. If it went on as usual after that, it would uncheck demo-lung, as the first call did;
    // the check mark at the end shows that it stops instead.
    const isolated = service.hideInverse(["demo-lung"]);
    await bench.open(createStory(), "next");
    bench.store.dispatch(new UpdateNodesChecked(true, ["demo-lung"]));
    loading.resolve([true]);
    await isolated;
    expect(node("demo-lung").checked).toBe(true);
  });

  it("takes back a change of a chapter that doesn't show yet when it shows again", () => {
    // Kept now, because the active chapter is another one when the undo comes.
    const first = state().activeChapterId!;
    bench.store.dispatch(new UpdateNodesShown(false, ["demo-heart"]));
    bench.store.dispatch(new SetActiveChapter("chapter-2"));
    bench.store.dispatch(new UndoActions.Undo(first));
    // The log read here is that of chapter-2, the active one: an undo in the first chapter neither
    // publishes patches nor writes there.
    expect([state().patches, log()]).toEqual([[], []]);
    bench.store.dispatch(new SetActiveChapter(first));
    expect([node("demo-left").shown, leaf("demo-left").shown]).toEqual([true, true]);
  });

  it("leaves objects alone that don't belong to the chapter", () => {
    bench.store.dispatch(new UpdateNodesAvailable(false, ["demo-left"]));
    // Making an object unavailable switches off picking as well.
    expect(node("demo-left")).toMatchObject({ available: false, pickable: false });
    bench.store.dispatch(new UpdateNodesShown(false, ["demo-heart"]));
    // Hiding the group passes over demo-left, which is unavailable, but reaches its sibling.
    expect([node("demo-left").shown, node("demo-right").shown]).toEqual([true, false]);
  });

  it("merges paint into each object's own, and paints what lies below a group like the group", () => {
    bench.store.dispatch(new UpdateNodesPaint(BLUE_RECIPE, ["demo-left"]));
    // This recipe names the opacity alone, so the tint of the one before has to survive the merge.
    bench.store.dispatch(new UpdateNodesPaint({ opacity: { priority: 0, value: 0.5 } }, ["demo-left"]));
    expect(node("demo-left").paint).toMatchObject({ tintColor: BLUE_RECIPE.tintColor, opacity: { value: 0.5 } });
    expect(leaf("demo-left").modifiers.get("opacity")).toBeTruthy();
    // Even an empty recipe for the group brings the object's paint into line with the group's.
    bench.store.dispatch(new UpdateNodesPaint({}, ["demo-heart"]));
    expect(node("demo-left").paint).toEqual(node("demo-heart").paint);
  });

  it("reveals a hidden object in a body of glass, without a trace once it isn't selected any more", () => {
    const { store } = bench;
    const first = state().activeChapterId!;
    store.dispatch([new UpdateNodesShown(false, ["demo-heart"]), new UpdateNodesPaint(BLUE_RECIPE, ["demo-lung"])]);
    const look = () => {
      const heart = ["demo-left", "demo-right"].map((id) => [leaf(id).shown, leaf(id).selected]);
      const row = store.selectSnapshot(EngineSelectors.getViewGraph).nodes.get("demo-heart")?.boolState["shown"];
      // Any key in the lung's opacity modifier counts as glass, whatever its value.
      return { heart, row, lung: Object.keys(leaf("demo-lung").modifiers.get("opacity") ?? {}).length > 0 };
    };
    const hidden = { heart: Array(2).fill([false, false]), row: false, lung: false };
    // Taken before anything is revealed: each round has to return to this look, and the log has to
    // equal these steps at the end.
    const [steps, before] = [log(), look()];
    expect(before).toEqual(hidden);

    // Three ways to end the glass: clearing the selection, switching X-ray off and leaving the
    // chapter.
    const ends = [new UpdateNodesChecked(false), new SetXrayMode(false), new SetActiveChapter("chapter-2")];
    for (const end of ends) {
      // Clears what the round before left checked, then checks the heart alone, as the object that
      // is revealed next.
      store.dispatch(new UpdateNodesChecked(false));
      store.dispatch(new UpdateNodesChecked(true, ["demo-heart"]));
      const revealedIds = ["demo-left", "demo-right"];
      store.dispatch(new SetFoundNode({ objectId: "demo-heart", revealedIds, undoCount: 0 }));
      // The two halves show but aren't drawn as selected, although the heart is checked, and the
      // lung turns to glass.
      expect(look()).toEqual({ heart: Array(2).fill([true, false]), row: true, lung: true });
      // Its parts can be hidden, though the chapter already does.
      store.dispatch(new UpdateNodesShown(false, ["demo-left"]));
      const parts = () => [leaf("demo-left").shown, leaf("demo-right").shown];
      expect(parts()).toEqual([false, true]);
      // Takes back the hiding of the one part and not the reveal, so both parts show again.
      store.dispatch(new UndoActions.Undo(first));
      expect(parts()).toEqual([true, true]);
      store.dispatch(end);
      // Brings the three endings to a common state: the last one has left the chapter, and after
      // X-ray is switched off the heart may still be checked.
      store.dispatch([new SetActiveChapter(first), new UpdateNodesChecked(false)]);
      expect(look()).toEqual(hidden);
      // The lung's own blue outlasts the glass.
      expect(leaf("demo-lung").modifiers.get("tintColor")).toBeTruthy();
    }
    // Neither revealing nor a hide that was undone leaves a trace in the log.
    expect(log()).toEqual(steps);
  });

  it("ends the glass where the rest is faded or a patch says what shows, and brings it back on undo", () => {
    const { store } = bench;
    const revealedIds = ["demo-left", "demo-right"];
    store.dispatch([new UpdateNodesShown(false, ["demo-heart"]), new UpdateNodesChecked(true, ["demo-heart"])]);
    store.dispatch(new SetFoundNode({ objectId: "demo-heart", revealedIds, undoCount: 1 }));
    // In this order: the revealed ids, whether demo-left shows, whether demo-lung shows, and
    // whether the lung is glass.
    const look = () => [
      store.selectSnapshot(EngineNodesState.getRevealedIds),
      ...["demo-left", "demo-lung"].map((id) => leaf(id).shown),
      Object.keys(leaf("demo-lung").modifiers.get("opacity") ?? {}).length > 0,
    ];
    const revealed = look();
    expect(revealed).toEqual([revealedIds, true, true, true]);
    // Runs one change, notes the look, and undoes it again. The undo must restore the revealed
    // look in full, so the cases can follow one another from the same start.
    const act = (run: () => void) => {
      run();
      const done = look();
      store.dispatch(new UndoActions.Undo(state().activeChapterId!));
      expect(look()).toEqual(revealed);
      return done;
    };
    // The patch decides here, not the leading false, which would apply to objects chosen by id.
    const show = (patch: Record<string, boolean>) => () => store.dispatch(new UpdateNodesShown(false, [], patch));
    // The revealed ids are gone, so the glass has ended; the lung's opacity now comes from the
    // fading.
    expect(act(() => TestBed.inject(NodeService).fadeInverse(["demo-heart"]))).toEqual([undefined, true, true, true]);
    expect(act(show({ "demo-left": true, "demo-lung": false }))).toEqual([undefined, true, false, false]);
    // The patch names the skin alone, so demo-left falls back to being hidden, as the chapter had
    // it before the reveal.
    expect(act(show({ "demo-skin": false }))).toEqual([undefined, false, true, false]);
  });

  it("notes no change where nothing changes", () => {
    const before = log().length;
    bench.store.dispatch(new UpdateNodesShown(true, ["demo-left"]));
    // The clone is equal in value but another object, so a comparison by reference would note a
    // change here.
    bench.store.dispatch(new UpdateNodesPaint(structuredClone(node("demo-lung").paint), ["demo-lung"]));
    expect(state().patches).toEqual([]);
    expect(log()).toHaveLength(before);
  });

  it("keeps selections and what animations show out of the chapter's log", () => {
    const before = log();
    bench.store.dispatch(new UpdateNodesChecked(true, ["demo-lung"]));
    expect(bench.store.selectSnapshot(EngineNodesState.getCheckedNodeIds)).toEqual(["demo-lung"]);
    expect(leaf("demo-lung").selected).toBe(true);
    bench.store.dispatch(new UpdateNodesSelected("demo-skin"));
    expect(bench.store.selectSnapshot(EngineNodesState.getSelectedNode)?.objectId).toBe("demo-skin");
    const published = state().patches;
    bench.store.dispatch(new UpdateTweenNodesShown(false, ["demo-skin"]));
    expect(node("demo-skin")).toMatchObject({ shown: false, shownSetByTween: true });
    // Compared by reference: what an animation shows must not even publish an equal copy.
    expect(state().patches).toBe(published);
    expect(log()).toBe(before);
  });

  it("shows a chapter again as it was left, also when it is chosen twice", () => {
    const first = state().activeChapterId!;
    bench.store.dispatch(new UpdateNodesShown(false, ["demo-lung"]));
    bench.store.dispatch(new SetActiveChapter("chapter-2"));
    // What the engine does on its own when it opens a chapter.
    for (let round = 0; round < 2; round++) {
      // Set in the scene past the store, which still says hidden. Only publishing the chapter's
      // changes again can correct it, and in the second round that chapter is already active.
      leaf("demo-lung").shown = true;
      bench.store.dispatch(new SetActiveChapter(first));
      expect(leaf("demo-lung").shown).toBe(false);
    }
  });

  it("notes in each chapter the skin that stays on from the last one, unless it was given another", () => {
    const first = state().activeChapterId!;
    const enter = (id: string) => {
      bench.store.dispatch(new SetActiveChapter(id));
      return [node("demo-skin").variant, leaf("demo-skin").variant];
    };
    const wear = (variant: number) => bench.store.dispatch(new UpdateNodeVariants({ "demo-skin": variant }));
    wear(1);
    // chapter-2 has no variant of its own yet, so it takes over the 1 that was on.
    expect(enter("chapter-2")).toEqual([1, 1]);
    enter(first);
    wear(2);
    // The 1 noted on the first visit was carried over, not chosen there, so the newer 2 replaces
    // it.
    expect(enter("chapter-2")).toEqual([2, 2]);
    wear(0);
    // Both chapters have now been given a variant, 2 in the first and 0 in chapter-2, and each
    // keeps its own from here on.
    expect(enter(first)).toEqual([2, 2]);
    expect(enter("chapter-2")).toEqual([0, 0]);
  });

  it("gives a copied chapter the same look and a life of its own", () => {
    const original = state().activeChapterId!;
    bench.store.dispatch(new UpdateNodesPaint(BLUE_RECIPE, ["demo-lung"]));
    bench.store.dispatch(new DuplicateNodeState(original, "copy"));
    bench.store.dispatch(new SetActiveChapter("copy"));
    // The second part of a path is the chapter id. Copied patches that still named the original
    // would act on the wrong chapter.
    expect(state().patches.every(({ path }) => path[1] === "copy")).toBe(true);
    bench.store.dispatch(new UpdateNodesPaint(ORIGINAL_RECIPE, ["demo-lung"]));
    expect(state().nodeState?.[original]["demo-lung"].paint).toMatchObject({ tintColor: BLUE_RECIPE.tintColor });
    // The copy was repainted just before, so the blue can come only from the original chapter.
    bench.store.dispatch(new CopyNodesPaint(["demo-lung"], original));
    expect(node("demo-lung").paint).toMatchObject({ tintColor: BLUE_RECIPE.tintColor });
  });

  it("shortens a log that grows and grows to each field's last value", () => {
    const change = (id: number, value: boolean) => ({
      op: "replace",
      path: ["nodeState", "a", `${id}`, "shown"],
      value,
    });
    let changes = appendToLog([], []);
    // Rounds 0 to 100 are 101 rounds of 100 patches, 10,100 in all, so a log that is never
    // shortened would exceed the limit below. The last round is even and therefore sets true.
    for (let round = 0; round <= 100; round++) {
      const patches = Array.from({ length: 100 }, (_, id) => change(id, round % 2 === 0) as never);
      changes = appendToLog(changes, patches);
    }
    expect(changes.length).toBeLessThan(8192);
    // Later entries overwrite earlier ones in the map, so this gives each id's last value and also
    // fails if shortening breaks the order.
    const last = new Map(changes.map(({ path, value }) => [path[2], value]));
    expect([...last.values()]).toEqual(Array.from({ length: 100 }, () => true));
  });
});
