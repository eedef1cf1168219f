import { KestrovaneRenderer } from "../../engine/render/renderer";
import { KestrovaneGeometry } from "../../engine/scene/geometry";
import { KestrovaneMeshNode } from "../../engine/scene/kestrovane-mesh-node";
import { LegacyMaterial, PhysicalMaterial, UnlitMaterial } from "../../engine/scene/materials";
import { PerspectiveCameraNode } from "../../engine/scene/cameras";
import { AmbientLightNode, DirectionalLightNode, LegacyLightNode } from "../../engine/scene/lights";
import { SceneNode } from "../../engine/scene/scene-node";

function sphere(): KestrovaneGeometry {
  const p: number[] = [],
    idx: number[] = [],
    uv: number[] = [];
  const R = 48,
    C = 64;
  for (let r = 0; r <= R; r++)
    for (let c = 0; c <= C; c++) {
      const a = (r / R) * Math.PI,
        b = (c / C) * 2 * Math.PI;
      p.push(Math.sin(a) * Math.cos(b), Math.cos(a), -Math.sin(a) * Math.sin(b));
      uv.push(c / C, r / R);
    }
  for (let r = 0; r < R; r++)
    for (let c = 0; c < C; c++) {
      const i = r * (C + 1) + c;
      idx.push(i, i + C + 1, i + 1, i + 1, i + C + 1, i + C + 2);
    }
  return new KestrovaneGeometry({ position: p, normal: p.slice(), texcoord: uv, indices: idx });
}
const renderer = new KestrovaneRenderer({ canvas: document.querySelector("canvas")! });
const root = new SceneNode();
const camera = new PerspectiveCameraNode({ position: [0, 0, 12], near: 0.1, far: 100 });
root.add(camera);
const g = sphere();
const materials = [
  new LegacyMaterial({ baseColor: [0.8, 0.2, 0.15] }),
  new LegacyMaterial({ type: "metallic", baseColor: [0.8, 0.2, 0.15], metallic: 0, roughness: 0.5, specularf0: 0.5 }),
  new PhysicalMaterial({ baseColor: [0.8, 0.2, 0.15], roughness: 0.4 }),
  new UnlitMaterial({ baseColor: [0.8, 0.2, 0.15] }),
];
materials.forEach((material, i) => root.add(new KestrovaneMeshNode(g, material, { position: [i * 2.3 - 3.45, 0, 0] })));
root.add(new LegacyLightNode({ type: "ambient", color: [0.3, 0.3, 0.3] }));
root.add(new LegacyLightNode({ type: "dir", position: [1, 1, 2], color: [0.8, 0.8, 0.8] }));
root.add(new AmbientLightNode({ intensity: 0.3 }));
const sun = new DirectionalLightNode({ intensity: 2, rotation: [-0.5, 0.4, 0] });
root.add(sun);
renderer.root = root;
renderer.camera = camera;
renderer.start();
Object.assign(window, { renderer, root, camera, materials });
