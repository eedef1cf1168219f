/*
 * Loads a real playlist from a blob URL and records what the player requests: the playlist's own
 * URL passes unchanged, while its entry, an address of the web service, is opened as "data:"
 * instead.
 */
import { expect, it, vi } from "vitest";
import { createVideoPlayer } from "./video-player";

it("a playlist can't make the player call the web service", async () => {
  const open = vi.spyOn(XMLHttpRequest.prototype, "open");
  const entry = new URL("/ws/user/sign/out", location.origin).href;
  const src = URL.createObjectURL(new Blob([`#EXTM3U\n#EXT-X-STREAM-INF:BANDWIDTH=1\n${entry}\n`]));
  const player = await createVideoPlayer(document.body, { sources: [{ src, type: "application/x-mpegURL" }] });
  await vi.waitFor(() => expect(open.mock.calls.length).toBeGreaterThan(1));
  expect(open.mock.calls.map(([, url]) => url)).toEqual([src, "data:"]);
  player.dispose();
});
