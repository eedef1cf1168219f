/*
 * Draws a label's title, Latin name and description in a dialog, with a button that plays the
 * title. Everything shown comes from the data handed over on opening; the store is not read. Parts
 * without data are left out.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject } from "@angular/core";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { MarkdownDirective } from "@app/ui/markdown.directive";
import type { AudioPlayer } from "@app/media/audio-player";
import { MediaService } from "@app/media/media.service";
import { DialogCloseComponent } from "@app/ui/dialog/dialog-close.component";

/**
 * The title and description are rendered as Markdown, the Latin name as plain text.
 */
export interface ContextLabelDialogData {
  title: string;
  /** Pronounces the title; owned by the label that opened the dialog. */
  audioPlayer?: AudioPlayer;
  latinLabel?: string;
  description?: string;
}

/** Shows the context label's description on narrow screens. */
@Component({
  selector: "app-context-label-dialog",
  imports: [DialogCloseComponent, ButtonComponent, IconComponent, MarkdownDirective],
  template: `
    <header class="flex items-start gap-2">
      <h2 class="min-w-0 flex-1 text-xl font-bold wrap-break-word"><span [appMarkdown]="data.title"></span></h2>
      @if (data.audioPlayer; as player) {
        <button
          app-button
          buttonType="ghost"
          square
          type="button"
          aria-label="Play Audio"
          i18n-aria-label
          (click)="play(player)"
        >
          <app-icon icon="volume-up" />
        </button>
      }
      <app-dialog-close />
    </header>
    @if (data.latinLabel) {
      <p class="text-xs text-gray-600 italic">{{ data.latinLabel }}</p>
    }
    @if (data.description) {
      <div class="mt-4 min-h-0 flex-1 overflow-y-auto text-sm" tabindex="0" [appMarkdown]="data.description"></div>
    }
  `,
  host: { class: "flex min-h-0 flex-1 flex-col text-gray-950" },
})
export class ContextLabelDialogComponent {
  /**
   * Read once on opening and not a signal: a label chosen later doesn't change an open dialog.
   */
  protected readonly data = inject<ContextLabelDialogData>(DIALOG_DATA);
  protected readonly dialogRef = inject<DialogRef<boolean>>(DialogRef);
  private readonly mediaService = inject(MediaService);

  /**
   * Other audio is stopped first, so that two sounds don't overlap. The player is only borrowed:
   * loading and removing it stay with the label that opened the dialog.
   */
  protected play(player: AudioPlayer): void {
    this.mediaService.stopAllAudio();
    player.play();
  }
}
