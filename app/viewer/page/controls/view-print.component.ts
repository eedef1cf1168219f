/*
 * Lays a white ground and, above it, the first chapter's large thumbnail over the page while it is
 * printed; on screen the component isn't displayed. The picture follows the store's chapters and
 * thumbnails and is kept up to date even when nobody prints.
 */
import { Component, inject, linkedSignal } from "@angular/core";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { StoryThumbnailsState } from "@app/story/chapters/story-thumbnails.state";
import { Store } from "@ngxs/store";

/** Printers get the first chapter's picture: the 3D view would come out empty. */
@Component({
  selector: "app-view-print",
  template: `
    <!-- Printers leave out background colours, so the white ground is a picture too. -->
    <img
      alt=""
      src="data:image/png;base64,iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAAAAAA6fptVAAAACklEQVR4nGP4DwABAQEAsTj2FAAAAABJRU5ErkJggg=="
    />
    @if (picture(); as url) {
      <img class="object-contain" alt="" [src]="url" />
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
      }

      img {
        position: absolute;
        width: 100%;
        height: 100%;
      }
    }
  `,
})
export class ViewPrintComponent {
  private readonly store = inject(Store);
  private readonly chapters = this.store.selectSignal(StoryChaptersSelectors.getStoryChapters);
  private readonly thumbnails = this.store.selectSignal(StoryThumbnailsState.getRegisteredThumbnails);

  /** Stays when the first chapter has no picture of its own. */
  protected readonly picture = linkedSignal<string | undefined, string | undefined>({
    // The optional steps give undefined while there are no chapters or no registered thumbnail.
    source: () => this.thumbnails()[this.chapters()[0]?.id]?.urls?.large,
    // An undefined address falls back to the last one found, if there was one: after "a.png" the
    // signal stays at "a.png" until another address arrives.
    computation: (url, previous) => url ?? previous?.value,
  });
}
