/*
 * Covers the window with a modal dialog that shows a progress bar until the selected chapter has
 * loaded, then the button for the XR session and one to learn more. Store signals for the selected
 * chapter, the loading chapter and the progress feed one computed value, and the template switches
 * on whether that value has reached 1. The parent supplies the mode, title and content blocks, and
 * handles the request to learn more.
 */
import { CdkTrapFocus } from "@angular/cdk/a11y";
import { Component, computed, inject, input, output } from "@angular/core";
import { LoadProgressState } from "@app/engine/loading/load-progress.state";
import { mayTakeFocus } from "@app/core/util/may-take-focus";
import { getArLinks } from "@app/core/util/links";
import type { ContentBlock } from "@app/story/blocks/content-block";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { StoryState } from "@app/story/open/story.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { ProgressComponent } from "@app/ui/feedback/progress.component";
import type { XRMode } from "@app/core/view/view.records";
import { Store } from "@ngxs/store";
import { ViewXrButtonComponent } from "@app/engine/xr/view-xr-button.component";

/** Shown before an XR session starts: the loading progress, then the button that starts it. */
@Component({
  selector: "app-xr-loader-summary",
  imports: [ButtonComponent, CdkTrapFocus, ProgressComponent, ViewXrButtonComponent],
  template: `
    <div
      class="fixed inset-0 z-50 flex items-center justify-center bg-gray-950/70 p-4"
      role="dialog"
      aria-modal="true"
      aria-label="XR Loader"
      i18n-aria-label
      cdkTrapFocus
      [cdkTrapFocusAutoCapture]="takesFocus"
    >
      <div class="flex max-w-80 flex-col items-center gap-6 text-white">
        @if (title()) {
          <h1 class="text-center text-2xl font-semibold">{{ title() }}</h1>
        }
        <div class="flex w-72 flex-col gap-3">
          @if (progress() < 1) {
            <app-progress theme="light" [value]="progress()" [total]="1" />
          } @else {
            <app-view-xr-button
              [mode]="mode()"
              [title]="title() ?? ''"
              [modelUrl]="modelUrl()"
              [transparent]="false"
              [bordered]="false"
            />
            <button
              app-button
              buttonType="secondary"
              buttonTheme="dark"
              buttonSize="lg"
              (click)="learnMoreClick.emit()"
              i18n
            >
              Learn More
            </button>
          }
        </div>
      </div>
    </div>
  `,
})
export class XrLoaderSummaryComponent {
  private readonly store = inject(Store);
  /**
   * Asked once, at creation, and decides whether the focus trap pulls the focus into the dialog
   * when it opens.
   */
  protected readonly takesFocus = mayTakeFocus();

  readonly mode = input.required<`${XRMode}`>();
  readonly platform = input.required<unknown>();
  readonly title = input<string>();
  readonly contentBlocks = input.required<readonly ContentBlock[]>();

  /**
   * Can fire only once the progress is 1, because its button is not rendered before that.
   */
  readonly learnMoreClick = output();

  /**
   * These three are signals rather than snapshots, so the progress follows the store while the
   * dialog is open.
   */
  private readonly chapterId = this.store.selectSignal(StoryChaptersState.getSelectedChapterId);
  private readonly loading = this.store.selectSignal(StoryState.getLoadingChapter);
  private readonly chaptersProgress = this.store.selectSignal(LoadProgressState.getChaptersLoadProgress);

  /**
   * Only the first link counts; an empty list gives undefined.
   */
  protected readonly modelUrl = computed(() => getArLinks(this.contentBlocks())[0]);
  /** From 0 to 1. */
  protected readonly progress = computed(() => {
    // While no chapter is selected the result is 1, so the dialog shows its buttons instead of an
    // endless bar.
    const id = this.chapterId();
    const loadingId = this.loading()?.chapterId;
    // Progress matters only if the selected chapter is the one being loaded. With "a" selected and
    // loading, an entry of 0.4 gives 0.4, and a missing entry gives 0 because loading has yet to
    // report. If "b" is loading, or nothing is, "a" counts as finished and gives 1.
    return id && loadingId === id ? (this.chaptersProgress()[id] ?? 0) : 1;
  });
}
