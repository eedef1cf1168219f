import { Component, computed, input, signal } from "@angular/core";
import { defaultLocale } from "@app/core/text/locales";
import { AudioPlayerDirective } from "./audio-player.directive";
import { IconComponent } from "@app/ui/icon.component";
import { formatPlayTime } from "./play-time";

/** Plays an audio file or a text read aloud. Its controls stand in one row: play, mute, position and time. */
@Component({
  selector: "app-audio-player",
  imports: [AudioPlayerDirective, IconComponent],
  templateUrl: "./audio-player.component.html",
  styleUrl: "./audio-player.component.css",
})
export class AudioPlayerComponent {
  readonly audioSrc = input<string>();
  /** Markdown to read aloud when there is no audio file. */
  readonly audioText = input("");
  readonly audioLocale = input<string>();
  /** Loads the audio on the first play. */
  readonly lazyLoad = input(false);
  readonly showReplay = input(true);

  protected readonly locale = computed(() => this.audioLocale() ?? defaultLocale.id);
  protected readonly formatTime = formatPlayTime;
  protected readonly playName = $localize`Play`;
  protected readonly pauseName = $localize`Pause`;
  protected readonly muteName = $localize`Mute`;
  protected readonly unmuteName = $localize`Unmute`;
  /** The state last set by the play button. A seek pauses the player and then restores it. */
  private readonly lastPlayState = signal(false);

  protected togglePlay(player: AudioPlayerDirective): void {
    const play = !player.playing();
    this.lastPlayState.set(play);
    if (play) void player.play();
    else player.pause();
  }

  protected toggleMute(player: AudioPlayerDirective): void {
    if (player.muted()) player.unmute();
    else player.mute();
  }

  protected seek(player: AudioPlayerDirective, event: Event): void {
    player.pause();
    player.seek(((event.target as HTMLInputElement).valueAsNumber / 100) * player.duration());
  }

  protected endSeek(player: AudioPlayerDirective, event: Event): void {
    this.seek(player, event);
    if (this.lastPlayState()) void player.play();
  }
}
