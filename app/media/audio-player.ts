import type { Howl } from "howler";

export type AudioPlayerEvent = "load" | "loaderror" | "play" | "playerror" | "pause" | "stop" | "end" | "mute" | "seek";
export type AudioLoadState = "unloaded" | "loading" | "loaded";

export interface AudioPlayerOptions {
  /** Loads at once. */
  preload?: boolean;
  /** Starts muted. */
  mute?: boolean;
}

/** One sound, or several that play as one. Times are seconds. */
export interface AudioPlayer {
  state(): AudioLoadState;
  /** 0 until known. */
  duration(): number;
  play(): void;
  /** Keeps the position. */
  pause(): void;
  /** Goes back to the start. */
  stop(): void;
  /** Moves to the time, when one is given, and tells the position. */
  seek(time?: number): number;
  rate(rate: number): void;
  /** Mutes or unmutes, when told to, and says whether the sound is muted. */
  mute(muted?: boolean): boolean;
  playing(): boolean;
  on(event: AudioPlayerEvent, handler: () => void): void;
  load(): void;
  /** Frees the sound and forgets all handlers. */
  unload(): void;
}

type Howler = typeof import("howler");

async function loadHowler(): Promise<Howler> {
  const loaded: Howler & { default?: Howler } = await import("howler");
  // A built application has everything of this older kind of package under "default".
  const library = loaded.default ?? loaded;
  // It would wait for the first touch of any kind; here sound starts when somebody asks for it.
  library.Howler.autoUnlock = false;
  return library;
}

/** Milliseconds. A browser that refuses sound doesn't say so: it never answers. */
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
  /** The start that waits for the browser's permission; pausing and stopping call it off. */
  private permission?: Promise<boolean>;

  private constructor(
    private readonly howl: Howl,
    private readonly source: string,
    private readonly library: Howler,
    // The library doesn't tell while it waits for the browser to let it play.
    private isMuted: boolean,
  ) {}

  static async create(source: string, options: AudioPlayerOptions = {}): Promise<SinglePlayer> {
    const library = await loadHowler();
    // Sounds in memory and those of the speech service have no ending that would tell what they are. The first format
    // is the one that the browser is asked about, and every browser plays that.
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
    // A second call would start the sound over itself.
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
