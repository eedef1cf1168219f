/*
 * Follows a dropped file through the upload component to its stored value, with answers that the
 * tests give by hand. `create` renders the component and records its outputs, and `drop`
 * dispatches a real drag event. `FakeRequest` takes the place of the browser's request, so
 * `uploadFile` itself runs as it is. Angular's HTTP client has a fake of its own, which answers
 * the request for a video's upload URL.
 */
import { provideHttpClient } from "@angular/common/http";
import { HttpTestingController, provideHttpClientTesting } from "@angular/common/http/testing";
import { TestBed } from "@angular/core/testing";
import { provideStore } from "@ngxs/store";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { MessageService } from "@app/core/events/message.service";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import type { UploadFileCommand } from "./file-upload";
import type { UploadType } from "./upload-kinds";
import { UploadComponent, type UploadValue } from "./upload.component";

const MEGABYTE = 1024 ** 2;

/** Stands in for `XMLHttpRequest`, with answers that the test gives. */
class FakeRequest {
  /**
   * `uploadFile` creates its request itself and hands it to nobody, so the constructor leaves it
   * here. Read it only after a drop, since it outlives a test.
   */
  static last: FakeRequest;
  readonly upload: { onprogress?: (event: object) => void } = {};
  onload?: () => void;
  onerror?: () => void;
  status = 0;
  responseText = "";
  target = "";
  body?: FormData | File;
  isAborted = false;

  constructor() {
    FakeRequest.last = this;
  }

  open(method: string, url: string): void {
    this.target = `${method} ${url}`;
  }

  send(body: FormData | File): void {
    // Nothing is answered yet: the upload stays open until the test calls `answer` or a handler.
    this.body = body;
  }

  abort(): void {
    this.isAborted = true;
  }

  /**
   * A string becomes the body as it is, such as "" or an HTML page; an object becomes JSON. Both
   * fields are set before `onload`, whose handler reads them.
   */
  answer(status: number, response: object | string): void {
    Object.assign(this, { status, responseText: typeof response === "string" ? response : JSON.stringify(response) });
    this.onload?.();
  }
}

async function create(type: UploadType) {
  const fixture = TestBed.createComponent(UploadComponent);
  // The input is required, so it needs a value before the first rendering reads it.
  fixture.componentRef.setInput("type", type);
  await fixture.whenStable();
  const component = fixture.componentInstance;
  const commands: UploadFileCommand[] = [];
  const values: UploadValue[] = [];
  component.uploadInput.subscribe((command) => commands.push(command));
  component.uploadSuccess.subscribe((value) => values.push(value));
  const element = fixture.nativeElement as HTMLElement;
  const drop = async (...files: File[]) => {
    // A file list can't be constructed directly, so a `DataTransfer` builds it. The event is
    // cancelable, as real drops are, for the handler calls `preventDefault`.
    const dataTransfer = new DataTransfer();
    files.forEach((file) => dataTransfer.items.add(file));
    element.querySelector("button")!.dispatchEvent(new DragEvent("drop", { dataTransfer, cancelable: true }));
    await fixture.whenStable();
  };
  // Waits for the rendering and folds white space, so line breaks in the template don't matter to
  // the expectations.
  const read = async () => {
    await fixture.whenStable();
    return element.textContent?.replace(/\s+/g, " ").trim();
  };
  return { fixture, component, commands, values, drop, read };
}

const png = (name: string, size = 10) => new File([new Uint8Array(size)], name, { type: "image/png" });

describe("UploadComponent", () => {
  beforeEach(() => {
    // The testing provider must follow `provideHttpClient`, whose backend it replaces.
    TestBed.configureTestingModule({ providers: [provideStore([]), provideHttpClient(), provideHttpClientTesting()] });
    vi.stubGlobal("XMLHttpRequest", FakeRequest);
  });
  afterEach(() => vi.unstubAllGlobals());

  it("uploads an image, shows the progress and emits the stored URLs", async () => {
    const { component, commands, values, drop, read } = await create("image");
    await drop(png("first.png"), new File(["x"], "my photo (1).JFIF", { type: "image/jpeg" }));
    const { last } = FakeRequest;
    // Both files are valid, but one command goes out, for the last of them.
    expect([commands.length, last.target]).toEqual([1, "POST /ws/media/images/upload"]);
    expect(((last.body as FormData).get("file") as File).name).toBe("my_photo_1_.jpg");
    // 1 of 4 bytes is 25 percent.
    last.upload.onprogress?.({ loaded: 1, total: 4, lengthComputable: true });
    expect(await read()).toContain("25%");
    const uris = { small: "/umedia/s.png", large: "/umedia/l.png" };
    last.answer(200, { uris });
    expect([await read(), component.value(), component.status(), values]).toEqual(["", uris, "done", [uris]]);
    // An empty value from the form brings the component back to "ready", and with it the
    // instruction.
    component.writeValue(null);
    expect(await read()).toContain("Upload image");
  });

  // Each row breaks one rule: 16 MB exceeds the image limit of 15 MB, and the other files have a
  // content type that their kind doesn't list, the last one none at all.
  it.each([
    ["image", png("big.png", 16 * MEGABYTE), "File too large. Please upload a file 15 MB or smaller."],
    ["image", new File(["x"], "a.pdf", { type: "application/pdf" }), "Please choose .png, .jpg, .jpeg, .jfif or .svg."],
    ["audio", new File(["x"], "a.wav", { type: "audio/wav" }), "Please choose .aac, .m4a or .mp3."],
    ["video", new File(["x"], "a", { type: "" }), ".qt, .flv or .swf."],
  ] as [UploadType, File, string][])("refuses for %s what it can't take", async (type, file, message) => {
    const { commands, drop, read } = await create(type);
    await drop(file);
    expect(await read()).toContain(message);
    expect(commands).toEqual([]);
  });

  // The status is 200 in every row, so the body alone decides. An empty body counts as an empty
  // object; "0" is valid JSON but no object; the pages and the plain text can't be parsed.
  it.each([
    ["the service", {}, true],
    ["a storage", "", true],
    ["a network's sign-in page", "<!DOCTYPE html>\n<html><title>Free Wi-Fi</title></html>", false],
    ["a page that begins with a comment", "<!-- Free Wi-Fi --><meta http-equiv=refresh><html></html>", false],
    ["a proxy's text", "Authentication required", false],
    ["a proxy's code", "0", false],
  ])(
    "requests an upload URL before it sends a video, and knows the answer of %s",
    async (_sender, answer, isStored) => {
      const { component, drop, read } = await create("video");
      await drop(new File(["x"], "clip.mp4", { type: "video/mp4" }));
      const request = TestBed.inject(HttpTestingController).expectOne("/ws/mc/video/upload/authorize");
      expect(request.request.body).toEqual({ filename: "clip.mp4" });
      request.flush({ urls: { upload_url: "/up/1", download_url: "/down/1" } });
      // A video goes out as the bare file, not in a form, to the URL from the authorization.
      expect([FakeRequest.last.target, FakeRequest.last.body]).toEqual(["PUT /up/1", expect.any(File)]);
      FakeRequest.last.answer(200, answer);
      expect(await read()).toContain(isStored ? "" : "Failed to upload. Please try again.");
      expect(component.value()).toBe(isStored ? "/down/1" : undefined);
    },
  );

  // The rows are functions because the request exists only after the drop. They cover an error id
  // with a text of its own, an unknown id with the service's message, an answer without an id, and
  // no answer.
  it.each([
    [() => FakeRequest.last.answer(500, { error_id: "1003", limit: 60 }), "upload a video 60 secs or less"],
    [() => FakeRequest.last.answer(500, { error_id: "X", message: "The disk is full." }), "The disk is full."],
    [() => FakeRequest.last.answer(413, {}), "Failed to upload. Please try again."],
    [() => FakeRequest.last.onerror?.(), "Failed to upload. Please try again."],
  ])("shows why an upload failed and allows another", async (fail, message) => {
    const { component, drop, read } = await create("animatedImage");
    await drop(new File(["x"], "a.mp4", { type: "video/mp4" }));
    fail();
    expect(await read()).toContain(message);
    expect(component.status()).toBe("ready");
  });

  it("cancels the upload when it is destroyed, and shows a message", async () => {
    // Replaced so that no real message opens, and so that the call can be counted.
    const show = vi.spyOn(TestBed.inject(MessageService), "show").mockResolvedValue();
    const { fixture, drop } = await create("image");
    const { uploads$ } = TestBed.inject(PendingEditsService);
    await drop(png("a.png"));
    // The count of running uploads must return to 0 on cancellation too, not only after an answer.
    expect(uploads$.value).toBe(1);
    fixture.destroy();
    expect(uploads$.value).toBe(0);
    expect(FakeRequest.last.isAborted).toBe(true);
    expect(show).toHaveBeenCalledExactlyOnceWith(expect.stringContaining('"a.png" was canceled'));
  });
});
