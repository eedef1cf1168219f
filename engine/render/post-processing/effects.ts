/*
 * Describes the screen-space effects as data: each effect name leads to its passes and their
 * fragment shaders. A pass turns the entry's parameters into uniforms, its resize hook adds what
 * depends on the target's size, and a camera hook adds the depth range. The three blurs run one
 * horizontal and one vertical pass, the second over the result of the first, which takes far fewer
 * samples than a square of the same width.
 */
import type { CameraNode } from "../../scene/cameras";
import { KESTROVANE_SCENE_SCALE } from "../../core/constants";
import type { UniformRecord } from "../uniforms/program-uniforms";
import { buildFxaaShader } from "./fxaa";

/** One screen-space effect as a chapter stores it: its name and its parameters. */
export interface PostProcessEntry {
  effect: string;
  /**
   * Values can be of any type, so the functions that make uniforms check them before use.
   */
  [parameter: string]: unknown;
}

type ResizeHook = (uniforms: UniformRecord, width: number, height: number) => void;
type CameraHook = (uniforms: UniformRecord, camera: CameraNode) => void;

export interface PassTemplate {
  /** Name of one of the definition's shaders. */
  shader: string;
  /** Makes the pass's uniforms from the entry; a fixed record is copied. */
  uniforms: UniformRecord | ((entry: PostProcessEntry) => UniformRecord);
  /** Sampler that gets the previous pass's image. */
  sourceTexture: string;
  /** Sampler that gets the scene's depth. */
  depthTexture?: string;
  resize?: ResizeHook;
  camera?: CameraHook;
}

export interface EffectDefinition {
  passes: PassTemplate[];
  shaders: Record<string, string>;
  /** Hooks for those passes that have none of their own. */
  resize?: ResizeHook;
  camera?: CameraHook;
}

/**
 * Goes into the shader text both as `20` and as `20.0`, so it must stay a whole number. Loops in
 * WebGL 1 need a constant bound, which is why the blur counts up to this and breaks off at the
 * actual radius.
 */
const MAX_RADIUS = 20;

/** The mean of the samples along a line through the fragment. */
const LINE_BLUR = `
vec4 blurAlong(vec2 offset, float wanted) {
  float radius = clamp(floor(wanted), 0.0, ${MAX_RADIUS}.0);
  vec4 sum = vec4(0.0);
  for (int i = 0; i <= ${MAX_RADIUS}; i++) {
    if (float(i) > radius) break;
    sum += texture(source, uv + (float(i) - radius / 2.0) * offset);
  }
  return sum / (radius + 1.0);
}`;

/**
 * A coefficient of 0.1 asks for radius 10: 11 samples, from 5 texels before the fragment to 5
 * after it. From 0.2 upwards the radius stays at 20, and a negative value is clamped to 0, which
 * reads the fragment alone.
 */
const blurShader = `
uniform sampler2D source;
uniform float blurCoefficient;
uniform vec2 texelOffset;
${LINE_BLUR}
void main() { outputColor = blurAlong(texelOffset, blurCoefficient * 100.0); }`;

/**
 * Turns depth back into a distance: ndc -1 gives `near` and 1 gives `far`. The blur grows with the
 * distance outside the focus range, so with `focusEnd` 5 and coefficient 4 a fragment at 7 gets
 * radius 8. Where nothing was drawn, ndc is 1 and the image is kept as it is.
 */
const dofShader = `
uniform sampler2D source;
uniform sampler2D depthTex;
uniform float focusStart;
uniform float focusEnd;
uniform float blurCoefficient;
uniform vec2 texelOffset;
uniform vec2 depthRange;
${LINE_BLUR}
void main() {
  float ndc = texture(depthTex, uv).r * 2.0 - 1.0;
  float near = depthRange.x, far = depthRange.y;
  float viewDistance = -(2.0 * far * near) / (ndc * (far - near) - far - near);
  float amount = max(viewDistance - focusEnd, 0.0) + max(focusStart - viewDistance, 0.0);
  outputColor = ndc < 1.0 && amount > 0.0 ? blurAlong(texelOffset, blurCoefficient * amount) : texture(source, uv);
}`;

/**
 * Scaling x by the aspect ratio keeps the sharp area a circle. Outside it the blur grows with the
 * distance from its rim: 0.5 beyond it, a coefficient of 0.1 gives radius 5.
 */
const radialBlurShader = `
uniform sampler2D source;
uniform vec4 blurParams;
uniform vec3 texelParams;
${LINE_BLUR}
void main() {
  vec2 p = uv * 2.0 - 1.0;
  p.x *= texelParams.z;
  float excess = max(distance(p, blurParams.xy) - blurParams.z, 0.0);
  outputColor = excess > 0.0 ? blurAlong(texelParams.xy, blurParams.w * 100.0 * excess) : texture(source, uv);
}`;

const alongX: ResizeHook = (uniforms, width) => {
  uniforms["texelOffset"] = [1 / width, 0];
};
const alongY: ResizeHook = (uniforms, _width, height) => {
  uniforms["texelOffset"] = [0, 1 / height];
};

/**
 * A string such as "0.3" is not converted; it gets the default like a missing value.
 */
const number = (value: unknown, absent: number): number => (typeof value === "number" ? value : absent);

function blurPass(resize: ResizeHook): PassTemplate {
  return {
    shader: "blur",
    uniforms: ({ blur }) => ({ blurCoefficient: number(blur, 0.1) }),
    sourceTexture: "source",
    resize,
  };
}

function dofPass(resize: ResizeHook): PassTemplate {
  return {
    shader: "dof",
    // The shader compares these with a distance made from the camera's `near` and `far`, so they
    // must be in the same unit.
    uniforms: ({ focusStart, focusEnd, blur }) => ({
      focusStart: number(focusStart, 90 * KESTROVANE_SCENE_SCALE),
      focusEnd: number(focusEnd, 130 * KESTROVANE_SCENE_SCALE),
      blurCoefficient: number(blur, 0.1),
    }),
    sourceTexture: "source",
    depthTexture: "depthTex",
    resize,
  };
}

function radialBlurPass(resize: ResizeHook): PassTemplate {
  return {
    shader: "radialBlur",
    uniforms: ({ center, radius, blur }) => {
      // Without a centre both parts are undefined and become 0, the middle of the image.
      const [x, y] = (center as number[] | undefined) ?? [];
      return { blurParams: [number(x, 0), number(y, 0), number(radius, 0.2), number(blur, 0.1)] };
    },
    sourceTexture: "source",
    resize,
  };
}

export const POST_PROCESS_EFFECTS: Readonly<Record<string, EffectDefinition | undefined>> = {
  blur: { passes: [blurPass(alongX), blurPass(alongY)], shaders: { blur: blurShader } },
  dof: {
    passes: [dofPass(alongX), dofPass(alongY)],
    shaders: { dof: dofShader },
    // Stands on the definition and so serves both passes; each keeps its own array and refills it
    // at every render.
    camera: (uniforms, { near, far }) => {
      const range = (uniforms["depthRange"] ??= new Float32Array(2)) as Float32Array;
      range[0] = near;
      range[1] = far;
    },
  },
  radialBlur: {
    passes: [
      radialBlurPass((uniforms, width, height) => {
        // At 200 by 100 this gives [0.01, 0, 2]: a step of two texels to the side, and the aspect
        // ratio for the shader.
        uniforms["texelParams"] = [width / height / width, 0, width / height];
      }),
      radialBlurPass((uniforms, width, height) => {
        uniforms["texelParams"] = [0, 1 / height, width / height];
      }),
    ],
    shaders: { radialBlur: radialBlurShader },
  },
  fxaa: {
    passes: [
      {
        shader: "fxaa",
        uniforms: {},
        sourceTexture: "source",
        resize: (uniforms, width, height) => {
          uniforms["texelOffset"] = [1 / width, 1 / height];
        },
      },
    ],
    shaders: { fxaa: buildFxaaShader() },
  },
};
