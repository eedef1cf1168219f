import { HttpClient } from "@angular/common/http";
import { inject } from "@angular/core";
import { type Observable, Subject, firstValueFrom, forkJoin, map } from "rxjs";
import { type AudioPlayer, type AudioPlayerOptions, SinglePlayer } from "./audio-player";
import type { AudioEvent } from "./media.records";
import { MultiAudioPlayer } from "./multi-audio-player";

type Sources = readonly string[] | Promise<readonly string[]>;

const AUDIO_TYPES: Record<string, string> = {
  aac: "audio/aac",
  m4a: "audio/mp4",
  mp3: "audio/mpeg",
  ogg: "audio/ogg",
};

/** Registry of the application's audio players by the ids that their owners chose, with their events. */
export abstract class AudioPlayers {
  protected readonly http = inject(HttpClient);

  /** Entries are added when the creation starts. */
  protected readonly audioPromises = new Map<string, Promise<AudioPlayer>>();
  /** The players whose creation has finished. */
  protected readonly audioPlayers = new Map<string, AudioPlayer>();
  private readonly audioEventSubject = new Subject<AudioEvent>();

  /** Creates a player and registers it under the id, in place of an earlier one. */
  addAudioPlayer(id: string, sources: Sources, isTTS: boolean, options: AudioPlayerOptions = {}): Promise<AudioPlayer> {
    void this.removeAudioPlayer(id);
    const isCurrent = () => this.audioPromises.get(id) === creation;
    const creation = this.createRegistered(id, sources, isTTS, options, isCurrent);
    this.audioPromises.set(id, creation);
    // Removed after a failure, so that the next request tries again.
    creation.catch(() => isCurrent() && this.audioPromises.delete(id));
    return creation;
  }

  async createAudioPlayer(
    sources: readonly string[],
    isTTS: boolean,
    options: AudioPlayerOptions = {},
  ): Promise<AudioPlayer> {
    if (isTTS) return this.createSinglePlayer(await this.createAudioDataUrl(sources), options);
    return sources.length === 1
      ? this.createSinglePlayer(sources[0], options)
      : this.createMultiPlayer(sources, options);
  }

  createSinglePlayer(source: string, options?: AudioPlayerOptions): Promise<AudioPlayer> {
    return SinglePlayer.create(source, options);
  }

  async createMultiPlayer(sources: readonly string[], options?: AudioPlayerOptions): Promise<AudioPlayer> {
    return new MultiAudioPlayer(await Promise.all(sources.map((source) => this.createSinglePlayer(source, options))));
  }

  /** Joins the audio files into one and returns its blob URL, which the player revokes. */
  async createAudioDataUrl(sources: readonly string[]): Promise<string> {
    if (!sources.length) throw new Error("There is no recording to play: the list of its addresses is empty.");
    const parts = await firstValueFrom(forkJoin(sources.map((source) => this.requestSound(source))));
    const extension = sources[0].slice(sources[0].lastIndexOf(".") + 1);
    return URL.createObjectURL(new Blob(parts, { type: AUDIO_TYPES[extension] ?? "audio/mpeg" }));
  }

  async removeAudioPlayer(id: string): Promise<void> {
    const creation = this.audioPromises.get(id);
    this.audioPromises.delete(id);
    this.audioPlayers.delete(id);
    const player = await creation?.catch(() => undefined);
    // Emits "stop" for the controls that show it as playing.
    if (player?.playing()) player.stop();
    player?.unload();
  }

  getAudioPlayer(id: string): Promise<AudioPlayer> | undefined {
    return this.audioPromises.get(id);
  }

  hasAudioPlayer(id: string): boolean {
    return this.audioPromises.has(id);
  }

  removeAllAudioPlayers(): void {
    for (const id of [...this.audioPromises.keys()]) void this.removeAudioPlayer(id);
  }

  /** New subscribers get no earlier events. */
  getAudioEvents(): Observable<AudioEvent> {
    return this.audioEventSubject.asObservable();
  }

  /** Resolves with the length in seconds once the audio has loaded; rejects when it can't be loaded. */
  getDuration(player: AudioPlayer): Promise<number> {
    if (player.state() === "loaded") return Promise.resolve(player.duration());
    return new Promise((resolve, reject) => {
      player.on("load", () => resolve(player.duration()));
      player.on("loaderror", () => reject(new Error("The sound could not be loaded, so its length is unknown.")));
    });
  }

  getPlayingAudio(): AudioPlayer[] {
    return [...this.audioPlayers.values()].filter((player) => player.playing());
  }

  muteAudio(): void {
    for (const player of this.audioPlayers.values()) player.mute(true);
  }

  stopAllAudio(): void {
    for (const player of this.audioPlayers.values()) player.stop();
  }

  stopAllOtherAudio(id: string): void {
    for (const [otherId, player] of this.audioPlayers) if (otherId !== id) player.stop();
  }

  private requestSound(source: string): Observable<ArrayBuffer> {
    return this.http.get(source, { responseType: "arraybuffer", observe: "response" }).pipe(
      map(({ body, headers }) => {
        // The sign-in page of a public network answers in the service's place.
        if (!body || headers.get("Content-Type")?.startsWith("text/html"))
          throw new Error(`"${source}" gave no sound.`);
        return body;
      }),
    );
  }

  private async createRegistered(
    id: string,
    sources: Sources,
    isTTS: boolean,
    options: AudioPlayerOptions,
    isCurrent: () => boolean,
  ): Promise<AudioPlayer> {
    const player = await this.createAudioPlayer(await sources, isTTS, options);
    // Removed meanwhile: `removeAudioPlayer` unloads it.
    if (!isCurrent()) return player;
    this.forwardEvents(id, player);
    this.audioPlayers.set(id, player);
    return player;
  }

  private forwardEvents(id: string, player: AudioPlayer): void {
    const publish = (event: AudioEvent["event"], data?: AudioEvent["data"]) =>
      this.audioEventSubject.next({ event, id, ...(data && { data }) });
    for (const event of ["load", "pause", "stop", "end", "playerror"] as const) {
      player.on(event, () => publish(event));
    }
    player.on("mute", () => publish("mute", { muted: player.mute() }));
    player.on("seek", () => publish("seek", { time: player.seek() }));
    player.on("loaderror", () => {
      publish("loaderror");
      // The next request creates a new player instead of getting this broken one.
      if (this.audioPlayers.get(id) === player) void this.removeAudioPlayer(id);
    });
    // Audio that another player has already loaded emits no event of its own.
    if (player.state() === "loaded") publish("load");
    let frame = 0;
    player.on("play", () => {
      publish("play");
      cancelAnimationFrame(frame);
      const followPosition = (): void => {
        if (this.audioPlayers.get(id) !== player || !player.playing()) return;
        publish("playing", { time: player.seek() });
        frame = requestAnimationFrame(followPosition);
      };
      followPosition();
    });
  }
}
