import { CdkDropList } from "@angular/cdk/drag-drop";
import { Directive, inject } from "@angular/core";

/** Scrolls a list five times as fast as by default while an entry is dragged to its edge. */
@Directive({ selector: "[cdkDropList]" })
export class DropListScrollDirective {
  constructor() {
    inject(CdkDropList).autoScrollStep = 10;
  }
}
