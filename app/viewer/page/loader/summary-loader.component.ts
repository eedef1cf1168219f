/*
 * Shows a story's title, its number of chapters and a button over the page before the story
 * starts. Everything is read from the store through signals, so the same component first shows the
 * bare button and fills in the rest once the story is there. It handles no click itself: the press
 * bubbles to the element around it. The page's header decides how far down the panel begins.
 */
import { Component, computed, inject } from "@angular/core";
import { BookmarkViewMode } from "@app/core/records/bookmark-view-mode";
import { SiteHeaderType } from "@app/core/view/site-frame.records";
import { TextUtils } from "@app/core/util/text-utils";
import { BookmarksSelectors } from "@app/bookmarks/bookmarks.selectors";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { StoryState } from "@app/story/open/story.state";
import { IconComponent } from "@app/ui/icon.component";
import { LogicalDirDirective } from "@app/ui/logical-dir.directive";
import { Store } from "@ngxs/store";
import { LayoutState } from "../state/layout.state";

/** Introduces the story before it starts. */
@Component({
  selector: "app-summary-loader",
  imports: [IconComponent, LogicalDirDirective],
  template: `
    <div class="summary" [style.top.px]="top()">
      @if (story(); as story) {
        <h1 class="title">{{ title() }}</h1>
        @if (count() > 1) {
          <span class="chapters">{{ count() }} <ng-container i18n>Chapters</ng-container></span>
        }
        <button type="button" class="action">{{ callToAction() }} <app-icon appLogicalDir icon="arrow-right" /></button>
        <img
          class="logo"
          src="/assets/shared/images/logo-kestrovane-pelistrax-white.svg"
          alt=""
          width="160"
          height="32"
        />
      } @else {
        <!-- On demand, the story loads only after this button is pressed. -->
        <button type="button" class="action">{{ callToAction() }} <app-icon appLogicalDir icon="arrow-right" /></button>
      }
    </div>
  `,
  styles: `
    .summary {
      position: fixed;
      inset: 0;
      display: flex;
      flex-direction: column;
      gap: 16px;
      align-items: flex-start;
      padding: clamp(24px, 6vw, 64px);
      background: rgb(10 19 32 / 0.6);
      color: #fff;
      cursor: pointer;
      transition: background-color 0.2s;
    }

    .summary:hover {
      background: rgb(10 19 32 / 0.72);
    }

    .title {
      max-width: 36rem;
      font-size: clamp(1.5rem, 5vw, 2.5rem);
      font-weight: 600;
      line-height: 1.15;
    }

    .chapters {
      display: none;
      font-size: 1rem;
    }

    .action {
      display: inline-flex;
      gap: 12px;
      align-items: center;
      padding: 12px 20px;
      border: 1px solid #fff;
      border-radius: 4px;
      font-weight: 600;
      transition:
        background-color 0.15s,
        border-color 0.15s;
    }

    .summary:hover .action,
    .action:focus-visible {
      border-color: var(--color-blue-600);
      background: var(--color-blue-600);
    }

    .logo {
      position: absolute;
      bottom: 24px;
      left: 50%;
      transform: translateX(-50%);
    }

    @media (min-width: 375px) {
      .chapters {
        display: block;
      }
    }
  `,
})
export class SummaryLoaderComponent {
  private readonly store = inject(Store);
  /**
   * The mode of the selected bookmark matters only for the wording of the button.
   */
  private readonly viewMode = this.store.selectSignal(BookmarksSelectors.getSelectedBookmarkViewMode);
  /**
   * Empty until the story has loaded, which sends the template to its branch with nothing but the
   * button.
   */
  protected readonly story = this.store.selectSignal(StoryState.getStory);
  /**
   * The template shows the number from two chapters up, and the stylesheet hides it again on
   * screens narrower than 375 pixels.
   */
  protected readonly count = this.store.selectSignal(StoryChaptersSelectors.getChapterCount);
  /**
   * The optional chaining covers the time without a story, when normalize gets undefined.
   */
  protected readonly title = computed(() => TextUtils.normalize(this.story()?.displayName));

  /**
   * Kind and height of the header are separate values in the layout state, and a hidden header
   * keeps its height there. So both are needed to place the panel.
   */
  private readonly header = this.store.selectSignal(LayoutState.getSiteHeader);
  private readonly headerHeight = this.store.selectSignal(LayoutState.getSiteHeaderHeight);
  /** The site's header would cover the title. */
  protected readonly top = computed(() => (this.header() === SiteHeaderType.Hide ? 0 : this.headerHeight()));

  /**
   * Computed, so the wording follows when the story arrives and the chapter count changes while
   * the button is already on screen.
   */
  protected readonly callToAction = computed(() => {
    // Tested before the chapters are counted: a quiz with five chapters still says "Take Quiz".
    if (this.viewMode() === BookmarkViewMode.Quiz) return $localize`Take Quiz`;
    // Three chapters make a tour; a single one, or a count of 0, gives the plain invitation.
    return this.count() > 1 ? $localize`Begin Interactive Tour` : $localize`Interact in 3D`;
  });
}
