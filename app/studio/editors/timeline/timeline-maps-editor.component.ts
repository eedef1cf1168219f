/*
 * Turns the selected clips into one set of form fields and writes changes back to them all. The
 * selection comes from the shared clips service, and the fields are recomputed whenever the
 * selection, its clips or the time format change. Form edits meet in one method, which builds the
 * updated clips and hands them to the service, whose store update then flows back into the fields.
 */
import { Component, computed, inject } from "@angular/core";
import { FormsModule } from "@angular/forms";
import { MatMenuModule } from "@angular/material/menu";
import { Store, select } from "@ngxs/store";
import { deepCopy } from "@app/core/util/deep-copy";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { ColorPickerInputComponent } from "@app/ui/color-picker/color-picker-input.component";
import { SwatchComponent } from "@app/ui/color-picker/swatch.component";
import { CharacterCounterComponent } from "@app/ui/forms/character-counter.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { IconComponent } from "@app/ui/icon.component";
import { type ClipFields, type TimeField, buildAggregateTimelineMap, buildUpdates } from "./clip-fields";
import { SetCopiedTimelineMaps } from "./studio-timeline.actions";
import { StudioTimelineState } from "./studio-timeline.state";
import { TimelineClipsService } from "./timeline-clips.service";
import { duplicateClips } from "./timeline-map";

/** Edits all selected clips at once. */
@Component({
  selector: "app-timeline-maps-editor",
  imports: [
    ButtonComponent,
    CharacterCounterComponent,
    ColorPickerInputComponent,
    FormFieldComponent,
    FormsModule,
    IconComponent,
    InputDirective,
    MatMenuModule,
    SwatchComponent,
  ],
  templateUrl: "./timeline-maps-editor.component.html",
  host: { class: "flex flex-col gap-1" },
})
export class TimelineMapsEditorComponent {
  private readonly store = inject(Store);
  private readonly clipsService = inject(TimelineClipsService);
  private readonly format = select(StudioTimelineState.getFormat);

  protected readonly selectedClips = this.clipsService.selectedClips;
  /**
   * Holds just the values that the clips share; a field is absent where they differ.
   */
  protected readonly fields = computed(() => buildAggregateTimelineMap(this.selectedClips(), this.format()));
  protected readonly timeFields: { name: TimeField; label: string }[] = [
    { name: "start", label: $localize`Chapter In` },
    { name: "end", label: $localize`Chapter Out` },
    { name: "dataStart", label: $localize`State Start` },
    { name: "dataEnd", label: $localize`State End` },
  ];
  protected readonly endChoices = [
    { value: "freeze", label: $localize`Freeze` },
    { value: "loop", label: $localize`Loop` },
  ];
  protected readonly presetColors = [
    "#FFB1B1",
    "#FFC8A4",
    "#FFFCC0",
    "#E3F5D0",
    "#CFF7E6",
    "#B5E2EF",
    "#CFDBFF",
    "#D6CAFA",
    "#EFB5EE",
    "#EFB5B8",
  ];

  protected copyTimelineMaps(): void {
    // The deep copy detaches the copied clips from the originals, so later edits don't reach what
    // will be pasted.
    this.store.dispatch(new SetCopiedTimelineMaps(deepCopy(this.selectedClips())));
  }

  protected duplicateTimelineMap(): void {
    // Needs the whole chapter's clips, since the copies go behind the last clip of the selected
    // rows. Adding selects the copies, so the form then edits those and no longer the originals.
    this.clipsService.add(duplicateClips(this.clipsService.clips(), this.selectedClips()));
  }

  protected deleteTimelineMaps(): void {
    // This empties the selection, upon which the timeline editor closes the popup around this
    // form.
    this.clipsService.removeSelected();
  }

  protected setPresetColor(color: string): void {
    this.handleFormChanges({ color });
  }

  protected commitTime(name: TimeField, input: HTMLInputElement): void {
    // The text is passed on unparsed, because a relative entry such as "+=15" must be applied to
    // each clip's own time.
    this.handleFormChanges({ [name]: input.value.trim() });
    // The binding doesn't change when the input was rejected or the clips still differ.
    input.value = this.fields()[name] ?? "";
  }

  /** Applies the change and all displayed values, which rounds shared times to whole frames. */
  protected handleFormChanges(change: ClipFields): void {
    // The change is spread last, so that it wins over the displayed value of the same field.
    // Fields that differ between the clips are absent here, and each clip keeps its own value for
    // them.
    this.clipsService.update(buildUpdates(this.selectedClips(), { ...this.fields(), ...change }));
  }
}
