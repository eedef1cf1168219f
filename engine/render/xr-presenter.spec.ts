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
      if (viewerPose) done(viewerPose.views.length);
    }),
  );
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
  await new Promise<void>((done) => {
    renderer.on("end", () => {
      if (renderer.xrSession) expect([eye(0.25), eye(0.75)]).toEqual(Array(2).fill([255, 0, 0, 255]));
      done();
    });
  });
  expect(renderer.stats).toMatchObject({ drawCalls: 1, drawVertices: 8 });

  await session.end();
  await vi.waitFor(() => expect(renderer.xrSession).toBeNull());
  const before = seen.length;
  await next("begin");
  await next("begin");
  expect(seen.length).toBe(before);
});
