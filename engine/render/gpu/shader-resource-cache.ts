import { EventEmitter } from "../../core/event-emitter";
import type { KestrovaneMeshNode } from "../../scene/kestrovane-mesh-node";
import type { Material } from "../../scene/materials";
import { ResourceCache } from "../../core/resource-cache";
import { finishProgram, logShaderError } from "./compile-program";
import { gatherItemUniforms } from "../uniforms/item-layout";
import type { ProgramRecord } from "./program-record";
import type { ProgramRehearsal } from "./program-rehearsal";
import { isPlain, programSignature } from "./program-signature";
import { materialProgramOf } from "../shaders/material-programs";
import type { MeshAlphaModeEnum } from "../shaders/mesh-alpha-mode";
import type { ShaderOptions } from "../shaders/shader-options";
import { isWebGL2, type GLContext } from "./webgl-context";

type Options = Partial<ShaderOptions>;

/** Completes a mesh's program options with what the renderer knows; null stays null. */
export type OptionExtender = (
  mesh: KestrovaneMeshNode,
  options: Options | null,
  alphaMode: MeshAlphaModeEnum,
) => Options | null;

/** Compiling is slow: a program stays for half an hour, so that coming back to a chapter is quick. */
const TIMEOUT = 1_800_000;

/** A program under way: asking for it waits until it is linked; null when it can't be built. */
export type PendingProgram = () => ProgramRecord | null;

/** One linked program for each variant that any mesh needs. */
export class ShaderResourceCache extends EventEmitter {
  /** Program keys by signature. Computing a key takes as long as drawing dozens of meshes. */
  private readonly keys = new Map<string, string>();
  /** Program keys of materials that aren't plain. Valid only while `together` runs: later they may change. */
  private keysByMaterial?: Map<Material, Map<string, string>>;
  private readonly cache = new ResourceCache<[KestrovaneMeshNode, MeshAlphaModeEnum], PendingProgram, string>({
    key: (mesh, alphaMode) => this.keyOf(mesh, alphaMode),
    create: (mesh, alphaMode) => this.create(mesh, alphaMode),
    release: (program: PendingProgram) => this.free(program()),
    timeout: TIMEOUT,
  });

  constructor(
    private readonly gl: GLContext,
    private readonly extend: OptionExtender,
    private readonly rehearsal: ProgramRehearsal,
  ) {
    super();
  }

  get(mesh: KestrovaneMeshNode, alphaMode: MeshAlphaModeEnum): PendingProgram {
    return this.cache.get(mesh, alphaMode);
  }

  release(mesh: KestrovaneMeshNode, alphaMode: MeshAlphaModeEnum): void {
    this.cache.release(mesh, alphaMode);
  }

  /** Runs a callback that requests many programs; meshes with the same material then share their keys. */
  together(request: () => void): void {
    this.keysByMaterial = new Map();
    try {
      request();
    } finally {
      this.keysByMaterial = undefined;
    }
  }

  /** Call when anything changed that the option extender reads. */
  forgetKeys(): void {
    this.keys.clear();
  }

  /** Frees every program at once; the cache stays in use. */
  override destroy(): void {
    this.cache.destroy();
  }

  private optionsOf(mesh: KestrovaneMeshNode, alphaMode: MeshAlphaModeEnum): Options | null {
    return this.extend(mesh, materialProgramOf(mesh.material)?.options(mesh) ?? null, alphaMode);
  }

  private keyOf(mesh: KestrovaneMeshNode, alphaMode: MeshAlphaModeEnum): string {
    const { material } = mesh;
    const keys = material && this.keysOf(material);
    const signature = programSignature(mesh, alphaMode);
    let key = signature && keys?.get(signature);
    if (!key) {
      const options = this.optionsOf(mesh, alphaMode);
      key = material?.type && options ? `${material.type}::${materialProgramOf(material)!.key(options)}` : "";
      if (signature) keys?.set(signature, key);
    }
    return key;
  }

  private keysOf(material: Material): Map<string, string> | undefined {
    if (isPlain(material)) return this.keys;
    const { keysByMaterial } = this;
    if (keysByMaterial && !keysByMaterial.has(material)) keysByMaterial.set(material, new Map());
    return keysByMaterial?.get(material);
  }

  /** A program that can't be built is reported once and kept as null: the meshes that need it are left out. */
  private create(mesh: KestrovaneMeshNode, alphaMode: MeshAlphaModeEnum): PendingProgram {
    const finish = this.start(mesh, alphaMode);
    let programInfo: ProgramRecord | null | undefined;
    return () => {
      if (programInfo === undefined) {
        programInfo = finish();
        this.emit("create", { programInfo });
      }
      return programInfo;
    };
  }

  private start(mesh: KestrovaneMeshNode, alphaMode: MeshAlphaModeEnum): PendingProgram {
    const { gl } = this;
    const options = this.optionsOf(mesh, alphaMode);
    const entry = materialProgramOf(mesh.material);
    if (!options || !entry) return () => null;
    try {
      const written = entry.shader(options);
      const { vert, frag, layout } = isWebGL2(gl) ? gatherItemUniforms(written) : { ...written, layout: null };
      const build = this.rehearsal.start([vert, frag]);
      return () => finishProgram(gl, build, logShaderError, layout);
    } catch (error) {
      const { name, material } = mesh;
      console.error(`No program for mesh "${name}" with a ${material?.type} material; it is not drawn.`, error);
      return () => null;
    }
  }

  private free(programInfo: ProgramRecord | null): void {
    if (programInfo) this.gl.deleteProgram(programInfo.program);
    this.emit("release", { programInfo });
  }
}
