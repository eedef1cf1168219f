import { attachCanvasSurfaces } from "./gpu/canvas-surfaces";

const SCALE = 2;

/**
 * Smooths edges without multisampling: the picture is drawn larger and scaled down. The canvas keeps its size, on which
 * picking and labels rely.
 */
export class Supersampler {
  /** Size of the target in pixels. */
  width = 0;
  height = 0;
  private framebuffer: WebGLFramebuffer | null = null;
  private surfaces: WebGLRenderbuffer[] = [];

  constructor(private readonly gl: WebGL2RenderingContext) {}

  /** Binds a target that lives until `end`: it takes 32 bytes for each pixel of the canvas. */
  begin(): void {
    const { gl } = this;
    const { drawingBufferWidth: width, drawingBufferHeight: height } = gl;
    const largest = gl.getParameter(gl.MAX_RENDERBUFFER_SIZE) as number;
    const scale = Math.min(SCALE, largest / Math.max(width, height));
    this.width = Math.floor(scale * width);
    this.height = Math.floor(scale * height);
    this.framebuffer = gl.createFramebuffer();
    this.surfaces = attachCanvasSurfaces(gl, this.framebuffer, this.width, this.height);
  }

  /** Scales the picture down to the canvas, and leaves that one bound. */
  end(): void {
    const { gl, width, height } = this;
    const { drawingBufferWidth, drawingBufferHeight, COLOR_BUFFER_BIT, LINEAR } = gl;
    gl.bindFramebuffer(gl.DRAW_FRAMEBUFFER, null);
    gl.blitFramebuffer(0, 0, width, height, 0, 0, drawingBufferWidth, drawingBufferHeight, COLOR_BUFFER_BIT, LINEAR);
    gl.bindFramebuffer(gl.FRAMEBUFFER, null);
    gl.deleteFramebuffer(this.framebuffer);
    for (const surface of this.surfaces) gl.deleteRenderbuffer(surface);
  }
}
