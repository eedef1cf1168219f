/*
 * Lets the user size the canvas with preset buttons or by typing a width and a height. Data runs
 * in a circle: valid input goes to the canvas service, and the engine position from the store is
 * written back into the fields, so they also follow sizes set elsewhere. The write-back emits no
 * change event, which keeps it from being sent out again as input.
 */
import { Component, effect, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from "@angular/forms";
import { MatTooltip } from "@angular/material/tooltip";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";
import { CANVAS_SIZE_PRESETS, VIEWPORT_SIZE, describeSize } from "../state/canvas-size";
import type { CanvasSize } from "../state/edit.records";
import { EditState } from "../state/edit.state";
import { StudioCanvasService } from "../state/studio-canvas.service";

const MIN_SIZE = 300;
const MAX_WIDTH = 5120;
const MAX_HEIGHT = 2880;

/**
 * Both bounds are inclusive: for the width, 300 and 5120 pass while 299 and 5121 fail. An emptied
 * number input holds null at runtime despite the type; the min and max validators let that
 * through, so the required validator has to catch it.
 */
const createControl = (max: number) =>
  new FormControl(MIN_SIZE, {
    nonNullable: true,
    validators: [Validators.required, Validators.min(MIN_SIZE), Validators.max(max)],
  });

/** Gives the canvas the size of a device, or any other. */
@Component({
  selector: "app-canvas-size-panel",
  imports: [ButtonComponent, IconComponent, InputDirective, MatTooltip, ReactiveFormsModule],
  template: `
    <div class="flex gap-2">
      @for (preset of presets; track preset) {
        <button
          app-button
          type="button"
          buttonType="tertiary"
          buttonTheme="dark"
          square
          [active]="isActive(preset.canvas)"
          [attr.aria-pressed]="isActive(preset.canvas)"
          [attr.aria-label]="formatSizeLabel(preset.canvas)"
          [matTooltip]="formatSizeLabel(preset.canvas)"
          (click)="setCanvasSizeClick(preset.canvas)"
        >
          <app-icon [icon]="preset.icon" />
        </button>
      }
    </div>
    <form class="flex items-center gap-2 text-xs text-ink-muted" [formGroup]="form">
      <input appInput theme="dark" size="sm" type="number" formControlName="width" aria-label="Width" i18n-aria-label />
      x
      <input
        appInput
        theme="dark"
        size="sm"
        type="number"
        formControlName="height"
        aria-label="Height"
        i18n-aria-label
      />
    </form>
    @if (form.invalid && form.dirty) {
      <p class="text-2xs text-ink-muted" role="status" i18n>Enter a size from {{ minSize }} to {{ maxSize }}.</p>
    }
  `,
  host: { class: "flex flex-col gap-2" },
})
export class CanvasSizePanelComponent {
  private readonly store = inject(Store);
  private readonly studioCanvasService = inject(StudioCanvasService);
  private readonly canvasSize = this.store.selectSignal(EditState.getCanvasSize);
  private readonly position = this.store.selectSignal(EngineSelectors.getEnginePosition);

  protected readonly presets = CANVAS_SIZE_PRESETS;
  protected readonly minSize = `${MIN_SIZE} x ${MIN_SIZE}`;
  protected readonly maxSize = `${MAX_WIDTH} x ${MAX_HEIGHT}`;
  protected readonly form = new FormGroup({ width: createControl(MAX_WIDTH), height: createControl(MAX_HEIGHT) });

  constructor() {
    // Both directions are set up in the constructor because takeUntilDestroyed() without an
    // argument and effect() need an injection context.
    this.form.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.synchState());
    effect(() => this.synchForm());
  }

  protected isActive({ width, height }: CanvasSize): boolean {
    return this.canvasSize().width === width && this.canvasSize().height === height;
  }

  protected formatSizeLabel(size: CanvasSize): string {
    // Compared by identity, so the preset has to be the VIEWPORT_SIZE object itself and not a
    // copy. Its label follows the current viewport: 1279.6 by 719.8 is described as 1280 by 720.
    if (size !== VIEWPORT_SIZE) return describeSize(size);
    const { viewportWidth, viewportHeight } = this.position();
    return describeSize({ ...size, width: Math.round(viewportWidth), height: Math.round(viewportHeight) });
  }

  protected setCanvasSizeClick(size: CanvasSize): void {
    this.studioCanvasService.setCanvasSize(size);
  }

  private synchState(): void {
    const { width, height } = this.form.getRawValue();
    // Validity is that of the whole form, so one bad side holds back both. While 1920 is being
    // typed, 1, 19 and 192 are below the minimum and nothing is sent. Decimals do pass the
    // validators, hence the rounding: 640.5 becomes 641.
    if (this.form.valid) this.studioCanvasService.setCanvasSize(Math.round(width), Math.round(height));
  }

  private synchForm(): void {
    const position = this.position();
    for (const side of ["width", "height"] as const) {
      const control = this.form.controls[side];
      // Rounded before the comparison, or an engine width of 800.4 would never equal the field's
      // 800. The reset below also makes the control pristine, so the size hint goes away once
      // neither side is dirty.
      const value = Math.round(position[side]);
      // Writing back what was just typed would move the caret.
      if (control.value !== value) control.reset(value, { emitEvent: false });
    }
  }
}
