/*
 * Displays a slide's content and, if it has a trigger, reports when the user has performed that
 * action. Showing the slide arms the trigger: the camera is first sent to the chapter's view,
 * actions are ignored until it arrives, and a later one is confirmed after a short delay through
 * triggerComplete. The parent page listens to that output and decides which slide comes next.
 * Hiding the slide disarms it again.
 */
import { Component, computed, effect, inject, input, model, output, untracked } from "@angular/core";
import { isAnswerTo } from "@app/core/events/outcome";
import { SetCamera, SetCameraSuccess } from "@app/engine/camera/engine-camera.actions";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { AnimationPresets } from "@app/ui/animation-presets";
import { ViewState } from "@app/viewer/page/state/view.state";
import { Actions, Store, ofActionDispatched } from "@ngxs/store";
import { type Observable, concat, delay, filter, ignoreElements, mergeMap, of, skipUntil, take, timer } from "rxjs";
import { TourTriggers, type TourTrigger } from "./tour-triggers";

/** A slide of a tour step. With a trigger, it waits until the user has performed the action. */
@Component({
  selector: "app-view-tour-slide",
  template: `
    @if (shown()) {
      <div
        class="flex flex-col items-center text-center"
        [class]="spacing() === 'expanded' ? 'gap-6 py-4' : 'gap-2'"
        [animate.enter]="presets.slideTransition"
      >
        @if (title()) {
          <h2 class="text-lg font-semibold">{{ title() }}</h2>
        }
        <div class="text-sm leading-relaxed text-balance sm:text-base"><ng-content /></div>
        @if (image()) {
          <img [src]="image()" [alt]="alt()" />
        }
        <ng-content select="[slide-footer]" />
      </div>
    }
  `,
  host: { class: "block" },
})
export class ViewTourSlideComponent {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly triggers = inject(TourTriggers);

  readonly title = input<string>();
  readonly image = input<string>();
  readonly alt = input("");
  readonly spacing = input<"compact" | "expanded">("compact");
  readonly shown = model(false);
  readonly trigger = input<`${TourTrigger}`>();
  /** Milliseconds between the user's action and its confirmation. */
  readonly triggerDelay = input(300);

  readonly triggerComplete = output();

  protected readonly presets = AnimationPresets;
  /**
   * Undefined while the slide is hidden or has no trigger, which is what ends the watch. Showing
   * the slide again starts a new one, including another camera reset.
   */
  private readonly armedTrigger = computed(() => (this.shown() ? this.trigger() : undefined));

  constructor() {
    effect((onCleanup) => {
      const trigger = this.armedTrigger();
      if (!trigger) return;
      // Untracked, because signals read while the watch is set up or the camera action is
      // dispatched would otherwise become dependencies of this effect, and their changes would
      // restart the watch and move the camera again.
      const watch = untracked(() => this.watch(trigger as TourTrigger).subscribe(() => this.triggerComplete.emit()));
      // Also drops a confirmation that is still waiting out its delay, so a slide hidden in that
      // time doesn't report.
      onCleanup(() => watch.unsubscribe());
    });
  }

  /** Ignores actions until the camera is back at the chapter's view. */
  private watch(trigger: TourTrigger): Observable<unknown> {
    const canTouch = this.store.selectSnapshot(ViewState.getCanTouch);
    return this.triggers.watch(trigger, canTouch).pipe(
      skipUntil(this.resetCamera()),
      mergeMap((value) => of(value).pipe(delay(this.triggerDelay()))),
    );
  }

  /** Emits when the camera is back at the chapter's view. */
  private resetCamera(): Observable<unknown> {
    const { location, rotationCenter } = this.store.selectSnapshot(StoryChaptersState.getSelectedChapter)?.camera ?? {};
    // Without a stored location there is no flight to wait for. The timer emits once right away,
    // which opens the gate in watch.
    if (!location) return timer(0);
    // Kept in a variable because the answer is matched against this very action; the arrival of
    // another camera move must not count.
    const flight = new SetCamera(location, true, undefined, rotationCenter);
    const arrival = this.actions.pipe(
      ofActionDispatched(SetCameraSuccess),
      filter((outcome) => isAnswerTo(flight, outcome)),
      take(1),
    );
    // The result of the dispatch is swallowed, since it would open the gate before the answer to
    // this flight has come.
    return concat(this.store.dispatch(flight).pipe(ignoreElements()), arrival);
  }
}
