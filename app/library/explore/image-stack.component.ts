/*
 * Lays all images over each other and hides all but the selected one, so a step changes only
 * opacity.
 */
import { Component, ElementRef, inject, input, signal } from "@angular/core";

/** Shows one of several images; moving the pointer across steps through them. */
@Component({
  selector: "app-image-stack",
  template: `
    @for (url of imageUrls(); track $index) {
      <img
        class="mx-auto size-full rounded-lg object-contain transition-opacity duration-150 not-first:absolute not-first:inset-0"
        alt=""
        draggable="false"
        [src]="url"
        [class.opacity-0]="$index !== selectedImageIndex()"
      />
    }
  `,
  host: {
    class: "relative block touch-pan-y",
    "(pointerenter)": "handleMouseMove($event)",
    "(pointermove)": "handleMouseMove($event)",
    "(pointerleave)": "handleMouseLeave()",
  },
})
export class ImageStackComponent {
  readonly imageUrls = input.required<readonly string[]>();

  private readonly container = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  protected readonly selectedImageIndex = signal(0);

  handleMouseMove({ clientX }: MouseEvent): void {
    const { left, width } = this.container.getBoundingClientRect();
    const count = this.imageUrls().length;
    // The pointer's share of the width picks the image: with 4 images, 130 of 200 pixels gives
    // floor(0.65 * 4) = 2. The right edge gives 4, which is cut to 3. For an empty list the upper
    // bound is -1, and `Math.max` turns it into 0.
    this.selectedImageIndex.set(Math.max(0, Math.min(count - 1, Math.floor(((clientX - left) / width) * count))));
  }

  handleMouseLeave(): void {
    this.selectedImageIndex.set(0);
  }
}
