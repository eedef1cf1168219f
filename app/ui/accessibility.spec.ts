/*
 * Renders one screen that holds the shared components once per theme and lets axe look for
 * accessibility violations in it. `ScreenComponent` supplies the themes, the button types and the
 * form values that its template loops over and binds to. The test creates that screen, puts it
 * into the document, waits until it has settled and then scans it. A component is covered if it
 * stands in this template, so a new one needs both an import and a place there.
 */
import { Component } from "@angular/core";
import { TestBed } from "@angular/core/testing";
import { FormControl, FormGroup, ReactiveFormsModule } from "@angular/forms";
import { provideStore } from "@ngxs/store";
import axe from "axe-core";
import { expect, it } from "vitest";
import { AccordionItemComponent } from "./containers/accordion-item.component";
import { AlertComponent } from "./feedback/alert.component";
import { BadgeComponent } from "./feedback/badge.component";
import { ButtonComponent } from "./buttons/button.component";
import type { ButtonType } from "./buttons/button-looks";
import { CharacterCounterComponent } from "./forms/character-counter.component";
import { ColorPickerInputComponent } from "./color-picker/color-picker-input.component";
import type { Theme } from "./forms/control-size";
import { FormFieldComponent } from "./forms/form-field.component";
import { InputDirective } from "./forms/input.directive";
import { ListComponent, ListItemComponent } from "./containers/list.component";
import { PanelComponent } from "./containers/panel.component";
import { ProgressComponent } from "./feedback/progress.component";
import { SliderAdvancedComponent } from "./forms/slider-advanced.component";
import { SliderComponent } from "./forms/slider.component";
import { TabComponent } from "./containers/tab.component";
import { TabsComponent } from "./containers/tabs.component";
import { ToggleGroupItemComponent } from "./forms/toggle-group-item.component";
import { ToggleGroupComponent } from "./forms/toggle-group.component";

/**
 * Each button type appears plain and active, which makes 2 themes x 5 types x 2 = 20 `app-button`
 * elements. Both copies of the form bind to the same `FormGroup`, so they show the same values.
 */
@Component({
  imports: [
    AccordionItemComponent,
    AlertComponent,
    BadgeComponent,
    ButtonComponent,
    CharacterCounterComponent,
    ColorPickerInputComponent,
    FormFieldComponent,
    InputDirective,
    ListComponent,
    ListItemComponent,
    PanelComponent,
    ProgressComponent,
    ReactiveFormsModule,
    SliderAdvancedComponent,
    SliderComponent,
    TabComponent,
    TabsComponent,
    ToggleGroupComponent,
    ToggleGroupItemComponent,
  ],
  template: `
    @for (theme of themes; track theme) {
      <form class="theme-{{ theme }} bg-surface p-4" [formGroup]="form">
        @for (type of buttonTypes; track type) {
          <button app-button [buttonType]="type" [buttonTheme]="theme">Open</button>
          <button app-button active [buttonType]="type" [buttonTheme]="theme">Open</button>
        }
        <app-form-field label="Title" labelHelp="On the card" [theme]="theme">
          <input #title appInput maxlength="60" placeholder="Heart" formControlName="title" />
          <app-character-counter form-field-help [field]="title" />
        </app-form-field>
        <app-form-field label="Tint" [theme]="theme"><app-color-picker-input formControlName="tint" /></app-form-field>
        <app-toggle-group formControlName="side">
          <app-toggle-group-item value="left" icon="align-left" label="Left" />
          <app-toggle-group-item value="right" label="Right" />
        </app-toggle-group>
        <app-slider label="Opacity" formControlName="opacity" [theme]="theme" />
        <app-slider-advanced showTrack accessibleLabel="Layers" [percent]="40" />
        <app-panel label="Fog" hint="Off" toggleType="arrow" [open]="false">Body</app-panel>
        <app-panel label="Clip" toggleType="checkbox" [open]="true">Body</app-panel>
        <app-accordion-item label="Heart" [expanded]="true">Body</app-accordion-item>
        <app-tabs [theme]="theme"><app-tab label="Basic">One</app-tab><app-tab label="More">Two</app-tab></app-tabs>
        <app-list><app-list-item>Heart</app-list-item></app-list>
        <app-badge theme="green" label="New" /><app-badge theme="pastel" label="New" />
        <app-alert type="warning">Changed</app-alert>
        <app-progress [value]="40" />
      </form>
    }
  `,
})
class ScreenComponent {
  /**
   * Each name is used twice: in the class `theme-light` or `theme-dark` on the form, and as the
   * theme input of the components that take one.
   */
  readonly themes: Theme[] = ["light", "dark"];
  /**
   * The type checks that each entry is valid, not that the list is complete; a new `ButtonType`
   * has to be added by hand to be scanned.
   */
  readonly buttonTypes: ButtonType[] = ["primary", "secondary", "tertiary", "glass", "ghost"];
  /**
   * The keys must match the `formControlName` values in the template, or Angular throws while
   * rendering. The start value "left" matches the first toggle item.
   */
  readonly form = new FormGroup({
    title: new FormControl(""),
    tint: new FormControl("#2472e9"),
    side: new FormControl("left"),
    opacity: new FormControl(40),
  });
}

it("the shared components can be used by everybody, in both themes", async () => {
  // A store without any state, so that components which inject `Store` can be created.
  TestBed.configureTestingModule({ providers: [provideStore([])] });
  const fixture = TestBed.createComponent(ScreenComponent);
  // axe judges elements as the page renders them, so the screen must be part of the document
  // before the scan.
  document.body.append(fixture.nativeElement);
  // Scanning earlier could examine a screen whose bindings and form values are not in place yet.
  await fixture.whenStable();
  // Asks for full details of violations alone, which keeps the result small.
  const { violations } = await axe.run(fixture.nativeElement as HTMLElement, { resultTypes: ["violations"] });
  // Comparing strings instead of counting makes a failure readable: each entry starts with the id
  // of the broken rule, followed by the HTML of the elements that break it.
  expect(violations.map(({ id, nodes }) => `${id}: ${nodes.map(({ html }) => html).join("\n")}`)).toEqual([]);
});
