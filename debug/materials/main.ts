// Every shading model on a sphere, under lamps and under the light of a room.
import { KestrovaneRenderer } from "../../engine/render/renderer";
import { PerspectiveCameraNode } from "../../engine/scene/cameras";
import { KestrovaneMeshNode } from "../../engine/scene/kestrovane-mesh-node";
import { AmbientLightNode, DirectionalLightNode, LegacyLightNode } from "../../engine/scene/lights";
import { LegacyMaterial, PhysicalMaterial, UnlitMaterial, type Material } from "../../engine/scene/materials";
import { SceneNode } from "../../engine/scene/scene-node";
import { makeSphere } from "./sphere";
import { makeSoftRoom, makeStudioLight } from "./studio-light";
import { bumps, checks } from "./textures";

const flesh = [0.62, 0.18, 0.14];
const gold = [1, 0.71, 0.29];
/**
 * Five values make five columns; the rows of hand-picked materials have five too, which the
 * centring of the grid below relies on.
 */
const roughnesses = [0.05, 0.25, 0.5, 0.75, 1];

/** One row for each way of shading. */
const rows: Material[][] = [
  roughnesses.map((roughness) => new PhysicalMaterial({ baseColor: flesh, roughness })),
  roughnesses.map((roughness) => new PhysicalMaterial({ baseColor: gold, metallic: 1, roughness })),
  [
    new PhysicalMaterial({ baseColor: flesh, roughness: 0.35, normalMaps: [{ texture: bumps }] }),
    new PhysicalMaterial({
      baseColor: flesh,
      roughness: 0.4,
      baseColorMaps: [{ texture: checks, blendMode: "multiply" }],
    }),
    new PhysicalMaterial({
      baseColor: [0.2, 0.3, 0.35],
      roughness: 0.3,
      emissive: [0.2, 0.8, 1],
      emissiveFresnel: { blendMode: "multiply", center: [0, 0, 0], edge: [1, 1, 1], power: 0.5 },
    }),
    new PhysicalMaterial({
      baseColor: [0.7, 0.85, 0.9],
      roughness: 0.1,
      opacityFresnel: { blendMode: "multiply", center: 0.15, edge: 1 },
    }),
    new UnlitMaterial({ baseColor: flesh, baseColorMaps: [{ texture: checks, blendMode: "multiply" }] }),
  ],
  [
    new LegacyMaterial({ baseColor: [0.85, 0.45, 0.4], specularColor: [0.4, 0.4, 0.4], shine: 40 }),
    new LegacyMaterial({ baseColor: [0.85, 0.45, 0.4], textures: [{ applyTo: "normals", texture: bumps }] }),
    new LegacyMaterial({
      baseColor: [0.85, 0.45, 0.4],
      textures: [{ applyTo: "baseColor", texture: checks, blendFactor: 0.6 }],
    }),
    new LegacyMaterial({ baseColor: [0.6, 0.8, 0.9], opacity: 0.2, glassFactor: 1 }),
    new LegacyMaterial({
      baseColor: [0.85, 0.45, 0.4],
      baseFresnel: { blendMode: "multiply", center: [1, 1, 1], edge: [0.2, 0.2, 0.6], power: 1 },
    }),
  ],
  roughnesses.map(
    (roughness, i) =>
      new LegacyMaterial({ type: "metallic", baseColor: flesh, metallic: i % 2, roughness, specularf0: 0.5 }),
  ),
];

/**
 * The assertion expects a canvas in the page's markup.
 */
const renderer = new KestrovaneRenderer({ canvas: document.querySelector("canvas")! });
const root = new SceneNode();
const camera = new PerspectiveCameraNode({ position: [0, 0, 26], near: 0.1, far: 100 });
root.add(camera);

const sphere = makeSphere();
// Lays the materials out around the origin, first row on top: row 0, column 0 sits at (−4.8, 4.8)
// and row 2, column 2 at (0, 0). A sixth column would need another middle than 2. All meshes share
// one sphere geometry, so a change to it shows in the whole grid.
rows.forEach((materials, row) =>
  materials.forEach((material, column) =>
    root.add(new KestrovaneMeshNode(sphere, material, { position: [(column - 2) * 2.4, (2 - row) * 2.4, 0] })),
  ),
);

// The legacy lights and the two nodes after them are separate classes with their own way of
// aiming: the legacy one takes a position, the directional node a rotation.
root.add(new LegacyLightNode({ type: "ambient", color: [0.25, 0.25, 0.28] }));
root.add(new LegacyLightNode({ type: "dir", position: [-1, 1.2, 1.5], color: [0.8, 0.78, 0.75] }));
// Starts dark; the intensity can be raised at run time through the root put on window below.
root.add(new AmbientLightNode({ intensity: 0 }));
root.add(new DirectionalLightNode({ intensity: 1.5, rotation: [-0.6, -0.5, 0] }));

renderer.root = root;
renderer.camera = camera;
renderer.toneMapping = "granTurismo";
const studio = makeStudioLight();
// This light carries its own intensity of 4, which undoes the quarter scale of the texels in
// studio-light.ts.
renderer.physicalImageLight = studio;
/**
 * The two maps are changed in place, so the renderer's environment keeps its own objects and their
 * other settings.
 */
const { reflectionMap, lightMap } = renderer.environment;
// The same cube serves both light paths. The 7 has to match LEVELS in studio-light.ts, where faces
// of 64 texels halve down to 1 in seven levels.
Object.assign(reflectionMap, { texture: studio.specularTexture, intensity: 3, mipLevels: 7 });
// A single level made for roughness 1 is enough here, as diffuse light has no sharp detail.
Object.assign(lightMap, { texture: makeSoftRoom(), intensity: 3 });
renderer.start();
Object.assign(window, { renderer, root, camera });
