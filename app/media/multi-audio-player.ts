/*
 * Joins several audio players into one that plays them in order. Commands go to the current player
 * only, except loading and unloading, which reach them all. The events of the single players drive
 * the state: they move the index, start the next file and are reported so that listeners see one
 * continuous sound.
 */
import type { AudioLoadState, AudioPlayer, AudioPlayerEvent } from "./audio-player";

/** Plays several audio files in sequence as one. */
export class MultiAudioPlayer implements AudioPlayer {
  private index = 0;
  private isPlaying = false;
  private loadState: AudioLoadState = "unloaded";
  private loadedCount = 0;
  private totalDuration = 0;
  private readonly handlers = new Map<AudioPlayerEvent, Set<() => void>>();

  constructor(private readonly players: readonly AudioPlayer[]) {
    players.forEach((player, index) => this.follow(player, index));
  }

  state(): AudioLoadState {
    return this.loadState;
  }

  duration(): number {
    return this.totalDuration;
  }

  play(): void {
    this.currentPlayer?.play();
  }

  pause(): void {
    this.currentPlayer?.pause();
  }

  stop(): void {
    // Must come before the index is reset, or the first file would be stopped instead of the one
    // that is playing.
    this.currentPlayer?.stop();
    this.index = 0;
  }

  seek(time?: number): number {
    return this.currentPlayer?.seek(time) ?? 0;
  }

  rate(rate: number): void {
    this.currentPlayer?.rate(rate);
  }

  mute(muted?: boolean): boolean {
    return this.currentPlayer?.mute(muted) ?? false;
  }

  playing(): boolean {
    return this.currentPlayer?.playing() ?? false;
  }

  on(event: AudioPlayerEvent, handler: () => void): void {
    // Handlers are kept in a set, so the same function registered twice for an event runs once.
    const handlers = this.handlers.get(event) ?? new Set();
    this.handlers.set(event, handlers.add(handler));
  }

  load(): void {
    for (const player of this.players) player.load();
  }

  unload(): void {
    for (const player of this.players) player.unload();
    this.handlers.clear();
  }

  private get currentPlayer(): AudioPlayer | undefined {
    return this.players[this.index];
  }

  private report(event: AudioPlayerEvent): void {
    this.handlers.get(event)?.forEach((handler) => handler());
  }

  private follow(player: AudioPlayer, index: number): void {
    player.on("load", () => this.handleLoad(player));
    player.on("play", () => this.handlePlay(index));
    player.on("end", () => this.handleEnd(player, index));
    for (const event of ["pause", "stop"] as const) {
      player.on(event, () => {
        this.isPlaying = false;
        this.report(event);
      });
    }
    for (const event of ["mute", "seek", "loaderror", "playerror"] as const) {
      player.on(event, () => this.report(event));
    }
  }

  /**
   * Adds up durations as files load, so the total is complete only when "load" is reported: three
   * files of one second give 3.
   */
  private handleLoad(player: AudioPlayer): void {
    this.totalDuration += player.duration();
    this.loadedCount++;
    if (this.loadedCount !== this.players.length) return;
    this.loadState = "loaded";
    this.report("load");
  }

  private handlePlay(index: number): void {
    const wasPlaying = this.isPlaying;
    if (this.loadState === "unloaded") this.loadState = "loading";
    this.isPlaying = true;
    this.index = index;
    // Between two files `isPlaying` stays true, so the start of the next file isn't reported as a
    // new "play".
    if (!wasPlaying) this.report("play");
  }

  private handleEnd(player: AudioPlayer, index: number): void {
    // An end that arrives after a pause or stop must not start the next file.
    if (!this.isPlaying) return;
    const next = this.players.at(index + 1);
    if (index + 1 < this.players.length && next) {
      // The muted state carries over to the next file.
      const isMuted = player.mute();
      if (next.mute() !== isMuted) next.mute(isMuted);
      next.play();
      return;
    }
    this.isPlaying = false;
    this.index = 0;
    this.report("end");
  }
}
