import { Directive, model } from "@angular/core";

/** Reports how far its element is scrolled down, in pixels. */
@Directive({
  selector: "[appScrollListener]",
  host: { "(scroll)": "appScrollListener.set($any($event.target).scrollTop)" },
})
export class ScrollListenerDirective {
  readonly appScrollListener = model(0);
}
