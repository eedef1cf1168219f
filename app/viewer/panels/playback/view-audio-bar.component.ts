/*
 * Loads the narration of the selected chapter and shows a spinner, the playback buttons or an
 * error with a retry button. Each newly selected chapter and each retry go through one stream,
 * which drops the load before it and resets the two signals that the template reads. The failure
 * signal is checked first there, so it hides the buttons even when a player was already found.
 */
import { Component, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import type { Chapter } from "@app/story/chapters/chapter";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { AudioMuteComponent } from "./audio-mute.component";
import { ViewService } from "@app/viewer/page/state/view.service";
import { ViewState } from "@app/viewer/page/state/view.state";
import { Store } from "@ngxs/store";
import { BehaviorSubject, EMPTY, catchError, combineLatest, filter, from, switchMap, tap } from "rxjs";
import { MediaService } from "@app/media/media.service";

/** Buttons that play the chapter's narration from the beginning and mute it. */
@Component({
  selector: "app-view-audio-bar",
  imports: [AudioMuteComponent, ButtonComponent, IconComponent, SpinnerComponent],
  template: `
    @if (hasFailed()) {
      <p class="flex-1 self-center text-xs text-ink-muted" role="status" i18n>The narration could not be loaded.</p>
      <button app-button buttonType="secondary" buttonSize="lg" (click)="retries.next()" i18n>Try again</button>
    } @else if (hasAudioPlayer()) {
      <button
        app-button
        class="min-w-0 flex-1"
        buttonType="secondary"
        buttonSize="lg"
        aria-label="play from beginning"
        i18n-aria-label
        (click)="handlePlayFromBeginning()"
      >
        <app-icon icon="rotate-left" />
        <span class="text-xs leading-tight whitespace-normal uppercase" i18n>Play From Beginning</span>
      </button>
      <app-view-audio-mute buttonType="secondary" buttonTheme="light" buttonSize="lg" />
    } @else {
      <button app-button class="flex-1" buttonType="secondary" buttonSize="lg" disabled>
        <app-spinner size="sm" color="blue" />
        <ng-container i18n>Loading Audio</ng-container>
      </button>
    }
  `,
  host: { class: "flex gap-3" },
})
export class ViewAudioBarComponent {
  private readonly store = inject(Store);
  private readonly media = inject(MediaService);
  private readonly viewService = inject(ViewService);

  protected readonly hasAudioPlayer = signal(false);
  protected readonly hasFailed = signal(false);
  /**
   * Needs an initial value: the combined stream emits nothing until both of its sources have, so
   * the first load would otherwise wait for a click on the retry button.
   */
  protected readonly retries = new BehaviorSubject<void>(undefined);

  constructor() {
    this.initChapterPlayer();
  }

  /**
   * Starts the narration if a chapter is selected, and restarts the chapter's playback in the view
   * in either case.
   */
  protected handlePlayFromBeginning(): void {
    const id = this.store.selectSnapshot(StoryChaptersState.getSelectedChapterId);
    if (id) this.media.playChapterAudio(id);
    this.viewService.playChapterFromStart();
  }

  /**
   * Must be called from the constructor, because takeUntilDestroyed without an argument needs the
   * injection context.
   */
  private initChapterPlayer(): void {
    const chapters = this.store.select(StoryChaptersState.getSelectedChapter).pipe(filter((chapter) => !!chapter));
    combineLatest([chapters, this.retries])
      .pipe(
        switchMap(([chapter]) => this.followPlayer(chapter)),
        takeUntilDestroyed(),
      )
      .subscribe();
  }

  private followPlayer(chapter: Chapter) {
    // Language and force flag are read once for each load, so a retry uses the values that hold at
    // that time.
    const lang = this.store.selectSnapshot(ViewState.getViewLanguage);
    const force = this.store.selectSnapshot(ViewState.getForceAudio);
    this.hasAudioPlayer.set(false);
    this.hasFailed.set(false);
    return from(this.media.getChapterAudioPlayer(chapter, lang, force)).pipe(
      tap((player) => this.hasAudioPlayer.set(!!player)),
      // The file may still fail to decode.
      switchMap((player) => (player ? this.media.getDuration(player) : EMPTY)),
      catchError(() => {
        // The error is caught inside the inner stream. If it reached the outer one, the
        // subscription would end, and neither a retry nor another chapter could load audio again.
        this.hasFailed.set(true);
        return EMPTY;
      }),
    );
  }
}
