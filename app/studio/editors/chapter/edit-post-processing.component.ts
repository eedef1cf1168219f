/*
 * A reactive form stands between the chapter and the controls. Showing a chapter fills the form
 * without an event; an edit by the user fires valueChanges, which updates the tab switches at once
 * and schedules a write. The write turns the whole form into an effect list and fog properties and
 * sends both to the engine and to the chapter. The last filled or written form value is kept, so
 * that an unchanged form writes nothing.
 */
import { Component, inject, input, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { type FormControl, NonNullableFormBuilder, ReactiveFormsModule } from "@angular/forms";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { ColorUtils } from "@app/core/color/color-utils";
import { SetPostProcessingEffects, SetProperties } from "@app/engine/engine.actions";
import type { Chapter } from "@app/story/chapters/chapter";
import { SetChapterPostProcessing } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { ColorPickerInputComponent } from "@app/ui/color-picker/color-picker-input.component";
import { TabComponent } from "@app/ui/containers/tab.component";
import { TabsComponent } from "@app/ui/containers/tabs.component";
import type { Theme } from "@app/ui/forms/control-size";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { SliderComponent } from "@app/ui/forms/slider.component";
import { createChapterEditWindow } from "./chapter-edit-window";
import { onChapterShown } from "./on-chapter-shown";
import {
  FogModeNumericEnum,
  PostProcessingEffect,
  buildEffectList,
  createEffect,
  createFogEffect,
  fogPropertyDefaults,
  postProcessingEffectDefaults,
  readEffects,
} from "./post-processing-form";

const WRITE_DELAY = 100;

/**
 * Ties a live form control to its slider range, so moving the slider edits the form directly. The
 * range applies to the slider only; values read from a chapter are not clamped to it.
 */
function slider(label: string, control: FormControl, min: number, max: number, step: number) {
  return { label, control, min, max, step };
}

/** Sets the selected chapter's screen effects and fog. */
@Component({
  selector: "app-edit-post-processing",
  imports: [
    ColorPickerInputComponent,
    FormFieldComponent,
    InputDirective,
    ReactiveFormsModule,
    SliderComponent,
    TabComponent,
    TabsComponent,
  ],
  templateUrl: "./edit-post-processing.component.html",
  host: { class: "block text-xs", "[class]": "'theme-' + theme()" },
})
export class EditPostProcessingComponent {
  readonly theme = input<Theme>("light");

  private readonly store = inject(Store);
  private readonly builder = inject(NonNullableFormBuilder);
  /**
   * The callback gets the id of the chapter to write to, so handleFormChanges does not depend on
   * the current selection.
   */
  private readonly editWindow = createChapterEditWindow((chapterId) => this.handleFormChanges(chapterId), WRITE_DELAY);
  /**
   * Raw form value at the last fill or write, compared by content in handleFormChanges.
   */
  private lastWritten?: object;

  /** Filled from the chapter before it is rendered. The initial values are the defaults for empty fields. */
  protected readonly form = this.builder.group({
    blurEnabled: false,
    radialBlurEnabled: false,
    fogEnabled: false,
    blur: this.builder.group(postProcessingEffectDefaults[PostProcessingEffect.Blur]),
    radialBlur: this.builder.group({
      ...postProcessingEffectDefaults[PostProcessingEffect.RadialBlur],
      center: this.builder.array([0, 0]),
    }),
    fog: this.builder.group({ ...fogPropertyDefaults, "fog.color": "" }),
  });
  /**
   * This and the fog shortcut must stay above the tabs, whose initializer reads them.
   */
  private readonly radialBlur = this.form.controls.radialBlur.controls;
  protected readonly fog = this.form.controls.fog.controls;
  protected readonly FogMode = FogModeNumericEnum;
  /**
   * Copy of the tab switches as a signal, in the order of the tabs. It has to be refreshed through
   * readSwitches whenever the form changes.
   */
  protected readonly enabledTabs = signal<boolean[]>([]);
  protected readonly tabs = [
    {
      label: $localize`Blur`,
      enabled: this.form.controls.blurEnabled,
      sliders: [slider($localize`Blur`, this.form.controls.blur.controls.blur, 0, 0.25, 0.01)],
    },
    {
      label: $localize`Radial Blur`,
      enabled: this.form.controls.radialBlurEnabled,
      sliders: [
        slider($localize`Radius`, this.radialBlur.radius, 0, 2, 0.1),
        slider($localize`Center X`, this.radialBlur.center.at(0), -1, 1, 0.1),
        slider($localize`Center Y`, this.radialBlur.center.at(1), -1, 1, 0.1),
        slider($localize`Blur`, this.radialBlur.blur, 0, 1, 0.01),
      ],
    },
    {
      label: $localize`Fog`,
      enabled: this.form.controls.fogEnabled,
      sliders: [
        slider($localize`Density`, this.fog["fog.density"], 0, 1, 0.01),
        slider($localize`:@@fogStart:Start`, this.fog["fog.start"], 0, 100, 1),
        slider($localize`End`, this.fog["fog.end"], 0, 100, 1),
        slider($localize`Min`, this.fog["fog.min"], 0, 1, 0.01),
        slider($localize`Max`, this.fog["fog.max"], 0, 1, 0.01),
      ],
    },
  ];

  /**
   * Both subscriptions need the injection context of the constructor.
   */
  constructor() {
    onChapterShown((chapter) => this.setFormValues(chapter));
    this.form.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => {
      this.readSwitches();
      this.editWindow.schedule();
    });
  }

  private readSwitches(): void {
    this.enabledTabs.set(this.tabs.map(({ enabled }) => enabled.value));
  }

  /**
   * An effect missing from the chapter turns its switch off and fills its controls with defaults.
   * A chapter with just a blur of 0.2 gives blurEnabled true and blur 0.2, and radial blur off
   * with radius 0.1, center 0, 0 and blur 0.25.
   */
  private setFormValues({ customData, properties }: Chapter): void {
    const effects = readEffects(customData?.postprocess);
    const find = (kind: string) => effects.find(({ effect }) => effect === kind);
    const [blur, radialBlur] = [find(PostProcessingEffect.Blur), find(PostProcessingEffect.RadialBlur)];
    const fog = createFogEffect(properties);
    // A stored color that is not an array gives way to the default. Components past the third are
    // cut off below, before the conversion to hex.
    const color = Array.isArray(fog["fog.color"]) ? fog["fog.color"] : fogPropertyDefaults["fog.color"];
    // The created effects also carry an "effect" key that has no control; patchValue ignores it
    // where setValue would throw. Without emitEvent false, merely showing a chapter would schedule
    // a write.
    this.form.patchValue(
      {
        blurEnabled: !!blur,
        radialBlurEnabled: !!radialBlur,
        fogEnabled: fog["fog.enabled"],
        blur: createEffect(PostProcessingEffect.Blur, blur),
        radialBlur: createEffect(PostProcessingEffect.RadialBlur, radialBlur),
        fog: { ...fog, "fog.color": ColorUtils.rgbToHex(color.slice(0, 3), true) },
      },
      { emitEvent: false },
    );
    // Taken from the form after the patch, so it has the same shape and color format as the value
    // it is later compared with.
    this.lastWritten = this.form.getRawValue();
    // The silent patch does not reach the valueChanges subscriber, so the switches are read here.
    this.readSwitches();
  }

  private handleFormChanges(chapterId: string): void {
    const value = this.form.getRawValue();
    const chapter = this.store
      .selectSnapshot(StoryChaptersSelectors.getStoryChapters)
      .find(({ id }) => id === chapterId);
    // Moving a slider away and back before the write leaves an equal value, and nothing is
    // dispatched.
    if (!chapter || deepEqual(value, this.lastWritten)) return;
    this.lastWritten = value;
    // An axis can be null, and createEffect would not catch it, as it replaces only whole
    // properties. A null in a plain field such as radius falls back to its default there.
    const center = value.radialBlur.center.map((axis: number | null) => axis ?? 0);
    // Effects switched off are left out, and buildEffectList also drops their stored records. With
    // dof and fxaa stored and blur switched on, the result is blur, dof, fxaa; with nothing stored
    // and both switches off it is empty.
    const effects = buildEffectList(readEffects(chapter.customData?.postprocess), [
      ...(value.blurEnabled ? [createEffect(PostProcessingEffect.Blur, value.blur)] : []),
      ...(value.radialBlurEnabled
        ? [createEffect(PostProcessingEffect.RadialBlur, { ...value.radialBlur, center })]
        : []),
    ]);
    // The fog group has its own "fog.enabled" control, which the tab's switch does not touch, so
    // fogEnabled must come after the spread to win.
    const fog = createFogEffect({
      ...value.fog,
      "fog.enabled": value.fogEnabled,
      "fog.color": ColorUtils.hexToRgb(value.fog["fog.color"], true),
    });
    this.store.dispatch([
      new SetPostProcessingEffects(effects),
      new SetProperties(fog),
      new SetChapterPostProcessing(chapterId, effects, fog),
    ]);
  }
}
