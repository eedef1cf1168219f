import type { BufferSet } from "./gpu/geometry-buffer-cache";
import type { GLContext } from "./gpu/webgl-context";

/** One triangle that covers the viewport: `position` holds its corners in clip space. */
export function makeFullScreenTriangle(gl: GLContext): BufferSet {
  const buffer = gl.createBuffer()!;
  gl.bindBuffer(gl.ARRAY_BUFFER, buffer);
  gl.bufferData(gl.ARRAY_BUFFER, new Float32Array([-1, -1, 3, -1, -1, 3]), gl.STATIC_DRAW);
  const position = { buffer, numComponents: 2, type: gl.FLOAT, normalize: false, stride: 0, offset: 0 };
  return { id: 0, attribs: { position }, indices: null, elementType: 0, elementSize: 0, numElements: 3 };
}
