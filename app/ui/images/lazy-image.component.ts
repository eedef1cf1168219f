import { Component, input, linkedSignal } from "@angular/core";

const PLACEHOLDER_IMAGE = "./assets/web/card-thumbnail-placeholder.png";

/** Pauses before a failed image is tried again: in a train, requests fail while the browser counts as online. */
const RETRY_PAUSES = [5000, 20_000];

/** A decorative image that loads near the viewport. The placeholder shows until then, and while loading fails. */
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
        (error)="handleError()"
      />
    }
  `,
  host: {
    class: "block overflow-hidden bg-cover bg-center",
    "(window:online)": "retry()",
    "[style.background-image]": "placeholder() ? 'url(' + placeholder() + ')' : null",
  },
})
export class LazyImageComponent {
  readonly src = input<string | null>();
  readonly placeholder = input(PLACEHOLDER_IMAGE);

  protected readonly status = linkedSignal<unknown, "loading" | "loaded" | "failed">({
    source: this.src,
    computation: () => "loading",
  });
  private failures = 0;

  protected handleError(): void {
    this.status.set("failed");
    const pause = RETRY_PAUSES[this.failures++];
    if (pause) setTimeout(() => this.retry(), pause);
  }

  protected retry(): void {
    if (this.status() === "failed") this.status.set("loading");
  }
}
