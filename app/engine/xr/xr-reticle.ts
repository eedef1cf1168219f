/*
 * Draws a flat textured square that marks a spot in the scene, white where the model can stand and
 * red where it can't. It is built once, asynchronously, then attached and moved by each show and
 * detached by hide. After destroy it can't be shown again.
 */
import type { ReadonlyMat4 } from "gl-matrix";
import type { KestrovaneMeshNode, SceneNode, UnlitMaterial } from "@engine";
import { engineLibrary } from "../engine-library";

const IMAGE = "assets/shared/images/ar-position-reticle.png";
const SIZE = 0.25;
const OPACITY = 0.4;

const WHITE = [1, 1, 1];
const RED = [1, 0, 0];

/** The ring on the floor that shows where the model would stand. */
export class XrReticle {
  private constructor(
    private readonly node: SceneNode,
    private readonly mesh: KestrovaneMeshNode,
    private readonly material: UnlitMaterial,
  ) {}

  static async create(): Promise<XrReticle> {
    const library = engineLibrary();
    const response = await fetch(IMAGE);
    if (!response.ok) throw new Error(`${IMAGE} answered with status ${response.status}`);
    const texture = await library.loadImageBlobTexture(await response.blob(), { name: "ar-position-reticle" });
    const material = new library.UnlitMaterial({
      baseColor: WHITE,
      opacity: OPACITY,
      baseColorMaps: texture && [{ texture, blendMode: "multiply" }],
      opacityMaps: texture && [{ texture, blendMode: "multiply", channel: "a" }],
    });
    // Nothing else keeps the texture, so it is released together with the material.
    material.on("destroy", () => texture?.destroy());
    const square = new library.KestrovaneGeometry({
      position: [-1, 0, 1, 1, 0, 1, 1, 0, -1, -1, 0, -1],
      texcoord: { data: new Float32Array([1, 0, 0, 0, 0, 1, 1, 1]), numComponents: 2 },
      indices: [0, 1, 2, 0, 2, 3],
    });
    // The square runs from -1 to 1, so a scale of 0.25 makes it 0.5 scene units wide.
    const mesh = new library.KestrovaneMeshNode(square, material, { scale: [SIZE, SIZE, SIZE], clippable: false });
    const node = new library.SceneNode({ name: "ar-position-reticle" });
    node.add(mesh);
    return new XrReticle(node, mesh, material);
  }

  show(root: SceneNode, pose: ReadonlyMat4, isValid: boolean): void {
    // Needed on every call, since hide detaches the node.
    root.add(this.node);
    this.node.setWorldMatrix(pose);
    // The colour is overwritten in place, so the material has to be told of the change.
    this.material.baseColor.set(isValid ? WHITE : RED);
    this.material.changed("baseColor");
  }

  hide(): void {
    this.node.parent = undefined;
  }

  destroy(): void {
    this.hide();
    // Taken from the mesh while it is still intact, because the geometry is destroyed after it.
    const { geometry } = this.mesh;
    this.mesh.destroy();
    geometry?.destroy();
    this.material.destroy();
    this.node.destroy();
  }
}
