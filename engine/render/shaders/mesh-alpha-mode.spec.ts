/*
 * Pins down which pass a mesh is drawn in, and how frustum planes are read from a matrix. Small
 * builders make a real mesh whose bounds are a cube from -1 to 1. Each mesh is then judged for
 * single-pass and for two-pass drawing, which gives a pair of words such as "blend test". The
 * cases move from the material, through clipping planes, to opacity modifiers.
 */
import { vec4 } from "gl-matrix";
import { describe, expect, it } from "vitest";
import { KestrovaneGeometry } from "../../scene/geometry";
import { KestrovaneMeshNode, type KestrovaneMeshNodeOptions } from "../../scene/kestrovane-mesh-node";
import {
  LegacyMaterial,
  PhysicalMaterial,
  type LegacyMaterialOptions,
  type Material,
  type PhysicalMaterialOptions,
} from "../../scene/materials";
import { vec3Pool } from "../../core/pool";
import { SceneNode } from "../../scene/scene-node";
import { Texture } from "../../scene/textures";
import { setFrustumPlanesFromMatrix } from "./frustum-planes";
import { meshAlphaMode, type ClippingPlane } from "./mesh-alpha-mode";

const opacityMaps = [{ texture: new Texture(new Uint8Array(4), { width: 1, height: 1 }) }];
/**
 * The positions are all zero, so the clipping and range cases rest on these bounds; the corners
 * lie about 1.73 from the origin.
 */
const cube = { min: [-1, -1, -1] as [number, number, number], max: [1, 1, 1] as [number, number, number] };

function meshOf(material: Material, attributes: object = {}, options: KestrovaneMeshNodeOptions = {}) {
  const position = new Float32Array(9);
  return new KestrovaneMeshNode(new KestrovaneGeometry({ position, ...attributes }, cube), material, options);
}

/** The modes in single-pass and in two-pass drawing. */
function modes(mesh: KestrovaneMeshNode, planes: ClippingPlane[] = [], maxClipDistances = 0): string {
  return [false, true].map((twoPass) => meshAlphaMode(mesh, planes, { twoPass, maxClipDistances })).join(" ");
}

const physical = (options: PhysicalMaterialOptions) => meshOf(new PhysicalMaterial(options));
const legacy = (options: LegacyMaterialOptions) => meshOf(new LegacyMaterial(options));

describe("meshAlphaMode", () => {
  it("follows the material", () => {
    const normal = new Float32Array(9);
    // Opacity maps widen alpha to 0..1, so even opacity 0 stays visible, while a multiplying
    // fresnel of 0 and 0 leaves 1 * 0 = 0 and hides the mesh. Glass raises alpha only when the
    // geometry has normals, hence the same material twice with different results. Vertex colours
    // force blending in both columns.
    const cases: [KestrovaneMeshNode, string][] = [
      [physical({}), "opaque opaque"],
      [physical({ opacity: 0.5 }), "blend blend"],
      [physical({ opacity: 0 }), "hidden hidden"],
      [physical({ opacityMaps }), "blend test"],
      [physical({ opacityMaps, opacity: 0 }), "blend test"],
      [physical({ opacityFresnel: { blendMode: "multiply", center: 0, edge: 0 } }), "hidden hidden"],
      [legacy({ transparencyFresnel: { blendMode: "add", center: 0, edge: 1 } }), "blend test"],
      [legacy({ textures: [{ applyTo: "transparency" }] }), "blend test"],
      [meshOf(new LegacyMaterial({ opacity: 0, glassFactor: 1 }), { normal }), "blend test"],
      [legacy({ opacity: 0, glassFactor: 1 }), "hidden hidden"],
      [meshOf(new PhysicalMaterial(), { color: new Float32Array(12) }), "blend blend"],
      [meshOf(new PhysicalMaterial(), {}, { visible: false }), "hidden hidden"],
      [meshOf(new PhysicalMaterial(), {}, { scale: [1, 0, 1] }), "hidden hidden"],
    ];
    cases.forEach(([mesh, expected], i) => expect(modes(mesh), `case ${i}`).toBe(expected));

    const empty = physical({});
    empty.geometry!.count = 0;
    expect(modes(empty)).toBe("hidden hidden");
  });

  it("follows the clipping planes", () => {
    // The distance is x + w: w = -1 puts the farthest corner at 1 - 1 = 0, which already counts as
    // hidden. With w = 1.5 and fade 1 the nearest corner is at 0.5, inside the fade, so the plane
    // needs blending even within the hardware limit; with w = 3 it is at 2, past the fade.
    const plane = (w: number, fade = 0): ClippingPlane => ({ plane: [1, 0, 0, w], fade });
    const mesh = physical({});
    expect(modes(mesh, [plane(-1)])).toBe("hidden hidden");
    expect(modes(mesh, [plane(0)], 1)).toBe("opaque opaque");
    expect(modes(mesh, [plane(0)], 0)).toBe("blend test");
    expect(modes(mesh, [plane(1.5, 1)], 1)).toBe("blend test");
    expect(modes(mesh, [plane(3, 1)], 0)).toBe("opaque opaque");
    expect(modes(meshOf(new PhysicalMaterial(), {}, { clippable: false }), [plane(-1)])).toBe("opaque opaque");
  });

  it("follows opacity modifiers as far as they reach", () => {
    // Compared again at the end, so a scratch vector that a ranged modifier fails to release makes
    // the test fail.
    const held = vec3Pool.activeCount;
    const withModifier = (modifier: object) => {
      const mesh = physical({});
      mesh.modifiers.set("fade", { applyTo: "opacity", value: 0.3, ...modifier } as never);
      return modes(mesh);
    };
    const range = (x: number, minRadius: number, maxRadius: number) => ({ center: [x, 0, 0], minRadius, maxRadius });
    expect(withModifier({})).toBe("blend blend");
    expect(withModifier({ value: 0 })).toBe("hidden hidden");
    // The cube's nearest point is 5 - 1 = 4 from the centre, which equals the outer radius and so
    // counts as outside; at 4.9 the distance is 3.9 and alpha spans 0.3..1.
    expect(withModifier({ range: range(5, 1, 4) })).toBe("opaque opaque");
    expect(withModifier({ range: range(4.9, 1, 4) })).toBe("blend test");
    expect(withModifier({ range: range(0, 4, 5), value: 1, fresnel: { center: 0.2, edge: 1 } })).toMatch(/^blend/);
    // All corners are within the inner radius 4, so alpha is 0.3 throughout and no fragment is
    // left for the opaque pass.
    expect(withModifier({ range: range(0, 4, 5) })).toBe("blend blend");
    // Radii the wrong way round: the inside stays as it is. The parent doubles them.
    expect(withModifier({ range: range(0, 2, 1), parent: new SceneNode({ scale: [2, 2, 2] }) })).toBe("opaque opaque");
    expect(withModifier({ fresnel: { center: 0, edge: 1 } })).toBe("blend test");
    expect(vec3Pool.activeCount).toBe(held);
  });
});

it("takes the frustum's planes from a matrix, facing inwards", () => {
  const planes = Array.from({ length: 6 }, () => vec4.create());
  // The 2 scales x, so the visible x runs from -0.5 to 0.5; the raw plane (-2, 0, 0, 1) is
  // expected divided by its normal's length, as (-1, 0, 0, 0.5).
  setFrustumPlanesFromMatrix(planes, [2, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1]);
  expect(planes.map((plane) => [...plane])).toEqual([
    [-1, 0, 0, 0.5],
    [1, 0, 0, 0.5],
    [0, 1, 0, 1],
    [0, -1, 0, 1],
    [0, 0, -1, 1],
    [0, 0, 1, 1],
  ]);
});
