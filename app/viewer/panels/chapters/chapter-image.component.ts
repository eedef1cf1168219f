import { Component, computed, inject, input } from "@angular/core";
import { StoryThumbnailsState } from "@app/story/chapters/story-thumbnails.state";
import { LazyImageComponent } from "@app/ui/images/lazy-image.component";
import { Store } from "@ngxs/store";

/** A chapter's thumbnail: one captured since the story was opened, else the stored one. Fills its parent. */
@Component({
  selector: "app-chapter-image",
  imports: [LazyImageComponent],
  template: `<app-lazy-image class="size-full" [src]="url()" [placeholder]="defaultImage()" />`,
  host: { class: "block size-full" },
})
export class ChapterImageComponent {
  readonly chapterId = input.required<string>();
  readonly defaultImage = input("./assets/shared/images/view-chapter-thumbnail-placeholder.png");

  private readonly thumbnails = inject(Store).selectSignal(StoryThumbnailsState.getRegisteredThumbnails);
  protected readonly url = computed(() => {
    const thumbnail = this.thumbnails()[this.chapterId()];
    return thumbnail?.snapshot || thumbnail?.urls?.small || "";
  });
}
