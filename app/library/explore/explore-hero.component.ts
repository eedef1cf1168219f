/*
 * Draws the banner at the top of the explore page and turns a submitted query into a visit to the
 * search results. The form holds the text; submitting reads it, reports it to analytics and
 * navigates with it as a query parameter. The picture sits behind the text and is dimmed on narrow
 * windows, and moves beside it from 1100 pixels, mirrored for right-to-left text.
 */
import { Component, computed, inject } from "@angular/core";
import { NonNullableFormBuilder, ReactiveFormsModule } from "@angular/forms";
import { Router } from "@angular/router";
import { SearchType } from "@app/bookmarks/search/search.records";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { AutoFocusDirective } from "@app/ui/forms/auto-focus.directive";
import { IconComponent } from "@app/ui/icon.component";
import { select } from "@ngxs/store";
import { HeroSearchTagsComponent } from "./hero-search-tags.component";

/** The top of the explore page: tagline, search field and quick searches. */
@Component({
  selector: "app-explore-hero",
  imports: [AutoFocusDirective, HeroSearchTagsComponent, IconComponent, ReactiveFormsModule],
  template: `
    <img class="hero__image" alt="" fetchpriority="high" src="./assets/web/hero/hero-kestrovane-lady.png" />
    <div class="relative mx-auto flex h-full max-w-360 items-center px-4 min-[600px]:px-8 min-[960px]:px-12">
      <div class="flex w-full flex-col gap-5 max-[1100px]:mx-auto max-[1100px]:max-w-190 min-[1100px]:w-190">
        <h1
          class="mb-2 text-center text-balance text-[clamp(1.375rem,6.4vw,3.25rem)] leading-tight font-semibold tracking-tight"
          i18n
        >
          See how the body works
        </h1>
        <form
          class="mx-1 flex h-14 items-center gap-3 rounded-full bg-white ps-5 text-gray-900 shadow-popup outline-offset-2 outline-blue-300 focus-within:outline-2 min-[600px]:h-16"
          role="search"
          [formGroup]="form"
          (ngSubmit)="onSearchSubmit()"
        >
          <app-icon class="text-xl text-blue-600" icon="search-sparkle" custom />
          <label class="sr-only" for="explore-search">{{ searchPlaceholder() }}</label>
          <input
            id="explore-search"
            class="h-full min-w-0 flex-1 pe-4 text-base text-ellipsis outline-0 placeholder:text-gray-500 min-[600px]:text-lg"
            type="text"
            autocomplete="off"
            enterkeyhint="search"
            formControlName="query"
            appAutoFocus
            [placeholder]="searchPlaceholder()"
          />
          <button type="submit" class="hidden" i18n>Search</button>
        </form>
        <app-hero-search-tags />
      </div>
    </div>
  `,
  styles: `
    :host {
      position: relative;
      display: block;
      height: 480px;
      overflow: hidden;
      background: linear-gradient(180deg, #001e64, #000);
    }

    /* Behind the text, and dimmed, until there is room beside it. */
    .hero__image {
      position: absolute;
      bottom: 0;
      left: 50%;
      max-width: none;
      height: 96%;
      translate: -50%;
      filter: brightness(0.5);
      mask-image: linear-gradient(black 70%, transparent);
    }

    @media (width >= 600px) {
      :host {
        height: 600px;
      }
    }

    @media (width >= 1100px) {
      .hero__image {
        --shift: min(50% - 170px, 430px);
        left: calc(50% + var(--shift));
        filter: none;
      }

      .hero__image:dir(rtl) {
        left: calc(50% - var(--shift));
      }
    }
  `,
  host: { class: "theme-dark" },
})
export class ExploreHeroComponent {
  private readonly router = inject(Router);
  private readonly analytics = inject(VendorAnalyticsService);
  /**
   * May have no value yet, so the placeholder below has to cope with that.
   */
  private readonly breakpoint = select(BreakpointState.getHorizontalBreakpoint);

  /**
   * The non-nullable builder makes the query a plain string: it starts empty and returns to empty,
   * not to null, when the form is reset.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({ query: "" });
  /**
   * The short text is for windows up to the small breakpoint, where the long one would be cut off.
   * An unknown breakpoint counts as 0. The same text labels the field for screen readers, so the
   * two stay in step.
   */
  protected readonly searchPlaceholder = computed(() =>
    (this.breakpoint() ?? 0) <= HorizontalBreakpoint.Small
      ? $localize`Search by term, subject or phrase`
      : $localize`Search 3D models by term, subject, or phrase`,
  );

  /**
   * Runs on Enter as well as on the hidden submit button. The text is passed on as typed, without
   * trimming, and an empty field also leads to the results page.
   */
  onSearchSubmit(): void {
    this.handleSearch(this.form.getRawValue().query);
  }

  /**
   * Takes the query as an argument instead of reading the form, so a search doesn't depend on what
   * the field holds.
   */
  handleSearch(query: string): void {
    // Reported before navigating, so the search is counted even if the navigation doesn't
    // complete.
    this.analytics.track("Homepage Search", { query });
    // The router encodes the parameters, so the query must be given raw; encoding it here would
    // escape it twice. The search covers all categories.
    void this.router.navigate(["/results/modules"], {
      queryParams: { categoryId: "all", query, type: SearchType.Category },
    });
  }
}
