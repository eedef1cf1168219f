/*
 * Renders the images of a ticker block as a stack of items, with a vertical line that follows the
 * pointer across them and a button that toggles the animation. The line's position lives in one
 * signal, which the pointer handlers write and the template reads. The play state isn't kept here:
 * the button dispatches to the store, and its label changes when the store's signal does.
 */
import { Component, computed, inject, signal } from "@angular/core";
import { Store } from "@ngxs/store";
import { PlayAnimation } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { IconComponent } from "@app/ui/icon.component";
import { toMediaAddress } from "@app/media/media-address";
import type { TickerBlock } from "./content-block";
import { ContentBlockViewBase } from "./content-block-view-base";
import { TickerBlockItemComponent } from "./ticker-block-item.component";

/** Shows a ticker block: images that scroll with the animation, such as an electrocardiogram. */
@Component({
  selector: "app-ticker-block-view",
  imports: [IconComponent, TickerBlockItemComponent],
  template: `
    <div
      class="relative"
      (pointerenter)="moveGuide($event)"
      (pointermove)="moveGuide($event)"
      (pointerleave)="guide.set(null)"
    >
      @for (image of images(); track $index) {
        <app-ticker-block-item [label]="image.caption" [imageUrl]="image.url" [loopImage]="contentBlock().loopImage" />
      }
      @if (guide() !== null) {
        <span
          class="pointer-events-none absolute inset-y-0 left-0 w-px bg-ink-muted"
          [style.transform]="'translateX(' + guide() + 'px)'"
        ></span>
      }
    </div>
    <button
      type="button"
      class="flex w-full items-center justify-center gap-2 border-t border-line py-2 text-xs font-medium tracking-wide uppercase -outline-offset-2 transition-colors hover:bg-ink/5"
      (click)="togglePlay()"
    >
      @if (isPlaying()) {
        <app-icon icon="pause" />
        <span i18n>Pause Animation</span>
      } @else {
        <app-icon icon="play" />
        <span i18n>Play Animation</span>
      }
    </button>
  `,
  host: { class: "block overflow-hidden rounded border border-line" },
})
export class TickerBlockViewComponent extends ContentBlockViewBase<TickerBlock> {
  private readonly store = inject(Store);
  protected readonly isPlaying = this.store.selectSignal(EngineSelectors.getAnimationPlaying);
  /** Where the line under the pointer stands, in pixels from the left edge. */
  protected readonly guide = signal<number | null>(null);
  /**
   * The address is made first and filtered afterwards, so an image whose address comes out empty
   * gets no item, and its caption goes with it.
   */
  protected readonly images = computed(() =>
    this.contentBlock()
      .images.map(({ urls, caption }) => ({ url: toMediaAddress(urls?.default), caption }))
      .filter(({ url }) => url),
  );

  /**
   * Turns the viewport position into one inside the container: with clientX at 250 and the left
   * edge at 100, the line moves to 150. currentTarget is the div that has the handler; target
   * could be an element inside it with another left edge.
   */
  protected moveGuide({ currentTarget, clientX }: PointerEvent): void {
    this.guide.set(clientX - (currentTarget as HTMLElement).getBoundingClientRect().left);
  }

  protected togglePlay(): void {
    this.store.dispatch(new PlayAnimation(!this.isPlaying()));
  }
}
