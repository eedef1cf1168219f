import { Component, booleanAttribute, inject, input, model } from "@angular/core";
import { IconComponent } from "@app/ui/icon.component";
import { LogicalDirDirective } from "@app/ui/logical-dir.directive";
import { ViewActions } from "@app/core/view/view.actions";
import { Store } from "@ngxs/store";

/** A section of the viewer's information that folds under its heading. */
@Component({
  selector: "app-view-panel",
  imports: [IconComponent, LogicalDirDirective],
  template: `
    @if (showHeader()) {
      <h2>
        <button
          type="button"
          class="flex min-h-control-lg w-full cursor-pointer items-center justify-between gap-2 text-start text-sm font-semibold"
          [attr.aria-expanded]="open()"
          [attr.aria-controls]="panelId()"
          (click)="togglePanel()"
        >
          {{ label() }}
          <app-icon
            appLogicalDir
            icon="angle-right"
            size="xs"
            class="text-ink-muted transition-[rotate]"
            [class.rotate-90]="open()"
          />
        </button>
      </h2>
    }
    <div [id]="panelId()" [class]="open() ? 'pb-4' : 'h-0 overflow-hidden'" [inert]="!open()">
      <ng-content />
    </div>
  `,
  host: { class: "block" },
})
export class ViewPanelComponent {
  private readonly store = inject(Store);

  readonly panelId = input.required<string>();
  readonly label = input("");
  readonly showHeader = input(true, { transform: booleanAttribute });
  readonly open = model(false);

  protected togglePanel(): void {
    this.open.update((open) => !open);
    this.store.dispatch(new ViewActions.TogglePanel(this.panelId(), this.open()));
  }
}
