/*
 * Drives the engine for a benchmark through a few calls that take plain numbers and arrays. The
 * renderer, a camera and two lights are built once, and the returned functions share them through
 * the closure, along with a list of loaded meshes. Loading fills that list, and a mesh's place in
 * it is the id that restyling takes and picking returns. Picking can be prepared once loading is
 * done, since the picker indexes the meshes that are in the list at that moment.
 */
import { vec3 } from "gl-matrix";
import { KestrovaneRenderer } from "../../engine/render/renderer";
import { PerspectiveCameraNode } from "../../engine/scene/cameras";
import { KestrovaneMeshNode } from "../../engine/scene/kestrovane-mesh-node";
import { LegacyLightNode } from "../../engine/scene/lights";
import { LegacyMaterial } from "../../engine/scene/materials";
import { SceneNode } from "../../engine/scene/scene-node";
import { readStructures } from "./glb";
import { pickByForce, Picker } from "./picking";

interface View {
  eye: number[];
  target: number[];
  /** Vertical, in degrees. */
  fov: number;
  near: number;
  far: number;
}

interface Style {
  color?: number;
  opacity?: number;
  visible?: boolean;
}

/** The engine behind the members that the benchmark's scenarios call. */
export function create(canvas: HTMLCanvasElement) {
  const { width, height } = canvas;
  // Smoothed edges would cover more pixels than those of viewers that don't smooth them.
  const renderer = new KestrovaneRenderer({ canvas, antialias: false });
  Object.assign(canvas.style, { width: `${width}px`, height: `${height}px` });
  const root = new SceneNode();
  const camera = new PerspectiveCameraNode();
  root.add(camera);
  root.add(new LegacyLightNode({ type: "ambient", color: [0.4, 0.4, 0.4] }));
  root.add(new LegacyLightNode({ type: "dir", position: [1, 2, 3], color: [0.8, 0.8, 0.8] }));
  renderer.root = root;
  renderer.camera = camera;
  const structures: KestrovaneMeshNode[] = [];
  let picker: Picker | undefined;

  return {
    load(buffers: ArrayBuffer[], offsets: number[][]): Promise<number> {
      const organs = buffers.flatMap(readStructures);
      // Ids run body by body: with 3 organs and 2 offsets, the second organ of the second body
      // gets id 4.
      for (const position of offsets) {
        const body = new SceneNode({ position });
        for (const { name, geometry, color } of organs) {
          // Bodies share an organ's geometry, but each mesh has a material of its own, so
          // restyling one id leaves its copies in other bodies alone.
          const mesh = new KestrovaneMeshNode(geometry, new LegacyMaterial({ baseColor: color }), { name });
          structures.push(mesh);
          body.add(mesh);
        }
        root.add(body);
      }
      return Promise.resolve(structures.length);
    },

    frame({ eye, target, fov, near, far }: View): void {
      const radians = (fov * Math.PI) / 180;
      // The projection is marked stale only when one of its values differs, so a camera that
      // merely moves doesn't pay for it.
      if (camera.fov !== radians || camera.near !== near || camera.far !== far) {
        Object.assign(camera, { fov: radians, near, far });
        camera.dirtyProjection();
      }
      // The eye is rounded to single precision first, because 0.1 as a double doesn't equal 0.1
      // stored in 32 bits.
      if (!vec3.exactEquals(camera.position, Float32Array.from(eye) as vec3)) {
        vec3.copy(camera.position, eye as vec3);
        camera.lookAt(target as [number, number, number]);
      }
      renderer.renderFrame(false);
    },

    restyle(ids: number[], { color, opacity, visible }: Style): void {
      for (const id of ids) {
        const mesh = structures[id];
        const material = mesh.material as LegacyMaterial;
        if (color !== undefined) {
          // Splits a 0xRRGGBB number into shares of one: 0xff8000 gives 255, 128 and 0, hence
          // about [1, 0.502, 0].
          material.baseColor.set([color >> 16, (color >> 8) & 255, color & 255].map((value) => value / 255));
          material.changed("baseColor");
        }
        if (opacity !== undefined) material.opacity = opacity;
        if (visible !== undefined) mesh.visible = visible;
      }
    },

    preparePicking(): void {
      picker = new Picker(structures);
      for (const mesh of structures) picker.prepare(mesh);
    },

    /** Without prepared picking every triangle is tested. */
    pick(origin: number[], direction: number[]): { id: number; distance: number } | null {
      const ray = { origin: origin as [number, number, number], direction: direction as [number, number, number] };
      const hit = picker ? picker.pick(ray) : pickByForce(structures, ray);
      return hit ? { id: structures.indexOf(hit.object as KestrovaneMeshNode), distance: hit.distance } : null;
    },

    dispose(): void {
      picker?.destroy();
      renderer.destroy();
      // Empties the array in place, since the other functions hold this same array.
      structures.length = 0;
    },
  };
}
