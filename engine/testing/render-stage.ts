import { KestrovaneRenderer } from "../render/renderer";
import type { RendererOptions } from "../render/renderer-types";
import { PerspectiveCameraNode } from "../scene/cameras";
import { KestrovaneGeometry } from "../scene/geometry";
import { KestrovaneMeshNode, type KestrovaneMeshNodeOptions } from "../scene/kestrovane-mesh-node";
import { UnlitMaterial, type Material } from "../scene/materials";
import { SceneNode } from "../scene/scene-node";

export const RED = [1, 0, 0];
export const GREEN = [0, 1, 0];
export const BLUE = [0, 0, 1];

/** A square from −1 to 1 that faces the viewer. */
export function square(): KestrovaneGeometry {
  return new KestrovaneGeometry({
    position: [-1, -1, 0, 1, -1, 0, -1, 1, 0, 1, 1, 0],
    normal: [0, 0, 1, 0, 0, 1, 0, 0, 1, 0, 0, 1],
    texcoord: [0, 0, 1, 0, 0, 1, 1, 1],
    indices: [0, 1, 2, 2, 1, 3],
  });
}

/** A renderer on a small canvas in the page; the square reaches a quarter of the way to each side. */
export class RenderStage {
  readonly renderer: KestrovaneRenderer;
  readonly root = new SceneNode();
  readonly camera = new PerspectiveCameraNode({ position: [0, 0, 4], fov: Math.PI / 2, near: 0.1, far: 100 });
  readonly canvas: HTMLCanvasElement;
  private readonly frame = document.createElement("div");

  /** A canvas that is in the page before the renderer is multisampled, also where software draws. */
  constructor({ canvas = document.createElement("canvas"), ...options }: RendererOptions = {}, isAttached = true) {
    Object.assign(this.frame.style, { position: "relative", width: "64px", height: "64px" });
    if (isAttached) this.frame.append(canvas);
    document.body.append(this.frame);
    this.renderer = new KestrovaneRenderer({ canvas, ...options });
    this.canvas = this.renderer.canvas;
    this.frame.append(this.canvas);
    this.root.add(this.camera);
    this.renderer.root = this.root;
    this.renderer.camera = this.camera;
  }

  get gl(): WebGL2RenderingContext {
    return (this.canvas.getContext("webgl2") ?? this.canvas.getContext("webgl")) as WebGL2RenderingContext;
  }

  add(
    material: Material | ArrayLike<number>,
    options: KestrovaneMeshNodeOptions = {},
    geometry = square(),
  ): KestrovaneMeshNode {
    const isColor = "length" in material;
    const mesh = new KestrovaneMeshNode(
      geometry,
      isColor ? new UnlitMaterial({ baseColor: material }) : material,
      options,
    );
    this.root.add(mesh);
    return mesh;
  }

  /** Draws, and reads the pixel at a place from −1 to 1 in the same task, while the picture is there. */
  pixel(x = 0, y = 0): number[] {
    this.renderer.render();
    return this.read(x, y);
  }

  /** The last drawn picture's pixel; only right after drawing. */
  read(x = 0, y = 0): number[] {
    const { gl } = this;
    const value = new Uint8Array(4);
    const place = (at: number, size: number): number => Math.floor(((at + 1) / 2) * size);
    gl.readPixels(
      place(x, gl.drawingBufferWidth),
      place(y, gl.drawingBufferHeight),
      1,
      1,
      gl.RGBA,
      gl.UNSIGNED_BYTE,
      value,
    );
    return [...value];
  }

  destroy(): void {
    this.renderer.destroy();
    this.frame.remove();
  }
}
