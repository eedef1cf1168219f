/*
 * Keeps a load status for the current URL. The `img` events write it, and the template reads it to
 * fade the image in over the host's background or to remove it.
 */
import { ChangeDetectionStrategy, Component, input, linkedSignal } from "@angular/core";

const PLACEHOLDER_IMAGE = "./assets/web/card-thumbnail-placeholder.png";

/** A decorative image that loads near the viewport. The placeholder shows until then, and stays if loading fails. */
@Component({
  selector: "app-lazy-image",
  template: `
    @if (src() && status() !== "failed") {
      <img
        class="size-full object-cover transition-opacity duration-200"
        alt=""
        loading="lazy"
        decoding="async"
        draggable="false"
        [class.opacity-0]="status() === 'loading'"
        [src]="src()"
        (load)="status.set('loaded')"
        (error)="status.set('failed')"
      />
    }
  `,
  host: {
    class: "block overflow-hidden bg-cover bg-center",
    "[style.background-image]": "placeholder() ? 'url(' + placeholder() + ')' : null",
  },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class LazyImageComponent {
  readonly src = input<string | null>();
  readonly placeholder = input(PLACEHOLDER_IMAGE);

  /**
   * Writable like a signal, but back at "loading" with each new `src`. In a plain signal, the
   * "failed" of one URL would stay and hide the next image.
   */
  protected readonly status = linkedSignal<unknown, "loading" | "loaded" | "failed">({
    source: this.src,
    computation: () => "loading",
  });
}
