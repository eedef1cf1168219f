/*
 * Draws the selected chapter's clips in rows and keeps that view in step with the store and the
 * engine. Clips and selection arrive as signals from the store, whereas time and duration are
 * copied out of the player by effects and engine events set up in the constructor. From those and
 * the zoom scale, computed signals derive pixel positions. Clicks change the selection or scrub
 * the engine, and a selection opens one popup for editing it. Ruler, row headers and tracks are
 * separate elements whose scroll positions are copied by hand.
 */
import {
  Component,
  DestroyRef,
  ElementRef,
  afterNextRender,
  computed,
  effect,
  inject,
  input,
  signal,
  untracked,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { MatMenuModule } from "@angular/material/menu";
import { Store, select } from "@ngxs/store";
import { EMPTY, asyncScheduler, catchError, firstValueFrom, merge, throttleTime } from "rxjs";
import { AnimationService } from "@app/story/chapters/animation.service";
import { EngineCurrentTimeComponent } from "@app/stage/engine-current-time.component";
import { formatFrames, formatTime, getNearestFrameTime } from "@app/engine/animation/timeline-time";
import { injectChapterShown } from "@app/stage/chapter-shown";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineService } from "@app/engine/engine.service";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { LoadManifests } from "@app/story/open/story.actions";
import { StoryState } from "@app/story/open/story.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { EventFenceDirective } from "@app/ui/event-fence.directive";
import type { Theme } from "@app/ui/forms/control-size";
import { IconComponent } from "@app/ui/icon.component";
import type { PopupOrigin } from "@app/ui/popup/popup-config";
import { type PopupRef } from "@app/ui/popup/popup-ref";
import { PopupService } from "@app/ui/popup/popup.service";
import { EngineFrameControlComponent } from "./engine-frame-control.component";
import { StudioTimelineState } from "./studio-timeline.state";
import { TRACKS_INSET, TimeHeadDrag } from "./time-head-drag";
import { TimelineClipsService } from "./timeline-clips.service";
import { type TimelineMap, copyClipsToRow, createNextClip, findOverlappingIds } from "./timeline-map";
import { TimelineMapComponent } from "./timeline-map.component";
import { TimelineMapsEditorComponent } from "./timeline-maps-editor.component";
import { createRulerMarks, pixelsToTime, timeToPixels } from "./timeline-ruler";
import { TimelineRulerMarkComponent } from "./timeline-ruler-mark.component";
import * as actions from "./studio-timeline.actions";

/** Milliseconds between two updates of the current-time indicator. */
const INDICATOR_INTERVAL = 20;
/** Ruler marks are drawn for the visible part, rounded outwards to pages of this many pixels. */
const RULER_PAGE = 1000;
/**
 * Pixels reserved for the hover label when deciding whether it still fits before the right edge.
 */
const HOVER_LABEL_WIDTH = 80;

/** The selected chapter's clips on one row per animation, under a ruler that scrubs. */
@Component({
  selector: "app-timeline-editor",
  imports: [
    ButtonComponent,
    EngineCurrentTimeComponent,
    EngineFrameControlComponent,
    EventFenceDirective,
    IconComponent,
    MatMenuModule,
    TimelineMapComponent,
    TimelineRulerMarkComponent,
  ],
  templateUrl: "./timeline-editor.component.html",
  styles: `
    .head {
      position: absolute;
      bottom: 0;
      left: -6px;
      width: 13px;
      height: 14px;
      clip-path: polygon(0 0, 100% 0, 100% 55%, 50% 100%, 0 55%);
    }

    .line {
      position: absolute;
      inset: 0 auto 0 20px;
      z-index: 2;
      width: 1px;
      pointer-events: none;
    }
  `,
  host: {
    class: "grid min-h-0 grid-cols-[320px_minmax(0,1fr)] grid-rows-[32px_minmax(0,1fr)] bg-surface transition-opacity",
    dir: "ltr",
    "[class]": "'theme-' + theme()",
    "[class.opacity-50]": "!isChapterShown()",
    "[inert]": "!isChapterShown()",
  },
  providers: [TimeHeadDrag],
})
export class TimelineEditorComponent {
  readonly theme = input<Theme>("light");

  private readonly store = inject(Store);
  private readonly animationService = inject(AnimationService);
  private readonly clipsService = inject(TimelineClipsService);
  private readonly popupService = inject(PopupService);
  /**
   * Provided by this component, so the drag state belongs to one editor and ends with it.
   */
  private readonly drag = inject(TimeHeadDrag);
  private readonly destroyRef = inject(DestroyRef);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly rulerWindow = viewChild.required<ElementRef<HTMLElement>>("rulerWindow");
  private readonly ruler = viewChild.required<ElementRef<HTMLElement>>("ruler");
  private readonly headers = viewChild.required<ElementRef<HTMLElement>>("headers");
  private readonly tracks = viewChild.required<ElementRef<HTMLElement>>("tracks");

  private readonly copiedTimelineMaps = select(StudioTimelineState.getCopiedTimelineMaps);
  private readonly storyAnimationNames = signal<string[]>([]);
  /**
   * Like the current time, a copy of the player's value, which is only as fresh as the last call
   * of readPlayer.
   */
  private readonly chapterDuration = signal(0);
  private readonly currentTime = signal(0);
  private readonly visibleWidth = signal(0);
  private readonly scrollLeft = signal(0);
  /**
   * Changes only when scrolling crosses a page border, so the marks aren't rebuilt on each scroll
   * event. A scroll position of 2350 px is page 2.
   */
  private readonly rulerPage = computed(() => Math.floor(this.scrollLeft() / RULER_PAGE));
  private readonly overflowX = computed(() => this.tracksContainerWidth() > this.visibleWidth());
  /**
   * True while the scroll event caused by copyScrollTop itself is still expected.
   */
  private ignoreScrollEvent = false;
  private popup?: PopupRef;

  protected readonly isChapterShown = injectChapterShown();
  protected readonly scale = select(StudioTimelineState.getScale);
  protected readonly format = select(StudioTimelineState.getFormat);
  protected readonly scrollBarWidth = signal(0);
  protected readonly hoverTime = signal<number | undefined>(undefined);
  protected readonly chapterWidth = computed(() => timeToPixels(this.chapterDuration(), this.scale()));
  protected readonly tracksContainerWidth = computed(() => this.chapterWidth() + 2 * TRACKS_INSET);
  /**
   * Capped at the chapter's duration, so that the head never stands behind the end of the tracks.
   */
  protected readonly currentLeft = computed(() =>
    timeToPixels(Math.min(this.currentTime(), this.chapterDuration()), this.scale()),
  );
  protected readonly hasCopiedTimelineMaps = computed(() => this.copiedTimelineMaps().length > 0);

  /**
   * One row per name, even if the name comes from both sources. A Set keeps insertion order, so
   * the story's names come first and names known only from clips follow.
   */
  protected readonly chapterTimelinesMaps = computed(() => {
    const clips = this.clipsService.clips();
    // Shows the selected chapter's rows while other chapters are still loading.
    const names = new Set([...this.storyAnimationNames(), ...clips.map(({ data }) => data.timeline)]);
    return [...names].map((name) => ({ name, clips: clips.filter(({ data }) => data.timeline === name) }));
  });

  protected readonly rulerMarks = computed(() => {
    // Starts one page before the current one and ends one page after it plus the visible width. On
    // page 2 with 800 visible pixels that is 1000 to 3800 px, which still covers the view at the
    // page's last scroll position, 2999 + 800 = 3799.
    const from = (this.rulerPage() - 1) * RULER_PAGE;
    return createRulerMarks(this.chapterDuration(), this.scale(), from, from + 2 * RULER_PAGE + this.visibleWidth());
  });

  /**
   * Undefined hides the hover indicator, also during a drag of the time head. The inset is added
   * for the edge test because the time's position counts from the start of the chapter, while the
   * scroll position counts from the container's edge. Number drops trailing zeros, so 1.5 reads
   * "1.5s" and not "1.5000s".
   */
  protected readonly hover = computed(() => {
    const time = this.hoverTime();
    if (time === undefined || this.drag.scrubbing()) return undefined;
    const left = timeToPixels(time, this.scale());
    return {
      left,
      isNearEnd: left + TRACKS_INSET + HOVER_LABEL_WIDTH > this.scrollLeft() + this.visibleWidth(),
      texts: [formatTime(time, true), formatFrames(time), `${Number(time.toFixed(4))}s`],
    };
  });

  protected readonly pasteClipsText = computed(() => {
    const count = this.copiedTimelineMaps().length;
    if (count === 0) return $localize`Paste Clips`;
    return count === 1 ? $localize`Paste Clip` : $localize`Paste ${count}:count: Clips`;
  });

  /**
   * Both follow methods must run here, since select, effect, inject and takeUntilDestroyed need an
   * injection context. Measuring has to wait for the first render, because the required view
   * children don't exist earlier.
   */
  constructor() {
    this.followStory();
    this.followEngine();
    afterNextRender(() => this.measureTracks());
    this.destroyRef.onDestroy(() => this.popup?.close());
  }

  protected async addTimelineClip(name: string): Promise<void> {
    // Kept for the check after the wait, which compares by identity: if the store has delivered a
    // new array by then, nothing is added.
    const clips = this.clipsService.clips();
    const isEmptyRow = !clips.some(({ data }) => data.timeline === name);
    // A filled row repeats its last clip and needs no manifest, so only an empty row waits for
    // one.
    const animationEnd = isEmptyRow ? await this.findAnimationEnd(name) : undefined;
    // Another chapter may have been selected meanwhile.
    if (this.destroyRef.destroyed || clips !== this.clipsService.clips()) return;
    // An undefined end makes createNextClip fall back to its default of 1 s.
    this.clipsService.add([createNextClip(clips, name, animationEnd)]);
    this.checkTimelineMapEditPopup(this.host);
  }

  /**
   * The copies keep their start and end, whichever row they came from. Pasted into their own row
   * they therefore lie exactly on the originals, unless those were moved since.
   */
  protected pasteTimelineMaps(name: string): void {
    this.clipsService.add(copyClipsToRow(this.copiedTimelineMaps(), name));
    this.checkTimelineMapEditPopup(this.host);
  }

  protected handleTimelineMapClick(clip: TimelineMap, event: MouseEvent): void {
    this.handleTimelineClick([clip], event);
  }

  /**
   * Without Shift the given clips replace the selection. With Shift they are removed if all of
   * them are selected, and added otherwise. In a row of three clips with one selected, the first
   * Shift click completes the row and the second one deselects it.
   */
  protected handleTimelineClick(clips: readonly TimelineMap[], event: MouseEvent): void {
    const ids = clips.map(({ id }) => id);
    const selected = this.clipsService.selectedIds();
    if (!event.shiftKey) this.store.dispatch(new actions.SetSelectedTimelineMapIds(ids));
    else if (ids.every((id) => selected.has(id)))
      this.store.dispatch(new actions.RemoveFromSelectedTimelineMapIds(ids));
    else this.store.dispatch(new actions.AddToSelectedTimelineMapIds(ids));
    // A click by keyboard has no position.
    this.checkTimelineMapEditPopup(event.detail ? { x: event.clientX, y: event.clientY } : (event.target as Element));
  }

  /**
   * Ignores events from elements inside the ruler and reacts to the ruler's own surface only.
   */
  protected hoverRuler(event: MouseEvent): void {
    if (event.target === event.currentTarget) this.setHoverTimeIndicator(this.getRulerTime(event));
  }

  /**
   * Rounded in the same way as scrubToRulerPosition, so the label shows the time that a click
   * would go to.
   */
  protected setHoverTimeIndicator(time: number): void {
    this.hoverTime.set(getNearestFrameTime(time));
  }

  protected scrubToRulerPosition(event: MouseEvent): void {
    // Pausing comes first, so that playback doesn't run on from the new time.
    this.animationService.pause();
    this.animationService.scrub(getNearestFrameTime(this.getRulerTime(event)));
  }

  protected handleCTIMouseDown(event: PointerEvent): void {
    event.preventDefault();
    // The click after the drag then targets the head, not the ruler, which would snap the time to a frame.
    (event.target as Element).setPointerCapture(event.pointerId);
    const [tracks, ruler] = [this.tracks().nativeElement, this.ruler().nativeElement];
    // Scale and overflow are handed over as plain values, so the drag works with those of its
    // start.
    this.drag.start({ tracks, ruler, scale: this.scale(), overflowX: this.overflowX() });
  }

  /**
   * The horizontal position goes one way, from the tracks to the ruler, and needs no guard against
   * echoes. The vertical one goes both ways and therefore passes through copyScrollTop. The signal
   * feeds the ruler marks and the hover label.
   */
  protected followTracks(): void {
    const tracks = this.tracks().nativeElement;
    this.rulerWindow().nativeElement.scrollLeft = tracks.scrollLeft;
    this.scrollLeft.set(tracks.scrollLeft);
    this.copyScrollTop(tracks, this.headers().nativeElement);
  }

  protected followHeaders(): void {
    this.copyScrollTop(this.headers().nativeElement, this.tracks().nativeElement);
  }

  /** In seconds; undefined when the animation's manifest can't be fetched. */
  private async findAnimationEnd(name: string): Promise<number | undefined> {
    // A failed request becomes an empty stream. Without the default value below, firstValueFrom
    // would reject on it and the clip would not be added.
    const loaded = this.store.dispatch(new LoadManifests()).pipe(catchError(() => EMPTY));
    await firstValueFrom(loaded, { defaultValue: undefined });
    return this.store.selectSnapshot(StoryState.getAnimationManifests)?.[name];
  }

  /**
   * Setting scrollTop makes the other element fire a scroll event of its own, which must not be
   * copied back. If the tracks move to 40 px, the headers are set to 40 and the flag goes up; the
   * headers' event then writes nothing and lowers it again. The flag depends on whether the
   * position really changed, because an element that is already there, or can't scroll that far,
   * fires no event, and the next real scroll would be swallowed.
   */
  private copyScrollTop(from: HTMLElement, to: HTMLElement): void {
    const isEcho = this.ignoreScrollEvent;
    const before = to.scrollTop;
    if (!isEcho) to.scrollTop = from.scrollTop;
    this.ignoreScrollEvent = to.scrollTop !== before;
  }

  private getRulerTime({ clientX }: MouseEvent): number {
    // The rectangle is in viewport coordinates like clientX, so the scroll position is already
    // part of the difference.
    return pixelsToTime(clientX - this.ruler().nativeElement.getBoundingClientRect().left, this.scale());
  }

  /**
   * An open popup stays where it is, since its form follows the selection by itself. The origin
   * matters only when a new one opens.
   */
  private checkTimelineMapEditPopup(origin: PopupOrigin): void {
    if (this.popup || !this.clipsService.selectedIds().size) return;
    this.popup = this.popupService.open(
      {
        origin,
        positions: [{ originX: "center", originY: "top", overlayX: "center", overlayY: "bottom", offsetY: -30 }],
        draggable: true,
        padded: true,
        size: "md",
        ghost: true,
      },
      { content: TimelineMapsEditorComponent, title: $localize`Clips` },
    );
    // Forgetting the closed popup is what allows the next click to open another.
    this.popup.afterClosed$.subscribe(() => (this.popup = undefined));
  }

  private followStory(): void {
    const chapterId = select(StoryChaptersSelectors.getSelectedChapterId);
    const readyState = select(StoryChaptersSelectors.getSelectedChapterReadyState);
    const loadQueue = select(StoryState.getLoadChaptersRemaining);
    // Reduced to a boolean, so that a queue shrinking from three chapters to two triggers no
    // effect.
    const isLoading = computed(() => !!loadQueue()?.length);
    // Only the signals read in the source trigger the reaction. Those read in the reaction are
    // untracked, so it can read and dispatch freely without making itself run again through them.
    const watch = (source: () => unknown, react: () => unknown) =>
      effect(() => {
        source();
        untracked(react);
      });
    // Effects also run once at the start, so a newly created editor begins with an empty
    // selection.
    watch(chapterId, () => this.store.dispatch(new actions.SetSelectedTimelineMapIds([])));
    // The engine activates a chapter some time after it is selected.
    watch(
      () => [chapterId(), this.isChapterShown(), readyState(), isLoading()],
      () => this.readPlayer(),
    );
    // Runs when loading starts and when it ends, so the names are read again once the queue is
    // empty.
    watch(isLoading, () => this.storyAnimationNames.set(this.animationService.getStoryAnimationNames()));
    watch(this.chapterTimelinesMaps, () => {
      // Checked row by row, because clips on different rows may share the same time.
      const ids = this.chapterTimelinesMaps().flatMap(({ clips }) => findOverlappingIds(clips));
      this.store.dispatch(new actions.SetOverlappingTimelineMapIds(ids));
    });
    // Covers a cleared selection as well as selected ids whose clips have disappeared.
    watch(this.clipsService.selectedClips, () => this.clipsService.selectedClips().length || this.popup?.close());
  }

  private followEngine(): void {
    const engineService = inject(EngineService);
    // The leading update moves the indicator at once. The trailing one delivers the last event of
    // a burst, without which the indicator could stop short of the final time.
    merge(engineService.getEvent(EngineEvent.TimelinePlaying), engineService.getEvent(EngineEvent.TimelineScrubbed))
      .pipe(throttleTime(INDICATOR_INTERVAL, asyncScheduler, { leading: true, trailing: true }), takeUntilDestroyed())
      .subscribe(({ time }) => this.currentTime.set(time));
    // Reads the duration again along with the time, unlike the throttled events above, which carry
    // just a time.
    engineService
      .getEvent(EngineEvent.TimelineTimeFrameUpdated)
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.readPlayer());
  }

  private readPlayer(): void {
    this.currentTime.set(this.animationService.getTime());
    this.chapterDuration.set(this.animationService.getChapterDuration());
  }

  /** Observes the element, since resizing the panes changes its width as well. */
  private measureTracks(): void {
    const tracks = this.tracks().nativeElement;
    // The client width leaves out a vertical scroll bar and the offset width includes it. With 815
    // and 800 px, the bar takes 15 px.
    const observer = new ResizeObserver(() => {
      this.visibleWidth.set(tracks.clientWidth);
      this.scrollBarWidth.set(tracks.offsetWidth - tracks.clientWidth);
    });
    observer.observe(tracks);
    this.destroyRef.onDestroy(() => observer.disconnect());
  }
}
