/*
 * Keeps the chain of effects between the scene and the canvas. `setPipeline` turns entries into
 * compiled passes, `begin` makes the scene target fit and binds it before the scene is drawn, and
 * `render` sends the image through the passes. Targets are made late, in `begin` and `render`, and
 * a width of 0 means that there are none. A lost context drops the GL objects but not the entries,
 * from which the passes are built again on restoration.
 */
import type { CameraNode } from "../../scene/cameras";
import { compileProgram } from "../gpu/compile-program";
import { makeBufferDrawFunction, type DrawableItem } from "../draw-function";
import { makeFullScreenTriangle } from "../full-screen-triangle";
import type { BufferSet } from "../gpu/geometry-buffer-cache";
import type { GLStateTracker } from "../gpu/gl-state-tracker";
import { passSources } from "../pass-source";
import type { ProgramRecord } from "../gpu/program-record";
import type { UniformRecord } from "../uniforms/program-uniforms";
import { isWebGL2, type GLContext } from "../gpu/webgl-context";
import { POST_PROCESS_EFFECTS, type EffectDefinition, type PassTemplate, type PostProcessEntry } from "./effects";
import { deleteTarget, makeTarget, SceneTarget, type Target } from "./render-targets";

interface Pass extends DrawableItem {
  uniforms: [UniformRecord];
  template: PassTemplate;
  definition: EffectDefinition;
}

/** Renders the scene into an offscreen target and runs the screen-space effects from there to the canvas. */
export class PostProcessingPipeline {
  enabled = true;
  private entries: readonly PostProcessEntry[] = [];
  private passes: Pass[] = [];
  private width = 0;
  private height = 0;
  /**
   * Set by `setPipeline` and cleared by `begin`: new effects may need another kind of depth buffer
   * though the size is the same.
   */
  private rebuild = false;
  private depthTextureUsed = false;
  private triangle: BufferSet | null = null;
  private readonly scene: SceneTarget;
  /** Two at most: each pass reads the one that the pass before it wrote. */
  private readonly intermediates: Target[] = [];
  /** Compiled programs by effect and shader name; null for one that failed. */
  private readonly programs = new Map<string, ProgramRecord | null>();
  private readonly glState: GLStateTracker;
  /**
   * Reused for each draw, so that a frame makes no new list for every pass.
   */
  private readonly single: Pass[] = [];
  private readonly drawPass: (list: readonly Pass[]) => void;

  constructor(
    private readonly gl: GLContext,
    { glState }: { glState: GLStateTracker },
  ) {
    this.glState = glState;
    this.scene = new SceneTarget(gl);
    this.drawPass = makeBufferDrawFunction<Pass>(gl, { glState });
    gl.canvas.addEventListener("webglcontextlost", this.onLost);
    gl.canvas.addEventListener("webglcontextrestored", this.onRestored);
  }

  /** Whether the scene is drawn into an offscreen target. */
  get active(): boolean {
    return this.enabled && this.passes.length > 0;
  }

  /** Replaces all effects; takes effect at the next `begin`. */
  setPipeline(entries: readonly PostProcessEntry[] | null | undefined): void {
    // Anything but an array counts as no effects, and null entries drop out before their fields
    // are read.
    this.entries = Array.isArray(entries) ? entries.filter(Boolean) : []; // documents come from anyone
    this.passes = [];
    this.rebuild = true;
    const { gl } = this;
    // Nothing compiles in a lost context; its restoration sets the entries again.
    if (gl.isContextLost()) return;
    // In WebGL 1 asking for the extension is also what turns it on, so this has to run before a
    // depth texture is made.
    const depthTextures =
      isWebGL2(gl) ||
      (gl.getExtension("WEBGL_depth_texture") ?? gl.getExtension("WEBKIT_WEBGL_depth_texture")) !== null;
    // WebGL 1 uses a depth texture wherever there is one; in WebGL 2 this starts as false until
    // `addEffect` meets an effect that reads depth.
    this.depthTextureUsed = !isWebGL2(gl) && depthTextures;
    for (const entry of this.entries) this.addEffect(entry, depthTextures);
  }

  /** Call before the scene is cleared and drawn. */
  begin(): void {
    if (this.passes.length === 0) {
      if (this.width > 0) this.deleteTargets(); // many megabytes that a phone needs elsewhere
      return;
    }
    // Targets and passes are kept while disabled, so switching back on at the same size builds
    // nothing anew.
    if (!this.enabled) return;
    const { drawingBufferWidth: width, drawingBufferHeight: height } = this.gl;
    const resized = width !== this.width || height !== this.height;
    if (resized || this.rebuild) {
      // Stored before the loop below, because the resize hooks take their texel sizes from these
      // fields.
      this.width = width;
      this.height = height;
      this.rebuild = false;
      this.scene.build(width, height, this.depthTextureUsed);
      for (const pass of this.passes) this.resize(pass);
      // They still have the old size; `render` makes new ones when it needs them.
      if (resized) this.deleteIntermediates();
    }
    this.scene.bind();
  }

  /** Runs the effects and leaves the canvas bound. */
  render(camera: CameraNode): void {
    const { gl, glState, passes, width, height, intermediates } = this;
    if (!this.active) return;
    // One pass needs no intermediate, two need one, and three or more take turns with two.
    while (intermediates.length < Math.min(2, passes.length - 1)) intermediates.push(makeTarget(gl, width, height));
    this.scene.resolve(width, height);
    for (const capability of [gl.CULL_FACE, gl.DEPTH_TEST, gl.BLEND]) glState.disable(capability);
    glState.enableClipDistances(0);
    let source = this.scene.texture;
    for (let i = 0; i < passes.length; i++) {
      const pass = passes[i];
      const { template, definition } = pass;
      const [uniforms] = pass.uniforms;
      // A hook of the pass itself goes before that of its definition, here as in `resize`.
      (template.camera ?? definition.camera)?.(uniforms, camera);
      // With four passes the targets are 0, 1, 0 and the canvas, so no pass writes the texture it
      // reads. A single pass goes straight to the canvas and never reaches the remainder by a
      // length of 0.
      const target = i < passes.length - 1 ? intermediates[i % intermediates.length] : null;
      uniforms[template.sourceTexture] = source;
      if (template.depthTexture) uniforms[template.depthTexture] = this.scene.depthTexture;
      gl.bindFramebuffer(gl.FRAMEBUFFER, target?.framebuffer ?? null);
      glState.viewport(0, 0, width, height);
      // A clear skips the depth buffer while depth writes are off, so they go on for the clear and
      // off again for the triangle.
      glState.depthMask(true);
      gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT);
      glState.depthMask(false);
      this.single[0] = pass;
      this.drawPass(this.single);
      source = target?.texture ?? null;
    }
    gl.bindFramebuffer(gl.FRAMEBUFFER, null);
  }

  destroy(): void {
    const { canvas } = this.gl;
    canvas.removeEventListener("webglcontextlost", this.onLost);
    canvas.removeEventListener("webglcontextrestored", this.onRestored);
    this.release();
  }

  private addEffect(entry: PostProcessEntry, depthTextures: boolean): void {
    const { gl } = this;
    // Only own keys count: a plain lookup of "toString" would find the method that every object
    // inherits.
    const definition = Object.hasOwn(POST_PROCESS_EFFECTS, entry.effect)
      ? POST_PROCESS_EFFECTS[entry.effect]
      : undefined;
    if (!definition) {
      console.warn(`Unknown postprocess effect: ${entry.effect}`);
      return;
    }
    if (entry.effect === "fxaa" && isWebGL2(gl)) return; // the scene target is multisampled
    const needsDepth = definition.passes.some(({ depthTexture }) => depthTexture);
    if (needsDepth && !depthTextures) {
      console.warn(`Unsupported postprocess effect: ${entry.effect}`);
      return;
    }
    if (needsDepth) this.depthTextureUsed = true;
    // An effect whose program fails was reported when it was compiled; the others still apply.
    const passes = definition.passes.map((template) => this.makePass(entry, definition, template));
    // An effect goes in whole or not at all, so a blur never runs in one direction only.
    if (passes.every(({ programInfo }) => programInfo)) this.passes.push(...passes);
  }

  private makePass(entry: PostProcessEntry, definition: EffectDefinition, template: PassTemplate): Pass {
    this.triangle ??= makeFullScreenTriangle(this.gl);
    // The hooks write into this record, so a fixed one is copied to keep passes from sharing it
    // through the template.
    const uniforms = typeof template.uniforms === "function" ? template.uniforms(entry) : { ...template.uniforms };
    const pass: Pass = {
      template,
      definition,
      programInfo: this.programOf(entry.effect, template.shader, definition.shaders[template.shader]),
      bufferInfo: this.triangle,
      vertexArrayInfo: null,
      uniforms: [uniforms],
      clockwise: false,
      drawMode: this.gl.TRIANGLES,
    };
    // Before the first `begin` there is no size yet; that call then runs the hooks for all passes.
    if (this.width > 0) this.resize(pass);
    return pass;
  }

  private programOf(effect: string, shader: string, source: string): ProgramRecord | null {
    const key = `${effect}/${shader}`;
    let program = this.programs.get(key);
    // Undefined means not tried yet. A failed program is stored as null, so it is neither compiled
    // nor reported again until `release` empties the map.
    if (program === undefined)
      this.programs.set(key, (program = compileProgram(this.gl, passSources(this.gl, source))));
    return program;
  }

  private resize({ template, definition, uniforms: [uniforms] }: Pass): void {
    (template.resize ?? definition.resize)?.(uniforms, this.width, this.height);
  }

  private deleteIntermediates(): void {
    for (const target of this.intermediates) deleteTarget(this.gl, target);
    this.intermediates.length = 0;
  }

  private deleteTargets(): void {
    this.scene.destroy();
    this.deleteIntermediates();
    // Makes the next `begin` with passes see a changed size and build the targets again.
    this.width = this.height = 0;
  }

  private release(): void {
    const { gl } = this;
    this.deleteTargets();
    for (const program of this.programs.values()) if (program) gl.deleteProgram(program.program);
    this.programs.clear();
    if (this.triangle) gl.deleteBuffer(this.triangle.attribs["position"].buffer);
    this.triangle = null;
    // The passes point at the deleted programs and triangle. Emptying the list makes `active`
    // false, while `entries` stays for `onRestored`.
    this.passes = [];
  }

  /**
   * As a field this is one function with a fixed `this`, so `destroy` can remove the same listener
   * that the constructor added.
   */
  private readonly onLost = (): void => this.release();

  private readonly onRestored = (): void => this.setPipeline(this.entries);
}
