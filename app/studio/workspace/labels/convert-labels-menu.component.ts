/*
 * Offers fixed presets as a nested menu and applies the chosen one to the given labels. Each
 * preset is a partial label record that serves twice: it decides whether its entry is ticked, and
 * it is what a click hands to the labels service. The input is first reduced to a plain list
 * without gaps, on which the ticks, the wording and the conversion all rest.
 */
import { Component, computed, inject, input, viewChild } from "@angular/core";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { type Label, LabelTheme, PinType, SequentialType } from "@app/story/labels/label";
import { StudioLabelsService } from "@app/story/labels/studio-labels.service";
import { MultipartMenuItemComponent } from "@app/ui/containers/multipart-menu-item.component";

/**
 * A preset names just the fields it sets, so `circle` passes on a pin type and no theme. Presets
 * may overlap: a label with pinType None, hideWire and hideTag true and expandTag false matches
 * both `none` and `hidden`, and both entries are ticked. `satisfies` checks the fields but keeps
 * the exact keys, from which LabelType is derived.
 */
const labelTypes = {
  dark: { theme: LabelTheme.Annotation },
  light: { theme: LabelTheme.StudioNext },
  circle: { pinType: PinType.Default },
  alphabetical: { pinType: PinType.Sequential, sequentialType: SequentialType.Alphabetical },
  plusMinus: { pinType: PinType.PlusMinus },
  numerical: { pinType: PinType.Sequential, sequentialType: SequentialType.Numerical },
  none: { pinType: PinType.None },
  hidden: { pinType: PinType.None, hideWire: true, hideTag: true, expandTag: false },
} satisfies Record<string, Partial<Label>>;

type LabelType = keyof typeof labelTypes;
type MaybeLabel = Label | null | undefined;

interface Submenu {
  title: string;
  entries: { type: LabelType; text: string; help?: string }[];
}

/** Restyles one label or many. Draws nothing itself: the host attaches `convertMenu` as a submenu. */
@Component({
  selector: "app-convert-labels-menu",
  imports: [MatMenu, MatMenuItem, MatMenuTrigger, MultipartMenuItemComponent],
  template: `
    <mat-menu #root xPosition="before">
      @for (submenu of submenus(); track submenu.title) {
        <button mat-menu-item [matMenuTriggerFor]="entries">{{ submenu.title }}</button>
        <mat-menu #entries xPosition="before">
          @for (entry of submenu.entries; track entry.type) {
            @let isChosen = isLabelTypeMap()[entry.type];
            <button
              mat-menu-item
              role="menuitemradio"
              [attr.aria-checked]="isChosen"
              (click)="convertLabels(entry.type)"
            >
              <app-multipart-menu-item [selected]="isChosen" [helperText]="entry.help">{{
                entry.text
              }}</app-multipart-menu-item>
            </button>
          }
        </mat-menu>
      }
    </mat-menu>
  `,
  host: { class: "hidden" },
})
export class ConvertLabelsMenuComponent {
  readonly labels = input.required<MaybeLabel | readonly MaybeLabel[]>();
  readonly convertMenu = viewChild.required<MatMenu>("root");

  private readonly studioLabelsService = inject(StudioLabelsService);
  /**
   * Wrapping in an array and flattening once turns a single label and a list into the same shape.
   * Null and undefined entries are dropped, so a missing label gives an empty list.
   */
  private readonly givenLabels = computed(() => [this.labels()].flat().filter((label) => !!label));
  private readonly hideLabelsText = computed(() =>
    this.givenLabels().length > 1 ? $localize`Hide All Labels` : $localize`Hide Label`,
  );

  /** For each preset, whether every label already has its values. */
  protected readonly isLabelTypeMap = computed(() => {
    // The comparison is strict and covers the preset's own fields alone. A field that is undefined
    // on the label does not match a preset's false. With an empty list `every` holds, so each
    // preset then counts as matched.
    const allHave = (fields: Partial<Label>) =>
      this.givenLabels().every((label) =>
        Object.entries(fields).every(([name, value]) => label[name as keyof Label] === value),
      );
    return Object.fromEntries(Object.entries(labelTypes).map(([type, fields]) => [type, allHave(fields)]));
  });

  /**
   * Computed because the last entry's text follows the number of labels: one gives the singular
   * wording, three the plural.
   */
  protected readonly submenus = computed((): Submenu[] => [
    {
      title: $localize`Theme`,
      entries: [
        { type: "dark", text: $localize`Dark theme` },
        { type: "light", text: $localize`Light theme` },
      ],
    },
    {
      title: $localize`Pin`,
      entries: [
        { type: "circle", text: $localize`Circle` },
        { type: "alphabetical", text: $localize`Alphabetical` },
        { type: "plusMinus", text: $localize`Plus / Minus` },
        { type: "numerical", text: $localize`Numerical` },
        { type: "none", text: $localize`None` },
      ],
    },
    {
      title: $localize`Visibility`,
      entries: [
        {
          type: "hidden",
          text: this.hideLabelsText(),
          help: $localize`Converts pin to none, hides leader line, and disables show on select`,
        },
      ],
    },
  ]);

  protected convertLabels(type: LabelType): void {
    // The whole list goes to the service in one call, and an empty list makes no call.
    if (this.givenLabels().length) this.studioLabelsService.convertLabels(this.givenLabels(), labelTypes[type]);
  }
}
