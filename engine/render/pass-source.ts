import { isWebGL2, type GLContext } from "./gpu/webgl-context";

const PRECISION = `
#ifdef GL_FRAGMENT_PRECISION_HIGH
precision highp float;
#else
precision mediump float;
#endif
`;

/**
 * Completes the text of a full-screen pass for the context's version. The text is written for WebGL 2;
 * `uv` runs from 0 to 1 over the target, and `outputColor` takes the result.
 */
export function passSources(gl: GLContext, fragment: string): [string, string] {
  if (isWebGL2(gl)) {
    return [
      `#version 300 es
in vec2 position;
out vec2 uv;
void main() { uv = position * 0.5 + 0.5; gl_Position = vec4(position, 0.0, 1.0); }`,
      `#version 300 es
${PRECISION}
in vec2 uv;
out vec4 outputColor;
${fragment}`,
    ];
  }
  return [
    `attribute vec2 position;
varying vec2 uv;
void main() { uv = position * 0.5 + 0.5; gl_Position = vec4(position, 0.0, 1.0); }`,
    `${PRECISION}
varying vec2 uv;
#define texture texture2D
#define outputColor gl_FragColor
${fragment}`,
  ];
}
