/*
 * Edits the selected label's theme, pin and wire through a form, and its tag's position through a
 * separate call. EditedLabel fills the form from the store, and each change of the form is offered
 * back as a whole to `update`, which drops it if nothing differs. The position is no form control:
 * it is derived from the selected label and set by choosing one of the anchors.
 */
import { Component, computed, inject } from "@angular/core";
import { NonNullableFormBuilder, ReactiveFormsModule } from "@angular/forms";
import { MatCheckbox } from "@angular/material/checkbox";
import { MatMenuModule } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import {
  DEFAULT_LABEL_THEME_STYLES,
  LABEL_ANCHORS,
  type LabelAnchorKey,
  LabelTheme,
  PinType,
  SequentialType,
  getWireAngle,
} from "@app/story/labels/label";
import { StudioLabelsService } from "@app/story/labels/studio-labels.service";
import { ColorPickerInputComponent } from "@app/ui/color-picker/color-picker-input.component";
import { MultipartMenuItemComponent } from "@app/ui/containers/multipart-menu-item.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { IconComponent } from "@app/ui/icon.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { patchChanged } from "../../editors/blocks/record-forms";
import { EditedLabel } from "./edited-label";

/** The look of the selected label's wire, pin and tag. */
@Component({
  selector: "app-label-edit-styles",
  imports: [
    ButtonComponent,
    ColorPickerInputComponent,
    FormFieldComponent,
    IconComponent,
    InputDirective,
    MatCheckbox,
    MatMenuModule,
    MatTooltip,
    MultipartMenuItemComponent,
    ReactiveFormsModule,
  ],
  templateUrl: "./label-edit-styles.component.html",
  host: { class: "small-choices flex flex-col gap-3" },
})
export class LabelEditStylesComponent {
  private readonly studioLabelsService = inject(StudioLabelsService);
  private readonly formBuilder = inject(NonNullableFormBuilder);

  protected readonly PinType = PinType;
  /**
   * The values here are just a start and set the controls' types. The casts widen single enum
   * members, without which a control would accept no other theme or pin type.
   */
  protected readonly form = this.formBuilder.group({
    hideWire: false,
    theme: LabelTheme.StudioNext as LabelTheme,
    pinType: PinType.PlusMinus as PinType,
    sequentialType: SequentialType.Alphabetical as SequentialType,
    themeStyles: this.formBuilder.group(DEFAULT_LABEL_THEME_STYLES),
    pinGlow: false,
  });
  protected readonly label = new EditedLabel(({ hideWire, theme, pinType, sequentialType, themeStyles, pinGlow }) => {
    patchChanged(this.form, { hideWire: !!hideWire, theme, pinType, sequentialType, pinGlow: !!pinGlow });
    // Defaults come first and the label's own styles override them. A label that stores one style
    // thus shows that one and the defaults for the rest, and nothing is left over from the label
    // shown before.
    patchChanged(this.form.controls.themeStyles, { ...DEFAULT_LABEL_THEME_STYLES, ...themeStyles });
  });

  /**
   * Turns the anchor table into menu entries once per component. Each direction is spread into
   * `getWireAngle` as its arguments.
   */
  protected readonly anchors = Object.entries(LABEL_ANCHORS).map(([key, { label, direction }]) => ({
    key: key as LabelAnchorKey,
    text: label,
    angle: getWireAngle(...direction),
  }));
  /** None for a tag that was dragged to a place of its own. */
  protected readonly labelPosition = computed(() => {
    const label = this.label.selected();
    const key = label && this.studioLabelsService.findLabelPosition(label)?.[0];
    // Without a label or a matching position the key is undefined. No anchor has such a key, so
    // the result is undefined too.
    return this.anchors.find((anchor) => anchor.key === key);
  });
  /**
   * Needs both the custom theme and a visible pin. Without a label the first test fails, so
   * `label.pinType` is not reached.
   */
  protected readonly hasCustomPin = computed(() => {
    const label = this.label.selected();
    return label?.theme === LabelTheme.Custom && label.pinType !== PinType.None;
  });

  constructor() {
    // Takes the raw value instead of the emitted one, because the emitted value leaves out
    // disabled controls.
    this.form.valueChanges.subscribe(() => this.label.update(this.form.getRawValue()));
  }

  protected setPosition(anchor: LabelAnchorKey): void {
    // Uses the label this tab shows, read afresh from the store, and does nothing if it has been
    // removed.
    const label = this.label.read();
    if (label) this.studioLabelsService.setLabelPosition(label, anchor);
  }
}
