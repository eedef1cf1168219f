/*
 * Shows what the gallery is searching for, in one of three forms: the bare title, a coloured
 * banner for a featured category, or a plain heading with an optional category image. The search
 * config in the gallery state drives the choice: the category's id is derived from it, the full
 * record is looked up by that id and the user's language, and the banner's colours come from the
 * record. The title text arrives separately, as a stream over the store.
 */
import { Component, booleanAttribute, computed, inject, input } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { AuthState } from "@app/auth/auth.state";
import { getCategory } from "@app/bookmarks/search/category-tree";
import { SearchType } from "@app/bookmarks/search/search.records";
import { Store, select } from "@ngxs/store";
import { GalleryState } from "../state/gallery.state";
import { selectSearchTitle } from "../state/search-title";
import { CategoryImageComponent } from "./category-image.component";
import { ResultCountComponent } from "./result-count.component";

/** The heading over the library's results. */
@Component({
  selector: "app-gallery-title",
  imports: [CategoryImageComponent, ResultCountComponent],
  template: `
    @let featured = category();
    @if (titleOnly()) {
      {{ title() }}
    } @else if (featured?.featured) {
      <div class="rounded-xl p-5 text-white min-[600px]:p-8" [style.background]="gradient()">
        <div class="flex items-baseline gap-3">
          <h1 class="text-xl leading-tight font-semibold min-[600px]:text-3xl">{{ title() }}</h1>
          <app-result-count class="max-[959px]:hidden" />
        </div>
        <div class="mt-4 flex items-end justify-between gap-4 min-[600px]:mt-8">
          <p class="flex flex-wrap gap-x-2">
            <b class="font-semibold">{{ featured.subtitle }}</b>
            @if (featured.metadata) {
              <span class="max-[959px]:hidden" aria-hidden="true">|</span>
              <span>{{ featured.metadata }}</span>
            }
          </p>
          @if (featured.featuredIcon) {
            <img class="size-10 shrink-0 rounded-md bg-white p-1" alt="" [src]="featured.featuredIcon" />
          }
        </div>
      </div>
    } @else {
      <div class="flex min-h-9 items-baseline gap-3">
        @if (categoryId(); as id) {
          <span class="size-8 shrink-0 self-center text-2xl"><app-category-image color="color" [category]="id" /></span>
        }
        @if (title()) {
          <h1 class="truncate text-2xl leading-9 font-semibold">{{ title() }}</h1>
        }
        <app-result-count class="text-ink-muted" />
      </div>
    }
  `,
})
export class GalleryTitleComponent {
  /** The title alone, as the site header shows it. */
  readonly titleOnly = input(false, { transform: booleanAttribute });

  private readonly config = select(GalleryState.getSearchConfig);
  private readonly language = select(AuthState.getUserLanguage);

  /**
   * Undefined until the stream first emits, and the plain heading is left out until then. toSignal
   * ends the subscription with the component, for which it needs the injection context of a field
   * initializer.
   */
  protected readonly title = toSignal(selectSearchTitle(inject(Store)));
  /**
   * Not every config has a categoryId, so the "in" test has to come before the access. An id that
   * the lookup doesn't find gives undefined, and no image is drawn.
   */
  protected readonly categoryId = computed(() => {
    const config = this.config();
    return config && "categoryId" in config ? getCategory(config.categoryId)?.id : undefined;
  });
  /**
   * Narrower than categoryId: a config of another type that carries a category id still gets the
   * image, but not the banner.
   */
  protected readonly category = computed(() =>
    this.config()?.type === SearchType.Category ? getCategory(this.categoryId(), this.language()) : undefined,
  );
  /**
   * Needs both colours; with one missing, or without a category, null removes the background
   * style. Colours "red" and "blue" give "linear-gradient(180deg, red 0%, blue 100%)", with the
   * inner colour at the top.
   */
  protected readonly gradient = computed(() => {
    const { innerColor, outerColor } = this.category() ?? {};
    return innerColor && outerColor ? `linear-gradient(180deg, ${innerColor} 0%, ${outerColor} 100%)` : null;
  });
}
