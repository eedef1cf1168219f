import { type mat4, vec3, type mat3, type ReadonlyMat4 } from "gl-matrix";
import { EventEmitter } from "../core/event-emitter";
import { MeshTopology, type KestrovaneGeometry } from "../scene/geometry";
import type { KestrovaneMeshNode } from "../scene/kestrovane-mesh-node";
import type { Material } from "../scene/materials";
import { ParticleSystem } from "../scene/particles/particle-system";
import type { ResourceCache } from "../core/resource-cache";
import type { Texture } from "../scene/textures";
import type { ClippingPlane } from "./clipping-planes";
import type { BufferSet, GeometryBufferCache } from "./gpu/geometry-buffer-cache";
import type { ItemLayout } from "./uniforms/item-layout";
import type { ItemUniformBuffer } from "./uniforms/item-uniform-buffer";
import type { MaterialUniformsCache } from "./uniforms/material-uniforms-cache";
import { setModifierUniforms } from "./uniforms/modifier-uniforms";
import type { ProgramRecord } from "./gpu/program-record";
import { modifierSignature } from "./gpu/program-signature";
import type { UniformRecord } from "./uniforms/program-uniforms";
import { materialProgramOf } from "./shaders/material-programs";
import type { MaterialProgram } from "./shaders/material-program";
import { MeshAlphaModeEnum, meshAlphaMode, type AlphaModeOptions } from "./shaders/mesh-alpha-mode";
import { dirtyFlagsOf, FLAG_BITS, RENDER_ITEM_DIRTY_FLAGS, type RenderItemDirtyFlag } from "./render-item-flags";
import type { PendingProgram, ShaderResourceCache } from "./gpu/shader-resource-cache";
import type { TextureBinding } from "./gpu/texture-binding";
import type { TextureResourceCache } from "./gpu/texture-caches";
import type { VertexArrayCache, VertexArrayRecord } from "./gpu/vertex-array-cache";
import { vertexCount } from "./gpu/vertex-count";

/** A geometry's decode matrices, where it is quantized. */
export interface GeometryUniforms extends UniformRecord {
  decodePositions: mat4 | null;
  decodeUVs: mat3 | null;
}

export type GeometryUniformsCache = ResourceCache<
  [mesh: object, geometry: KestrovaneGeometry],
  GeometryUniforms,
  KestrovaneGeometry
>;

/** What all items of a renderer share. */
export interface RenderItemResources {
  geometryBufferCache: GeometryBufferCache;
  shaderResourceCache: ShaderResourceCache;
  geometryUniformsCache: GeometryUniformsCache;
  materialUniformsCache: MaterialUniformsCache;
  /** Absent where the device has no vertex arrays. */
  vaoCache: VertexArrayCache | null;
  textureResourceCache: TextureResourceCache;
  /** Null on WebGL 1, where each value is a uniform of its own. */
  itemUniforms: ItemUniformBuffer | null;
  alphaModeOptions: AlphaModeOptions;
  clippingPlanes: readonly ClippingPlane[];
  /** Items that need an `update` before they are drawn, each once; destroyed ones have nothing to update. */
  dirtyItems: RenderItem[];
}

const DRAW_MODES: Record<MeshTopology, number> = {
  [MeshTopology.points]: 0,
  [MeshTopology.lines]: 1,
  [MeshTopology.lineLoop]: 2,
  [MeshTopology.lineStrip]: 3,
  [MeshTopology.triangles]: 4,
  [MeshTopology.triangleStrip]: 5,
  [MeshTopology.triangleFan]: 6,
};

interface MeshChange {
  property?: string;
  detail?: string;
}

/** How one mesh is drawn. Changes only set flags; `update` does the work once, before the next drawn frame. */
export class RenderItem extends EventEmitter {
  readonly worldMatrix: mat4;
  readonly screenPosition: vec3 = vec3.create();
  programInfo: ProgramRecord | null = null;
  bufferInfo: BufferSet | null = null;
  vertexArrayInfo: VertexArrayRecord | null = null;
  baseBufferInfo: BufferSet | null = null;
  /** One set for each pair of neighbouring morph keys. */
  readonly morphBufferInfo: (BufferSet | null)[] = [];
  baseVertexArrayInfo: VertexArrayRecord | null = null;
  readonly morphVAOs: (VertexArrayRecord | null)[] = [];
  /** Uniform values of the material, the geometry and the mesh, in this order. */
  readonly uniforms: [UniformRecord | null, UniformRecord | null, UniformRecord];
  clockwise: boolean;
  layer: number;
  renderOrder: number;
  depthMask: boolean;
  alphaMode: MeshAlphaModeEnum;
  /** Distinct vertices drawn. */
  vertexCount = 0;
  /** Element range, read at the last update. */
  drawMode = 4;
  drawCount = 0;
  drawOffset = 0;
  additive = false;
  /** Alpha mode for which the item was added to the draw lists. */
  placedMode: MeshAlphaModeEnum = MeshAlphaModeEnum.hidden;
  /** Offset in the item uniform buffer, in floats, or −1. */
  uniformOffset = -1;

  private geometry: KestrovaneGeometry | undefined;
  private material: Material | undefined;
  private materialProgram: MaterialProgram | undefined;
  private readonly textures = new Map<Texture, TextureBinding>();
  private flags = (1 << RENDER_ITEM_DIRTY_FLAGS.length) - 1;
  /** Whether uniform values may be out of date. Showing or hiding the mesh changes none. */
  private valuesStale = true;
  /** Layout with which the matrices were last written to the item uniform buffer. */
  private matrixLayout: ItemLayout | null = null;
  /** The last mode in which the item was drawn, and its entry of `programs`. */
  private programMode = MeshAlphaModeEnum.hidden;
  private pendingProgram: PendingProgram | undefined;
  private isDirty = true;
  private morphing = false;
  /** Signature of the mesh's modifiers; empty without any. */
  private modifierKinds: string;
  private renderable: boolean;
  /** Programs by alpha mode, kept because fading a mesh in and out switches between them. */
  private readonly programs = new Map<MeshAlphaModeEnum, PendingProgram>();
  /** Program for which the vertex arrays were requested from the cache. */
  private arrayProgram: ProgramRecord | null = null;
  private uniformSize = 0;

  constructor(
    readonly mesh: KestrovaneMeshNode,
    private readonly resources: RenderItemResources,
  ) {
    super();
    this.worldMatrix = mesh.worldMatrix;
    this.uniforms = [null, null, { modelMatrix: mesh.worldMatrix, normalMatrix: mesh.normalMatrix }];
    this.clockwise = mesh.reflected;
    this.layer = mesh.layer;
    this.renderOrder = mesh.renderOrder;
    this.depthMask = mesh.depthMask;
    this.alphaMode = meshAlphaMode(mesh, resources.clippingPlanes, resources.alphaModeOptions);
    this.renderable = mesh.renderable;
    this.modifierKinds = modifierSignature(mesh);
    mesh.on("change", this.onMeshChange);
    mesh.on("updateWorldMatrix", this.onWorldMatrix);
    this.attachGeometry(mesh.geometry);
    this.attachMaterial(mesh.material);
    resources.dirtyItems.push(this);
  }

  get dirty(): boolean {
    return this.isDirty;
  }

  get topology(): MeshTopology {
    return this.geometry?.topology ?? MeshTopology.triangles;
  }

  get offset(): number {
    return this.geometry?.offset ?? 0;
  }

  get count(): number {
    return this.geometry?.count ?? 0;
  }

  get blendMode(): string | undefined {
    return this.material?.blendMode;
  }

  /** Marks one aspect of the item as dirty, or all of them. */
  setDirty(flag?: RenderItemDirtyFlag): void {
    if (!flag) {
      for (const each of RENDER_ITEM_DIRTY_FLAGS) this.setDirty(each);
      return;
    }
    this.touch();
    if (this.flags & FLAG_BITS[flag]) return;
    this.flags |= FLAG_BITS[flag];
    this.emit("dirty", flag);
  }

  /**
   * Updates the alpha mode and starts compiling the program. Called for all changed items before the first `update`, so
   * that their programs compile in parallel.
   */
  requestProgram(): void {
    if (this.flags === 0) return;
    const { resources, mesh, programs } = this;
    if (this.take(FLAG_BITS.transparency)) {
      this.alphaMode = meshAlphaMode(mesh, resources.clippingPlanes, resources.alphaModeOptions);
    }
    // A hidden mesh needs no program; the "shader" flag stays set until it is shown.
    if (this.alphaMode === MeshAlphaModeEnum.hidden) return;
    if (this.take(FLAG_BITS.shader)) this.releasePrograms();
    if (this.pendingProgram && this.programMode === this.alphaMode) return;
    this.programMode = this.alphaMode;
    this.pendingProgram = programs.get(this.alphaMode) ?? resources.shaderResourceCache.get(mesh, this.alphaMode);
    programs.set(this.alphaMode, this.pendingProgram);
    this.programInfo = null;
  }

  /** Brings the item up to date; false when there was nothing to do. */
  update(): boolean {
    if (!this.isDirty) return false;
    this.isDirty = false;
    this.requestProgram();
    if (this.alphaMode === MeshAlphaModeEnum.hidden) return true;
    const programChanged = !this.programInfo;
    this.programInfo ??= this.pendingProgram!();
    if (programChanged || this.flags !== 0) this.updateGeometry();
    if (programChanged || this.valuesStale) this.updateUniforms();
    return true;
  }

  /** Sends the matrices of a mesh that moved; everything else stays as the last update left it. */
  updateMatrices(): void {
    const { itemUniforms } = this.resources;
    const layout = this.matrixLayout;
    if (!itemUniforms || !layout) return;
    const { modelMatrix, normalMatrix } = layout;
    if (modelMatrix >= 0) itemUniforms.writeMatrix(this.uniformOffset + modelMatrix, this.worldMatrix);
    if (normalMatrix >= 0) itemUniforms.writeMatrix(this.uniformOffset + normalMatrix, this.mesh.normalMatrix);
  }

  override destroy(): void {
    const { mesh } = this;
    mesh.off("change", this.onMeshChange);
    mesh.off("updateWorldMatrix", this.onWorldMatrix);
    this.releasePrograms();
    this.attachMaterial(undefined);
    this.attachGeometry(undefined);
    this.releaseUniformRange();
    this.isDirty = false;
    this.flags = 0;
    super.destroy();
  }

  /** Clears a flag; tells whether it was set. */
  private take(bit: number): boolean {
    const wasSet = (this.flags & bit) !== 0;
    this.flags &= ~bit;
    return wasSet;
  }

  private touch(): void {
    if (this.isDirty) return;
    this.isDirty = true;
    this.resources.dirtyItems.push(this);
  }

  private readonly onMeshChange = ({ property, detail }: MeshChange): void => {
    const { mesh } = this;
    this.layer = mesh.layer;
    this.renderOrder = mesh.renderOrder;
    this.depthMask = mesh.depthMask;
    this.touch(); // a value such as a colour changed, even when no flag is set
    if (property !== "visible") this.valuesStale = true;
    if (!property || property === "modifier") this.checkModifiers();
    if (!property) {
      this.setDirty();
      return;
    }
    for (const flag of dirtyFlagsOf(property, detail)) this.setDirty(flag);
    this.checkMorphing();
    if (property === "geometry") this.attachGeometry(mesh.geometry);
    if (property === "material") this.attachMaterial(mesh.material);
  };

  private readonly onWorldMatrix = (): void => {
    const { mesh } = this;
    this.clockwise = mesh.reflected;
    if (mesh.renderable === this.renderable) return;
    this.renderable = mesh.renderable;
    this.setDirty("transparency");
  };

  private checkMorphing(): void {
    const morphing = (this.geometry?.morphKeys.length ?? 0) > 1 && this.mesh.morphKeyIndex >= 0;
    if (morphing === this.morphing) return;
    this.morphing = morphing;
    this.setDirty("shader");
  }

  /** Replacing a modifier emits the same event as changing its value, but the new one may need another program. */
  private checkModifiers(): void {
    const kinds = modifierSignature(this.mesh);
    if (kinds !== this.modifierKinds) this.setDirty("shader");
    this.modifierKinds = kinds;
  }

  private attachGeometry(geometry: KestrovaneGeometry | undefined): void {
    if (geometry === this.geometry) return;
    const { geometryBufferCache, geometryUniformsCache } = this.resources;
    const previous = this.geometry;
    if (previous) {
      this.releaseVertexArrays();
      this.morphBufferInfo.forEach((_set, pair) => geometryBufferCache.release(this, previous, pair));
      geometryBufferCache.release(this, previous, -1);
      geometryUniformsCache.release(this.mesh, previous);
    }
    this.morphBufferInfo.length = 0;
    this.baseBufferInfo = this.bufferInfo = this.uniforms[1] = null;
    this.geometry = geometry;
    if (geometry) {
      for (let pair = 0; pair < geometry.morphKeys.length - 1; pair++) {
        this.morphBufferInfo.push(geometryBufferCache.get(this, geometry, pair));
      }
      this.baseBufferInfo = geometryBufferCache.get(this, geometry, -1);
      this.uniforms[1] = geometryUniformsCache.get(this.mesh, geometry);
      this.setDirty("geometry");
    }
    this.checkMorphing();
  }

  private attachMaterial(material: Material | undefined): void {
    if (material === this.material) return;
    const { materialUniformsCache, textureResourceCache } = this.resources;
    for (const texture of this.textures.keys()) textureResourceCache.release(this, texture);
    this.textures.clear();
    if (this.material) materialUniformsCache.release(this.mesh, this.material);
    this.material = material;
    this.materialProgram = materialProgramOf(material);
    this.uniforms[0] = null;
    if (!material) return;
    for (const key of this.materialProgram?.textureKeys ?? []) {
      for (const { texture } of (material as unknown as Record<string, { texture?: Texture }[]>)[key] ?? []) {
        const binding = texture && textureResourceCache.acquire(this, texture);
        if (binding) this.textures.set(texture, binding);
      }
    }
    this.uniforms[0] = materialUniformsCache.get(this.mesh, material);
  }

  private releasePrograms(): void {
    for (const mode of this.programs.keys()) this.resources.shaderResourceCache.release(this.mesh, mode);
    this.programs.clear();
    this.pendingProgram = undefined;
  }

  private updateGeometry(): void {
    this.drawMode = DRAW_MODES[this.topology];
    this.drawCount = this.count;
    this.drawOffset = this.offset;
    if (this.take(FLAG_BITS.vertexCount)) this.vertexCount = this.geometry ? vertexCount(this.geometry, false) : 0;
    this.updateBuffers();
  }

  private updateBuffers(): void {
    const { geometry, programInfo } = this;
    const { vaoCache } = this.resources;
    const geometryChanged = this.take(FLAG_BITS.geometry);
    let reselect = this.take(FLAG_BITS.morph) || geometryChanged;
    if (geometry && vaoCache && (geometryChanged || programInfo?.attributeKey !== this.arrayProgram?.attributeKey)) {
      this.releaseVertexArrays();
      this.arrayProgram = programInfo;
      if (this.morphing)
        this.morphBufferInfo.forEach((set) => this.morphVAOs.push(vaoCache.get(this.mesh, programInfo, set)));
      else this.baseVertexArrayInfo = vaoCache.get(this.mesh, programInfo, this.baseBufferInfo);
      reselect = true;
    }
    if (!reselect) return;
    const pair = this.mesh.morphKeyIndex;
    this.bufferInfo = (this.morphing ? this.morphBufferInfo[pair] : this.baseBufferInfo) ?? null;
    this.vertexArrayInfo = (this.morphing ? this.morphVAOs[pair] : this.baseVertexArrayInfo) ?? null;
  }

  private releaseVertexArrays(): void {
    const { vaoCache } = this.resources;
    if (vaoCache && this.arrayProgram) {
      this.morphVAOs.forEach((_array, pair) =>
        vaoCache.release(this.mesh, this.arrayProgram, this.morphBufferInfo[pair]),
      );
      if (this.baseVertexArrayInfo) vaoCache.release(this.mesh, this.arrayProgram, this.baseBufferInfo);
    }
    this.morphVAOs.length = 0;
    this.baseVertexArrayInfo = this.vertexArrayInfo = this.arrayProgram = null;
  }

  private updateUniforms(): void {
    const { mesh, material, geometry, uniforms } = this;
    const materialUniforms = uniforms[0];
    const modelUniforms = uniforms[2];
    this.valuesStale = false;
    this.additive = material?.blendMode === "add";
    if (materialUniforms && material)
      this.materialProgram?.setMaterialUniforms(materialUniforms, material, this.textures);
    if (this.modifierKinds) setModifierUniforms(modelUniforms, mesh);
    if (this.morphing && geometry) {
      const { morphKeys } = geometry;
      modelUniforms["morphFactor"] = mesh.morphFactor;
      modelUniforms["decodePositions"] = morphKeys[mesh.morphKeyIndex]?.attributes.position.decodeMat;
      modelUniforms["decodeMorphPositions"] = morphKeys[mesh.morphKeyIndex + 1]?.attributes.position.decodeMat;
    } else if (modelUniforms["morphFactor"] !== undefined) {
      modelUniforms["morphFactor"] =
        modelUniforms["decodePositions"] =
        modelUniforms["decodeMorphPositions"] =
          undefined;
    }
    if (mesh instanceof ParticleSystem) {
      modelUniforms["pointSize"] = mesh.pointSize;
      modelUniforms["pointUVScale"] = mesh.pointUVScale;
    }
    this.writeUniformRange();
  }

  private writeUniformRange(): void {
    const { itemUniforms } = this.resources;
    const layout = this.programInfo?.itemLayout;
    if (!itemUniforms || !layout) return;
    if (layout.size !== this.uniformSize) {
      this.releaseUniformRange();
      this.uniformOffset = itemUniforms.allocate(layout.size);
      this.uniformSize = layout.size;
    }
    itemUniforms.write(this.uniformOffset, layout, this.uniforms);
    if (layout === this.matrixLayout) return;
    this.matrixLayout = layout;
    this.updateMatrices();
  }

  private releaseUniformRange(): void {
    if (this.uniformOffset >= 0) this.resources.itemUniforms?.release(this.uniformOffset, this.uniformSize);
    this.uniformOffset = -1;
    this.uniformSize = 0;
    this.matrixLayout = null;
  }
}

/** Writes where the mesh's origin appears: normalised device coordinates, with the depth as third. */
export function projectItem({ worldMatrix, screenPosition }: RenderItem, m: ReadonlyMat4): void {
  const x = worldMatrix[12];
  const y = worldMatrix[13];
  const z = worldMatrix[14];
  const w = m[3] * x + m[7] * y + m[11] * z + m[15] || 1;
  screenPosition[0] = (m[0] * x + m[4] * y + m[8] * z + m[12]) / w;
  screenPosition[1] = (m[1] * x + m[5] * y + m[9] * z + m[13]) / w;
  screenPosition[2] = (m[2] * x + m[6] * y + m[10] * z + m[14]) / w;
}
