import { Component, booleanAttribute, computed, input, signal } from "@angular/core";
import { BadgeComponent } from "@app/ui/feedback/badge.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { LogicalDirDirective } from "@app/ui/logical-dir.directive";
import { injectSourceInformation } from "./source-information";
import { ViewReferencesComponent } from "./view-references.component";

/** The model's reviewers, authors, last change and references. */
@Component({
  selector: "app-view-source-info",
  imports: [BadgeComponent, ButtonComponent, IconComponent, LogicalDirDirective, ViewReferencesComponent],
  templateUrl: "./view-source-info.component.html",
  host: {
    class: "block",
    "[class]": "toggleable() && open() && source() ? 'rounded-md border border-line p-3 shadow-card' : ''",
  },
})
export class ViewSourceInfoComponent {
  /** Opens and closes under a button of its own. */
  readonly toggleable = input(false, { transform: booleanAttribute });

  protected readonly open = signal(false);
  protected readonly source = injectSourceInformation();
  protected readonly isBodyShown = computed(() => !this.toggleable() || this.open());
  protected readonly references = computed(() => this.source()?.info.references ?? []);
}
