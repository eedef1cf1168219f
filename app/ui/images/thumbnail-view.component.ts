import { Component, computed, effect, input, signal } from "@angular/core";
import { deepEqual } from "fast-equals";

interface Thumbnail {
  /** Address of a picture just taken. */
  snapshot?: string;
  urls?: { small?: string };
}

function getPictureUrl({ snapshot, urls }: Thumbnail): string {
  const url = snapshot || urls?.small || "";
  if (!url || /^(blob|data):/.test(url)) {
    return url;
  }
  // The address stays the same when a picture is replaced, so a cached copy may be an old one.
  return `${url}${url.includes("?") ? "&" : "?"}cb=${Date.now()}&uncached=true`;
}

/** A thumbnail that covers its box; a placeholder shows until the picture has loaded. */
@Component({
  selector: "app-thumbnail-view",
  template: `<div class="box" [class.empty]="!shownUrl()" [style.background-image]="background()"></div>`,
  styles: `
    :host {
      display: block;
      width: 100%;
      height: 100%;
    }

    .box {
      width: 100%;
      height: 100%;
      border-radius: 4px;
      background: center / cover no-repeat;
    }

    .empty {
      background: #e7eaee url("/assets/shared/images/logo-dark-transparent.svg") center / 25% 25% no-repeat;
    }
  `,
})
export class ThumbnailViewComponent {
  readonly thumbnail = input<Thumbnail | null>();

  private readonly current = computed(() => this.thumbnail(), { equal: deepEqual });
  protected readonly shownUrl = signal("");
  protected readonly background = computed(() => (this.shownUrl() ? `url(${JSON.stringify(this.shownUrl())})` : null));

  constructor() {
    effect((onCleanup) => {
      const thumbnail = this.current();
      const url = thumbnail ? getPictureUrl(thumbnail) : "";
      if (!url) {
        this.shownUrl.set("");
        return;
      }
      const image = new Image();
      image.onload = () => this.shownUrl.set(url);
      // The placeholder, not the picture of the thumbnail before.
      image.onerror = () => this.shownUrl.set("");
      image.src = url;
      // A picture that arrives after a newer thumbnail was given doesn't show.
      onCleanup(() => (image.onload = image.onerror = null));
    });
  }
}
