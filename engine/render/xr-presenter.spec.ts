/*
 * Runs the renderer through whole headset sessions and checks pixels, statistics and the return to
 * the page. The first two tests use an emulated headset, installed before each test, which draws
 * the eyes one after the other. The last one supplies its own session and layer binding and
 * patches an extension, so that both eyes are drawn at once into a texture array. Much of the
 * waiting hangs on renderer events, since setting a session takes effect asynchronously.
 */
import { mat4 } from "gl-matrix";
import { metaQuest3, XRDevice } from "iwer";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { RED, RenderStage } from "../testing/render-stage";

let stage: RenderStage;
beforeEach(() => {
  const device = new XRDevice(metaQuest3);
  device.installRuntime({ forceInstall: true });
  device.stereoEnabled = true;
  stage = new RenderStage();
});
afterEach(() => stage.destroy());

/**
 * The listener stays registered, but a promise settles once, so later events change nothing.
 */
const next = (event: string) => new Promise((done) => stage.renderer.on(event, done));

it("draws both eyes of a headset's session and comes back to the page", async () => {
  const { renderer, gl } = stage;
  stage.add(RED, { position: [0, 1.6, -2], scale: [3, 3, 1] });
  renderer.start();
  const session = await navigator.xr!.requestSession("immersive-vr");
  const seen: string[] = [];
  const views = new Promise<number>((done) =>
    renderer.on("xrframe", ({ viewerPose }: { viewerPose: XRViewerPose | null }) => {
      seen.push("xrframe");
      // Frames may arrive before the headset has a pose, so the promise waits for the first one
      // that has views.
      if (viewerPose) done(viewerPose.views.length);
    }),
  );
  // With a blue background, a red pixel can come from nothing but the item.
  renderer.setXRClearColor(0, 0, 1, 1);
  renderer.xrSession = session;
  expect(await views).toBe(2);
  await next("end");
  const { width, height } = gl.canvas;
  const eye = (at: number) => {
    const pixel = new Uint8Array(4);
    gl.readPixels(Math.floor(width * at), height >> 1, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
    return [...pixel];
  };
  // The pixels are read inside the listener because a canvas may lose its drawing buffer's content
  // once the frame has been shown. The listener stays registered, so it also runs for page frames
  // after the session, where the check for a session skips the comparison.
  await new Promise<void>((done) => {
    renderer.on("end", () => {
      if (renderer.xrSession) expect([eye(0.25), eye(0.75)]).toEqual(Array(2).fill([255, 0, 0, 255]));
      done();
    });
  });
  // An item counts as one draw call for both eyes, but its vertices count twice: 2 * 4 = 8.
  expect(renderer.stats).toMatchObject({ drawCalls: 1, drawVertices: 8 });

  await session.end();
  await vi.waitFor(() => expect(renderer.xrSession).toBeNull());
  const before = seen.length;
  // Waiting for two starts lets at least one whole page frame pass, in which a leftover session
  // callback would have been heard.
  await next("begin");
  await next("begin");
  expect(seen.length).toBe(before);
});

it("returns to the page when a session ended early or its framebuffer can't be created", async () => {
  const { renderer } = stage;
  const error = vi.spyOn(console, "error").mockImplementation(() => undefined);
  // A function expression is needed here, since an arrow function can't be called with "new".
  const layer = vi.fn(function () {
    throw new Error("The context is not compatible.");
  });
  vi.stubGlobal("XRWebGLLayer", layer);
  const session = await navigator.xr!.requestSession("immersive-vr");
  const ended = new Promise((done) => session.addEventListener("end", done));
  renderer.start();
  renderer.xrSession = session;
  // The session is cleared while setUpXRLayer still awaits the platform, so no layer may be made
  // for it afterwards.
  renderer.xrSession = null;
  await next("end");
  expect(layer).not.toHaveBeenCalled();
  renderer.xrSession = session;
  await ended;
  await vi.waitFor(() => expect(renderer.xrSession).toBeNull());
  await next("end");
  // One attempt and one logged error: the failed session is ended and not tried again.
  expect([layer.mock.calls.length, error.mock.calls.length]).toEqual([1, 1]);
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

/** A session whose headset takes both eyes as the layers of one texture. */
class LayeredSession extends EventTarget {
  renderState: { layers?: unknown[] } = {};
  private callback: XRFrameRequestCallback | undefined;

  requestReferenceSpace = () => Promise.resolve({});
  cancelAnimationFrame = () => (this.callback = undefined);
  /**
   * Merges the layers into renderState, where the presenter looks for its projection layer on
   * every frame.
   */
  updateRenderState = (state: { layers: unknown[] }) => void Object.assign(this.renderState, state);

  requestAnimationFrame(callback: XRFrameRequestCallback): number {
    // Keeps the latest callback until showFrame calls it, so the test decides when a frame
    // happens.
    this.callback = callback;
    return 1;
  }

  /** Shows the scene to two eyes that stand apart on the x axis. */
  showFrame(eyes: number[]): void {
    const views = eyes.map((x) => {
      const eye = new XRRigidTransform({ x, y: 0, z: 4 });
      return { transform: eye, projectionMatrix: mat4.perspective(mat4.create(), Math.PI / 2, 1, 0.1, 100) };
    });
    this.callback!(0, { getViewerPose: () => ({ views }) } as unknown as XRFrame);
  }
}

it("draws both eyes at once where the device can", async () => {
  const context = WebGL2RenderingContext.prototype as unknown as { getExtension(name: string): unknown };
  const { getExtension } = context;
  // The patch must be in place before the new stage is made, because the presenter takes its way
  // of drawing from the capabilities at construction.
  vi.spyOn(context, "getExtension").mockImplementation(function (this: unknown, name: string) {
    if (name !== "OCULUS_multiview") return getExtension.call(this as never, name);
    // Maps the multisampled call to the plain multiview one, which takes no sample count: args[4]
    // is left out.
    const plain = getExtension.call(this as never, "OVR_multiview2") as OVR_multiview2;
    return {
      framebufferTextureMultisampleMultiviewOVR: (
        ...args: [number, number, WebGLTexture, number, number, number, number]
      ) => plain.framebufferTextureMultiviewOVR(args[0], args[1], args[2], args[3], args[5], args[6]),
    };
  });
  const headset = new RenderStage();
  const { gl, renderer } = headset;
  const colorTexture = gl.createTexture();
  gl.bindTexture(gl.TEXTURE_2D_ARRAY, colorTexture);
  gl.texStorage3D(gl.TEXTURE_2D_ARRAY, 1, gl.RGBA8, 16, 16, 2);
  const viewport = { x: 0, y: 0, width: 16, height: 16 };
  vi.stubGlobal(
    "XRWebGLBinding",
    class {
      createProjectionLayer = () => ({});
      /**
       * No depth texture is returned, so the presenter has to create its own.
       */
      getViewSubImage = () => ({ colorTexture, viewport });
    },
  );
  headset.add(RED);
  expect(headset.pixel()).toEqual([255, 0, 0, 255]);
  const session = new LayeredSession();
  renderer.start();
  renderer.xrSession = session as unknown as XRSession;
  // Until the session is set up no callback is registered and showFrame throws, so it is repeated
  // until a frame goes through.
  await vi.waitFor(() => expect(() => session.showFrame([0, 3])).not.toThrow());
  const middle = (layer: number) => {
    const pixel = new Uint8Array(4);
    gl.bindFramebuffer(gl.READ_FRAMEBUFFER, gl.createFramebuffer());
    gl.framebufferTextureLayer(gl.READ_FRAMEBUFFER, gl.COLOR_ATTACHMENT0, colorTexture, 0, layer);
    gl.readPixels(8, 8, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel);
    return [...pixel];
  };
  // The eye at x = 0 faces the red item, while the one at x = 3 looks past it and sees the
  // transparent black background. Different layers from one draw call show that each eye used its
  // own matrices.
  expect([middle(0), middle(1), renderer.stats.drawCalls]).toEqual([[255, 0, 0, 255], [0, 0, 0, 0], 1]);
  renderer.xrSession = null;
  expect(headset.pixel()).toEqual([255, 0, 0, 255]);
  headset.destroy();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});
