import { Directive, ElementRef, booleanAttribute, inject, input } from "@angular/core";

/** Lets a text that is longer than its box be scrolled, without dragging what it lies in or zooming the model. */
@Directive({
  selector: "[appInnerScroll]",
  host: { "(pointerdown)": "keepScrollBar($event)", "(wheel)": "keepWheel($event)" },
})
export class InnerScrollDirective {
  /** Keeps every turn of the wheel, also where there is nothing to scroll. */
  readonly allWheel = input(false, { transform: booleanAttribute });

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  protected keepScrollBar(event: PointerEvent): void {
    const { offsetWidth, clientWidth } = this.element;
    const barWidth = offsetWidth - clientWidth;
    if (barWidth <= 0) return;
    const { left, right } = this.element.getBoundingClientRect();
    const isRightToLeft = getComputedStyle(this.element).direction === "rtl";
    const isOnBar = isRightToLeft ? event.clientX < left + barWidth : event.clientX > right - barWidth;
    if (isOnBar) event.stopPropagation();
  }

  protected keepWheel(event: WheelEvent): void {
    const { scrollHeight, clientHeight } = this.element;
    if (this.allWheel() || scrollHeight > clientHeight) event.stopPropagation();
  }
}
