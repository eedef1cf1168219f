/*
 * Shows one of two sets of projected content, chosen by a mode that the parent controls. An effect
 * follows the mode and, once the new content is rendered, puts the keyboard focus back into the
 * panel if the switch lost it.
 */
import { Component, ElementRef, Injector, afterNextRender, effect, inject, input } from "@angular/core";
import { ContentPanelComponent } from "./content-panel.component";

export type AccountPanelMode = "view" | "edit";

/** A section of an account page that shows either its data (`panel-view`) or its form (`panel-edit`). */
@Component({
  selector: "app-account-panel",
  imports: [ContentPanelComponent],
  template: `
    <app-content-panel [label]="label() ?? ''">
      <ng-container content-panel-tags><ng-content select="[panel-view-tags]" /></ng-container>
      <ng-container content-panel-actions>
        @if (mode() === "view") {
          <ng-content select="[panel-view-actions]" />
        } @else {
          <ng-content select="[panel-edit-actions]" />
        }
      </ng-container>
      <ng-content />
      @if (mode() === "view") {
        <ng-content select="[panel-view]" />
      } @else {
        <ng-content select="[panel-edit]" />
      }
    </app-content-panel>
  `,
  host: { class: "block" },
})
export class AccountPanelComponent {
  readonly label = input<string>();
  readonly mode = input<AccountPanelMode>("view");

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  constructor() {
    // Kept for `afterNextRender`, which is called inside the effect, where there is no injection
    // context.
    const injector = inject(Injector);
    let previous: AccountPanelMode | undefined;
    effect(() => {
      // On the first run `previous` is undefined, so a panel that just appears doesn't take the
      // focus. From "view" to "edit" it is "view", and the focus is handled after rendering, when
      // the new elements exist.
      if (previous) afterNextRender(() => this.restoreFocus(), { injector });
      previous = this.mode();
    });
  }

  /** Switching the mode removes the button that had the focus. */
  private restoreFocus(): void {
    // Browsers fall back to the body when the focused element is removed. Any other active element
    // means that the focus is already somewhere useful.
    if (document.activeElement !== document.body) return;
    this.element.querySelector<HTMLElement>("input:enabled, button:enabled")?.focus({ preventScroll: true });
  }
}
