import { MAX_ANIMATION_TICK } from "../../core/constants";
import { EventEmitter } from "../../core/event-emitter";
import type { AnimationSystem } from "./animation-system";

export interface AnimationPlayerOptions {
  /** Let the player call its own `update` on animation frames while it plays. */
  autoAnimate?: boolean;
  /** The most wall time that one update may add, in milliseconds. */
  maxDelta?: number;
}

const SHORTEST_DELTA = 1000 / 60;

/**
 * Plays a chapter's animation in real time. Events, each with the player: "play", "pause", "timeupdate", "ended",
 * "ratechange". To seek while playing: pause, write `currentTime`, play.
 */
export class KestrovaneAnimationPlayer extends EventEmitter {
  loop = false;
  private stopped = true;
  private rate = 1;
  /** The instant at which the animation's time 0 lies at the current rate, in milliseconds. */
  private anchor = Infinity;
  private lastStamp = 0;
  private frame = 0;
  private readonly maxDelta: number;
  private readonly autoAnimate: boolean;

  constructor(
    readonly animationSystem: AnimationSystem,
    options: AnimationPlayerOptions = {},
  ) {
    super();
    this.autoAnimate = options.autoAnimate ?? false;
    this.maxDelta = Math.max(options.maxDelta || MAX_ANIMATION_TICK, SHORTEST_DELTA);
  }

  get paused(): boolean {
    return this.stopped;
  }

  get duration(): number {
    return this.animationSystem.duration;
  }

  get currentTime(): number {
    return this.animationSystem.currentTime;
  }

  set currentTime(time: number) {
    if (!(time >= 0 && time <= this.duration)) throw new Error(`Invalid animation system time: ${time}`);
    if (time === this.currentTime) return;
    this.animationSystem.currentTime = time;
    this.emit("timeupdate", this);
  }

  get playBackRate(): number {
    return this.rate;
  }

  set playBackRate(rate: number) {
    if (!(rate > 0)) throw new Error("Negative or zero playback rate not supported");
    if (rate === this.rate) return;
    this.rate = rate;
    this.anchorAt(performance.now());
    this.emit("ratechange", this);
  }

  play(): void {
    if (!this.stopped) return;
    const restarts = this.currentTime >= this.duration;
    const moves = restarts && this.currentTime !== 0;
    if (restarts) this.animationSystem.currentTime = 0;
    this.lastStamp = performance.now();
    this.anchorAt(this.lastStamp);
    this.stopped = false;
    this.requestFrame();
    this.emit("play", this);
    if (moves) this.emit("timeupdate", this);
  }

  pause(): void {
    if (this.stopped) return;
    this.stopped = true;
    cancelAnimationFrame(this.frame);
    this.emit("pause", this);
  }

  /** One step; does nothing while paused. */
  update(): void {
    if (this.stopped) return;
    const now = performance.now();
    // A page that stood still goes on where it stopped.
    this.anchor += Math.max(0, now - this.lastStamp - this.maxDelta);
    this.lastStamp = now;
    const time = ((now - this.anchor) * this.rate) / 1000;
    const previous = this.currentTime;
    if (time < this.duration) this.animationSystem.currentTime = time;
    else this.reachEnd(time);
    if (time !== previous) this.emit("timeupdate", this);
    if (!this.stopped) this.requestFrame();
  }

  override destroy(): void {
    this.pause();
    super.destroy();
  }

  private reachEnd(time: number): void {
    const { animationSystem, duration } = this;
    if (this.loop && duration > 0) {
      animationSystem.currentTime = time % duration;
      return;
    }
    const wasAtEnd = animationSystem.currentTime === duration;
    animationSystem.currentTime = duration;
    this.pause();
    if (!wasAtEnd) this.emit("ended", this);
  }

  private anchorAt(now: number): void {
    this.anchor = now - (1000 * this.currentTime) / this.rate;
  }

  private requestFrame(): void {
    if (this.autoAnimate) this.frame = requestAnimationFrame(this.onFrame);
  }

  private readonly onFrame = (): void => this.update();
}
