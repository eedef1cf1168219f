/*
 * Draws a heading button above a body that folds away, while the open state, the id, `disabled`
 * and `toggle()` come from `CdkAccordionItem`. A click toggles the item, and `expanded` then turns
 * the caret, sets the ARIA state and moves the grid row between 0fr and 1fr, which animates the
 * height without measuring it. The body stays in the DOM while closed, so `inert` is needed to
 * keep its controls out of the tab order. The base class looks for its group above this element,
 * so the undefined `CDK_ACCORDION` provided here affects only the content.
 */
import { CDK_ACCORDION, CdkAccordionItem } from "@angular/cdk/accordion";
import { Component, input } from "@angular/core";
import { EventFenceDirective } from "../event-fence.directive";
import { IconComponent } from "../icon.component";
import { LogicalDirDirective } from "../logical-dir.directive";

/** A section that opens under its heading; inside a `cdk-accordion` the group's rules apply. */
@Component({
  selector: "app-accordion-item",
  imports: [EventFenceDirective, IconComponent, LogicalDirDirective],
  template: `
    <h3
      class="group flex items-center rounded hover:bg-gray-500/8 has-focus-visible:inset-ring-2 has-focus-visible:inset-ring-blue-600"
    >
      <button
        type="button"
        class="flex min-h-10 min-w-0 flex-1 items-center text-start text-xs font-semibold outline-0"
        [id]="'accordion-header-' + id"
        [disabled]="disabled"
        [attr.aria-expanded]="expanded"
        [attr.aria-controls]="'accordion-body-' + id"
        (click)="toggle()"
      >
        <span
          class="flex size-6 shrink-0 items-center justify-center transition-transform"
          [class.rotate-90]="expanded"
        >
          <app-icon appLogicalDir icon="caret-right" size="xs" />
        </span>
        <span class="min-w-0 wrap-anywhere">{{ label() }}</span>
      </button>
      <span class="shrink-0" appEventFence><ng-content select="[actions]" /></span>
    </h3>
    <div
      class="grid transition-[grid-template-rows] duration-200"
      [class]="expanded ? 'grid-rows-[1fr]' : 'grid-rows-[0fr]'"
      [id]="'accordion-body-' + id"
      [inert]="!expanded"
      [attr.aria-labelledby]="'accordion-header-' + id"
      role="group"
    >
      <div class="min-h-0 overflow-hidden"><ng-content /></div>
    </div>
  `,
  host: { class: "block border-b border-line" },
  // Accordions inside the body are groups of their own.
  providers: [{ provide: CDK_ACCORDION, useValue: undefined }],
})
export class AccordionItemComponent extends CdkAccordionItem {
  readonly label = input<string>();
}
