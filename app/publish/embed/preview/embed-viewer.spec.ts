/*
 * Runs the component against a simulated widget. What the component posts to the blank iframe is
 * recorded, and the replies are dispatched on the window as messages from that iframe. The tests
 * cover camera reports across a reload, the snapshot request, and URLs that must not be loaded.
 */
import { TestBed } from "@angular/core/testing";
import { NumberService } from "@app/core/util/number.service";
import { CameraService } from "@app/engine/camera/camera.service";
import { Store } from "@ngxs/store";
import { firstValueFrom } from "rxjs";
import { afterEach, describe, expect, it, vi } from "vitest";
import type { CallRequest } from "../../embed-client/window-rpc-client";
import { PublishService } from "../publish.service";
import { EmbedViewerComponent } from "./embed-viewer.component";

const cameraAt = (x: number) => ({
  position: { x, y: 0, z: 1 },
  target: { x: 0, y: 0, z: 0 },
  up: { x: 0, y: 1, z: 0 },
});

/** The iframe stays blank, and the test speaks for the widget. */
async function create() {
  // Real rounding and comparison, but without running the service's constructor: only the number
  // service is filled in.
  const cameraService = Object.assign(Object.create(CameraService.prototype), { numberService: new NumberService() });
  TestBed.configureTestingModule({
    providers: [
      { provide: CameraService, useValue: cameraService },
      { provide: Store, useValue: {} },
      { provide: PublishService, useValue: {} },
    ],
  });
  const fixture = TestBed.createComponent(EmbedViewerComponent);
  // `uiTutorial` makes each new driver send `ui.setTutorial` once, which lets a test count the
  // drivers.
  fixture.componentRef.setInput("options", { dimensions: { width: 700, height: 550 }, options: { uiTutorial: true } });
  await fixture.whenStable();
  const frame = (fixture.nativeElement as HTMLElement).querySelector("iframe")!;
  const calls: CallRequest[] = [];
  // Replaced once the frame is rendered and before `start`, so the calls made after the connection
  // are recorded.
  frame.contentWindow!.postMessage = (text: string) => void calls.push(JSON.parse(text));
  const say = (message: object) =>
    window.dispatchEvent(new MessageEvent("message", { data: JSON.stringify(message), source: frame.contentWindow }));
  // Matching `params` as well finds the requests that name an event there, so `answer` can also
  // raise `camera.updated`.
  const find = (name: string) => calls.filter(({ call, params }) => call === name || params === name);
  return {
    fixture,
    frame,
    find,
    // Replies to the latest request of that name, which after a second `start` is the new
    // driver's. It throws if there was none.
    answer: (name: string, value: unknown) => say({ results: { [find(name).at(-1)!.id!]: value } }),
    // The order matters: the component listens for the ready event only after the connection. A
    // second call acts as a reload.
    start() {
      say({ message: "connected" });
      say({ message: "status", status: "ready" });
    },
  };
}

describe("EmbedViewerComponent", () => {
  afterEach(() => vi.restoreAllMocks());

  it("reports the camera while it is away from its start, and sets a reloaded widget up again", async () => {
    const { fixture, find, answer, start } = await create();
    const reported: (number | null)[] = [];
    fixture.componentInstance.cameraUpdated.subscribe((camera) => reported.push(camera && camera.eye.x));
    start();
    answer("camera.info", cameraAt(1));
    for (const x of [2, 1.0001]) answer("camera.updated", cameraAt(x));
    start();
    answer("camera.info", cameraAt(5));
    answer("camera.updated", cameraAt(1));
    // Start at 1 gives null, 2 is reported, and 1.0001 rounds to the start and gives null. After
    // the reload the start is 5, which gives null again, and 1 is now away from it.
    expect(reported).toEqual([null, 2, null, null, 1]);
    expect(find("ui.setTutorial")).toHaveLength(2);
  });

  it("takes a snapshot in the widget's size", async () => {
    const { fixture, find, answer, start } = await create();
    start();
    // `firstValueFrom` subscribes at once, so the request has been sent before the next line looks
    // for it.
    const image = firstValueFrom(fixture.componentInstance.takeSnapshot("png"));
    expect(find("ui.snapshot")[0].params).toEqual({ width: 700, height: 550, fileType: "png" });
    answer("ui.snapshot", "data:image/png;base64,");
    expect(await image).toBe("data:image/png;base64,");
  });

  // The second URL has the page's origin only as user information before the `@`; its host is
  // another one. The blob URL does have the page's origin, so it is the protocol check that stops
  // it.
  it.each(["javascript:alert(1)", `${location.origin}@evil.example/viewer/`, `blob:${location.origin}/1`, ""])(
    "doesn't load %j",
    async (url) => {
      vi.spyOn(console, "warn").mockImplementation(() => {});
      const { fixture, frame } = await create();
      fixture.componentRef.setInput("url", url);
      await fixture.whenStable();
      expect(frame.src).toBe("");
    },
  );
});
