/*
 * Drives the player by hand against a mocked clock and checks times and the order of events. Each
 * test gets its own player and a log of what it emitted; the clock moves only when a test advances
 * it.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { KestrovaneAnimationPlayer } from "./animation-player";
import type { AnimationSystem } from "./animation-system";

const EVENTS = ["play", "pause", "timeupdate", "ended", "ratechange"];

function makePlayer(duration = 5, currentTime = 0) {
  // Duration and current time are all that the player uses of the system, so a plain object will
  // do.
  const system = { duration, currentTime } as AnimationSystem;
  const player = new KestrovaneAnimationPlayer(system);
  const heard: string[] = [];
  for (const name of EVENTS) player.on(name, () => heard.push(name));
  return { system, player, heard };
}

describe("KestrovaneAnimationPlayer", () => {
  let now = 0;
  beforeEach(() => {
    now = 1000;
    vi.spyOn(performance, "now").mockImplementation(() => now);
  });
  afterEach(() => vi.restoreAllMocks());

  function run(player: KestrovaneAnimationPlayer, seconds: number): void {
    // Steps of 100 ms stay below the limit on one update's time, so none is cut. The small
    // tolerance prevents an extra step caused by rounding.
    for (let passed = 0; passed < seconds * 1000 - 1e-6; passed += 100) {
      now += 100;
      player.update();
    }
  }

  it("goes on at its rate, from where it was when the rate changes", () => {
    const { player, system } = makePlayer(60);
    player.playBackRate = 2;
    player.play();
    run(player, 1);
    expect(system.currentTime).toBeCloseTo(2);
    player.playBackRate = 0.5;
    expect(system.currentTime).toBeCloseTo(2);
    // Time 2 at rate 0.5 puts the anchor 4000 ms back; one second later (4000 + 1000) * 0.5 / 1000
    // = 2.5.
    run(player, 1);
    expect(system.currentTime).toBeCloseTo(2.5);
  });

  it("goes on where it stopped after the page stood still", () => {
    const { player, system } = makePlayer();
    player.play();
    now += 2000;
    player.update();
    // Of the 2000 ms gap, 300 count: the anchor moves on by the other 1700.
    expect(system.currentTime).toBeCloseTo(0.3);
  });

  it("loops, or stops at the end and starts over", () => {
    const { player, system, heard } = makePlayer();
    player.loop = true;
    player.play();
    run(player, 7);
    // Seven seconds of a five-second loop: 7 % 5 = 2.
    expect(system.currentTime).toBeCloseTo(2);
    player.loop = false;
    heard.length = 0;
    run(player, 4);
    expect(system.currentTime).toBe(5);
    expect(player.paused).toBe(true);
    // The end pauses first, then reports "ended"; update adds its "timeupdate" last.
    expect(heard.slice(-3)).toEqual(["pause", "ended", "timeupdate"]);
    heard.length = 0;
    player.play();
    expect(heard).toEqual(["play", "timeupdate"]);
    expect(system.currentTime).toBe(0);
  });

  it("refuses times and rates that it can't play", () => {
    const { player, heard } = makePlayer();
    // NaN fails every comparison, so the setter's negated range check catches it too.
    for (const time of [-0.1, NaN, 6]) {
      expect(() => (player.currentTime = time)).toThrow(`Invalid animation system time: ${time}`);
    }
    expect(() => (player.playBackRate = 0)).toThrow("Negative or zero playback rate not supported");
    // Writing the time it already has emits nothing.
    player.currentTime = 0;
    expect(heard).toEqual([]);
  });
});
