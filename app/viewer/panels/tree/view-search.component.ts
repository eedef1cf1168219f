import { A11yModule } from "@angular/cdk/a11y";
import { Component, DestroyRef, ElementRef, inject } from "@angular/core";
import { TreeSearchComponent } from "./tree-search.component";
import { ViewService } from "@app/viewer/page/state/view.service";

/** The anatomy search, which traps the focus until it closes. */
@Component({
  selector: "app-view-search",
  imports: [A11yModule, TreeSearchComponent],
  template: `<div class="h-full" role="dialog" aria-label="Anatomy Search" i18n-aria-label cdkTrapFocus>
    <app-tree-search />
  </div>`,
  host: { class: "block h-full", "(document:keydown.escape)": "handleEscape()" },
})
export class ViewSearchComponent {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly viewService = inject(ViewService);

  constructor() {
    // Restores the previous focus, unless the focus has already moved elsewhere.
    const opener = document.activeElement as HTMLElement | null;
    inject(DestroyRef).onDestroy(() => {
      const focused = document.activeElement;
      if (focused === document.body || this.element.closest("app-view-column")?.contains(focused)) opener?.focus();
    });
  }

  /** Escape in an open menu closes the menu alone. */
  protected handleEscape(): void {
    if (this.viewService.elementHasFocus(this.element) && !this.viewService.isMaterialMenuOut()) {
      this.viewService.toggleSearch(undefined, false);
    }
  }
}
