import type { Howl } from "howler";

export type AudioPlayerEvent = "load" | "loaderror" | "play" | "playerror" | "pause" | "stop" | "end" | "mute" | "seek";
export type AudioLoadState = "unloaded" | "loading" | "loaded";

export interface AudioPlayerOptions {
  /** Loads at once. */
  preload?: boolean;
  /** Starts muted. */
  mute?: boolean;
}

/** Plays one audio file, or several in sequence as one. Times are in seconds. */
export interface AudioPlayer {
  state(): AudioLoadState;
  /** 0 until known. */
  duration(): number;
  play(): void;
  /** Keeps the position. */
  pause(): void;
  /** Goes back to the start. */
  stop(): void;
  /** Seeks to the time, if given, and returns the position. */
  seek(time?: number): number;
  rate(rate: number): void;
  /** Sets the muted state, if given, and returns it. */
  mute(muted?: boolean): boolean;
  playing(): boolean;
  on(event: AudioPlayerEvent, handler: () => void): void;
  load(): void;
  /** Releases the audio and removes all event handlers. */
  unload(): void;
}

type Howler = typeof import("howler");

async function loadHowler(): Promise<Howler> {
  const loaded: Howler & { default?: Howler } = await import("howler");
  // In a built application, this CommonJS package has its exports under "default".
  const library = loaded.default ?? loaded;
  // Auto-unlock would play audio on the first touch of any kind; here audio starts on request only.
  library.Howler.autoUnlock = false;
  return library;
}

/** In milliseconds. A browser that blocks audio never settles the request to resume it. */
const PERMISSION_TIME = 2000;

function askForSound(context: AudioContext): Promise<boolean> {
  return new Promise((resolve) => {
    setTimeout(() => resolve(false), PERMISSION_TIME);
    context.resume().then(
      () => resolve(true),
      () => resolve(false),
    );
  });
}

/** Plays one URL through the browser's audio graph. */
export class SinglePlayer implements AudioPlayer {
  private refusalHandlers: (() => void)[] = [];
  /** Set while `play` waits for the browser's permission; `pause` and `stop` cancel it. */
  private permission?: Promise<boolean>;

  private constructor(
    private readonly howl: Howl,
    private readonly source: string,
    private readonly library: Howler,
    // The library doesn't report the muted state while it waits for the browser's permission.
    private isMuted: boolean,
  ) {}

  static async create(source: string, options: AudioPlayerOptions = {}): Promise<SinglePlayer> {
    const library = await loadHowler();
    // Blob URLs and those of the speech service have no file extension. The browser's support is checked for the first
    // format, which every browser plays.
    const howl = new library.Howl({ ...options, src: [source], format: ["mp3", "aac", "m4a", "ogg"] });
    return new SinglePlayer(howl, source, library, options.mute ?? false);
  }

  state(): AudioLoadState {
    return this.howl.state();
  }

  duration(): number {
    return this.howl.duration();
  }

  play(): void {
    // A second call would play the audio twice at once.
    if (this.howl.playing()) return;
    const { ctx, usingWebAudio } = this.library.Howler;
    if (!usingWebAudio || ctx.state === "running") {
      this.permission = undefined;
      this.howl.play();
    } else void this.playWhenPermitted(ctx);
  }

  pause(): void {
    this.permission = undefined;
    this.howl.pause();
  }

  stop(): void {
    this.permission = undefined;
    this.howl.stop();
  }

  seek(time?: number): number {
    if (time !== undefined) this.howl.seek(time);
    const position: unknown = this.howl.seek();
    return typeof position === "number" ? position : 0;
  }

  rate(rate: number): void {
    this.howl.rate(rate);
  }

  mute(muted?: boolean): boolean {
    if (muted !== undefined) {
      this.isMuted = muted;
      this.howl.mute(muted);
    }
    return this.isMuted;
  }

  playing(): boolean {
    return this.howl.playing();
  }

  on(event: AudioPlayerEvent, handler: () => void): void {
    this.howl.on(event, handler);
    if (event === "playerror") this.refusalHandlers.push(handler);
  }

  load(): void {
    this.howl.load();
  }

  unload(): void {
    this.permission = undefined;
    this.refusalHandlers = [];
    this.howl.off();
    this.howl.unload();
    if (this.source.startsWith("blob:")) URL.revokeObjectURL(this.source);
  }

  private async playWhenPermitted(context: AudioContext): Promise<void> {
    const permission = (this.permission = askForSound(context));
    const isPermitted = await permission;
    if (this.permission !== permission) return;
    if (isPermitted) this.howl.play();
    else for (const handler of this.refusalHandlers) handler();
  }
}
