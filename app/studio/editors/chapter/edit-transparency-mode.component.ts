/*
 * One form control carries the mode in both directions. Showing a chapter sets it silently, while
 * a choice by the user goes to the engine and to the selected chapter in one dispatch.
 */
import { Component, inject, input } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { FormControl, ReactiveFormsModule } from "@angular/forms";
import { Store, select } from "@ngxs/store";
import { SetTransparencyMode } from "@app/engine/engine.actions";
import { SetChapterTransparencyMode } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import type { Theme } from "@app/ui/forms/control-size";
import { InputDirective } from "@app/ui/forms/input.directive";
import { onChapterShown } from "./on-chapter-shown";

/**
 * Shown for a chapter without a mode. It is not stored by being shown, only when the user picks
 * it.
 */
const DEFAULT_MODE = "improvedAlpha";

/** Chooses how the selected chapter draws transparent surfaces. */
@Component({
  selector: "app-edit-transparency-mode",
  imports: [InputDirective, ReactiveFormsModule],
  template: `
    <select appInput size="md" aria-label="Transparency Mode" i18n-aria-label [formControl]="mode">
      <option value="alpha" i18n>Alpha Optimized</option>
      <option value="improvedAlpha" i18n>Improved Alpha</option>
      <option value="addAlpha" i18n>Add Alpha</option>
      <option value="alphaToCoverage" i18n>Alpha To Coverage</option>
    </select>
  `,
  host: { class: "block", "[class]": "'theme-' + theme()" },
})
export class EditTransparencyModeComponent {
  readonly theme = input<Theme>("light");

  protected readonly mode = new FormControl(DEFAULT_MODE, { nonNullable: true });

  /**
   * The store, the selector and both subscriptions are set up here because they need an injection
   * context.
   */
  constructor() {
    const store = inject(Store);
    const chapter = select(StoryChaptersSelectors.getSelectedChapter);
    // Without emitEvent false, selecting a chapter would count as a choice and write the mode back
    // to it.
    onChapterShown(({ transparencyMode }) =>
      this.mode.setValue(transparencyMode || DEFAULT_MODE, { emitEvent: false }),
    );
    // The chapter is read at the moment of the change, so the mode goes to the one selected then.
    // With none selected, the engine is not changed either.
    this.mode.valueChanges.pipe(takeUntilDestroyed()).subscribe((mode) => {
      const id = chapter()?.id;
      if (!id) return;
      store.dispatch([new SetTransparencyMode(mode), new SetChapterTransparencyMode(id, mode)]);
    });
  }
}
