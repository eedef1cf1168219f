/*
 * Keeps one player in step with the text, source and locale inputs, which together form its id. An
 * effect gives the player up when the id changes; a new one is made on the next play, or at once
 * when lazy loading is off. Controls go to the player, while `playing`, `loaded`, `muted` and
 * `time` follow the media service's events for the current id. `creation` holds the promise, so
 * overlapping calls share one player, and `player` is set once that player is there.
 */
import { DestroyRef, Directive, computed, effect, inject, input, model, untracked } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { filter } from "rxjs";
import { defaultLocale } from "@app/shell/locales";
import { MarkdownService } from "@app/shell/markdown.service";
import { TextUtils } from "@app/shell/text-utils";
import type { AudioPlayer } from "@app/viewer/panels/audio-player";
import { toMediaAddress } from "@app/viewer/panels/media-address";
import type { AudioEvent } from "@app/viewer/panels/media.records";
import { MediaService } from "@app/viewer/panels/media.service";
import { buildTTSSources } from "@app/viewer/panels/text-to-speech";

/** Gives its element one sound: a recording, or a text that the platform reads aloud. Times are seconds. */
@Directive({ selector: "[appAudioPlayer]", exportAs: "audioPlayer" })
export class AudioPlayerDirective {
  /** Markdown; read when there is no recording. */
  readonly audioText = input("");
  readonly audioSrc = input("");
  /** Chooses the voice. */
  readonly audioLocale = input(defaultLocale.id);
  /** Loads the sound with the first play. */
  readonly lazyLoad = input(true);

  readonly playing = model(false);
  readonly loading = model(false);
  readonly loaded = model(false);
  readonly muted = model(false);
  readonly time = model(0);
  readonly duration = model(0);

  /**
   * Stays 0 while the duration is unknown; 3 s of 12 s give 25.
   */
  readonly percentTime = computed(() => (this.duration() > 0 ? (this.time() / this.duration()) * 100 : 0));
  readonly audioId = computed(() => `${this.audioLocale()}-${this.audioText()}-${this.audioSrc()}`);

  private readonly mediaService = inject(MediaService);
  private readonly markdownService = inject(MarkdownService);
  private player?: AudioPlayer;
  /** The player that is being made, or was, with the id that it was made for. */
  private creation?: { id: string; player: Promise<AudioPlayer | undefined> };

  constructor() {
    // Compares with the current id, so events of a sound that has been replaced are ignored.
    this.mediaService
      .getAudioEvents()
      .pipe(
        filter(({ id }) => id === this.audioId()),
        takeUntilDestroyed(),
      )
      .subscribe((event) => this.handleEvent(event));
    // The id, `lazyLoad` and the sources are read outside `untracked` to be the effect's
    // dependencies. Signals read while a player is made or given up must not start it again. The
    // old player goes first, or getPlayer would return it for the new id.
    effect(() => {
      const id = this.audioId();
      const loadsNow = !this.lazyLoad() && !!(this.audioText() || this.audioSrc());
      untracked(() => {
        if (this.creation?.id !== id) this.giveUpPlayer();
        // A sound that can't be made shows as one that never loads.
        if (loadsNow) this.getPlayer().catch(() => undefined);
      });
    });
    inject(DestroyRef).onDestroy(() => this.giveUpPlayer());
  }

  async play(restart = false): Promise<void> {
    // The player is undefined if the inputs changed during the wait, and then nothing plays. A
    // failure to make it rejects to the caller.
    const player = await this.getPlayer();
    if (restart) player?.stop();
    player?.play();
  }

  replay(): Promise<void> {
    return this.play(true);
  }

  pause(): void {
    // Acts only on a player that is there; unlike play, the controls from here on don't make one.
    this.player?.pause();
  }

  mute(): void {
    this.player?.mute(true);
  }

  unmute(): void {
    this.player?.mute(false);
  }

  seek(time: number): void {
    this.player?.seek(time);
  }

  private getPlayer(): Promise<AudioPlayer | undefined> {
    // createPlayer runs as far as its first await before `creation` is assigned, so its later
    // check of the id already finds this entry.
    this.creation ??= { id: this.audioId(), player: this.createPlayer(this.audioId()) };
    return this.creation.player;
  }

  /** Gives nothing when the player was given up before it was there. */
  private async createPlayer(id: string): Promise<AudioPlayer | undefined> {
    this.loading.set(true);
    try {
      const player = await this.mediaService.addAudioPlayer(id, this.getSources(), false);
      // The inputs may have changed during the wait, and the player then belongs to a sound that
      // is no longer wanted.
      if (this.creation?.id !== id) return undefined;
      this.player = player;
      // Not awaited, so that playing needn't wait for the length. A length that arrives for a
      // replaced player is dropped, and a failure leaves the value as it was.
      this.mediaService.getDuration(player).then(
        (duration) => this.player === player && this.duration.set(duration),
        () => undefined,
      );
      return player;
    } catch (error) {
      // Forgets the failed promise, or each later play would get the same rejection. An entry for
      // another id is left alone.
      if (this.creation?.id === id) this.creation = undefined;
      throw error;
    } finally {
      this.loading.set(false);
    }
  }

  private async getSources(): Promise<string[]> {
    // All inputs are read before the first await, so that they belong to the same id. A recording
    // wins over the text.
    const [source, markdown, locale] = [this.audioSrc(), this.audioText(), this.audioLocale()];
    if (source) return [toMediaAddress(source)].filter(Boolean);
    const text = await TextUtils.getPlainTextFromMarkdown(null, this.markdownService, markdown, true);
    return buildTTSSources(text, locale);
  }

  private giveUpPlayer(): void {
    // Kept before the fields are cleared, because removal needs its id, even when the player
    // itself isn't there yet.
    const { creation } = this;
    this.player?.stop();
    this.player = undefined;
    this.creation = undefined;
    if (creation) void this.mediaService.removeAudioPlayer(creation.id);
  }

  private handleEvent({ event, data }: AudioEvent): void {
    switch (event) {
      case "load":
        return this.loaded.set(true);
      case "loaderror":
        this.loaded.set(false);
        this.playing.set(false);
        // The next play tries again.
        this.player = undefined;
        this.creation = undefined;
        return;
      case "mute":
        return this.muted.set(!!data?.muted);
      case "playing":
      case "seek":
        return this.time.set(data?.time ?? 0);
      case "play":
        return this.playing.set(true);
      // An event not named above counts as the end of playing.
      default:
        this.playing.set(false);
    }
  }
}
