/*
 * Shows an image that behaves like a button: a click or the Enter key opens it in a dialog 90% as
 * wide as the window. The inputs settle which address is shown and how large it may get on the
 * page; open() passes the larger version, if there is one, to DialogService.
 */
import { Component, computed, inject, input } from "@angular/core";
import { DialogId } from "../dialog/dialog-id";
import { DialogService } from "../dialog/dialog.service";
import { IconComponent } from "../icon.component";
import { ImageDialogComponent, type ImageDialogData } from "../dialog/image-dialog.component";

/** An image that opens as large as the screen allows. */
@Component({
  selector: "app-image-view",
  imports: [IconComponent],
  template: `
    <div
      role="button"
      tabindex="0"
      class="group relative flex min-h-8 cursor-zoom-in items-center justify-center outline-0 focus:outline-2 focus:outline-blue-600"
      (click)="open($event)"
      (keydown.enter)="open($event)"
    >
      <span class="sr-only" i18n>Click to expand the image</span>
      <img
        class="object-contain"
        [src]="src()"
        [alt]="alt() ?? ''"
        [style.max-width]="limit()"
        [style.max-height]="limit()"
      />
      <span
        class="absolute inset-0 flex items-center justify-center bg-gray-950/50 text-white opacity-0 transition-opacity duration-250 group-hover:opacity-100 group-focus:opacity-100"
      >
        <app-icon icon="expand-alt" size="lg" />
      </span>
    </div>
  `,
  host: { class: "block" },
})
export class ImageViewComponent {
  /**
   * "normal" lets the image fill its container; only "auto" makes fitSize count.
   */
  readonly fit = input<"normal" | "auto">("normal");
  /** Largest width and height in pixels, with `fit` "auto". */
  readonly fitSize = input<number>();
  readonly src = input.required<string>();
  /** A larger image for the dialog. */
  readonly fullscreenSrc = input<string>();
  readonly alt = input<string>();

  private readonly dialogs = inject(DialogService);
  /**
   * Serves as both maximum width and maximum height. "auto" with a fitSize of 200 gives "200px";
   * "normal", or a fitSize that is missing or 0, gives "100%".
   */
  protected readonly limit = computed(() => (this.fit() === "auto" && this.fitSize() ? `${this.fitSize()}px` : "100%"));

  protected open(event: Event): void {
    // Keeps the click or key press from also triggering handlers on elements around the image.
    event.stopPropagation();
    // An empty fullscreenSrc falls back to src as well, not just a missing one.
    const data: ImageDialogData = { src: this.fullscreenSrc() || this.src(), alt: this.alt() ?? "" };
    this.dialogs.openCustom(
      ImageDialogComponent,
      {
        id: DialogId.ImageDialog,
        backdropClass: "image-scrim",
        // Not the close button: its tooltip would open and take the first Escape.
        autoFocus: "[role=dialog][tabindex]",
        width: "90vw",
        minWidth: "90vw",
        data,
      },
      { disableStyling: true, fullscreenOnMobile: false },
    );
  }
}
