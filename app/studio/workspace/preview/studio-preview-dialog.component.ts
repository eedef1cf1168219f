/*
 * Shows a preview address in an embedded viewer whose size the user can set by preset or by
 * typing. The form holds the size being edited, and `options` holds the size in use. Changes flow
 * from the form to `options` after a short delay and only if they are valid, and each applied size
 * is kept in session storage for the next preview. The constructor applies a first size directly,
 * so the viewer has its settings from the start.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, inject, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { FormControl, FormGroup, ReactiveFormsModule, Validators } from "@angular/forms";
import { MatTooltip } from "@angular/material/tooltip";
import { SessionStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { ViewerSizeType } from "@app/core/view/publish.records";
import type { WidgetEmbedSettings } from "@app/publish/embed/preview/embed-settings";
import { EmbedViewerComponent } from "@app/publish/embed/preview/embed-viewer.component";
import { maxPreviewSize, minPreviewSize } from "@app/publish/embed/screen-presets";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { DialogTitleDirective } from "@app/ui/dialog/dialog-parts.directive";
import { InputDirective } from "@app/ui/forms/input.directive";
import { IconComponent } from "@app/ui/icon.component";
import { debounceTime, filter } from "rxjs";
import { CANVAS_SIZE_PRESETS, DESKTOP_SIZE, VIEWPORT_SIZE, describeSize } from "../state/canvas-size";
import type { CanvasSize } from "../state/edit.records";
import type { PreviewData } from "./preview-url";

/**
 * The label is left out, so that stored, typed and preset sizes can be treated alike.
 */
type Size = Pick<CanvasSize, "width" | "height">;

/** Milliseconds after the last change at which a size is applied. */
const SIZE_DELAY = 100;

/**
 * Begins at the minimum, which the constructor replaces at once. An emptied number field holds
 * null, which `required` rejects; the bounds themselves are allowed values.
 */
const createControl = (side: keyof Size) =>
  new FormControl(minPreviewSize[side], {
    nonNullable: true,
    validators: [Validators.required, Validators.min(minPreviewSize[side]), Validators.max(maxPreviewSize[side])],
  });

/** The unsaved story in an embedded viewer of a chosen size. */
@Component({
  selector: "app-studio-preview-dialog",
  imports: [
    ButtonComponent,
    DialogTitleDirective,
    EmbedViewerComponent,
    IconComponent,
    InputDirective,
    MatTooltip,
    ReactiveFormsModule,
  ],
  template: `
    <div class="grid h-12 shrink-0 grid-cols-[1fr_auto_1fr] items-center gap-3 border-b border-line px-3">
      <h1 app-dialog-title class="mb-0! text-sm! font-semibold! text-ink!" i18n>Preview</h1>
      <form class="flex items-center gap-2 text-xs" [formGroup]="form">
        @for (preset of presets; track preset) {
          @let size = resolve(preset.canvas);
          <button
            app-button
            type="button"
            buttonType="tertiary"
            square
            [active]="isActive(size)"
            [attr.aria-pressed]="isActive(size)"
            [attr.aria-label]="describeSize(size)"
            [matTooltip]="describeSize(size)"
            (click)="setSize(size)"
          >
            <app-icon [icon]="preset.icon" />
          </button>
        }
        <span class="mx-1 h-5 w-px bg-line"></span>
        <span class="w-20"
          ><input appInput size="md" type="number" formControlName="width" aria-label="Width" i18n-aria-label
        /></span>
        x
        <span class="w-20"
          ><input appInput size="md" type="number" formControlName="height" aria-label="Height" i18n-aria-label
        /></span>
      </form>
      <button
        app-button
        type="button"
        buttonType="primary"
        class="justify-self-end"
        cdkFocusInitial
        (click)="dialogRef.close()"
        i18n
      >
        Exit Preview
      </button>
    </div>
    <app-embed-viewer
      class="min-h-0 flex-1"
      compact
      device="desktop"
      theme="light"
      [url]="data.url"
      [options]="options()"
    />
  `,
  host: {
    class: "flex h-screen w-screen flex-col bg-surface",
    "[class]": "'theme-' + data.theme",
    "(window:resize)": "windowSize.set(measureWindow())",
  },
})
export class StudioPreviewDialogComponent {
  private readonly storage = inject(StorageService);
  protected readonly dialogRef = inject(DialogRef);
  protected readonly data = inject<PreviewData & { url: string }>(DIALOG_DATA);

  protected readonly presets = CANVAS_SIZE_PRESETS;
  protected readonly describeSize = describeSize;
  /**
   * Follows the window through the host's resize listener, but the form does not follow it. Choose
   * the window's size at 1440 by 900 and shrink the window to 1200 by 800: the form keeps 1440 by
   * 900, and that preset is no longer marked as active.
   */
  protected readonly windowSize = signal(this.measureWindow());
  protected readonly form = new FormGroup({ width: createControl("width"), height: createControl("height") });
  protected readonly options = signal<WidgetEmbedSettings | null>(null);

  constructor() {
    this.setSize(this.storage.getSessionItem<Size>(SessionStorageKey.PreviewSize) ?? DESKTOP_SIZE);
    // The stored size may be damaged or lie outside the allowed range, in which case the desktop
    // size takes its place.
    if (this.form.invalid) this.setSize(DESKTOP_SIZE);
    // Must be called here, because the subscription below starts too late to see the values just
    // set.
    this.applySize();
    // Validity is tested after the delay, on the state the form has by then. Typing several digits
    // with less than 100 ms between them leads to one new size, and an invalid entry leaves the
    // viewer as it was.
    this.form.valueChanges
      .pipe(
        debounceTime(SIZE_DELAY),
        filter(() => this.form.valid),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.applySize());
  }

  protected measureWindow(): CanvasSize {
    return { label: $localize`Maximize`, width: innerWidth, height: innerHeight };
  }

  /**
   * `VIEWPORT_SIZE` is a marker recognised by identity, and is replaced by the measured window.
   * Other presets pass through unchanged.
   */
  protected resolve(size: CanvasSize): CanvasSize {
    return size === VIEWPORT_SIZE ? this.windowSize() : size;
  }

  /**
   * Looks at the numbers only, so a preset is also marked when its size was typed by hand.
   */
  protected isActive({ width, height }: Size): boolean {
    return this.form.value.width === width && this.form.value.height === height;
  }

  protected setSize({ width, height }: Size): void {
    // Missing or non-numeric values become 0 and are left to the validators. Only the two sides
    // are passed on, since `setValue` throws on an unknown key such as `label`.
    this.form.setValue({ width: Number(width) || 0, height: Number(height) || 0 });
  }

  /**
   * Does not check the form itself; both callers make sure of a usable size beforehand.
   */
  private applySize(): void {
    const size = this.form.getRawValue();
    this.storage.setSessionItem(SessionStorageKey.PreviewSize, size);
    const dimensions = { ...size, type: ViewerSizeType.Fixed };
    this.options.set({ dimensions, labelsEnabled: true, labelScale: 1, scalable: true, backgroundColor: null });
  }
}
