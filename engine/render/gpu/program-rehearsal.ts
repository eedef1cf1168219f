import { attachCanvasSurfaces } from "./canvas-surfaces";
import { startProgram, type ProgramBuild, type ProgramSources } from "./compile-program";
import type { BufferSet } from "./geometry-buffer-cache";
import type { GLStateTracker } from "./gl-state-tracker";
import type { ProgramRecord } from "./program-record";
import { deleteTarget, makeTarget } from "../post-processing/render-targets";
import { isWebGL2, type GLContext } from "./webgl-context";

/** Plain data from which a program can be compiled before any mesh needs it. */
export interface ProgramRecipe {
  sources: ProgramSources;
  /** Each attribute that is read from a buffer, with the arguments of `vertexAttribPointer`. */
  attributes: [location: number, size: number, type: number, normalize: boolean, stride: number, offset: number][];
  blended: boolean;
}

interface DrawnItem {
  readonly programInfo: ProgramRecord | null;
  readonly bufferInfo: BufferSet | null;
}

/** Milliseconds until programs are asked for their uniforms. Before they are linked, the question holds up the page. */
const LINK_TIME = 50;
const SAMPLERS = [0x8b5e, 0x8b60]; // SAMPLER_2D, SAMPLER_CUBE

/**
 * Compiles programs that an earlier page drew with, while the model still loads. Drivers leave most of the work to a
 * program's first draw, so each one draws a triangle without area, into a framebuffer of its own.
 */
export class ProgramRehearsal {
  private readonly sources = new WeakMap<WebGLProgram, ProgramSources>();
  /** Rehearsed programs that no mesh has asked for yet, by their sources. */
  private readonly spare = new Map<string, ProgramBuild>();
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(
    private readonly gl: GLContext,
    private readonly glState: GLStateTracker,
  ) {}

  /** Starts a program, or hands over the rehearsed one with the same sources. */
  start(sources: ProgramSources): ProgramBuild {
    const key = sources.join();
    const build = this.spare.get(key) ?? startProgram(this.gl, sources);
    this.spare.delete(key);
    this.sources.set(build.program, sources);
    return build;
  }

  run(recipes: readonly ProgramRecipe[]): void {
    const { gl, spare } = this;
    if (!isWebGL2(gl) || recipes.length === 0) return;
    const programs = recipes.map(({ sources }) => {
      const build = startProgram(gl, sources);
      spare.set(sources.join(), build);
      return build.program;
    });
    this.timer = setTimeout(() => !gl.isContextLost() && this.draw(gl, recipes, programs), LINK_TIME);
  }

  /** Recipes for the programs of drawn items. */
  describe(items: readonly DrawnItem[], blended: boolean): ProgramRecipe[] {
    const recipes = new Map<ProgramRecord, ProgramRecipe>();
    for (const { programInfo, bufferInfo } of items) {
      const sources = programInfo && this.sources.get(programInfo.program);
      if (!sources || !bufferInfo || recipes.has(programInfo)) continue;
      const attributes: ProgramRecipe["attributes"] = [];
      for (const { name, location } of programInfo.attributes) {
        const source = bufferInfo.attribs[name];
        if (!source) continue;
        attributes.push([location, source.numComponents, source.type, source.normalize, source.stride, source.offset]);
      }
      recipes.set(programInfo, { sources, attributes, blended });
    }
    return [...recipes.values()];
  }

  /** Frees the rehearsed programs that no mesh has asked for. */
  end(): void {
    clearTimeout(this.timer);
    for (const { program, shaders } of this.spare.values()) {
      for (const shader of shaders) this.gl.deleteShader(shader);
      this.gl.deleteProgram(program);
    }
    this.spare.clear();
  }

  private draw(gl: WebGL2RenderingContext, recipes: readonly ProgramRecipe[], programs: readonly WebGLProgram[]): void {
    const { glState } = this;
    const isLinked = programs.map((program) => this.linkSamplers(gl, program));
    const framebuffer = gl.createFramebuffer();
    const surfaces = attachCanvasSurfaces(gl, framebuffer, 1, 1);
    const buffers = [gl.createBuffer(), gl.createBuffer()];
    gl.bindBuffer(gl.ARRAY_BUFFER, buffers[0]);
    gl.bufferData(gl.ARRAY_BUFFER, 1024, gl.STATIC_DRAW);
    gl.bindBufferBase(gl.UNIFORM_BUFFER, 0, buffers[1]);
    gl.bufferData(gl.UNIFORM_BUFFER, gl.getParameter(gl.MAX_UNIFORM_BLOCK_SIZE) as number, gl.STATIC_DRAW);
    // Drivers compile anew for other states: these are the ones in which the scene is drawn.
    glState.depthMask(true);
    glState.enable(gl.DEPTH_TEST);
    glState.enable(gl.CULL_FACE);
    glState.blendFunc(gl.ONE, gl.ONE_MINUS_SRC_ALPHA);
    recipes.forEach(({ attributes, blended }, i) => {
      if (!isLinked[i]) return;
      if (blended) glState.enable(gl.BLEND);
      else glState.disable(gl.BLEND);
      glState.useProgram(programs[i]);
      const array = gl.createVertexArray();
      gl.bindVertexArray(array);
      for (const [location, ...form] of attributes) {
        gl.enableVertexAttribArray(location);
        gl.vertexAttribPointer(location, ...form);
      }
      gl.drawArrays(gl.TRIANGLES, 0, 3);
      gl.deleteVertexArray(array);
    });
    gl.flush();
    // Drivers may hold a flush back until something is drawn elsewhere.
    const elsewhere = makeTarget(gl, 1, 1);
    gl.clear(gl.COLOR_BUFFER_BIT);
    gl.flush();
    gl.bindFramebuffer(gl.FRAMEBUFFER, null);
    gl.deleteFramebuffer(framebuffer);
    deleteTarget(gl, elsewhere);
    for (const surface of surfaces) gl.deleteRenderbuffer(surface);
    for (const buffer of buffers) gl.deleteBuffer(buffer);
  }

  /** Gives each sampler a texture unit: two kinds of samplers can't share one. False for a program that failed. */
  private linkSamplers(gl: WebGL2RenderingContext, program: WebGLProgram): boolean {
    if (!gl.getProgramParameter(program, gl.LINK_STATUS)) return false;
    this.glState.useProgram(program);
    const count = gl.getProgramParameter(program, gl.ACTIVE_UNIFORMS) as number;
    let unit = 0;
    for (let i = 0; i < count; i++) {
      const { name, type } = gl.getActiveUniform(program, i)!;
      if (SAMPLERS.includes(type)) gl.uniform1i(gl.getUniformLocation(program, name), unit++);
    }
    return true;
  }
}
