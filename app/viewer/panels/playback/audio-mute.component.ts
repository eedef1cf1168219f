import { Component, booleanAttribute, computed, inject, input } from "@angular/core";
import { MatTooltipModule } from "@angular/material/tooltip";
import { MessageService } from "@app/core/events/message.service";
import type { Chapter } from "@app/story/chapters/chapter";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { watchOpening } from "@app/story/open/opening";
import type { ButtonType } from "@app/ui/buttons/button-looks";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import type { ControlSize, Theme } from "@app/ui/forms/control-size";
import { IconComponent } from "@app/ui/icon.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { MediaService } from "@app/media/media.service";
import { Store } from "@ngxs/store";
import { MediaActions } from "@app/media/media.actions";
import { MediaState } from "@app/viewer/page/state/media.state";
import { ViewState } from "@app/viewer/page/state/view.state";

/** Mutes and unmutes the narration; the first press also starts it. */
@Component({
  selector: "app-view-audio-mute",
  imports: [ButtonComponent, IconComponent, MatTooltipModule, SpinnerComponent],
  template: `
    <button
      app-button
      type="button"
      square
      [rounded]="buttonType() !== 'ghost'"
      [buttonType]="buttonType()"
      [buttonTheme]="buttonTheme()"
      [buttonSize]="buttonSize()"
      [disabled]="disabled()"
      aria-label="mute audio"
      i18n-aria-label
      [attr.aria-pressed]="!muted()"
      [matTooltip]="text()"
      matTooltipPosition="above"
      (click)="handleClick()"
    >
      @if (disabled()) {
        <app-spinner size="sm" color="blue" />
      } @else {
        <app-icon [icon]="muted() ? 'volume-slash' : 'volume'" />
      }
    </button>
  `,
  host: { class: "flex" },
})
export class AudioMuteComponent {
  readonly buttonType = input.required<ButtonType>();
  readonly buttonTheme = input.required<Theme>();
  readonly buttonSize = input.required<ControlSize>();
  readonly disabled = input(false, { transform: booleanAttribute });

  private readonly store = inject(Store);
  private readonly mediaService = inject(MediaService);
  private readonly messages = inject(MessageService);
  protected readonly muted = this.store.selectSignal(MediaState.getAudioMuted);
  protected readonly text = computed(() => (this.muted() ? $localize`Unmute` : $localize`Mute`));

  protected async handleClick(): Promise<void> {
    const chapter = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapter);
    const mute = !this.muted();
    this.store.dispatch(new MediaActions.SetAudioMuted(mute));
    if (mute) this.mediaService.muteAudio();
    if (mute || !chapter) return;
    if (this.mediaService.getPlayingAudio().length > 0) {
      this.mediaService.unmuteAudio(chapter.id);
      return;
    }
    const isOpen = watchOpening(this.store);
    const isLoaded = await this.loadNarration(chapter);
    // The chapter may have changed, or the audio been muted again, while the narration loaded.
    const isCurrent = isOpen() && this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId) === chapter.id;
    if (!isCurrent || this.muted()) return;
    if (isLoaded) this.mediaService.playChapterAudio(chapter.id);
    else this.reportFailure();
  }

  /** An answer that is no sound fails only when it is decoded. */
  private async loadNarration(chapter: Chapter): Promise<boolean> {
    const lang = this.store.selectSnapshot(ViewState.getViewLanguage);
    const isForced = this.store.selectSnapshot(ViewState.getForceAudio);
    try {
      const player = await this.mediaService.getChapterAudioPlayer(chapter, lang, isForced);
      if (player) await this.mediaService.getDuration(player);
      return true;
    } catch {
      return false;
    }
  }

  private reportFailure(): void {
    this.store.dispatch(new MediaActions.SetAudioMuted(true));
    void this.messages.show($localize`The narration could not be loaded.`);
  }
}
