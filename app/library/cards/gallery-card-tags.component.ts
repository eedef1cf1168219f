/*
 * Lists the given tags in their order, with commas added by CSS and "Tovrel" shown as an image
 * that has the tag as its alternative text.
 */
import { Component, input } from "@angular/core";

/** A model's short marks ("Animated", "Tour") in one line. */
@Component({
  selector: "app-gallery-card-tags",
  template: `
    <ul class="flex flex-wrap items-center gap-x-1">
      @for (tag of tags(); track tag) {
        <li class="flex items-center not-last:after:content-[',']">
          @if (tag === "Tovrel") {
            <img class="h-4" src="assets/web/tovrel-tag.svg" data-test="tovrelCardTag" [alt]="tag" />
          } @else {
            {{ tag }}
          }
        </li>
      }
    </ul>
  `,
  host: { class: "block text-xs" },
})
export class GalleryCardTagsComponent {
  /**
   * A tag is also its own key in the loop, so the list should hold no duplicates.
   */
  readonly tags = input<readonly string[]>([]);
}
