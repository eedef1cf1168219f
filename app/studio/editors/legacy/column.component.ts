/*
 * A column shows one of the groups projected into it and hides the others. The wanted group comes
 * from the input or from a tab click; both end in one selection signal, from which an effect sets
 * isActive on each group and reports changes to the parent. Inactive groups are hidden by style
 * and not removed, so their content keeps its state. The portal column wraps a column with a
 * single group and adds the way back.
 */
import {
  Component,
  booleanAttribute,
  contentChildren,
  effect,
  inject,
  input,
  linkedSignal,
  model,
  output,
} from "@angular/core";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { PortalComponent } from "@app/ui/containers/portal.component";
import { TabButtonDirective } from "@app/ui/containers/tab-button.directive";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { IconComponent } from "@app/ui/icon.component";

/** One page of a column. Slots: `column-group-header`, and the body. */
@Component({
  selector: "app-column-group",
  template: `
    <ng-content select="[column-group-header]" />
    <div class="min-h-0 flex-1 overflow-y-auto" [class]="compact() ? 'p-2' : 'p-4'"><ng-content /></div>
  `,
  host: { class: "min-h-0 flex-1 flex-col", "[style.display]": "isActive() ? 'flex' : 'none'" },
})
export class ColumnGroupComponent {
  readonly label = input("");
  /**
   * Written by the surrounding column on each run of its effect, so a value set from elsewhere
   * lasts only until then.
   */
  readonly isActive = model(false);
  readonly compact = input(true, { transform: booleanAttribute });
}

/**
 * Makes labels comparable regardless of case: "Info" becomes "INFO". Numbers pass through, so the
 * index 1 and the label "1" stay different.
 */
const normalize = (selection: number | string) => (typeof selection === "string" ? selection.toUpperCase() : selection);

/** A header over groups, of which one shows; several groups get tabs. */
@Component({
  selector: "app-column",
  imports: [SpinnerComponent, TabButtonDirective],
  template: `
    @if (loading()) {
      <div class="m-auto flex flex-col items-center gap-3 text-sm" role="status">
        <app-spinner size="lg" color="blue" />
        {{ loadingLabel() }}
      </div>
    } @else {
      @if (showHeader()) {
        <div class="flex items-center gap-2 p-2">
          <ng-content select="[column-navigation]" />
          <div class="min-w-0 flex-1 text-sm font-semibold"><ng-content select="[column-label]" /></div>
          <ng-content select="[column-actions]" />
        </div>
        <ng-content select="[column-header]" />
      }
      @if (groups().length > 1) {
        <div class="flex items-center gap-1 px-2">
          @for (group of groups(); track group) {
            <button
              type="button"
              appTabButton
              [buttonSelected]="group.isActive()"
              [attr.aria-pressed]="group.isActive()"
              (click)="select(group.label())"
            >
              {{ group.label() }}
            </button>
          }
          <ng-content select="[column-group-actions]" />
        </div>
      }
      <ng-content select="app-column-group" />
      <ng-content select="[column-footer]" />
    }
  `,
  host: { class: "flex h-full flex-col" },
})
export class ColumnComponent {
  readonly showHeader = input(true, { transform: booleanAttribute });
  readonly loading = input(false, { transform: booleanAttribute });
  readonly loadingLabel = input("");
  /** An index, or a group's label (case-insensitive). */
  readonly selectedColumnGroup = input<number | string | null | undefined>(0);
  /**
   * Labels are reported in normalized form, so a click on "Info" emits "INFO".
   */
  readonly selectedColumnGroupChange = output<number | string>();

  /**
   * Their order defines the index by which a group can be selected.
   */
  protected readonly groups = contentChildren(ColumnGroupComponent);
  /**
   * Writable, so a clicked tab holds until the input changes and the computation runs again.
   */
  private readonly selection = linkedSignal<number | string | null | undefined, number | string>({
    source: this.selectedColumnGroup,
    // An input that becomes null or undefined keeps the current selection, including one made by a
    // click. With no earlier value, the first group is chosen.
    computation: (wanted, previous) => normalize(wanted ?? previous?.value ?? 0),
  });

  constructor() {
    // Starts at the default selection, so a column that opens on index 0 emits nothing, while one
    // that opens on a label emits once.
    let announced: number | string = 0;
    // A group is active if its index or its label matches. It runs again when groups or labels
    // change, so a group added later gets its state too. If nothing matches, no group shows.
    effect(() => {
      const selection = this.selection();
      this.groups().forEach((group, index) =>
        group.isActive.set([index, normalize(group.label())].includes(selection)),
      );
      // The comparison keeps reruns caused by groups or labels from emitting the same selection
      // again.
      if (selection !== announced) this.selectedColumnGroupChange.emit((announced = selection));
    });
  }

  /**
   * Selects by label even where the group was chosen by index. Clicking the first tab while the
   * selection is 0 therefore emits its label, although the same group stays visible.
   */
  protected select(label: string): void {
    this.selection.set(normalize(label));
  }
}

/** A column as a page of an `app-portal`, with the button that leads back. Slot: `list-actions`. */
@Component({
  selector: "app-portal-column",
  imports: [ButtonComponent, ColumnComponent, ColumnGroupComponent, IconComponent],
  template: `
    <app-column>
      <button
        column-navigation
        app-button
        type="button"
        buttonType="ghost"
        buttonTheme="dark"
        square
        aria-label="Back"
        i18n-aria-label
        (click)="back()"
      >
        <app-icon appLogicalDir icon="arrow-left" />
      </button>
      <span column-label>{{ label() }}</span>
      <span column-actions><ng-content select="[list-actions]" /></span>
      <app-column-group><ng-content /></app-column-group>
    </app-column>
  `,
  host: { class: "theme-dark block h-full" },
})
export class PortalColumnComponent {
  /**
   * Optional, so outside a portal the button only emits navigate.
   */
  private readonly portal = inject(PortalComponent, { optional: true });

  readonly label = input("");
  readonly navigate = output();

  /**
   * Listeners of navigate run before the portal goes back, because emit calls them synchronously.
   */
  protected back(): void {
    this.navigate.emit();
    this.portal?.back();
  }
}
