import { A11yModule } from "@angular/cdk/a11y";
import { ChangeDetectionStrategy, Component, ElementRef, inject } from "@angular/core";
import { TreeSearchComponent } from "@app/viewer/panels/tree-search.component";
import { ViewService } from "./view.service";

/** The search among the anatomy's names; the keyboard stays in it until it closes. */
@Component({
  selector: "app-view-search",
  imports: [A11yModule, TreeSearchComponent],
  template: `<div class="h-full" cdkTrapFocus><app-tree-search /></div>`,
  host: { class: "block h-full", "(document:keydown.escape)": "handleEscape()" },
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ViewSearchComponent {
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly viewService = inject(ViewService);

  /** Escape in an open menu closes the menu alone. */
  protected handleEscape(): void {
    if (this.viewService.elementHasFocus(this.element) && !this.viewService.isMaterialMenuOut()) {
      this.viewService.toggleSearch(undefined, false);
    }
  }
}
