/*
 * The panel holds no form state of its own: the checkbox and the sliders show what the store has
 * for the selected chapter, and each edit writes back there. An edit goes through setEnabled or
 * setSide to handleFormChangeEvent, which dispatches a complete new set of sides and then
 * schedules the undo step. When the edit ends, the step is flushed, and record dispatches the
 * stored planes once more with a fourth argument of true.
 */
import { Component, inject, input } from "@angular/core";
import { FormsModule } from "@angular/forms";
import { Store, select } from "@ngxs/store";
import { CLIP_NAMES, type ClipName, type ClippingPlanes } from "@app/story/chapters/chapter";
import { SetChapterClippingPlanes } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import type { ClippingPlane } from "@app/story/open/story.records";
import type { Theme } from "@app/ui/forms/control-size";
import { EditEndDirective } from "@app/ui/forms/edit-end.directive";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { SliderComponent } from "@app/ui/forms/slider.component";
import { createChapterEditWindow } from "./chapter-edit-window";

type Clips = ClippingPlanes["clips"];
/**
 * The two values a user can edit. The other fields of a side are derived from them in
 * createClipsFromForm.
 */
type SideValue = Pick<ClippingPlane, "progress" | "fadeDistance">;

const MAX_FADE_DISTANCE = 5;

/** Cuts the selected chapter's scene open from any of its six sides. */
@Component({
  selector: "app-edit-clipping-planes",
  imports: [EditEndDirective, FormFieldComponent, FormsModule, SliderComponent],
  template: `
    <label class="flex items-center gap-2">
      <input
        #enabled
        type="checkbox"
        class="size-4 accent-blue-600"
        [checked]="planes()?.enabled"
        (change)="setEnabled(enabled.checked)"
      />
      <span i18n>Enabled</span>
    </label>
    @if (planes()?.enabled) {
      @for (side of clipDirections; track side.name) {
        @if (planes()?.clips?.[side.name]; as clip) {
          <fieldset class="flex min-w-0 flex-col gap-1" (appEditEnd)="handleEndInteraction()">
            <legend class="mb-1 font-semibold">{{ side.label }}</legend>
            @for (field of fields; track field.name) {
              <app-form-field [label]="field.label" isCompact>
                <app-slider
                  #slider
                  size="xs"
                  [digitSize]="4"
                  [max]="field.max"
                  [step]="0.01"
                  [label]="field.label"
                  [ngModel]="clip[field.name]"
                  (ngModelChange)="setSide(side.name, field.name, $event, field.max)"
                  (blurred)="handleEndInteraction(); slider.writeValue(clip[field.name])"
                />
              </app-form-field>
            }
          </fieldset>
        }
      }
    }
  `,
  host: { class: "flex flex-col gap-3 text-xs", "[class]": "'theme-' + theme()" },
})
export class EditClippingPlanesComponent {
  readonly theme = input<Theme>("light");

  private readonly store = inject(Store);
  /**
   * The chapter that edits are written to. The undo step does not use it, since record is handed
   * the id of its chapter.
   */
  private readonly chapterId = select(StoryChaptersSelectors.getSelectedChapterId);
  /** A slider drag stores every intermediate value, but records one undo step at its end. */
  private readonly undoStep = createChapterEditWindow((chapterId) => this.record(chapterId));

  protected readonly planes = select(StoryChaptersSelectors.getSelectedChapterClippingPlanes);
  /**
   * Display order only. The clipId of a side comes from its position in CLIP_NAMES, so this list
   * can be reordered without changing stored ids.
   */
  protected readonly clipDirections: { name: ClipName; label: string }[] = [
    { name: "left", label: $localize`Left` },
    { name: "right", label: $localize`Right` },
    { name: "top", label: $localize`Top` },
    { name: "bottom", label: $localize`Bottom` },
    { name: "front", label: $localize`Front` },
    { name: "back", label: $localize`:@@sceneBack:Back` },
  ];
  /**
   * The max is used twice: as the slider's end and as the upper bound to which setSide clamps.
   */
  protected readonly fields: { name: keyof SideValue; label: string; max: number }[] = [
    { name: "progress", label: $localize`Progress`, max: 1 },
    { name: "fadeDistance", label: $localize`Fade Distance`, max: MAX_FADE_DISTANCE },
  ];

  /**
   * Sends the current sides through again with the new switch, because the flags of each side
   * depend on it. Does nothing to the store while the chapter has no planes.
   */
  protected setEnabled(enabled: boolean): void {
    const planes = this.planes();
    if (planes) this.handleFormChangeEvent(planes.clips, enabled);
    // A click on the checkbox is a complete edit, so the step does not wait for an end of
    // interaction.
    this.undoStep.flush();
  }

  /**
   * Clamps the value to 0..max and replaces that one field in a copy of the side. A progress of
   * 1.4 with a max of 1 is stored as 1; a null value is ignored.
   */
  protected setSide(name: ClipName, field: keyof SideValue, value: number | null, max: number): void {
    const planes = this.planes();
    if (!planes || value === null) return;
    const side = { ...planes.clips[name], [field]: Math.min(Math.max(value, 0), max) };
    // A value that clamps to the stored one is not dispatched, so the binding does not change and
    // the slider could keep showing the excess. The template's blurred handler therefore writes
    // the stored value back.
    if (side[field] !== planes.clips[name][field])
      this.handleFormChangeEvent({ ...planes.clips, [name]: side }, planes.enabled);
  }

  protected handleEndInteraction(): void {
    this.undoStep.flush();
  }

  private handleFormChangeEvent(sides: Clips, enabled: boolean): void {
    this.store.dispatch(
      new SetChapterClippingPlanes(this.chapterId() ?? "", createClipsFromForm(sides, enabled), enabled),
    );
    // This has to follow the dispatch, because record takes its values from the store and not from
    // an argument.
    this.undoStep.schedule();
  }

  /**
   * Looks the chapter up by the id it is given, so the step belongs to the edited chapter even if
   * another one is selected by then. A chapter that no longer exists is skipped.
   */
  private record(chapterId: string): void {
    const chapters = this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapters);
    const planes = chapters.find(({ id }) => id === chapterId)?.clippingPlanes;
    if (planes) this.store.dispatch(new SetChapterClippingPlanes(chapterId, planes.clips, planes.enabled, true));
  }
}

/** With the master switch off the sides keep their values, so that switching it on restores the cuts. */
function createClipsFromForm(sides: Record<ClipName, SideValue>, enabled: boolean): Clips {
  // The index counts skipped sides too: if the third name has no side, the fourth still gets
  // clipId 3.
  const entries = CLIP_NAMES.flatMap((name, clipId) => {
    if (!sides[name]) return [];
    // With the switch on, a progress of 0 and a fadeDistance of 2 give enabled false and fade
    // true. With it off both flags are false, while the two numbers are copied unchanged.
    const { progress, fadeDistance } = sides[name];
    return [
      [name, { clipId, progress, fadeDistance, enabled: enabled && progress > 0, fade: enabled && fadeDistance > 0 }],
    ];
  });
  return Object.fromEntries(entries) as Clips;
}
