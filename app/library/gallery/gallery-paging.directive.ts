import { DestroyRef, Directive, ElementRef, afterRenderEffect, inject, input, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { Store, select } from "@ngxs/store";
import { debounceTime, fromEvent, tap } from "rxjs";
import { GalleryActions } from "../state/gallery.actions";
import { GalleryState } from "../state/gallery.state";

const SCROLL_PAUSE = 50;

/** On the element that scrolls the results: reveals more of the held results as its end comes near. */
@Directive({ selector: "[appGalleryPaging]", exportAs: "appGalleryPaging" })
export class GalleryPagingDirective {
  /** Distance from the end, in pixels, at which more results are revealed. */
  readonly lazyLoadThreshold = input.required<number>();
  readonly lazyLoadCount = input.required<number>();
  /** More than one window height is scrolled. */
  readonly showScrollTo = signal(false);

  private readonly store = inject(Store);
  private readonly area = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly page = select(GalleryState.getFilteredResults);
  private readonly loading = select(GalleryState.getLoading);
  private readonly failed = select(GalleryState.getFailed);
  private readonly viewMode = select(GalleryState.getViewMode);

  constructor() {
    fromEvent(this.area, "scroll", { passive: true })
      .pipe(
        tap(() => this.showScrollTo.set(this.area.scrollTop > window.innerHeight)),
        debounceTime(SCROLL_PAUSE),
        takeUntilDestroyed(),
      )
      .subscribe(() => {
        const { scrollHeight, scrollTop, clientHeight } = this.area;
        if (scrollHeight - scrollTop - clientHeight <= this.lazyLoadThreshold()) this.revealMore();
      });

    // A page that leaves no scroll bar would hide the other results for good. Observing anew reports once after the
    // next layout, so each drawn page is measured without forcing one.
    const resizes = new ResizeObserver(() => this.fill());
    afterRenderEffect(() => {
      this.page();
      this.loading();
      this.viewMode();
      resizes.disconnect();
      resizes.observe(this.area);
    });
    inject(DestroyRef).onDestroy(() => resizes.disconnect());
  }

  scrollToTop(): void {
    this.area.scrollTo({ top: 0, behavior: "smooth" });
  }

  private fill(): void {
    const { scrollHeight, clientHeight } = this.area;
    if (clientHeight > 0 && scrollHeight <= clientHeight) this.revealMore();
  }

  private revealMore(): void {
    const { items, total } = this.page();
    if (this.loading() || this.failed() || items.length >= total) return;
    const options = this.store.selectSnapshot(GalleryState.getSearchOptions);
    this.store.dispatch(
      new GalleryActions.SetSearchOptions({ ...options, pageSize: options.pageSize + this.lazyLoadCount() }),
    );
  }
}
