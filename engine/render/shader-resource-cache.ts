import { createProgram } from "twgl.js";
import { EventEmitter } from "../scene/event-emitter";
import type { KestrovaneMeshNode } from "../scene/kestrovane-mesh-node";
import { ResourceCache } from "../scene/resource-cache";
import { logShaderError } from "./compile-program";
import { gatherItemUniforms } from "./item-layout";
import { makeProgramRecord, type ProgramRecord } from "./program-record";
import { programSignature } from "./program-signature";
import { materialProgramOf } from "./shaders/material-programs";
import type { MeshAlphaModeEnum } from "./shaders/mesh-alpha-mode";
import type { ShaderOptions } from "./shaders/shader-options";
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

/** One linked program for each variant that any mesh needs. */
export class ShaderResourceCache extends EventEmitter {
  /** Key by signature: making a key takes as long as drawing dozens of meshes. */
  private readonly keys = new Map<string, string>();
  private readonly cache = new ResourceCache<[KestrovaneMeshNode, MeshAlphaModeEnum], ProgramRecord | null, string>({
    key: (mesh, alphaMode) => this.keyOf(mesh, alphaMode),
    create: (mesh, alphaMode) => this.create(mesh, alphaMode),
    release: (record: ProgramRecord | null) => this.free(record),
    timeout: TIMEOUT,
  });

  constructor(
    private readonly gl: GLContext,
    private readonly extend: OptionExtender,
  ) {
    super();
  }

  get(mesh: KestrovaneMeshNode, alphaMode: MeshAlphaModeEnum): ProgramRecord | null {
    return this.cache.get(mesh, alphaMode);
  }

  release(mesh: KestrovaneMeshNode, alphaMode: MeshAlphaModeEnum): void {
    this.cache.release(mesh, alphaMode);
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
    const signature = programSignature(mesh, alphaMode);
    let key = signature && this.keys.get(signature);
    if (!key) {
      const options = this.optionsOf(mesh, alphaMode);
      const { material } = mesh;
      key = material?.type && options ? `${material.type}::${materialProgramOf(material)!.key(options)}` : "";
      if (signature) this.keys.set(signature, key);
    }
    return key;
  }

  private create(mesh: KestrovaneMeshNode, alphaMode: MeshAlphaModeEnum): ProgramRecord | null {
    const programInfo = this.build(mesh, alphaMode);
    this.emit("create", { programInfo });
    return programInfo;
  }

  /** A program that can't be built is reported once and kept as null: the meshes that need it are left out. */
  private build(mesh: KestrovaneMeshNode, alphaMode: MeshAlphaModeEnum): ProgramRecord | null {
    const { gl } = this;
    const options = this.optionsOf(mesh, alphaMode);
    const entry = materialProgramOf(mesh.material);
    if (!options || !entry) return null;
    try {
      const written = entry.shader(options);
      const { vert, frag, layout } = isWebGL2(gl) ? gatherItemUniforms(written) : { ...written, layout: null };
      const program = createProgram(gl as WebGLRenderingContext, [vert, frag], { errorCallback: logShaderError });
      return program && makeProgramRecord(gl, program, layout);
    } catch (error) {
      console.error(
        `No program for mesh "${mesh.name}" with a ${mesh.material?.type} material; it is not drawn.`,
        error,
      );
      return null;
    }
  }

  private free(programInfo: ProgramRecord | null): void {
    if (programInfo) this.gl.deleteProgram(programInfo.program);
    this.emit("release", { programInfo });
  }
}
