/*
 * Edits a legend block as a sortable list of rows, each with a colour and a label. The rows are
 * the groups of one EntryList, and typing, picking a colour, dragging and adding all change that
 * list, whose change events make up the block's edits. One menu serves all rows, so a handle
 * stores its row's index when the menu opens.
 */
import { Component } from "@angular/core";
import { FormGroup, ReactiveFormsModule } from "@angular/forms";
import type { LegendBlock, LegendItem } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { DragListImports } from "../../dragging/drag-list-imports";
import { ContentBlockEditBaseComponent, createBlockControls } from "../content-block-edit-base.component";
import { provideValueAccessor } from "../record-control";
import { EntryList } from "../record-forms";
import { EntryMenuComponent } from "./entry-menu.component";
import { LegendColorComponent } from "./legend-color.component";

/**
 * `items` needs an EntryList instead of a plain control, so that each row has its own controls to
 * bind. It stands outside the class because the class declaration takes its form type from it.
 */
const createLegendForm = () =>
  new FormGroup({
    ...createBlockControls(ContentBlockType.Legend),
    items: new EntryList<LegendItem>({ label: "", color: "" }),
  });

@Component({
  selector: "app-legend-block-edit",
  imports: [
    ButtonComponent,
    DragListImports,
    EntryMenuComponent,
    IconComponent,
    InputDirective,
    LegendColorComponent,
    ReactiveFormsModule,
  ],
  template: `
    <app-entry-menu #entryMenu [entries]="items" />
    <div cdkDropList cdkDropListLockAxis="y" (cdkDropListDropped)="items.move($event)">
      @for (item of items.controls; track item; let index = $index) {
        <div cdkDrag class="group/row flex items-center gap-1.5 py-1">
          <button
            app-drag-handle
            aria-label="Drag to move, click to open menu"
            i18n-aria-label
            cdkDragHandle
            [matMenuTriggerFor]="entryMenu.menu()"
            (menuOpened)="entryMenu.index.set(index)"
          ></button>
          <app-legend-color [color]="item.controls.color.value" (colorChange)="item.controls.color.setValue($event)" />
          <input
            appInput
            size="md"
            aria-label="Label"
            i18n-aria-label
            placeholder="e.g. Muscle origins"
            i18n-placeholder
            [formControl]="item.controls.label"
          />
          <div *cdkDragPlaceholder class="drag-placeholder"></div>
        </div>
      }
    </div>
    <button type="button" app-button buttonType="secondary" (click)="addItem()">
      <app-icon icon="plus" /><ng-container i18n>Add Item</ng-container>
    </button>
  `,
  styleUrl: "../../dragging/drag-list.css",
  host: { class: "flex flex-col gap-2" },
  providers: [provideValueAccessor(() => LegendBlockEditComponent)],
})
export class LegendBlockEditComponent extends ContentBlockEditBaseComponent<
  LegendBlock,
  ReturnType<typeof createLegendForm>
> {
  /**
   * Can be read here since the base class has already built the form. The reference stays valid
   * because EntryList fills and reorders its groups in place.
   */
  protected readonly items = this.form.controls.items;

  protected createForm() {
    return createLegendForm();
  }

  /**
   * Appends a row with the default empty label and colour. No options are passed, so the new row
   * counts as an edit at once.
   */
  protected addItem(): void {
    this.items.add({});
  }
}
