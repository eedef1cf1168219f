/*
 * Points the iframe it sits on at the bound URL, provided the URL is http or https and has the
 * same origin as one of the two configured base URLs.
 */
import { Directive, ElementRef, effect, inject, input } from "@angular/core";
import { parseUrl } from "@app/core/util/service-url";
import { APP_BASE_URL, VIEWER_BASE_URL } from "../base-urls";

/** Loads a widget into an iframe. Only the platform's own web pages are trusted. */
@Directive({ selector: "iframe[appEmbedSrc]" })
export class EmbedSrcDirective {
  readonly url = input<string | null>();

  constructor() {
    const frame = inject<ElementRef<HTMLIFrameElement>>(ElementRef).nativeElement;
    // A base URL that can't be parsed gives undefined here, which matches no URL's origin.
    const origins = [inject(APP_BASE_URL), inject(VIEWER_BASE_URL)].map((base) => parseUrl(base)?.origin);
    effect(() => {
      // An empty or missing URL leaves the frame on the page it already shows.
      const text = this.url();
      if (!text) return;
      const url = parseUrl(text);
      if (url && /^https?:$/.test(url.protocol) && origins.includes(url.origin)) frame.src = url.href;
      else console.warn(`The preview shows only the platform's own pages, not "${text}".`);
    });
  }
}
