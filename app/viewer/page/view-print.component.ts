/*
 * Keeps a picture ready for paper. It looks up the first chapter's large thumbnail in the store
 * and renders it out of sight; the print styles then lay it over the whole sheet.
 */
import { ChangeDetectionStrategy, Component, inject, linkedSignal } from "@angular/core";
import { StoryChaptersSelectors } from "@app/story/story-chapters.selectors";
import { StoryThumbnailsState } from "@app/story/story-thumbnails.state";
import { Store } from "@ngxs/store";

/** Printers get the first chapter's picture: the 3D view would come out empty. */
@Component({
  selector: "app-view-print",
  template: `
    @if (picture(); as url) {
      <img alt="" [src]="url" />
    }
  `,
  styles: `
    :host {
      display: none;
    }

    @media print {
      :host {
        position: fixed;
        inset: 0;
        z-index: 3000;
        display: block;
        background: #fff;
      }

      img {
        width: 100%;
        height: 100%;
        object-fit: contain;
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ViewPrintComponent {
  private readonly store = inject(Store);
  private readonly chapters = this.store.selectSignal(StoryChaptersSelectors.getStoryChapters);
  private readonly thumbnails = this.store.selectSignal(StoryThumbnailsState.getRegisteredThumbnails);

  /** Stays when the first chapter has no picture of its own. */
  protected readonly picture = linkedSignal<string | undefined, string | undefined>({
    // Each step may be missing: no chapters, no thumbnail or no large size all give undefined.
    source: () => this.thumbnails()[this.chapters()[0]?.id]?.urls?.large,
    // A linked signal can see its own last value: "a" followed by undefined stays "a". Before any
    // picture arrives the result is undefined and no image is rendered.
    computation: (url, previous) => url ?? previous?.value,
  });
}
