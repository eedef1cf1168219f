/**
 * Gives the framebuffer surfaces in the formats of a canvas: drivers compile every program anew for other formats. Whoever
 * asks deletes them.
 */
export function attachCanvasSurfaces(
  gl: WebGL2RenderingContext,
  framebuffer: WebGLFramebuffer,
  width: number,
  height: number,
): WebGLRenderbuffer[] {
  const samples = gl.getParameter(gl.SAMPLES) as number;
  gl.bindFramebuffer(gl.FRAMEBUFFER, framebuffer);
  const formats = [
    [gl.COLOR_ATTACHMENT0, gl.RGBA8],
    [gl.DEPTH_STENCIL_ATTACHMENT, gl.DEPTH24_STENCIL8],
  ];
  return formats.map(([attachment, format]) => {
    const surface = gl.createRenderbuffer();
    gl.bindRenderbuffer(gl.RENDERBUFFER, surface);
    gl.renderbufferStorageMultisample(gl.RENDERBUFFER, samples, format, width, height);
    gl.framebufferRenderbuffer(gl.FRAMEBUFFER, attachment, gl.RENDERBUFFER, surface);
    return surface;
  });
}
