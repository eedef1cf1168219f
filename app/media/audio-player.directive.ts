/*
 * Connects a template's inputs and controls to one player, registered in the media service under
 * an id made of locale, text and source. Commands reach the player by that id, and its events set
 * the models, so `playing`, `time` and `muted` follow the player and not the button pressed. When
 * the id changes, the constructor's effect discards the old player; `getPlayer` creates or adopts
 * the next one, at once or on the first play.
 */
import { DestroyRef, Directive, computed, effect, inject, input, model, untracked } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { filter } from "rxjs";
import { MessageService } from "@app/core/events/message.service";
import { defaultLocale } from "@app/core/text/locales";
import { MarkdownService } from "@app/core/text/markdown.service";
import { TextUtils } from "@app/core/util/text-utils";
import type { AudioPlayer } from "./audio-player";
import { toMediaAddress } from "./media-address";
import type { AudioEvent } from "./media.records";
import { MediaService } from "./media.service";
import { buildTTSSources } from "./text-to-speech";

/** Owns one audio player, for a file or for a text read aloud. Times are in seconds. */
@Directive({ selector: "[appAudioPlayer]", exportAs: "audioPlayer" })
export class AudioPlayerDirective {
  /** Markdown to read aloud when `audioSrc` is empty. */
  readonly audioText = input("");
  readonly audioSrc = input("");
  /** Chooses the voice. */
  readonly audioLocale = input(defaultLocale.id);
  /** Loads the audio on the first play. */
  readonly lazyLoad = input(true);

  readonly playing = model(false);
  readonly loading = model(false);
  readonly loaded = model(false);
  readonly muted = model(false);
  readonly time = model(0);
  readonly duration = model(0);

  /**
   * 30 of 120 seconds gives 25. A duration of 0, as before loading, gives 0 instead of a division
   * by zero.
   */
  readonly percentTime = computed(() => (this.duration() > 0 ? (this.time() / this.duration()) * 100 : 0));
  readonly audioId = computed(() => `${this.audioLocale()}-${this.audioText()}-${this.audioSrc()}`);

  private readonly mediaService = inject(MediaService);
  private readonly markdownService = inject(MarkdownService);
  private readonly messages = inject(MessageService);
  /** Id of the registered player, which directives with the same audio share. */
  private playerId?: string;
  /** The user has pressed play, and hears nothing yet. */
  private isWanted = false;

  constructor() {
    // The filter reads the id anew for each event, so one subscription serves all later inputs.
    this.mediaService
      .getAudioEvents()
      .pipe(
        filter(({ id }) => id === this.audioId()),
        takeUntilDestroyed(),
      )
      .subscribe((event) => this.handleEvent(event));
    effect(() => {
      const id = this.audioId();
      const loadsNow = !this.lazyLoad() && !!(this.audioText() || this.audioSrc());
      // Creating a player reads `muted`; if that were tracked, each press of the mute button would
      // run the effect again.
      untracked(() => {
        // Must come before `getPlayer`, which overwrites `playerId`, the handle needed to remove
        // the old player.
        if (this.playerId !== undefined && this.playerId !== id) this.changeSound();
        // After a failure `loaded` stays false.
        if (loadsNow) this.getPlayer().catch(() => undefined);
      });
    });
    inject(DestroyRef).onDestroy(() => this.removePlayer());
  }

  async play(restart = false): Promise<void> {
    // Set before the wait, so that a failed creation is reported. `reportFailure` returns
    // undefined, which skips the calls below.
    this.isWanted = true;
    const player = await this.getPlayer().catch(() => this.reportFailure());
    if (restart) player?.stop();
    player?.play();
  }

  replay(): Promise<void> {
    return this.play(true);
  }

  pause(): void {
    this.isWanted = false;
    this.withPlayer((player) => player.pause());
  }

  mute(): void {
    this.withPlayer((player) => player.mute(true));
  }

  unmute(): void {
    this.withPlayer((player) => player.mute(false));
  }

  seek(time: number): void {
    this.withPlayer((player) => player.seek(time));
  }

  private withPlayer(act: (player: AudioPlayer) => void): void {
    // Unlike `play`, this never creates a player: without one the command is dropped. During
    // creation it waits for the player, and a failed creation is ignored here.
    if (this.playerId !== undefined) this.mediaService.getAudioPlayer(this.playerId)?.then(act, () => undefined);
  }

  private getPlayer(): Promise<AudioPlayer> {
    const id = this.audioId();
    const known = this.mediaService.getAudioPlayer(id);
    // A known player under an id that isn't yet this directive's own was registered by another
    // one. It is adopted below and its loading followed, since its "load" event may already have
    // passed.
    if (known && this.playerId === id) return known;
    this.playerId = id;
    // The mute button keeps its state when the audio is replaced.
    const player = known ?? this.mediaService.addAudioPlayer(id, this.getSources(), false, { mute: this.muted() });
    this.loading.set(true);
    void this.followLoading(id, player);
    return player;
  }

  private async followLoading(id: string, creation: Promise<AudioPlayer>): Promise<void> {
    const isCurrent = () => this.playerId === id;
    const player = await creation.catch(() => undefined);
    if (isCurrent()) this.loading.set(false);
    const duration = player && (await this.mediaService.getDuration(player).catch(() => undefined));
    // Undefined means that creation or loading failed. The id is compared again because the inputs
    // may have changed during the wait, and the old length must not overwrite the new state.
    if (duration === undefined || !isCurrent()) return;
    this.loaded.set(true);
    this.duration.set(duration);
  }

  private async getSources(): Promise<string[]> {
    // All three are read before the first `await`, so they match the id under which the player is
    // registered.
    const [source, markdown, locale] = [this.audioSrc(), this.audioText(), this.audioLocale()];
    if (source) return [toMediaAddress(source)].filter(Boolean);
    const text = await TextUtils.getPlainTextFromMarkdown(null, this.markdownService, markdown, true);
    return buildTTSSources(text, locale);
  }

  private changeSound(): void {
    this.removePlayer();
    this.playing.set(false);
    this.loading.set(false);
    this.loaded.set(false);
    this.time.set(0);
    this.duration.set(0);
  }

  private removePlayer(): void {
    if (this.playerId !== undefined) void this.mediaService.removeAudioPlayer(this.playerId);
    this.playerId = undefined;
  }

  private reportFailure(): void {
    // A failed preload stays silent, as nobody pressed play. Clearing the flag keeps a second
    // report of the same failure from showing the message twice.
    if (this.isWanted) void this.messages.show($localize`The sound could not be loaded.`);
    this.isWanted = false;
  }

  private handleEvent({ event, data }: AudioEvent): void {
    switch (event) {
      case "load":
        return this.loaded.set(true);
      case "loaderror":
        this.loaded.set(false);
        this.reportFailure();
        return this.playing.set(false);
      case "mute":
        return this.muted.set(!!data?.muted);
      case "playing":
      case "seek":
        return this.time.set(data?.time ?? 0);
      case "play":
        this.isWanted = false;
        return this.playing.set(true);
      default:
        // Reached by "pause", "stop", "end" and "playerror".
        this.playing.set(false);
    }
  }
}
