/*
 * Edits a palette on a working copy and hands the copy back when the form is submitted. The name
 * and the recipes are held in signals filled from the dialog data. Renaming changes a copied
 * recipe in place, while moving and removing put a new array into the signal. Cancelling closes
 * without a result, and the caller's palette is unchanged either way. Storing the result is up to
 * the caller.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject, signal } from "@angular/core";
import { FormsModule } from "@angular/forms";
import type { PaintRecipe } from "@app/core/color/paint-recipe";
import { moveArrayItem } from "@app/core/util/arrays";
import { deepCopy } from "@app/core/util/deep-copy";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { SwatchComponent } from "@app/ui/color-picker/swatch.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import { CharacterCounterComponent } from "@app/ui/forms/character-counter.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { IconComponent } from "@app/ui/icon.component";
import { DragListImports } from "../dragging/drag-list-imports";
import type { Palette } from "./palette";
import { RecipeTooltipTriggerDirective } from "./recipe-tooltip-trigger.directive";

/**
 * What the opener passes in. The palette is used as a template and is not modified.
 */
export interface EditPaletteDialogData {
  palette: Palette;
  /**
   * Affects the heading alone; both modes edit and return the palette in the same way.
   */
  mode: "create" | "edit";
  /**
   * When false, the list is hidden, but the recipes are still part of the result, unchanged.
   */
  showRecipes: boolean;
}

/** Names a palette and names, orders and removes its recipes. Closes with the edited copy. */
@Component({
  selector: "app-edit-palette-dialog",
  imports: [
    ButtonComponent,
    CharacterCounterComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
    DragListImports,
    FormFieldComponent,
    FormsModule,
    IconComponent,
    InputDirective,
    RecipeTooltipTriggerDirective,
    SwatchComponent,
  ],
  template: `
    <form (submit)="submit()">
      <h1 app-dialog-title>
        @if (data.mode === "create") {
          <ng-container i18n>Create New Palette</ng-container>
        } @else {
          <ng-container i18n>Edit Palette</ng-container>
        }
      </h1>
      <div app-dialog-content>
        <app-form-field label="Name" i18n-label isCompact>
          <input
            #name
            appInput
            name="label"
            required
            maxlength="40"
            autocomplete="off"
            cdkFocusInitial
            [(ngModel)]="label"
          />
          <app-character-counter [field]="name" />
        </app-form-field>
        @if (data.showRecipes) {
          <app-form-field label="Colors" i18n-label isCompact [labelElement]="false">
            <div
              class="max-h-[45vh] overflow-y-auto"
              cdkDropList
              cdkDropListLockAxis="y"
              (cdkDropListDropped)="move($event.previousIndex, $event.currentIndex)"
            >
              @for (recipe of recipes(); track recipe; let index = $index) {
                <div class="flex items-center gap-2 bg-surface py-1" cdkDrag cdkDragPreviewContainer="parent">
                  <span class="flex cursor-grab items-center gap-2 text-ink-muted" cdkDragHandle>
                    <app-icon icon="grip-vertical" />
                    <app-swatch [color]="recipe" [highlightSelected]="false" [appRecipeTooltipTrigger]="recipe" />
                  </span>
                  <input
                    #row
                    appInput
                    size="md"
                    placeholder="Label (optional)"
                    i18n-placeholder
                    aria-label="Label (optional)"
                    i18n-aria-label
                    [value]="recipe.label ?? ''"
                    (input)="rename(recipe, row.value)"
                  />
                  <button
                    type="button"
                    app-button
                    buttonType="ghost"
                    square
                    tabindex="-1"
                    aria-label="Remove"
                    i18n-aria-label
                    (click)="remove(index)"
                  >
                    <app-icon icon="times" />
                  </button>
                </div>
              }
            </div>
          </app-form-field>
        }
      </div>
      <div app-dialog-actions>
        <button type="button" app-button buttonType="secondary" (click)="dialogRef.close()" i18n>Cancel</button>
        <button type="submit" app-button buttonType="primary" [disabled]="!label()" i18n>Done</button>
      </div>
    </form>
  `,
})
export class EditPaletteDialogComponent {
  protected readonly data = inject<EditPaletteDialogData>(DIALOG_DATA);
  protected readonly dialogRef = inject<DialogRef<Palette>>(DialogRef);
  protected readonly label = signal(this.data.palette.label);
  /**
   * The copy must be deep because `rename` writes into the recipe objects. When a palette is
   * created from the current recipe, the array holds the store's own object, which would otherwise
   * be altered.
   */
  protected readonly recipes = signal(deepCopy(this.data.palette.recipes));

  protected rename(recipe: PaintRecipe, label: string): void {
    // An empty field removes the property, so a recipe without a label has no `label` key instead
    // of an empty one. The signal isn't notified, and needn't be: the input already shows the
    // typed text, and `submit` returns these same objects.
    if (label) recipe.label = label;
    else delete recipe.label;
  }

  protected move(from: number, to: number): void {
    // The template tracks rows by recipe object, so a moved recipe keeps its row along with the
    // text typed there.
    this.recipes.update((recipes) => moveArrayItem(recipes, from, to));
  }

  protected remove(index: number): void {
    // `toSpliced` returns a new array, which the signal needs to notice the change. `splice` would
    // return the removed recipes and make them the list. With recipes A, B, C, index 1 leaves A,
    // C.
    this.recipes.update((recipes) => recipes.toSpliced(index, 1));
  }

  protected submit(): void {
    // The name is checked here as well as on the button, because Angular's forms switch off the
    // browser's own validation and `required` alone wouldn't stop a submit. The id is kept from
    // the palette passed in, so the caller can match the result to it.
    if (this.label()) this.dialogRef.close({ id: this.data.palette.id, label: this.label(), recipes: this.recipes() });
  }
}
