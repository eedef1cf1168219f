/*
 * Tests the socket server's batching, matching of replies, reconnecting, retries and time-outs
 * without a network. Each server gets a factory that records a FakeSocket per connection, so
 * `sockets[n]` is the connection made after n earlier ones. Tests play the service by opening,
 * dropping and answering these sockets, and fake timers move the clock. The server runs on its
 * default intervals: 5 ms to gather requests, 500 ms between connections or retries and 12000 ms
 * of silence until the time-out.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { makeFloatGeometry, TETRAHEDRON } from "../../workers/geometry/sample-buffers";
import { KestrovaneWebSocketServer } from "./web-socket-server";

/** A socket whose other end is the test. */
class FakeSocket extends EventTarget {
  readyState: number = WebSocket.CONNECTING;
  /**
   * The list of paths from each message, one entry per message.
   */
  readonly sent: unknown[] = [];

  send(text: string): void {
    this.sent.push((JSON.parse(text) as { assets: unknown }).assets);
  }

  /**
   * Fires no event, unlike a real socket that finishes closing, so a test decides with `drop` when
   * "close" arrives.
   */
  close(): void {
    this.readyState = WebSocket.CLOSING;
  }

  open(): void {
    this.readyState = WebSocket.OPEN;
    this.dispatchEvent(new Event("open"));
  }

  drop(): void {
    this.readyState = WebSocket.CLOSED;
    this.dispatchEvent(new Event("close"));
  }

  /**
   * Buffers and strings go out untouched, which lets a test send broken text; other values become
   * JSON.
   */
  reply(data: unknown): void {
    this.dispatchEvent(
      new MessageEvent("message", {
        data: data instanceof ArrayBuffer ? data : typeof data === "string" ? data : JSON.stringify(data),
      }),
    );
  }
}

describe("KestrovaneWebSocketServer", () => {
  let sockets: FakeSocket[];
  let server: KestrovaneWebSocketServer;

  beforeEach(() => {
    // Must precede the server, whose constructor connects at once and so already fills
    // `sockets[0]`.
    vi.useFakeTimers();
    sockets = [];
    const makeSocket = (): WebSocket => {
      sockets.push(new FakeSocket());
      return sockets.at(-1) as unknown as WebSocket;
    };
    server = new KestrovaneWebSocketServer("assets.test", { makeSocket });
  });

  afterEach(() => {
    server.destroy();
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it("gathers requests into one message and matches replies by path", async () => {
    sockets[0].open();
    const material = server.getAsset("material", "a/b/c");
    const geometry = server.getAsset("geometry", "demo/shape");
    // A path that is still pending gives back the same promise and is sent only once.
    expect(server.getAsset("geometry", "demo/shape")).toBe(geometry);
    const missing = server.getAsset("transform", "a/b/");
    vi.advanceTimersByTime(5);
    // The kind goes in after the owner, and the empty last part of "a/b/" is dropped.
    expect(sockets[0].sent).toEqual([["a/materials/b/c", "demo/geometry/shape", "a/transforms/b"]]);

    const buffer = makeFloatGeometry(TETRAHEDRON, "demo/geometry/shape");
    sockets[0].reply(buffer);
    // Neither this text nor the 3-byte buffer, too short for its header, yields a path, so both
    // are passed over and the requests stay pending.
    sockets[0].reply("not JSON");
    sockets[0].reply(new ArrayBuffer(3));
    // An error reply resolves the request with undefined instead of rejecting it.
    sockets[0].reply({ id: "a/transforms/b", error: "not found" });
    sockets[0].reply({ id: "a/materials/b/c", asset: { shine: 1 } });
    expect(await Promise.all([material, geometry, missing])).toEqual([{ shine: 1 }, buffer, undefined]);
    // Text replies count with their whole JSON in UTF-8 bytes, so the error reply adds 43 to
    // `transform` although it brought no asset.
    expect(server.dataSize).toMatchObject({ geometry: buffer.byteLength, material: 44, transform: 43, morph: 0 });
  });

  it("refuses ids that no path can be made of", () => {
    for (const id of ["a", "a/b/c/d"]) {
      // Throws directly instead of returning a rejected promise, since the path is made first. Ids
      // need two or three parts.
      expect(() => server.getAsset("material", id)).toThrow(`Incorrectly formattted asset id: ${id}`);
    }
  });

  it("asks again on the next connection for what a lost one left open", async () => {
    sockets[0].open();
    const answered = server.getAsset("material", "a/one");
    const open = server.getAsset("material", "a/two");
    vi.advanceTimersByTime(5);
    sockets[0].reply({ id: "a/materials/one", asset: 1 });
    expect(await answered).toBe(1);
    sockets[0].drop();
    vi.advanceTimersByTime(500);
    // The second connection is lost before it ever opens, which must lead to a third after another
    // 500 ms.
    sockets[1].drop();
    vi.advanceTimersByTime(500);
    sockets[2].open();
    // Sent on opening, without the 5 ms wait, and without "a/one", which was answered before the
    // loss.
    expect(sockets[2].sent).toEqual([["a/materials/two"]]);
    sockets[2].reply({ id: "a/materials/two", asset: 2 });
    expect(await open).toBe(2);
  });

  it("waits with images and libraries too until the connection is back", async () => {
    const fetch = vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
    sockets[0].drop();
    const image = server.fetch("/skin.png", "texture");
    const library = server.getAssetLibrary("/", "lights", "demo/soft", "outline");
    // The async form lets promises settle between timers; each retry sets its timer only after the
    // previous attempt has failed.
    await vi.advanceTimersByTimeAsync(5000);
    // Makes a new Response per call, because a body can be read only once.
    fetch.mockImplementation(() => Promise.resolve(new Response("[1]")));
    await vi.advanceTimersByTimeAsync(500);
    // The 3 bytes of "[1]" are counted once, for the texture; library files aren't added to
    // `dataSize`.
    expect([await (await image).text(), await library, server.dataSize.texture]).toEqual(["[1]", [1], 3]);
  });

  // A 404 is no network failure and ends after one attempt. With an open socket the limit is 3
  // attempts. Without one, attempts run every 500 ms from 0 to 12000 ms, which makes 25.
  it.each([
    { file: "is missing", answer: new Response("", { status: 404 }), connected: false, most: 1 },
    { file: "alone can't be reached", answer: undefined, connected: true, most: 3 },
    { file: "stays out of reach until the time-out", answer: undefined, connected: false, most: 25 },
  ])("gives up on a file that $file", async ({ answer, connected, most }) => {
    const fetch = vi.spyOn(globalThis, "fetch").mockRejectedValue(new TypeError("Failed to fetch"));
    if (answer) fetch.mockResolvedValue(answer);
    if (connected) sockets[0].open();
    // Set up before the clock moves, so that the rejection already has a handler when it comes.
    const failure = expect(server.fetch("/skin.png", "texture")).rejects.toThrow(answer ? "404" : "Failed to fetch");
    await vi.advanceTimersByTimeAsync(60000);
    await failure;
    expect(fetch).toHaveBeenCalledTimes(most);
  });

  it("fails requests after the time-out, also when the service was never there", async () => {
    // Idle time doesn't count: the time-out starts with the first pending request.
    vi.advanceTimersByTime(60000);
    const request = server.getAsset("material", "a/b");
    const failure = expect(request).rejects.toThrow("Asset server connection timed out");
    vi.advanceTimersByTime(11900);
    expect(await Promise.race([request.catch(() => "failed"), Promise.resolve("waiting")])).toBe("waiting");
    vi.advanceTimersByTime(200);
    await failure;
  });

  it("leaves a connection that owes an answer and stays silent", async () => {
    sockets[0].open();
    const lost = expect(server.getAsset("material", "a/b")).rejects.toThrow("Asset server connection timed out");
    // The message goes out at 5 ms and restarts the time-out, which therefore ends at 12005 ms.
    vi.advanceTimersByTime(13000);
    await lost;
    const request = server.getAsset("material", "a/b");
    vi.advanceTimersByTime(5);
    // The silent socket was given up with the time-out, and the new request's send tick opened
    // this one.
    sockets[1].open();
    sockets[1].reply({ id: "a/materials/b", asset: "here" });
    expect(await request).toBe("here");
  });

  it("counts the time-out from the last message", async () => {
    sockets[0].open();
    const request = server.getAsset("material", "a/b");
    vi.advanceTimersByTime(10000);
    // The keep-alive message answers nothing but restarts the time-out. The reply comes 20000 ms
    // after the request, yet no silence lasts longer than 10000 ms.
    sockets[0].reply("\u{1F37A}");
    vi.advanceTimersByTime(10000);
    sockets[0].reply({ id: "a/materials/b", asset: "late" });
    expect(await request).toBe("late");
  });

  it("fails what is open when it ends, and stays ended", async () => {
    sockets[0].open();
    const request = server.getAsset("material", "a/b");
    server.destroy();
    await expect(request).rejects.toThrow("Asset server connection destroyed");
    // The server has already let go of this socket, so its late "close" event must not start a
    // reconnection.
    sockets[0].drop();
    await expect(server.getAsset("material", "a/c")).rejects.toThrow("Asset server connection destroyed");
    await expect(server.fetch("/skin.png", "texture")).rejects.toThrow("Asset server connection destroyed");
    vi.advanceTimersByTime(60000);
    expect(sockets).toHaveLength(1);
  });
});
