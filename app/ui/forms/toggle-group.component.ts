/*
 * Draws one Material toggle for each ToggleGroupItemComponent placed between its tags and lets the
 * person select one of them. The item components act as data: the template reads their value,
 * icon, label and tooltip, while ng-content keeps them in the page. The selection goes through the
 * inherited control, and the class registers itself as NG_VALUE_ACCESSOR so that a form can bind
 * to it. That provider needs forwardRef, because the decorator mentions the class before it is
 * defined.
 */
import { Component, contentChildren, forwardRef } from "@angular/core";
import { NG_VALUE_ACCESSOR, ReactiveFormsModule } from "@angular/forms";
import { MatButtonToggle, MatButtonToggleGroup } from "@angular/material/button-toggle";
import { MatTooltip } from "@angular/material/tooltip";
import { BaseAccessorControlComponent } from "./base-accessor-control.component";
import { IconComponent } from "../icon.component";
import { ToggleGroupItemComponent } from "./toggle-group-item.component";

/** One choice out of a few, shown as joined toggles. */
@Component({
  selector: "app-toggle-group",
  imports: [ReactiveFormsModule, MatButtonToggleGroup, MatButtonToggle, MatTooltip, IconComponent],
  template: `
    <mat-button-toggle-group hideSingleSelectionIndicator [formControl]="control">
      @for (item of items(); track item) {
        <mat-button-toggle
          [value]="item.value()"
          [matTooltip]="item.tooltip() ?? ''"
          [aria-label]="item.label() ?? item.tooltip() ?? ''"
        >
          @if (item.icon(); as icon) {
            <app-icon [icon]="icon" />
          }
          @if (item.label()) {
            <span>{{ item.label() }}</span>
          }
        </mat-button-toggle>
      }
    </mat-button-toggle-group>
    <ng-content />
  `,
  styles: `
    :host {
      display: inline-block;
      --mat-button-toggle-background-color: light-dark(#e7eaee, #283853);
      --mat-button-toggle-selected-state-background-color: light-dark(#283853, #2472e9);
      --mat-button-toggle-text-color: light-dark(#384c6c, #d4d9e3);
      --mat-button-toggle-selected-state-text-color: #fff;
      --mat-button-toggle-divider-color: var(--line);
      --mat-button-toggle-height: 2rem;
      --mat-button-toggle-shape: 4px;
      --mat-button-toggle-label-text-size: 0.75rem;
      --mat-button-toggle-label-text-weight: 500;
    }

    app-icon + span {
      margin-inline-start: 0.375rem;
    }
  `,
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => ToggleGroupComponent), multi: true }],
})
export class ToggleGroupComponent extends BaseAccessorControlComponent {
  /**
   * A signal query, so the toggles follow when items come or go. It finds direct children only,
   * not items nested deeper in other elements.
   */
  protected readonly items = contentChildren(ToggleGroupItemComponent);
}
