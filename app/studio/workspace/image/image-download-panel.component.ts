/*
 * Edits the options of a still image in a form and applies valid changes to the canvas after a
 * short pause. Each form change is copied at once into `options` and `isValid`; saving, preview
 * and conversion to the other unit follow later. In the opposite direction, an effect takes over a
 * canvas size that changed outside the form. Sizes written by a conversion or by that effect are
 * set silently, so the two directions don't feed each other. The buttons share one path, which
 * applies a pending change before it makes the image.
 */
import { Component, computed, effect, inject, signal, untracked } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { FormControl, FormGroup, NonNullableFormBuilder, ReactiveFormsModule, Validators } from "@angular/forms";
import { MatMenuModule } from "@angular/material/menu";
import { select } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { debounceTime } from "rxjs";
import { ImageMimeType } from "@app/core/environment/shared-enums";
import type { ImageDimensions } from "@app/core/util/image-dimensions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { maxSnapshotPixels, minSnapshotPixels } from "@app/publish/embed/screen-presets";
import { MessageService } from "@app/core/events/message.service";
import { ButtonGroupComponent } from "@app/ui/buttons/button-group.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { SliderComponent } from "@app/ui/forms/slider.component";
import { IconComponent } from "@app/ui/icon.component";
import {
  CUSTOM_SCREEN_ID,
  type ImageDownloadOptions,
  ImageSizeType,
  MAX_LABEL_SCALE,
  MIN_LABEL_SCALE,
  VIEWPORT_SCREEN_ID,
  formatScreenSizeText,
  inchesToPixels,
  isSnapshotSize,
  maxSnapshotInches,
  minSnapshotInches,
  pixelsToInches,
} from "./image-download-options";
import { StudioImageDownloadService } from "./studio-image-download.service";

/** Milliseconds over which changes are collected, so that typing doesn't resize the canvas on every key. */
const APPLY_DELAY = 100;
/**
 * Longer than `APPLY_DELAY`, so the canvas follows a typed size first and the fields of the other
 * unit later.
 */
const CONVERSION_DELAY = 500;

/**
 * A silent write updates the values but reaches none of the subscriptions in `followForm`, so it
 * counts neither as typed nor as due to be applied.
 */
const silently = { emitEvent: false };

/**
 * `min` and `max` accept an empty field, so `required` is what refuses a cleared one.
 */
function inRange(min: number, max: number) {
  return [Validators.required, Validators.min(min), Validators.max(max)];
}

/**
 * Width and height get separate validators because their limits may differ. The zeros last until
 * the constructor shows the stored size.
 */
function createSizeGroup(min: ImageDimensions, max: ImageDimensions) {
  const side = (name: keyof ImageDimensions) =>
    new FormControl(0, { nonNullable: true, validators: inRange(min[name], max[name]) });
  return new FormGroup({ width: side("width"), height: side("height") });
}

/** Size, format and labels of a still image, and the buttons that make it. */
@Component({
  selector: "app-image-download-panel",
  imports: [
    AlertComponent,
    ButtonComponent,
    ButtonGroupComponent,
    FormFieldComponent,
    IconComponent,
    InputDirective,
    MatMenuModule,
    ReactiveFormsModule,
    SliderComponent,
    SpinnerComponent,
  ],
  templateUrl: "./image-download-panel.component.html",
  host: { class: "block text-xs" },
})
export class ImageDownloadPanelComponent {
  private readonly service = inject(StudioImageDownloadService);
  private readonly messages = inject(MessageService);
  /**
   * This group and `inches` are also nested in `form`. A change is reported by the group before
   * the form, so `unconverted` is already set when the form's own subscribers run.
   */
  private readonly pixels = createSizeGroup(minSnapshotPixels, maxSnapshotPixels);
  private readonly inches = createSizeGroup(minSnapshotInches, maxSnapshotInches);
  /** The size that was typed in one unit and isn't converted to the other yet. */
  private unconverted?: "pixels" | "inches";
  /**
   * True from a form change until `apply` runs. Meanwhile the effect in `followCanvas` leaves the
   * size alone.
   */
  private isApplyDue = false;

  protected readonly form = inject(NonNullableFormBuilder).group({
    imageSizeType: ImageSizeType.Pixels,
    pixelDimensions: this.pixels,
    inchesDimensions: this.inches,
    imageType: ImageMimeType.PNG,
    labelScale: [MIN_LABEL_SCALE, inRange(MIN_LABEL_SCALE, MAX_LABEL_SCALE)],
    labelsDisabled: true,
  });
  protected readonly ImageType = ImageMimeType;
  protected readonly ImageSizeType = ImageSizeType;
  protected readonly minPixels = minSnapshotPixels;
  protected readonly maxPixels = maxSnapshotPixels;
  protected readonly minInches = minSnapshotInches;
  protected readonly maxInches = maxSnapshotInches;
  protected readonly formatScreenSizeText = formatScreenSizeText;
  protected readonly screenOptions = this.service.screenOptions;
  protected readonly options = signal(this.service.readSnapshotOptions());
  /**
   * Needs `screenOptions` and `options` from the lines above. A stored 700 x 550 selects "Medium",
   * unless the viewport has the same size.
   */
  protected readonly currentScreenId = signal(this.findScreenId(this.options().dimensions));
  protected readonly isCustom = computed(() => this.currentScreenId() === CUSTOM_SCREEN_ID);
  protected readonly isValid = signal(true);
  protected readonly isGenerating = signal(false);
  protected readonly isBlocked = computed(() => !this.isValid() || this.isGenerating());

  constructor() {
    // `patchValue` skips `dimensions`, for which the form has no control; `showSize` then fills
    // both units.
    this.form.patchValue(this.options(), silently);
    this.showSize(this.options().dimensions);
    // This call and the next belong in the constructor, as `takeUntilDestroyed`, `select` and
    // `effect` need its injection context.
    this.followForm();
    this.followCanvas();
  }

  /**
   * The id is set first because `isCustom` depends on it. "Custom" ends here and keeps the current
   * size as a starting point for typing.
   */
  protected chooseScreen(id: string): void {
    this.currentScreenId.set(id);
    const option = this.screenOptions().find((one) => one.id === id);
    if (!option || this.isCustom()) return;
    // Not silent, so the new size is applied like a typed one. The event also marks the pixels as
    // unconverted, which lets the next line fill the inches without waiting for the delay.
    this.pixels.setValue(option.dimensions);
    this.convertSize();
  }

  protected handleDownloadClick(): Promise<void> {
    return this.generate(
      (options) => this.service.downloadSnapshot(options),
      $localize`Unable to download the image. Please try again.`,
    );
  }

  /**
   * `copyLink` itself reports a copy that didn't succeed; the text given here covers a rejected
   * promise. The same holds for the embed code.
   */
  protected handleCopyLinkClick(): Promise<void> {
    return this.generate(
      (options) => this.service.copyLink(options),
      $localize`Unable to copy image URL to clipboard.`,
    );
  }

  protected handleCopyEmbedClick(): Promise<void> {
    return this.generate(
      (options) => this.service.copyEmbed(options),
      $localize`Unable to copy image embed code to clipboard.`,
    );
  }

  /**
   * Ignores a click while an image is being made, and turns a failure of `run` into a message
   * instead of a rejection.
   */
  private async generate(run: (options: ImageDownloadOptions) => Promise<unknown>, failure: string): Promise<void> {
    if (this.isGenerating()) return;
    this.isGenerating.set(true);
    try {
      // A click may come within the delay after the last change, when the canvas doesn't show that
      // change yet.
      this.apply();
      // The snapshot puts the canvas back as it found it, so a new preview size must be laid out first.
      await new Promise(requestAnimationFrame);
      // A frame's callbacks run before its layout and painting, so only the second callback can
      // count on the first frame being finished.
      await new Promise(requestAnimationFrame);
      await run(this.options());
    } catch {
      await this.messages.show(failure);
    } finally {
      this.isGenerating.set(false);
    }
  }

  private followForm(): void {
    this.pixels.valueChanges.subscribe(() => (this.unconverted = "pixels"));
    this.inches.valueChanges.subscribe(() => (this.unconverted = "inches"));
    // The other unit becomes the source of the image's size at this moment, so it must be up to
    // date without the delay.
    this.form.controls.imageSizeType.valueChanges.subscribe(() => this.convertSize());
    // The options and the buttons' state follow each change at once; only the work on the canvas
    // is delayed.
    this.form.valueChanges.subscribe(() => {
      this.isApplyDue = true;
      this.readForm();
    });
    // Without `takeUntilDestroyed` a timer still running when the panel goes away would switch the
    // preview on again.
    this.form.valueChanges.pipe(debounceTime(APPLY_DELAY), takeUntilDestroyed()).subscribe(() => this.apply());
    this.form.valueChanges
      .pipe(debounceTime(CONVERSION_DELAY), takeUntilDestroyed())
      .subscribe(() => this.convertSize());
  }

  private followCanvas(): void {
    const position = select(EngineSelectors.getEnginePosition);
    // Depends on the engine's position and the viewport size. The rest is read untracked,
    // otherwise an edit of the options would run it as well.
    effect(() => {
      const { width, height, position: placement } = position();
      const viewport = this.service.viewportSizeOption().dimensions;
      untracked(() => {
        // During these phases the canvas doesn't reflect a settled choice, and its size would
        // overwrite what was typed.
        if (this.isApplyDue || this.isGenerating()) return;
        // In the preview the canvas size is the image size, with a static placement standing for
        // the whole viewport. Outside it, a resized window matters only if "Viewport Size" is
        // chosen.
        if (this.service.previewMode()) this.takeOverSize(placement === "static" ? viewport : { width, height });
        else if (this.currentScreenId() === VIEWPORT_SCREEN_ID) this.takeOverSize(viewport);
      });
    });
  }

  private takeOverSize(size: ImageDimensions): void {
    // The echo of a size that is being typed must neither rewrite nor hide its fields.
    if (deepEqual(size, this.options().dimensions)) return;
    this.currentScreenId.set(this.findScreenId(size));
    this.showSize(size);
    // Saving is enough, since the canvas already has this size.
    if (this.isValid()) this.service.writeSnapshotOptions(this.options());
  }

  /**
   * Compares exactly and takes the first match. The viewport leads the list, so it wins over a
   * fixed choice of the same size.
   */
  private findScreenId(size: ImageDimensions): string {
    return this.screenOptions().find(({ dimensions }) => deepEqual(dimensions, size))?.id ?? CUSTOM_SCREEN_ID;
  }

  /**
   * Silent writes don't reach the form's subscriptions, so `readForm` has to be called here.
   */
  private showSize(size: ImageDimensions): void {
    this.pixels.setValue(size, silently);
    this.inches.setValue(pixelsToInches(size), silently);
    this.readForm();
  }

  /**
   * Converts just the unit that was typed, and clears the mark so that a second call changes
   * nothing. Converting back would replace 301 typed pixels with 300. An invalid size isn't
   * converted, and the other unit keeps its last value. Typed inches can also hit a fixed choice:
   * 6.4 x 4 inches are 1920 x 1200 pixels, the size of "Large".
   */
  private convertSize(): void {
    const { pixels, inches, unconverted } = this;
    this.unconverted = undefined;
    if (unconverted === "pixels" && pixels.valid) inches.setValue(pixelsToInches(pixels.getRawValue()), silently);
    if (unconverted === "inches" && inches.valid) {
      pixels.setValue(inchesToPixels(inches.getRawValue()), silently);
      this.currentScreenId.set(this.findScreenId(pixels.getRawValue()));
    }
    this.readForm();
  }

  /**
   * Drops the two size groups and puts one size in pixels in their place, so 2.5 inches are passed
   * on as 750.
   */
  private getSnapshotOptions(): ImageDownloadOptions {
    const { pixelDimensions, inchesDimensions, ...rest } = this.form.getRawValue();
    return {
      ...rest,
      dimensions: rest.imageSizeType === ImageSizeType.Inches ? inchesToPixels(inchesDimensions) : pixelDimensions,
    };
  }

  /** The unit that isn't shown follows the other, so only the image's size decides. */
  private readForm(): void {
    const options = this.getSnapshotOptions();
    this.options.set(options);
    // Judges the converted size: 17.07 inches are 5121 pixels and are refused.
    this.isValid.set(isSnapshotSize(options.dimensions) && this.form.controls.labelScale.valid);
  }

  /**
   * Does nothing unless a change is due, so the delayed call after a button click doesn't repeat
   * the work. The mark is cleared even for an invalid size, and the next change sets it again.
   */
  private apply(): void {
    const isDue = this.isApplyDue;
    this.isApplyDue = false;
    if (!isDue || !this.isValid()) return;
    // Must precede `enablePreviewMode`, which reads the options back from storage.
    this.service.writeSnapshotOptions(this.options());
    this.service.enablePreviewMode();
    // `enablePreviewMode` returns early when the preview is already on, so the scene needs this
    // call to receive the change.
    this.service.syncSnapshotOptionsToScene(this.options());
  }
}
