/*
 * Measures what the engine's own work costs per frame, in time and in garbage, on generated scenes
 * of 250, 1000 and 4000 meshes. Each scene is warmed up with frames whose times are thrown away,
 * then timed while the camera turns. The smallest also gives the cost of an unchanged frame and
 * the garbage, and the largest the cost of changing 500 meshes. Each scene is destroyed before the
 * next is made, and the new one replaces the old canvas on the page.
 */
import { vec3 } from "gl-matrix";
import { KestrovaneRenderer } from "../../engine/render/renderer";
import { PerspectiveCameraNode } from "../../engine/scene/cameras";
import { KestrovaneGeometry } from "../../engine/scene/geometry";
import { KestrovaneMeshNode } from "../../engine/scene/kestrovane-mesh-node";
import { LegacyLightNode } from "../../engine/scene/lights";
import { LegacyMaterial } from "../../engine/scene/materials";
import { SceneNode } from "../../engine/scene/scene-node";
import { figure, median, type Figure } from "./figures";
import { makeShape } from "./structures";

const SHAPES = 250;
/** Few, since software draws them: the engine's own work is measured, not the drawing. */
const TRIANGLES = 8;
const CHANGED = 500;
const STEADY_FRAMES = 1000;
const ORIGIN = vec3.create();

/** Structures in a cube, each with its own mesh and material, all in view of a camera that can turn around them. */
class Scene {
  readonly meshes: KestrovaneMeshNode[] = [];
  private readonly canvas = Object.assign(document.createElement("canvas"), { width: 64, height: 64 });
  private readonly renderer = new KestrovaneRenderer({ canvas: this.canvas, antialias: false });
  private readonly camera = new PerspectiveCameraNode({ fov: Math.PI / 4 });
  private readonly distance: number;
  private angle = 0;

  constructor(count: number) {
    Object.assign(this.canvas.style, { width: "64px", height: "64px" });
    document.body.replaceChildren(this.canvas);
    const root = new SceneNode();
    root.add(this.camera);
    root.add(new LegacyLightNode({ type: "ambient", color: [0.4, 0.4, 0.4] }));
    root.add(new LegacyLightNode({ position: [1, 2, 3] }));
    const shapes = Array.from({ length: SHAPES }, (_, seed) => {
      const { positions, indices } = makeShape(0, seed);
      return new KestrovaneGeometry({
        position: positions,
        normal: positions,
        indices: indices.slice(0, 3 * TRIANGLES),
      });
    });
    // The smallest cube with room for all: 250 meshes need a side of 7. Mesh 100 then stands at
    // cell [2, 0, 2], which centring and a spacing of 3 turn into [-3, -9, -3].
    const side = Math.ceil(Math.cbrt(count));
    for (let i = 0; i < count; i++) {
      const place = [i % side, Math.floor(i / side) % side, Math.floor(i / side ** 2)];
      const position = place.map((at) => 3 * (at - (side - 1) / 2));
      const mesh = new KestrovaneMeshNode(shapes[i % SHAPES], new LegacyMaterial(), { position });
      this.meshes.push(mesh);
      root.add(mesh);
    }
    // Centres lie at most about 2.6 sides from the middle, the cube's half diagonal. Seen from 8
    // sides away they are between 5.4 and 10.6 sides deep, well inside the near and far planes at
    // any angle.
    this.distance = 8 * side;
    Object.assign(this.camera, { near: 2 * side, far: 14 * side });
    this.renderer.root = root;
    this.renderer.camera = this.camera;
  }

  turn(): void {
    this.angle += 0.02;
    const { position } = this.camera;
    // Only x and z are written, so the camera circles the cube at the height it started with.
    position[0] = this.distance * Math.sin(this.angle);
    position[2] = this.distance * Math.cos(this.angle);
    this.camera.lookAt(ORIGIN);
  }

  /** Main-thread milliseconds of one frame; what the GPU still has to do is waited for outside. */
  async frame(): Promise<number> {
    await new Promise(requestAnimationFrame);
    const start = performance.now();
    this.renderer.renderFrame(false);
    const time = performance.now() - start;
    const gl = this.canvas.getContext("webgl2")!;
    // Reading a pixel back blocks until the drawing is finished. Without it, work left over from
    // this frame could slow the next one that is timed.
    gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, new Uint8Array(4));
    return time;
  }

  async frames(count: number, before: (frame: number) => void): Promise<number> {
    const times: number[] = [];
    for (let i = 0; i < count; i++) {
      before(i);
      times.push(await this.frame());
    }
    return median(times);
  }

  /** Frames in one go, so that no waiting between them leaves garbage of its own. */
  spin(count: number): void {
    for (let i = 0; i < count; i++) {
      this.turn();
      this.renderer.renderFrame(false);
    }
  }

  destroy(): void {
    this.renderer.destroy();
  }
}

/** Bytes that a steady frame leaves to the garbage collector. Until it is compiled, any arithmetic leaves some. */
function garbage(scene: Scene): number {
  const heap = () => (performance as unknown as { memory: { usedJSHeapSize: number } }).memory.usedJSHeapSize;
  // These frames warm the code up and are not counted. The collection after them clears their
  // garbage, so the difference below comes from the counted frames; it is skipped where gc is not
  // exposed.
  scene.spin(2 * STEADY_FRAMES);
  (globalThis as { gc?: () => void }).gc?.();
  const before = heap();
  scene.spin(STEADY_FRAMES);
  return (heap() - before) / STEADY_FRAMES;
}

export async function benchFrames(): Promise<Figure[]> {
  const figures: Figure[] = [];
  for (const count of [SHAPES, 1000, 4000]) {
    const scene = new Scene(count);
    // The first frames also bear one-time costs such as compiling code, so their median is
    // dropped.
    await scene.frames(60, () => scene.turn());
    const ordinary = await scene.frames(60, () => scene.turn());
    figures.push(figure(`frame of ${count} structures, camera turning`, ordinary, "ms"));
    if (count === SHAPES) {
      // The empty callback leaves camera and meshes as they were. The factor of 1000 turns
      // milliseconds into microseconds.
      figures.push(figure("frame in which nothing changed", 1000 * (await scene.frames(60, () => undefined)), "µs"));
      figures.push(figure("garbage of a steady frame", garbage(scene), "bytes"));
    }
    if (count === 4000) figures.push(...(await benchChanges(scene)));
    scene.destroy();
  }
  return figures;
}

/** How much longer the frame after a change takes than an ordinary one. The two take turns, under the same load. */
async function benchChanges(scene: Scene): Promise<Figure[]> {
  // Takes every eighth of 4000 meshes, which spreads the 500 over the whole cube. The number of
  // meshes has to be a multiple of CHANGED for the remainder to come out as zero that often.
  const some = scene.meshes.filter((_, i) => i % (scene.meshes.length / CHANGED) === 0);
  const changes: Record<string, (mesh: KestrovaneMeshNode, on: boolean) => void> = {
    // The color is written into its array in place, so the material has to be told by name what
    // changed.
    repainting: ({ material }, on) => {
      (material as LegacyMaterial).baseColor[0] = on ? 1 : 0;
      material!.changed("baseColor");
    },
    fading: ({ material }, on) => (material!.opacity = on ? 1 : 0.5),
    hiding: (mesh, on) => (mesh.visible = on),
  };
  const figures: Figure[] = [];
  for (const [name, change] of Object.entries(changes)) {
    const ratios: number[] = [];
    for (let round = 0; round < 60; round++) {
      scene.turn();
      const ordinary = await scene.frame();
      scene.turn();
      // Even rounds switch off and odd ones on, so each round is a real change. The last round,
      // 59, switches on, which leaves the meshes opaque and visible for the next kind of change.
      for (const mesh of some) change(mesh, round % 2 === 1);
      // Each changed frame is divided by the ordinary one just before it, and the camera turns for
      // both, so the ratio holds the cost of the change: 1 means that it cost nothing extra.
      ratios.push((await scene.frame()) / ordinary);
    }
    figures.push(figure(`frame after ${name} ${some.length} of ${scene.meshes.length}`, median(ratios), "× ordinary"));
  }
  return figures;
}
