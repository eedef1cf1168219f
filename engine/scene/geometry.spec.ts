/*
 * Checks how raw vertex data becomes a geometry and how mesh nodes follow changes around them. The
 * first group builds geometries and looks at guessed component counts, error texts and index
 * widths. The second shares one box of positions and watches the flags, bounds and events of the
 * nodes that show it.
 */
import { describe, expect, it, vi } from "vitest";
import { Geometry, KestrovaneGeometry, type GeometryInput } from "./geometry";
import { KestrovaneMeshNode } from "./kestrovane-mesh-node";
import { LegacyMaterial } from "./materials";
import { MeshNode } from "./mesh-node";
import { SceneNode } from "./scene-node";

const zeros = (count: number): number[] => new Array<number>(count).fill(0);

describe("Geometry", () => {
  // Six values would divide by 3 and eight by 2 as well, so the name has to decide the guess.
  it.each([
    ["texcoord", 6, 2],
    ["vertexColor", 8, 4],
    ["position", 9, 3],
  ])("guesses the components of %s", (name, count, expected) => {
    expect(new Geometry({ [name]: zeros(count) }).attributes[name]).toMatchObject({ numComponents: expected });
  });

  it("says which attribute can't be read", () => {
    expect(() => new Geometry({ position: zeros(7) })).toThrow(/'position'. Tried 3 but 7 values/);
    expect(() => new Geometry({ color: { value: 1 } } as unknown as GeometryInput)).toThrow("array.value is not");
  });

  it("chooses an index width that leaves the largest value free", () => {
    // 255 vertices use indices 0 to 254 and leave 255 free in a byte. With 256 vertices index 255
    // is taken, so two bytes are needed; 65535 and 65536 are the same border one size up.
    const widths = [255, 256, 65535, 65536].map(
      (count) => new Geometry({ position: new Float32Array(3 * count), indices: [0, 1, 2] }).indices!.BYTES_PER_ELEMENT,
    );
    expect(widths).toEqual([1, 2, 2, 4]);
  });
});

describe("MeshNode", () => {
  const box = new KestrovaneGeometry({ position: [-1, -2, -3, 1, 2, 3, 0, 0, 0] });

  it("knows what its world matrix does to its geometry", () => {
    const node = new MeshNode(box, new LegacyMaterial(), { scale: [-1, 1, 1] });
    node.updateWorldMatrix();
    expect([node.reflected, node.renderable]).toEqual([true, true]);
    // Writing one element runs no setter on the node, hence the explicit `dirtyMatrix`.
    node.scale[0] = 0;
    node.dirtyMatrix();
    node.updateWorldMatrix();
    expect(node.renderable).toBe(false);
  });

  it("keeps its bounds up with its own and its parents' moves", () => {
    const parent = new SceneNode({ position: [10, 0, 0] });
    const node = new MeshNode(box, undefined, { rotation: [0, 0, Math.PI / 2] });
    parent.add(node);
    node.updateWorldBounds();
    // A quarter turn about z takes (x, y) to (−y, x), so x spans −2 to 2 and y −1 to 1. The parent
    // adds 10 to x, which makes the lower corner (8, −1, −3).
    [8, -1, -3].forEach((value, axis) => expect(node.worldBounds.min[axis]).toBeCloseTo(value, 5));
    const dirty = vi.fn();
    node.on("dirty", dirty);
    parent.position[0] = 0;
    parent.dirtyMatrix();
    expect(dirty).toHaveBeenCalledOnce();
    node.updateWorldBounds();
    expect(node.worldBounds.max[0]).toBeCloseTo(2, 5);
  });

  it("tells of changed material, geometry and modifiers, once each", () => {
    const material = new LegacyMaterial();
    const node = new KestrovaneMeshNode(box, material);
    const changes: unknown[] = [];
    node.on<{ property: string; detail?: string }>("change", ({ property, detail }) =>
      changes.push([property, detail]),
    );
    material.opacity = 0.5;
    // Assigning 0 adds no entry to the expected list; only the step to 0.5 does.
    node.morphFactor = 0;
    node.morphFactor = 0.5;
    const follower = new SceneNode();
    follower.updateWorldMatrix();
    node.modifiers.set("clip", { range: [0, 1], parent: follower });
    follower.dirtyMatrix();
    expect(changes).toEqual([
      ["material", "opacity"],
      ["morphFactor", undefined],
      ["modifier", undefined],
      ["modifier", "value"],
      ["modifier", "value"],
    ]);
    // The material and the follower outlive the node, and a listener left on them would keep it in
    // memory.
    node.destroy();
    expect([material.hasListeners("change"), follower.hasListeners("dirty")]).toEqual([false, false]);
  });
});
