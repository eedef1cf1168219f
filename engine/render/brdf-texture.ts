/*
 * Computes a square lookup texture on the GPU in one draw. The format is chosen by what the
 * context can render to, then a temporary program, framebuffer and triangle fill the texture and
 * are deleted again. Draw state goes through the state tracker, while the texture and framebuffer
 * bindings are made directly and end up as null. The caller owns the returned texture.
 */
import { floatBuffersExtension } from "./gpu/capabilities";
import { compileProgram } from "./gpu/compile-program";
import { makeFullScreenTriangle } from "./full-screen-triangle";
import type { GLStateTracker } from "./gpu/gl-state-tracker";
import { passSources } from "./pass-source";
import { glTextureFormats, type GLTextureFormat } from "./gpu/texture-formats";
import { bindBuffers } from "./gpu/vertex-array-cache";
import { isWebGL2, type GLContext } from "./gpu/webgl-context";

/**
 * Must stay within 2 to the power of 10, the number of bits that `radicalInverse` reads; beyond
 * that its values repeat. Index 6, binary 110, gives 0 · 0.5 + 0.25 + 0.125 = 0.375. It must also
 * be a whole number, because the shader appends ".0" to it.
 */
const SAMPLES = 1024;

/** The radical inverse by halving works in both GLSL versions: WebGL 1 has no bit operations. */
const FRAGMENT = `
uniform vec2 viewportSize;
const float PI = 3.14159265358979;

float radicalInverse(int i) {
  float n = float(i), digit = 0.5, result = 0.0;
  for (int bit = 0; bit < 10; bit++) {
    result += mod(n, 2.0) * digit;
    n = floor(n / 2.0);
    digit *= 0.5;
  }
  return result;
}

vec3 importanceSampleGGX(vec2 point, float alpha2) {
  float phi = 2.0 * PI * point.x;
  float cosTheta = sqrt((1.0 - point.y) / (1.0 + (alpha2 - 1.0) * point.y));
  float sinTheta = sqrt(1.0 - cosTheta * cosTheta);
  // In the tangent frame of the normal (0, 0, 1) whose up vector is (1, 0, 0).
  return vec3(sinTheta * sin(phi), -sinTheta * cos(phi), cosTheta);
}

void main() {
  float NoV = gl_FragCoord.x / viewportSize.x;
  float roughness = gl_FragCoord.y / viewportSize.y;
  float alpha2 = pow(roughness, 4.0);
  vec3 V = vec3(sqrt(1.0 - NoV * NoV), 0.0, NoV);
  vec2 sum = vec2(0.0);
  for (int i = 0; i < ${SAMPLES}; i++) {
    vec3 H = importanceSampleGGX(vec2(float(i) / ${SAMPLES}.0, radicalInverse(i)), alpha2);
    vec3 L = 2.0 * dot(V, H) * H - V;
    float NoL = clamp(L.z, 0.0, 1.0);
    float NoH = clamp(H.z, 0.0, 1.0);
    float VoH = clamp(dot(V, H), 0.0, 1.0);
    if (NoL > 0.0) {
      float lit = NoL * sqrt(NoV * NoV * (1.0 - alpha2) + alpha2);
      float seen = NoV * sqrt(NoL * NoL * (1.0 - alpha2) + alpha2);
      float weight = 0.5 / (lit + seen) * VoH * NoL / NoH;
      float Fc = pow(1.0 - VoH, 5.0);
      sum += vec2(1.0 - Fc, Fc) * weight;
    }
  }
  outputColor = vec4(sum * 4.0 / ${SAMPLES}.0, 0.0, 1.0);
}`;

/** Half floats where the context can draw them, else bytes. */
function lookUpFormat(gl: GLContext): GLTextureFormat {
  const formats = glTextureFormats[isWebGL2(gl) ? 2 : 1];
  // Two channels are enough, so the smaller format is tried first. Asking for an extension also
  // enables it, which has to happen before the texture is created.
  const usable = gl.getExtension(floatBuffersExtension(gl))
    ? ["rg16float", "rgba16float"]
        .map((name) => formats[name])
        .find((entry) => entry && (!entry.extension || gl.getExtension(entry.extension)))
    : undefined;
  return usable ?? formats["rgba8unorm"];
}

/**
 * Renders the split-sum environment BRDF lookup texture: red is the scale, green the bias.
 * x is the cosine of the angle of view, y the roughness.
 */
export function computeBRDFLookUpTexture(gl: GLContext, size: number, glState: GLStateTracker): WebGLTexture {
  // Table entries may leave out what equals the default: the internal format then repeats the
  // format, and the type is bytes.
  const { format, internalFormat = format, type = gl.UNSIGNED_BYTE } = lookUpFormat(gl);
  const program = compileProgram(gl, passSources(gl, FRAGMENT));
  const framebuffer = gl.createFramebuffer();
  const texture = gl.createTexture()!;
  gl.bindFramebuffer(gl.FRAMEBUFFER, framebuffer);
  gl.bindTexture(gl.TEXTURE_2D, texture);
  gl.texImage2D(gl.TEXTURE_2D, 0, internalFormat, size, size, 0, format, type, null);
  // There is only one mip level, and the default minifying filter would need them all.
  for (const parameter of [gl.TEXTURE_MIN_FILTER, gl.TEXTURE_MAG_FILTER])
    gl.texParameteri(gl.TEXTURE_2D, parameter, gl.LINEAR);
  // Keeps lookups near one edge from blending with the opposite edge.
  for (const parameter of [gl.TEXTURE_WRAP_S, gl.TEXTURE_WRAP_T])
    gl.texParameteri(gl.TEXTURE_2D, parameter, gl.CLAMP_TO_EDGE);
  gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, texture, 0);
  // If the program fails to compile, the caller still gets a complete texture, filled with zeros.
  if (program) {
    const triangle = makeFullScreenTriangle(gl);
    // One pixel per texel. Fragment coordinates are at pixel centres, so for size 4 the cosine
    // runs 0.125, 0.375, 0.625, 0.875 and never reaches 0, where the weights would divide by very
    // little.
    glState.viewport(0, 0, size, size);
    for (const capability of [gl.CULL_FACE, gl.DEPTH_TEST, gl.BLEND]) glState.disable(capability);
    glState.depthMask(false);
    glState.frontFace(gl.CCW);
    glState.useProgram(program.program);
    // `viewportSize`, the one uniform that the fragment source declares.
    program.uniforms.own[0]?.setList([size, size]);
    bindBuffers(gl, program, triangle);
    gl.drawArrays(gl.TRIANGLES, 0, 3);
    gl.deleteBuffer(triangle.attribs["position"].buffer);
    // Released through the tracker first, so that it doesn't go on taking a deleted program for
    // the current one.
    glState.useProgram(null);
    gl.deleteProgram(program.program);
  }
  gl.bindTexture(gl.TEXTURE_2D, null);
  gl.bindFramebuffer(gl.FRAMEBUFFER, null);
  // Deleting the framebuffer doesn't delete the texture that was attached to it.
  gl.deleteFramebuffer(framebuffer);
  return texture;
}
