import { CdkDrag, type CdkDragDrop } from "@angular/cdk/drag-drop";
import { Component, ElementRef, Injector, afterNextRender, effect, inject, input } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { MatTooltip } from "@angular/material/tooltip";
import { fromEvent } from "rxjs";
import { IconComponent } from "@app/ui/icon.component";

/**
 * The grip of a row in a drag list; it shows while the row (class `group/row`) is hovered or holds the focus.
 * The up and down arrow keys move the row as a drop would.
 */
@Component({
  // eslint-disable-next-line @angular-eslint/component-selector
  selector: "button[app-drag-handle]",
  imports: [IconComponent],
  template: `<app-icon icon="grip-dots-vertical" />`,
  hostDirectives: [MatTooltip],
  host: {
    type: "button",
    class:
      "flex h-6 w-5 shrink-0 cursor-grab items-center justify-center rounded text-xs text-ink-muted opacity-0 " +
      "-outline-offset-2 transition-opacity group-focus-within/row:opacity-100 group-hover/row:opacity-100 " +
      "hover:bg-ink/10 aria-expanded:opacity-100 pointer-coarse:opacity-100",
    "aria-keyshortcuts": "ArrowUp ArrowDown",
    "[attr.aria-label]": "ariaLabel()",
    "(keydown.arrowup)": "move($event, -1)",
    "(keydown.arrowdown)": "move($event, 1)",
  },
})
export class DragHandleComponent {
  /** Also the tooltip. */
  readonly ariaLabel = input($localize`Drag to move, click to open menu`, { alias: "aria-label" });

  private readonly row = inject(CdkDrag);
  private readonly injector = inject(Injector);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    const tooltip = inject(MatTooltip);
    tooltip.showDelay = 300;
    tooltip.position = "after";
    effect(() => (tooltip.message = this.ariaLabel()));
    // Rows moved by a drag fire no "mouseleave" event, so their tooltips would stay open.
    const hideUnlessHovered = () => this.element.matches(":hover") || tooltip.hide(0);
    fromEvent(document, "pointerover").pipe(takeUntilDestroyed()).subscribe(hideUnlessHovered);
  }

  protected move(event: Event, step: number): void {
    event.preventDefault();
    event.stopPropagation();
    const container = this.row.dropContainer;
    const rows = container.getSortedItems();
    const previousIndex = rows.indexOf(this.row);
    const currentIndex = previousIndex + step;
    if (this.row.disabled || !rows[currentIndex]) return;
    const drop = { previousIndex, currentIndex, item: this.row, container, previousContainer: container };
    container.dropped.emit(drop as CdkDragDrop<unknown>);
    // Moving the element in the DOM removes its focus.
    afterNextRender(() => this.element.focus(), { injector: this.injector });
  }
}
