/*
 * Stands between the renderer and a WebGL context and keeps a copy of the state that it manages.
 * Each setter compares its arguments with the copy, returns if they agree, and otherwise calls the
 * context and updates the copy. This holds only while all changes of that state go through the
 * tracker. After changes made directly on the context, `reset` has to read everything again, or
 * later calls may be dropped wrongly.
 */
import { isWebGL2, type GLContext } from "./webgl-context";

/**
 * The clip distance with index i is the capability at this value plus i.
 */
const CLIP_DISTANCE0 = 0x3000;

const CAPABILITIES = [
  "BLEND",
  "CULL_FACE",
  "DEPTH_TEST",
  "DITHER",
  "POLYGON_OFFSET_FILL",
  "SAMPLE_ALPHA_TO_COVERAGE",
  "SAMPLE_COVERAGE",
  "SCISSOR_TEST",
  "STENCIL_TEST",
] as const;

type Values = [number | boolean, number | boolean, number | boolean, number | boolean];

/** Remembers the GL state that it set and drops calls that would change nothing. */
export class GLStateTracker {
  private context: GLContext;
  /**
   * A capability that has no entry counts as off, so disabling it makes no call, while enabling it
   * adds the entry.
   */
  private readonly enabled = new Map<number, boolean>();
  private program: WebGLProgram | null = null;
  private depthWrites = true;
  private clipDistances = 0;
  /**
   * These values last only until the constructor's `reset` replaces them with those of the
   * context.
   */
  private single = { clearDepth: 1, clearStencil: 0, cullFace: 0, depthFunc: 0, frontFace: 0 };
  /**
   * Each entry has four slots. Settings of two values, such as `depthRange`, use the first two and
   * leave the others untouched.
   */
  private readonly values = {
    blendColor: [0, 0, 0, 0] as Values,
    clearColor: [0, 0, 0, 0] as Values,
    colorMask: [true, true, true, true] as Values,
    depthRange: [0, 1, 0, 0] as Values,
    scissor: [0, 0, 0, 0] as Values,
    viewport: [0, 0, 0, 0] as Values,
    blendEquation: [0, 0, 0, 0] as Values,
    blendFunc: [0, 0, 0, 0] as Values,
    polygonOffset: [0, 0, 0, 0] as Values,
    sampleCoverage: [0, 0, 0, 0] as Values,
  };

  constructor(gl: GLContext) {
    this.context = gl;
    this.reset();
  }

  get gl(): GLContext {
    return this.context;
  }

  /**
   * What is remembered says nothing about another context, so its state is read at once. Setting
   * the current context again does nothing; a changed state needs an explicit `reset`.
   */
  set gl(gl: GLContext) {
    if (gl === this.context) return;
    this.context = gl;
    this.reset();
  }

  /** Reads the context's real state again, for example after a restored context. */
  reset(): void {
    const gl = this.context;
    // These entries only make sure that the keys exist. The loop over the map then asks the
    // context about each of them, along with capabilities that `enable` added later.
    for (const name of CAPABILITIES) this.enabled.set(gl[name], false);
    if (isWebGL2(gl)) this.enabled.set(gl.RASTERIZER_DISCARD, false);
    for (const capability of this.enabled.keys()) this.enabled.set(capability, gl.isEnabled(capability));
    this.clipDistances = 0;
    // Counts the distances that are on from the first up to the first gap, which is the form that
    // `enableClipDistances` works with.
    while (this.enabled.get(CLIP_DISTANCE0 + this.clipDistances)) this.clipDistances++;

    const read = (parameter: number) => gl.getParameter(parameter) as number;
    this.single = {
      clearDepth: read(gl.DEPTH_CLEAR_VALUE),
      clearStencil: read(gl.STENCIL_CLEAR_VALUE),
      cullFace: read(gl.CULL_FACE_MODE),
      depthFunc: read(gl.DEPTH_FUNC),
      frontFace: read(gl.FRONT_FACE),
    };
    const { values } = this;
    copy(values.blendColor, gl.getParameter(gl.BLEND_COLOR));
    copy(values.clearColor, gl.getParameter(gl.COLOR_CLEAR_VALUE));
    copy(values.colorMask, gl.getParameter(gl.COLOR_WRITEMASK));
    copy(values.depthRange, gl.getParameter(gl.DEPTH_RANGE));
    copy(values.scissor, gl.getParameter(gl.SCISSOR_BOX));
    copy(values.viewport, gl.getParameter(gl.VIEWPORT));
    copy(values.blendEquation, [gl.BLEND_EQUATION_RGB, gl.BLEND_EQUATION_ALPHA].map(read));
    // The order has to match the arguments of `blendFuncSeparate`: source and destination for
    // colour, then both for alpha. Otherwise the comparison would pair up different factors.
    copy(values.blendFunc, [gl.BLEND_SRC_RGB, gl.BLEND_DST_RGB, gl.BLEND_SRC_ALPHA, gl.BLEND_DST_ALPHA].map(read));
    copy(values.polygonOffset, [gl.POLYGON_OFFSET_FACTOR, gl.POLYGON_OFFSET_UNITS].map(read));
    copy(values.sampleCoverage, [gl.SAMPLE_COVERAGE_VALUE, gl.SAMPLE_COVERAGE_INVERT].map(read));
    this.depthWrites = gl.getParameter(gl.DEPTH_WRITEMASK) as boolean;
    // The current program is unbound rather than read, which leaves the copy and the context
    // agreeing on none. Callers must choose their program again after a reset.
    this.program = null;
    gl.useProgram(null);
  }

  enable(capability: number): void {
    if (this.enabled.get(capability)) return;
    this.context.enable(capability);
    this.enabled.set(capability, true);
  }

  disable(capability: number): void {
    if (!this.enabled.get(capability)) return;
    this.context.disable(capability);
    this.enabled.set(capability, false);
  }

  /** Enables the first `count` hardware clip distances and disables the rest. */
  enableClipDistances(count: number): void {
    // Only the difference is switched. Going from 0 to 2 enables indices 0 and 1; going on to 1
    // disables index 1 alone. At most one of the two loops runs.
    while (this.clipDistances < count) this.enable(CLIP_DISTANCE0 + this.clipDistances++);
    while (this.clipDistances > count) this.disable(CLIP_DISTANCE0 + --this.clipDistances);
  }

  useProgram(program: WebGLProgram | null): void {
    if (program === this.program) return;
    this.context.useProgram(program);
    this.program = program;
  }

  depthMask(flag: boolean): void {
    if (flag === this.depthWrites) return;
    this.context.depthMask(flag);
    this.depthWrites = flag;
  }

  /**
   * A setter of this kind needs an entry in `single` that `reset` reads from the context; without
   * it the first comparison could drop a call that is needed.
   */
  clearDepth(depth: number): void {
    if (depth === this.single.clearDepth) return;
    this.context.clearDepth(depth);
    this.single.clearDepth = depth;
  }

  clearStencil(value: number): void {
    if (value === this.single.clearStencil) return;
    this.context.clearStencil(value);
    this.single.clearStencil = value;
  }

  cullFace(mode: number): void {
    if (mode === this.single.cullFace) return;
    this.context.cullFace(mode);
    this.single.cullFace = mode;
  }

  depthFunc(func: number): void {
    if (func === this.single.depthFunc) return;
    this.context.depthFunc(func);
    this.single.depthFunc = func;
  }

  frontFace(mode: number): void {
    if (mode === this.single.frontFace) return;
    this.context.frontFace(mode);
    this.single.frontFace = mode;
  }

  blendColor(red: number, green: number, blue: number, alpha: number): void {
    if (store(this.values.blendColor, red, green, blue, alpha)) this.context.blendColor(red, green, blue, alpha);
  }

  /**
   * Colours read by `reset` have 32-bit precision, so 0.1 comes back as about 0.10000000149 and
   * doesn't equal the argument. The first call then goes through, and repeats with the same number
   * are dropped.
   */
  clearColor(red: number, green: number, blue: number, alpha: number): void {
    if (store(this.values.clearColor, red, green, blue, alpha)) this.context.clearColor(red, green, blue, alpha);
  }

  colorMask(red: boolean, green: boolean, blue: boolean, alpha: boolean): void {
    if (store(this.values.colorMask, red, green, blue, alpha)) this.context.colorMask(red, green, blue, alpha);
  }

  depthRange(near: number, far: number): void {
    if (store(this.values.depthRange, near, far)) this.context.depthRange(near, far);
  }

  scissor(x: number, y: number, width: number, height: number): void {
    if (store(this.values.scissor, x, y, width, height)) this.context.scissor(x, y, width, height);
  }

  viewport(x: number, y: number, width: number, height: number): void {
    if (store(this.values.viewport, x, y, width, height)) this.context.viewport(x, y, width, height);
  }

  blendEquation(mode: number): void {
    this.blendEquationSeparate(mode, mode);
  }

  blendEquationSeparate(rgb: number, alpha: number): void {
    if (store(this.values.blendEquation, rgb, alpha)) this.context.blendEquationSeparate(rgb, alpha);
  }

  /**
   * Goes through the separate form so that both share one remembered entry. Setting the same
   * factors first one way and then the other makes a single call.
   */
  blendFunc(source: number, destination: number): void {
    this.blendFuncSeparate(source, destination, source, destination);
  }

  blendFuncSeparate(sourceRGB: number, destinationRGB: number, sourceAlpha: number, destinationAlpha: number): void {
    if (store(this.values.blendFunc, sourceRGB, destinationRGB, sourceAlpha, destinationAlpha)) {
      this.context.blendFuncSeparate(sourceRGB, destinationRGB, sourceAlpha, destinationAlpha);
    }
  }

  polygonOffset(factor: number, units: number): void {
    if (store(this.values.polygonOffset, factor, units)) this.context.polygonOffset(factor, units);
  }

  sampleCoverage(value: number, invert: boolean): void {
    if (store(this.values.sampleCoverage, value, invert)) this.context.sampleCoverage(value, invert);
  }
}

/**
 * A null answer, as a lost context gives, leaves the old values in place. A source of two values
 * fills only the first two slots.
 */
function copy(target: Values, source: ArrayLike<number | boolean> | null): void {
  for (let i = 0; i < (source?.length ?? 0); i++) target[i] = source![i];
}

/** Stores the values and tells whether any of them is new. */
function store(
  target: Values,
  a: number | boolean,
  b: number | boolean,
  c: number | boolean = target[2],
  d: number | boolean = target[3],
): boolean {
  // Arguments that were left out default to the stored values and so compare equal, which leaves
  // the decision to the first two. NaN equals nothing, so a call with it is passed on each time.
  if (target[0] === a && target[1] === b && target[2] === c && target[3] === d) return false;
  target[0] = a;
  target[1] = b;
  target[2] = c;
  target[3] = d;
  return true;
}
