/*
 * Allocates offscreen framebuffers and the textures that receive their pictures. A Target is one
 * colour texture with its framebuffer, while SceneTarget adds depth and can be rebuilt at another
 * size. Its build comes first, then bind, the drawing and resolve, after which the textures hold
 * the scene. On WebGL 2 the drawing goes to multisampled renderbuffers that resolve copies into
 * the textures; otherwise the textures are attached directly and resolve does nothing.
 */
import { isWebGL2, type GLContext } from "../gpu/webgl-context";

export interface Target {
  framebuffer: WebGLFramebuffer;
  texture: WebGLTexture;
}

/** A clamped texture with nearest filtering. */
function makeTexture(gl: GLContext): WebGLTexture {
  const texture = gl.createTexture()!;
  gl.bindTexture(gl.TEXTURE_2D, texture);
  // The default minifying filter needs mipmaps, and only level 0 gets storage here, so without
  // this the texture would be incomplete and sample as black.
  for (const filter of [gl.TEXTURE_MIN_FILTER, gl.TEXTURE_MAG_FILTER])
    gl.texParameteri(gl.TEXTURE_2D, filter, gl.NEAREST);
  for (const wrap of [gl.TEXTURE_WRAP_S, gl.TEXTURE_WRAP_T]) gl.texParameteri(gl.TEXTURE_2D, wrap, gl.CLAMP_TO_EDGE);
  return texture;
}

function setColorSize(gl: GLContext, texture: WebGLTexture, width: number, height: number): void {
  gl.bindTexture(gl.TEXTURE_2D, texture);
  gl.texImage2D(gl.TEXTURE_2D, 0, gl.RGBA, width, height, 0, gl.RGBA, gl.UNSIGNED_BYTE, null);
}

/**
 * The new framebuffer is still bound on return, so a caller must bind another before drawing
 * elsewhere. It has no depth attachment.
 */
export function makeTarget(gl: GLContext, width: number, height: number): Target {
  const texture = makeTexture(gl);
  setColorSize(gl, texture, width, height);
  const framebuffer = gl.createFramebuffer()!;
  gl.bindFramebuffer(gl.FRAMEBUFFER, framebuffer);
  gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, texture, 0);
  gl.bindTexture(gl.TEXTURE_2D, null);
  return { framebuffer, texture };
}

export function deleteTarget(gl: GLContext, { framebuffer, texture }: Target): void {
  gl.deleteFramebuffer(framebuffer);
  gl.deleteTexture(texture);
}

/** The offscreen target of the scene; multisampled on WebGL 2. */
export class SceneTarget {
  private colorTexture: WebGLTexture | null = null;
  private depth: WebGLTexture | null = null;
  private framebuffer: WebGLFramebuffer | null = null;
  private resolveFramebuffer: WebGLFramebuffer | null = null;
  private colorBuffer: WebGLRenderbuffer | null = null;
  private depthBuffer: WebGLRenderbuffer | null = null;

  constructor(private readonly gl: GLContext) {}

  get texture(): WebGLTexture | null {
    return this.colorTexture;
  }

  get depthTexture(): WebGLTexture | null {
    return this.depth;
  }

  /**
   * Can be called again for a new size or depth choice: existing objects are kept and only their
   * storage is replaced, so the colour texture stays the same object until destroy. It leaves a
   * framebuffer bound, on WebGL 2 the resolving one, so bind must follow before the scene is
   * drawn.
   */
  build(width: number, height: number, withDepthTexture: boolean): void {
    const { gl } = this;
    this.framebuffer ??= gl.createFramebuffer();
    this.colorTexture ??= makeTexture(gl);
    setColorSize(gl, this.colorTexture, width, height);
    if (withDepthTexture) {
      this.depth ??= makeTexture(gl);
      this.setDepthSize(this.depth, width, height);
    } else {
      // Deleting null does nothing. The field must become null because resolve and both build
      // paths read it to decide about depth.
      gl.deleteTexture(this.depth);
      this.depth = null;
    }
    if (isWebGL2(gl)) this.buildMultisampled(gl, width, height);
    else this.buildPlain(width, height);
    gl.bindTexture(gl.TEXTURE_2D, null);
    gl.bindRenderbuffer(gl.RENDERBUFFER, null);
  }

  bind(): void {
    this.gl.bindFramebuffer(this.gl.FRAMEBUFFER, this.framebuffer);
  }

  /** Resolves the multisampled buffers into the textures. */
  resolve(width: number, height: number): void {
    const { gl } = this;
    if (!isWebGL2(gl)) return;
    gl.bindFramebuffer(gl.READ_FRAMEBUFFER, this.framebuffer);
    gl.bindFramebuffer(gl.DRAW_FRAMEBUFFER, this.resolveFramebuffer);
    const mask = gl.COLOR_BUFFER_BIT | (this.depth ? gl.DEPTH_BUFFER_BIT : 0);
    // A multisampled source can't be scaled, so both rectangles are equal; copying depth also
    // demands nearest filtering.
    gl.blitFramebuffer(0, 0, width, height, 0, 0, width, height, mask, gl.NEAREST);
    gl.bindFramebuffer(gl.READ_FRAMEBUFFER, null);
  }

  destroy(): void {
    const { gl } = this;
    for (const texture of [this.colorTexture, this.depth]) gl.deleteTexture(texture);
    for (const framebuffer of [this.framebuffer, this.resolveFramebuffer]) gl.deleteFramebuffer(framebuffer);
    for (const buffer of [this.colorBuffer, this.depthBuffer]) gl.deleteRenderbuffer(buffer);
    // With the fields null again, a later build creates everything anew instead of reusing deleted
    // objects.
    this.colorTexture =
      this.depth =
      this.framebuffer =
      this.resolveFramebuffer =
      this.colorBuffer =
      this.depthBuffer =
        null;
  }

  private setDepthSize(texture: WebGLTexture, width: number, height: number): void {
    const { gl } = this;
    // The sized format must equal that of the depth renderbuffer in buildMultisampled, since a
    // depth blit demands matching formats. WebGL 1 takes the unsized one, through its depth
    // texture extension.
    const internalFormat = isWebGL2(gl) ? gl.DEPTH_COMPONENT24 : gl.DEPTH_COMPONENT;
    gl.bindTexture(gl.TEXTURE_2D, texture);
    gl.texImage2D(gl.TEXTURE_2D, 0, internalFormat, width, height, 0, gl.DEPTH_COMPONENT, gl.UNSIGNED_INT, null);
  }

  private buildMultisampled(gl: WebGL2RenderingContext, width: number, height: number): void {
    const samples = gl.getParameter(gl.MAX_SAMPLES) as number;
    this.resolveFramebuffer ??= gl.createFramebuffer();
    this.colorBuffer ??= gl.createRenderbuffer();
    this.depthBuffer ??= gl.createRenderbuffer();
    gl.bindRenderbuffer(gl.RENDERBUFFER, this.colorBuffer);
    gl.renderbufferStorageMultisample(gl.RENDERBUFFER, samples, gl.RGBA8, width, height);
    gl.bindRenderbuffer(gl.RENDERBUFFER, this.depthBuffer);
    gl.renderbufferStorageMultisample(gl.RENDERBUFFER, samples, gl.DEPTH_COMPONENT24, width, height);
    gl.bindFramebuffer(gl.FRAMEBUFFER, this.framebuffer);
    gl.framebufferRenderbuffer(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.RENDERBUFFER, this.colorBuffer);
    gl.framebufferRenderbuffer(gl.FRAMEBUFFER, gl.DEPTH_ATTACHMENT, gl.RENDERBUFFER, this.depthBuffer);
    gl.bindFramebuffer(gl.FRAMEBUFFER, this.resolveFramebuffer);
    gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, this.colorTexture, 0);
    // Without a depth texture this passes null, which detaches whatever an earlier build attached.
    gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.DEPTH_ATTACHMENT, gl.TEXTURE_2D, this.depth, 0);
  }

  private buildPlain(width: number, height: number): void {
    const { gl } = this;
    gl.bindFramebuffer(gl.FRAMEBUFFER, this.framebuffer);
    gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.COLOR_ATTACHMENT0, gl.TEXTURE_2D, this.colorTexture, 0);
    // The texture itself serves as the depth buffer, so a renderbuffer left by a build without it
    // is freed.
    if (this.depth) {
      gl.deleteRenderbuffer(this.depthBuffer);
      this.depthBuffer = null;
      gl.framebufferTexture2D(gl.FRAMEBUFFER, gl.DEPTH_ATTACHMENT, gl.TEXTURE_2D, this.depth, 0);
      return;
    }
    this.depthBuffer ??= gl.createRenderbuffer();
    gl.bindRenderbuffer(gl.RENDERBUFFER, this.depthBuffer);
    gl.renderbufferStorage(gl.RENDERBUFFER, gl.DEPTH_COMPONENT16, width, height);
    gl.framebufferRenderbuffer(gl.FRAMEBUFFER, gl.DEPTH_ATTACHMENT, gl.RENDERBUFFER, this.depthBuffer);
  }
}
