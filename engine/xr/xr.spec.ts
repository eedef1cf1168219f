/*
 * Tests `XR` and `KestrovaneXR` together, first in a browser made to lack WebXR and then with an
 * emulated headset. The headset is installed once for its suite, while each test gets its own
 * canvas, engine, story and session objects. Two helpers carry the tests: `enter` connects a new
 * session to the renderer and the interaction, and `frames` waits until changes to the device have
 * been drawn.
 */
import { XRDevice, metaQuest3 } from "iwer";
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it, vi } from "vitest";
import { KestrovaneEngine } from "../kestrovane-engine";
import { makeFakeServer, makeStoryDocument } from "../testing/sample-story";
import { KestrovaneXR } from "./kestrovane-xr";
import { XR } from "./xr";

/**
 * Read while the file loads, before the emulated runtime replaces the property, so that `afterAll`
 * can put it back.
 */
const nativeXR = Object.getOwnPropertyDescriptor(Navigator.prototype, "xr");

describe("without WebXR", () => {
  it("reports that no session can be had", async () => {
    // An own property hides the one on the prototype, and being configurable it can be deleted at
    // the end. It must be in place before `new XR`, which reads `navigator.xr` as it is
    // constructed.
    Object.defineProperty(navigator, "xr", { value: undefined, configurable: true });
    const xr = new XR("immersive-vr");
    const disabled = vi.fn();
    xr.on("disable", disabled);
    await expect(xr.enter()).rejects.toThrow("XR Session mode 'immersive-vr' Not Supported");
    // The event comes from a timer, so it is awaited rather than expected at once.
    await vi.waitFor(() => expect(disabled).toHaveBeenCalledOnce());
    xr.destroy();
    delete (navigator as { xr?: unknown }).xr;
  });
});

describe("with a headset", () => {
  let device: XRDevice;
  let engine: KestrovaneEngine;
  let host: HTMLElement;
  let xr: XR;
  let interaction: KestrovaneXR;

  beforeAll(() => {
    device = new XRDevice(metaQuest3);
    device.installRuntime({ forceInstall: true });
  });
  afterAll(() => {
    if (nativeXR) Object.defineProperty(Navigator.prototype, "xr", nativeXR);
  });

  beforeEach(async () => {
    // No model of a controller is on this server: its ray stays.
    vi.spyOn(console, "warn").mockImplementation(() => {});
    host = document.createElement("div");
    host.style.cssText = "position: relative; width: 64px; height: 64px";
    document.body.append(host);
    const canvas = document.createElement("canvas");
    host.append(canvas);
    engine = new KestrovaneEngine(makeFakeServer(), { canvas });
    engine.setStory(makeStoryDocument([{ showObjects: { "demo-lung": true } }]));
    // The chapter shows the lung, which has to be in the scene before a ray can hit it.
    await engine.story!.activateChapter(0);
    engine.start();
    xr = new XR("immersive-vr");
    interaction = new KestrovaneXR({ renderer: engine.renderer, engine });
  });
  afterEach(async () => {
    // Goes before the engine, because it removes its frame listener from the engine's renderer.
    interaction.destroy();
    xr.destroy();
    engine.destroy();
    host.remove();
    vi.restoreAllMocks();
  });

  async function enter(): Promise<XRSession> {
    const session = await xr.enter();
    // The interaction skips frames until the renderer has a reference space, so both are set
    // before it gets the session.
    engine.renderer.xrSession = session;
    engine.renderer.xrRefSpace = await session.requestReferenceSpace("local-floor");
    interaction.session = session;
    return session;
  }

  /** Lets the session draw a few frames with what the test has set. */
  async function frames(count = 4): Promise<void> {
    for (let i = 0; i < count; i++) await new Promise((resolve) => engine.renderer.on("end", resolve as () => void));
  }

  it("enters and leaves one session", async () => {
    const heard: string[] = [];
    // Notes `presenting` at the moment of each event, which proves that the flag changes before
    // the listeners run.
    for (const name of ["enter", "exit"]) xr.on(name, () => heard.push(`${name} ${xr.presenting}`));
    const session = await enter();
    expect(await xr.enter()).toBe(session);
    await frames();
    await xr.exit();
    // "exit" follows from the session's own end event, which need not have arrived when `exit`
    // resolves.
    await vi.waitFor(() => expect(heard).toEqual(["enter true", "exit false"]));
    expect([xr.session, xr.lastSession]).toEqual([undefined, session]);
    await vi.waitFor(() => expect(engine.renderer.xrSession).toBeNull());
  });

  it("points with a controller and carries what it grabs", async () => {
    await enter();
    const controller = device.controllers.right!;
    // In front of the lung, which fills one hundredth of a metre.
    controller.position.set(0.002, 0.002, 0.5);
    // No rotation: the controller points along −z, from z = 0.5 towards the lung near the origin.
    controller.quaternion.set(0, 0, 0, 1);
    const lung = engine.story!.anatomySceneGraph.anatomyObjects.get("demo-lung")!.sceneNode;
    await frames();
    // The name is built from the handedness of the input source.
    const visual = [...engine.rootNode.children].find(({ name }) => name === "input.right") as unknown as {
      distance: number;
      pointer: { children: Set<never> };
    };
    expect(visual.pointer.children.size).toBe(1);
    // The lung lies about 0.5 away, so a length in this range shows that the ray was cut at the
    // hit.
    expect(visual.distance).toBeGreaterThan(0.3);
    expect(visual.distance).toBeLessThan(0.6);

    // The trigger fires the session's select events, which lead to grab and release.
    controller.updateButtonValue("trigger", 1);
    await frames();
    controller.position.x += 0.25;
    await frames();
    lung.updateWorldMatrix();
    // Element 12 is the x translation. The lung has followed the controller's 0.25.
    expect(lung.worldMatrix[12]).toBeCloseTo(0.25, 3);
    controller.updateButtonValue("trigger", 0);
    await frames();
    controller.position.x += 0.25;
    await frames();
    lung.updateWorldMatrix();
    // After the release the controller moves another 0.25, but the lung stays where it was let go.
    expect(lung.worldMatrix[12]).toBeCloseTo(0.25, 3);
  });
});
