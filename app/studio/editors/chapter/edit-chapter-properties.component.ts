/*
 * Edits camera settings through sliders, shows the result in the engine and stores it per chapter.
 * Form changes wait in a debounced edit window, which remembers the chapter they belong to and
 * then calls the write. Values equal to the defaults are removed from the chapter instead of
 * stored, so reading has to fill them in again. Store changes flow back into the form, except
 * while an edit is waiting. Reset, apply to all and leaving a field flush the window first or
 * last, depending on whether they read or make the edit.
 */
import { JsonPipe } from "@angular/common";
import { Component, computed, effect, inject, input, untracked } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { NonNullableFormBuilder, ReactiveFormsModule, Validators } from "@angular/forms";
import { MatMenuModule } from "@angular/material/menu";
import { Store, select } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { EngineService } from "@app/engine/engine.service";
import { RemoveChapterProperties, SetChapterProperties } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import type { Theme } from "@app/ui/forms/control-size";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { SliderComponent } from "@app/ui/forms/slider.component";
import { IconComponent } from "@app/ui/icon.component";
import { createChapterEditWindow } from "./chapter-edit-window";

/**
 * These strings serve both as property names in the chapter and as control names in the form,
 * which lets a form value be compared and stored without renaming.
 */
const FOV = "camera.optics.fov";
const ZOOM_LIMITS = "camera.zoomLimits";
const WRITE_DELAY = 125;

type CameraKey = typeof FOV | typeof ZOOM_LIMITS;

/**
 * The write goes through this list to decide what to store or remove. A further camera property
 * needs an entry here, a default, a form control and a line in readCameraProperties.
 */
const cameraProperties: readonly CameraKey[] = [FOV, ZOOM_LIMITS];
/** The engine's defaults for properties that the chapter doesn't store. */
const cameraPropertyDefaults = { [FOV]: 55, [ZOOM_LIMITS]: { max: 300, min: 0.01 } };

type CameraProperties = typeof cameraPropertyDefaults;

/**
 * Zoom limits are merged one by one: a stored { max: 100 } reads as { max: 100, min: 0.01 }.
 */
function readCameraProperties(properties: Partial<CameraProperties>): CameraProperties {
  return {
    [FOV]: properties[FOV] ?? cameraPropertyDefaults[FOV],
    [ZOOM_LIMITS]: { ...cameraPropertyDefaults[ZOOM_LIMITS], ...properties[ZOOM_LIMITS] },
  };
}

/**
 * Keys without a value are left out, so picking both camera keys from a chapter that stores just
 * the field of view returns that one entry and no undefined.
 */
function pick(properties: Record<string, unknown>, keys: readonly string[]): Record<string, unknown> {
  return Object.fromEntries(keys.filter((key) => properties[key] !== undefined).map((key) => [key, properties[key]]));
}

/** Sets the selected chapter's field of view and zoom limits. */
@Component({
  selector: "app-edit-chapter-properties",
  imports: [
    ButtonComponent,
    FormFieldComponent,
    IconComponent,
    JsonPipe,
    MatMenuModule,
    ReactiveFormsModule,
    SliderComponent,
  ],
  templateUrl: "./edit-chapter-properties.component.html",
  host: { class: "flex flex-col gap-2 text-xs", "[class]": "'theme-' + theme()" },
})
export class EditChapterPropertiesComponent {
  readonly theme = input<Theme>("light");

  private readonly store = inject(Store);
  private readonly engineService = inject(EngineService);
  private readonly builder = inject(NonNullableFormBuilder);
  private readonly chapter = select(StoryChaptersSelectors.getSelectedChapter);
  /**
   * The deep comparison stops changes to other parts of the chapter, such as its title, from
   * refilling the form.
   */
  private readonly properties = computed(() => this.chapter()?.properties ?? {}, { equal: deepEqual });
  /**
   * Created in a field initialiser because the window needs an injection context. The callback
   * runs later, when the form below exists.
   */
  private readonly editWindow = createChapterEditWindow((chapterId) => this.write(chapterId), WRITE_DELAY);

  // Values outside a slider's range are taken as typed, as long as a camera can have them.
  private readonly form = this.builder.group({
    [FOV]: [cameraPropertyDefaults[FOV], [Validators.required, Validators.min(1), Validators.max(179)]],
    [ZOOM_LIMITS]: this.builder.group({
      max: [cameraPropertyDefaults[ZOOM_LIMITS].max, [Validators.required, Validators.min(0)]],
      min: [cameraPropertyDefaults[ZOOM_LIMITS].min, [Validators.required, Validators.min(0)]],
    }),
  });
  private readonly zoomControls = this.form.controls[ZOOM_LIMITS].controls;

  protected readonly sliders = [
    { label: $localize`Field of View`, control: this.form.controls[FOV], min: 20, max: 75, step: 5 },
    { label: $localize`Zoom In Limit`, control: this.zoomControls.min, min: 5, max: 10, step: 0.25 },
    { label: $localize`Zoom Out Limit`, control: this.zoomControls.max, min: 10, max: 350, step: 10 },
  ];
  protected readonly menuChoices: { label: string; keys: readonly CameraKey[] }[] = [
    { label: $localize`All Camera Properties`, keys: cameraProperties },
    { label: $localize`Field of View`, keys: [FOV] },
    { label: $localize`Zoom Limits`, keys: [ZOOM_LIMITS] },
  ];
  /**
   * Properties without a control here, sorted by key so that their order doesn't depend on when
   * they were stored.
   */
  protected readonly extraProperties = computed(() =>
    Object.entries(this.properties())
      .filter(([key]) => key !== FOV && key !== ZOOM_LIMITS)
      .map(([key, value]) => ({ key, value }))
      .sort((a, b) => a.key.localeCompare(b.key)),
  );

  constructor() {
    effect(() => this.show(this.properties()));
    this.form.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.editWindow.schedule());
  }

  /** On blur, an invalid value is replaced by the chapter's value. */
  protected handleEndInteraction(): void {
    // The flush has to come first, because show leaves the form alone while an edit is waiting. A
    // field of view of 200 exceeds the maximum of 179, so nothing is written and show then puts
    // the chapter's value back.
    this.editWindow.flush();
    this.show(this.properties());
  }

  /**
   * The patch emits valueChanges and so schedules an edit, which the flush writes without the
   * delay. As the values now equal the defaults, the write removes them from the chapter.
   */
  protected handleResetClick(keys: readonly CameraKey[]): void {
    this.form.patchValue(pick(cameraPropertyDefaults, keys));
    this.editWindow.flush();
  }

  /**
   * Flushing first brings a value that was just typed into the store, from which the properties
   * are read below.
   */
  protected handleApplyAllClick(keys: readonly CameraKey[]): void {
    this.editWindow.flush();
    const chapterIds = this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapterIds);
    this.store.dispatch(new SetChapterProperties(chapterIds, pick(this.properties(), keys)));
  }

  /**
   * A waiting edit makes the form newer than the store, and patching it would undo what is being
   * typed. The patch emits no event; otherwise showing a chapter would schedule a write to it.
   */
  private show(properties: Record<string, unknown>): void {
    const value = readCameraProperties(properties);
    if (this.editWindow.isWaiting() || deepEqual(value, this.form.getRawValue())) return;
    untracked(() => this.form.patchValue(value, { emitEvent: false }));
  }

  /**
   * An invalid form writes nothing at all, even if just one of its fields is wrong.
   */
  private write(chapterId: string): void {
    if (this.form.invalid) return;
    const value = this.form.getRawValue();
    // With a field of view of 60 and untouched zoom limits, the limits land in atDefault and the
    // field of view in changed: 60 is stored and any stored limits are removed.
    const atDefault = cameraProperties.filter((key) => deepEqual(value[key], cameraPropertyDefaults[key]));
    const changed = cameraProperties.filter((key) => !atDefault.includes(key));
    // The engine receives the full value, defaults included, so a property that is merely removed
    // from the chapter below still takes effect in the view.
    this.engineService.setProperties(value);
    this.store.dispatch([
      new SetChapterProperties([chapterId], pick(value, changed)),
      new RemoveChapterProperties([chapterId], atDefault),
    ]);
  }
}
