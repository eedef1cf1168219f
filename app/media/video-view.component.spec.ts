/*
 * Checks that a video view replaces its player when the sources change and removes it when
 * destroyed. The fake service uses the source as the player's id and keeps the ids in a set, where
 * a forgotten player would remain.
 */
import { TestBed } from "@angular/core/testing";
import { expect, it, vi } from "vitest";
import { MediaService } from "./media.service";
import type { VideoPlayerOptions } from "./video-player";
import { VideoViewComponent } from "./video-view.component";

it("a video view has one player, for its current sources", async () => {
  const players = new Set<string>();
  const mediaService = {
    addVideoPlayer: (_: HTMLElement, { sources: [{ src }] }: VideoPlayerOptions) => {
      players.add(src);
      return Promise.resolve(src);
    },
    removeVideoPlayer: (id: string) => players.delete(id),
  };
  TestBed.configureTestingModule({ providers: [{ provide: MediaService, useValue: mediaService }] });
  const fixture = TestBed.createComponent(VideoViewComponent);
  for (const src of ["/first.mp4", "/second.mp4"]) {
    fixture.componentRef.setInput("sources", [{ src, type: "video/mp4" }]);
    // Polls, because the old player is removed only after a promise resolves.
    await vi.waitFor(() => expect([...players]).toEqual([src]));
  }
  fixture.destroy();
  await vi.waitFor(() => expect(players.size).toBe(0));
});
