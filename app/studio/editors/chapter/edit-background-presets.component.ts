/*
 * Offers backgrounds as rows of swatches and applies the clicked one to the selected chapter. One
 * template draws both the fixed presets and the backgrounds gathered from the story's chapters;
 * the ring that marks the selection is switched on for the presets alone. Two buttons act on the
 * current background, copying it to the other chapters or resetting it. Changes go out as store
 * actions, and the gathered list follows from the store, so no state is kept here.
 */
import { NgTemplateOutlet } from "@angular/common";
import { Component, computed, inject } from "@angular/core";
import { Store, select } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { type BackgroundGradient, allBackgroundPresets, backgroundPresets } from "@app/core/color/background-gradient";
import { environment } from "@app/core/environment/environment";
import { ExportType } from "@app/core/environment/environment.types";
import {
  ResetSelectedChapterBackground,
  SetAllChaptersBackground,
  SetSelectedChapterBackground,
} from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { MessageService } from "@app/core/events/message.service";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { SwatchComponent } from "@app/ui/color-picker/swatch.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { backgroundToForm, distinctBackgrounds } from "./background-form";

/** Ready-made backgrounds for the selected chapter, and those that the story already uses. */
@Component({
  selector: "app-edit-background-presets",
  imports: [ButtonComponent, FormFieldComponent, NgTemplateOutlet, SwatchComponent],
  template: `
    <ng-template #swatches let-backgrounds let-ring="ring">
      <div class="grid grid-cols-[repeat(auto-fill,1.75rem)] justify-between gap-y-0.5">
        @for (background of backgrounds; track $index) {
          <button
            type="button"
            class="flex size-7 cursor-pointer items-center justify-center rounded hover:bg-gray-500/30"
            [attr.aria-label]="describe(background)"
            (click)="choose(background)"
          >
            <app-swatch size="md" [color]="background" [highlightSelected]="ring" />
          </button>
        }
      </div>
    </ng-template>

    <ng-container
      [ngTemplateOutlet]="swatches"
      [ngTemplateOutletContext]="{ $implicit: presetBackgrounds, ring: true }"
    />
    <div class="flex flex-wrap gap-2">
      <button
        type="button"
        app-button
        buttonType="secondary"
        buttonSize="sm"
        class="flex-1"
        (click)="applyToAll()"
        i18n
      >
        Apply to All
      </button>
      <button
        type="button"
        app-button
        buttonType="secondary"
        buttonSize="sm"
        class="flex-1"
        (click)="restoreOriginal()"
        i18n
      >
        Restore Original
      </button>
    </div>
    <app-form-field label="Currently Used" i18n-label isCompact [labelElement]="false">
      <ng-container
        [ngTemplateOutlet]="swatches"
        [ngTemplateOutletContext]="{ $implicit: usedBackgrounds(), ring: false }"
      />
    </app-form-field>
  `,
  host: { class: "flex flex-col gap-3" },
})
export class EditBackgroundPresetsComponent {
  private readonly store = inject(Store);
  private readonly messages = inject(MessageService);
  private readonly chapterBackgrounds = select(StoryChaptersSelectors.getAllChaptersBackground);

  /**
   * Chosen once, when the component is created: the export type comes from the environment, not
   * from a signal.
   */
  protected readonly presetBackgrounds =
    environment.exportType === ExportType.Module ? allBackgroundPresets : backgroundPresets;
  /**
   * Chapters with red, blue and red again give two swatches, red then blue, in order of first use.
   * Chapters without a background are left out. The deep comparison keeps the previous array when
   * a store change leaves the list's content the same, so the swatches aren't rendered anew for
   * it.
   */
  protected readonly usedBackgrounds = computed(() => distinctBackgrounds(this.chapterBackgrounds()), {
    equal: deepEqual,
  });

  /**
   * Gives the icon-like button a text for screen readers. A gradient from red to blue reads
   * "#ff0000 – #0000ff"; its direction and stops aren't part of the text. The transparent case has
   * to come first, because the conversion returns hex colours for it too.
   */
  protected describe(background: BackgroundGradient): string {
    const { type, color1, color2 } = backgroundToForm(background);
    if (type === "transparent") return $localize`Transparent`;
    return type === "solid" ? color1 : `${color1} – ${color2}`;
  }

  /**
   * The second argument is applyToCustom: it makes the custom background form take over the chosen
   * colours, so that a later edit there starts from this preset.
   */
  protected choose(background: BackgroundGradient): void {
    this.store.dispatch(new SetSelectedChapterBackground(background, true));
  }

  /**
   * Takes the background from the store at the moment of the click, whether it came from a preset
   * or from the custom form. A snapshot is enough, as nothing on display depends on it.
   */
  protected applyToAll(): void {
    this.store.dispatch(
      new SetAllChaptersBackground(this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterBackground)),
    );
    // The result of showing the message is discarded; nothing here waits for it.
    void this.messages.show($localize`Successfully applied color to all chapters.`);
  }

  /**
   * Sends no background along, so what the chapter gets back is decided where the action is
   * handled.
   */
  protected restoreOriginal(): void {
    this.store.dispatch(new ResetSelectedChapterBackground());
  }
}
