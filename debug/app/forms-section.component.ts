/*
 * Shows form controls in two specimens, one bound to data and one that is purely visual. In the
 * first, a reactive form group feeds title, address, description, specialty, language and
 * alignment fields, and its value is printed as JSON beside them, so an edit can be checked at
 * once. The second repeats unbound inputs per theme and size, next to disabled, read-only and
 * inline variants. Nothing is submitted or stored: the form group is the one piece of changing
 * state, and the other fields are fixed lists that the template loops over.
 */
import { Component } from "@angular/core";
import { JsonPipe } from "@angular/common";
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from "@angular/forms";
import { MatOption, MatSelect } from "@angular/material/select";
import { CharacterCounterComponent } from "@app/ui/forms/character-counter.component";
import type { ControlSize, Theme } from "@app/ui/forms/control-size";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { ToggleGroupItemComponent } from "@app/ui/forms/toggle-group-item.component";
import { ToggleGroupComponent } from "@app/ui/forms/toggle-group.component";
import { SpecimenComponent } from "./specimen.component";

/**
 * The formControlName values must match the keys of the form group in the class, or Angular throws
 * when the control is looked up. The maxlength attributes on title and description do double duty:
 * the browser stops typing at the limit, and the reactive forms module adds a length validator to
 * the control. Language and alignment switch labelElement off, since their controls are not native
 * inputs, and the select there brings its own aria-label. The address message waits for dirty as
 * well as invalid, so the invalid starting address shows no message until the user edits it.
 */
@Component({
  selector: "app-forms-section",
  imports: [
    CharacterCounterComponent,
    FormFieldComponent,
    InputDirective,
    JsonPipe,
    MatOption,
    MatSelect,
    ReactiveFormsModule,
    SpecimenComponent,
    ToggleGroupComponent,
    ToggleGroupItemComponent,
  ],
  template: `
    <app-specimen name="A bound form">
      <div class="grid gap-8 lg:grid-cols-[1fr_20rem]">
        <form [formGroup]="form">
          <app-form-field label="Title" labelHelp="Shown on the card and in the viewer.">
            <input #title appInput type="text" maxlength="60" formControlName="title" />
            <app-character-counter form-field-help mode="remaining" [field]="title" />
          </app-form-field>
          <app-form-field label="Address">
            <input appInput type="email" formControlName="email" />
            @if (form.controls.email.dirty && form.controls.email.invalid) {
              <span form-field-help class="text-red-700">Enter a full e-mail address.</span>
            }
          </app-form-field>
          <app-form-field label="Description">
            <textarea #description appInput autogrow maxlength="5000" formControlName="description"></textarea>
            <app-character-counter form-field-help [field]="description" />
          </app-form-field>
          <app-form-field label="Specialty">
            <select appInput formControlName="specialty">
              @for (specialty of specialties; track specialty) {
                <option [value]="specialty">{{ specialty }}</option>
              }
            </select>
          </app-form-field>
          <app-form-field label="Language" [labelElement]="false">
            <mat-select appInput aria-label="Language" formControlName="language">
              @for (language of languages; track language) {
                <mat-option [value]="language">{{ language }}</mat-option>
              }
            </mat-select>
          </app-form-field>
          <app-form-field label="Alignment" [labelElement]="false">
            <app-toggle-group formControlName="alignment">
              <app-toggle-group-item value="left" icon="align-left" label="Left" />
              <app-toggle-group-item value="center" icon="align-center" label="Center" tooltip="In the middle" />
              <app-toggle-group-item value="right" icon="align-right" label="Right" />
            </app-toggle-group>
          </app-form-field>
        </form>
        <pre class="self-start rounded bg-surface-sunken p-4 text-xs wrap-anywhere whitespace-pre-wrap" tabindex="0">{{
          form.value | json
        }}</pre>
      </div>
    </app-specimen>

    <app-specimen name="Sizes and states">
      <div class="grid gap-4 lg:grid-cols-2">
        @for (theme of themes; track theme) {
          <div class="theme-{{ theme }} grid gap-3 rounded bg-surface p-4">
            @for (size of sizes; track size) {
              <input
                appInput
                [theme]="theme"
                [size]="size"
                placeholder="Size {{ size }}"
                attr.aria-label="Size {{ size }}"
              />
            }
            <input appInput disabled [theme]="theme" value="Disabled" aria-label="Disabled" />
            <input appInput readonly [theme]="theme" value="Read only" aria-label="Read only" />
            <select appInput [theme]="theme" aria-label="Select">
              <option>Cardiology</option>
            </select>
            <app-form-field label="Inline" display="inline" isCompact [theme]="theme">
              <input appInput size="sm" value="Follows its field" />
            </app-form-field>
          </div>
        }
      </div>
    </app-specimen>
  `,
})
export class FormsSectionComponent {
  /**
   * Each entry makes one panel and is used twice there: as the suffix of a class, such as
   * theme-dark, and as the theme input of the controls. The loop tracks by value, so entries must
   * be distinct.
   */
  protected readonly themes: Theme[] = ["light", "dark"];
  /**
   * Looped inside the theme loop, so two themes and five sizes give ten sized inputs.
   */
  protected readonly sizes: ControlSize[] = ["xs", "sm", "md", "lg", "xl"];
  /**
   * Serves as both value and text of the options, so the form's starting specialty has to be
   * spelled exactly like one of these.
   */
  protected readonly specialties = ["Cardiology", "Neurology", "Orthopedics"];
  /**
   * The Hebrew entry runs right to left, which puts both writing directions into one list.
   */
  protected readonly languages = ["English", "Español", "Français", "עברית"];
  protected readonly form = new FormGroup({
    title: new FormControl("The beating heart"),
    email: new FormControl("ann@example", [Validators.required, Validators.pattern(/.+@.+\..+/)]),
    description: new FormControl("How the heart fills, contracts and rests.\nThree chapters with narration."),
    specialty: new FormControl("Cardiology"),
    language: new FormControl("English"),
    alignment: new FormControl("left"),
  });
}
