/*
 * Ties a geometry and a material to a place in the scene, and derives world bounds, normal matrix
 * and mirroring from the world matrix. Property changes of either one are passed on as the node's
 * own "change", while moves and geometry changes mark the bounds dirty. The bounds are recomputed
 * only in `updateWorldBounds`, which first updates the matrix they depend on. The setters move the
 * listeners from the old object to the new one, so a swap has to go through them.
 */
import { mat4 } from "gl-matrix";
import { AABB, type Box } from "./picking/aabb";
import type { Geometry } from "./geometry";
import type { Material } from "./materials";
import { SceneNode, type SceneNodeOptions } from "./scene-node";

export interface MeshNodeOptions extends SceneNodeOptions {
  castShadow?: boolean;
  receiveShadow?: boolean;
}

interface PropertyChange {
  property: string;
}

/** A scene node that draws a geometry with a material. */
export class MeshNode<G extends Geometry = Geometry> extends SceneNode {
  /** Inverse transpose of the world matrix. */
  readonly normalMatrix = mat4.create();
  /** The geometry's bounds in world space; call `updateWorldBounds` before reading. */
  readonly worldBounds: AABB = new AABB();
  /**
   * Set in `deriveFromWorldMatrix` along with the normal matrix. Its sign gives `reflected`, and 0
   * makes the node not renderable, as when one axis is scaled to 0.
   */
  private determinant = 1;
  private boundsDirty = true;
  private geometryValue: G | undefined;
  private materialValue: Material | undefined;
  private castShadowValue: boolean;
  private receiveShadowValue: boolean;

  constructor(geometry?: G, material?: Material, options: MeshNodeOptions = {}) {
    super(options);
    this.castShadowValue = options.castShadow ?? true;
    this.receiveShadowValue = options.receiveShadow ?? true;
    this.geometryValue = geometry ?? undefined;
    this.materialValue = material ?? undefined;
    geometry?.on("change", this.onGeometryChange);
    material?.on("change", this.onMaterialChange);
  }

  get geometry(): G | undefined {
    return this.geometryValue;
  }

  set geometry(geometry: G | undefined) {
    if (geometry === this.geometryValue) return;
    this.geometryValue?.off("change", this.onGeometryChange);
    this.geometryValue = geometry;
    geometry?.on("change", this.onGeometryChange);
    // Marked before "change" goes out, so that a listener that calls `updateWorldBounds` gets the
    // bounds of the new geometry.
    this.dirtyWorldBounds();
    this.changed("geometry");
  }

  get material(): Material | undefined {
    return this.materialValue;
  }

  set material(material: Material | undefined) {
    if (material === this.materialValue) return;
    this.materialValue?.off("change", this.onMaterialChange);
    this.materialValue = material;
    material?.on("change", this.onMaterialChange);
    this.changed("material");
  }

  get castShadow(): boolean {
    return this.castShadowValue;
  }

  set castShadow(cast: boolean) {
    if (cast === this.castShadowValue) return;
    this.castShadowValue = cast;
    this.changed("castShadow");
  }

  get receiveShadow(): boolean {
    return this.receiveShadowValue;
  }

  set receiveShadow(receive: boolean) {
    if (receive === this.receiveShadowValue) return;
    this.receiveShadowValue = receive;
    this.changed("receiveShadow");
  }

  /** Whether the world matrix mirrors, which turns front faces into back faces. */
  get reflected(): boolean {
    return this.determinant < 0;
  }

  get renderable(): boolean {
    return this.materialValue !== undefined && this.geometryValue !== undefined && this.determinant !== 0;
  }

  get worldBoundsDirty(): boolean {
    return this.boundsDirty;
  }

  override get dirty(): boolean {
    return this.boundsDirty || super.dirty;
  }

  dirtyWorldBounds(): void {
    if (this.boundsDirty) return;
    this.boundsDirty = true;
    this.announce("dirty");
  }

  /**
   * Bounds become clean only after `updateWorldBounds` has updated the matrix, so the flag needs
   * setting only when a clean matrix turns dirty. Going through `dirtyWorldBounds` instead would
   * announce "dirty" a second time.
   */
  override dirtyWorldMatrix(): void {
    // Set first: the move's own "dirty" event is the only one that listeners need.
    if (!this.worldMatrixDirty) this.boundsDirty = true;
    super.dirtyWorldMatrix();
  }

  updateWorldBounds(): void {
    this.updateWorldMatrix();
    if (!this.boundsDirty) return;
    this.worldBounds.clear();
    if (this.geometryValue) transformBox(this.worldBounds, this.geometryValue.bounds, this.worldMatrix);
    this.boundsDirty = false;
    this.announce("updateWorldBounds");
  }

  override destroy(): void {
    this.geometryValue?.off("change", this.onGeometryChange);
    this.materialValue?.off("change", this.onMaterialChange);
    super.destroy();
  }

  /**
   * `detail` names what changed inside the geometry or material: a new opacity arrives as property
   * "material" with detail "opacity". A swap of the whole object has no `detail` key.
   */
  protected changed(property: string, detail?: string): void {
    if (!this.hasListeners("change")) return;
    this.emit("change", detail === undefined ? { node: this, property } : { node: this, property, detail });
  }

  protected override deriveFromWorldMatrix(): void {
    const { normalMatrix, worldMatrix } = this;
    this.determinant = mat4.determinant(worldMatrix);
    // For a matrix without an inverse, `invert` returns null and writes nothing, so the normal
    // matrix keeps its earlier value.
    if (mat4.invert(normalMatrix, worldMatrix)) mat4.transpose(normalMatrix, normalMatrix);
  }

  private readonly onGeometryChange = ({ property }: PropertyChange): void => {
    this.dirtyWorldBounds();
    this.changed("geometry", property);
  };

  private readonly onMaterialChange = ({ property }: PropertyChange): void => this.changed("material", property);
}

/** Grows `out` over a box carried through a matrix, as the eight corners would. */
function transformBox(out: Box, { min, max }: Box, matrix: mat4): void {
  // An empty box has min above max. Taking the smaller and larger products below would turn it
  // into a real extent, so `out` is left as it was.
  if (min[0] > max[0] || min[1] > max[1] || min[2] > max[2]) return;
  for (let row = 0; row < 3; row++) {
    let low = matrix[12 + row];
    let high = low;
    for (let column = 0; column < 3; column++) {
      // Matrices are stored column by column, with the translation at 12 to 14. A negative factor
      // swaps the ends, hence min and max: with translation 10, factor −2 and a side from 1 to 3,
      // the products are −2 and −6, giving 4 to 8.
      const factor = matrix[4 * column + row];
      const a = factor * min[column],
        b = factor * max[column];
      low += Math.min(a, b);
      high += Math.max(a, b);
    }
    out.min[row] = low;
    out.max[row] = high;
  }
}
