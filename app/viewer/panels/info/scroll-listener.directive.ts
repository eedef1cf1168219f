import { Directive, ElementRef, inject, model } from "@angular/core";

/** Reports how far its element is scrolled down, in pixels. */
@Directive({ selector: "[appScrollListener]", host: { "(scroll)": "report()" } })
export class ScrollListenerDirective {
  readonly appScrollListener = model(0);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected report(): void {
    this.appScrollListener.set(this.element.scrollTop);
  }
}
