import { Component, computed, inject, input, linkedSignal } from "@angular/core";
import { StoryThumbnailsState } from "@app/story/chapters/story-thumbnails.state";
import { Store } from "@ngxs/store";

/** A chapter's thumbnail: one captured since the story was opened, else the stored one. Fills its parent. */
@Component({
  selector: "app-chapter-image",
  template: `
    @if (url() && !isMissing()) {
      <img class="size-full object-cover" loading="lazy" alt="" [src]="url()" (error)="isMissing.set(true)" />
    }
  `,
  host: {
    class: "block size-full bg-cover bg-center",
    "[style.background-image]": "'url(\"' + defaultImage() + '\")'",
  },
})
export class ChapterImageComponent {
  readonly chapterId = input.required<string>();
  readonly defaultImage = input("./assets/shared/images/view-chapter-thumbnail-placeholder.png");

  private readonly thumbnails = inject(Store).selectSignal(StoryThumbnailsState.getRegisteredThumbnails);
  protected readonly url = computed(() => {
    const thumbnail = this.thumbnails()[this.chapterId()];
    return thumbnail?.snapshot || thumbnail?.urls?.small || "";
  });
  protected readonly isMissing = linkedSignal({ source: this.url, computation: () => false });
}
