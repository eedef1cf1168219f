import { DestroyRef, ElementRef, inject, signal } from "@angular/core";

/** Width in pixels of a list's drag handles and margins. */
const GUTTERS = 52;

/** Drag state of a list: cursor and width of the preview. Create it in the list component's injection context. */
export class DragFeedback {
  readonly dragging = signal(false);
  /** Width of the drag preview in pixels. */
  readonly containerWidth = signal(0);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor(private readonly fallbackWidth: number) {
    inject(DestroyRef).onDestroy(() => this.dragging() && this.handleDrag(false));
  }

  handleDrag(isDragging: boolean): void {
    this.dragging.set(isDragging);
    this.containerWidth.set((this.element.offsetWidth || this.fallbackWidth) - GUTTERS);
    document.body.classList.toggle("cursor-grab", isDragging);
  }
}
