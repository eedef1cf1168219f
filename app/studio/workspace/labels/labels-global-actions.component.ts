/*
 * Offers removal and restyling of labels in bulk. A single convert menu serves two triggers, and
 * `chapterOpen` tells it which labels to work on. The opening trigger sets that flag, so by the
 * time an entry is clicked the menu holds the matching list and its ticks describe the same labels
 * that will be converted.
 */
import { Component, booleanAttribute, inject, input, signal } from "@angular/core";
import { MatMenuModule } from "@angular/material/menu";
import { Store } from "@ngxs/store";
import { LabelsState } from "@app/story/labels/labels.state";
import { StudioLabelsService } from "@app/story/labels/studio-labels.service";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { ConvertLabelsMenuComponent } from "./convert-labels-menu.component";

/** The menu that acts on all labels of the chapter or of the story. */
@Component({
  selector: "app-labels-global-actions",
  imports: [ButtonComponent, ConvertLabelsMenuComponent, IconComponent, MatMenuModule],
  template: `
    @if (showOptions()) {
      <app-convert-labels-menu #convert [labels]="chapterOpen() ? chapterLabels() : labels()" />
      <button
        type="button"
        app-button
        buttonType="ghost"
        buttonSize="sm"
        square
        aria-label="Label options"
        i18n-aria-label
        [matMenuTriggerFor]="menu"
      >
        <app-icon icon="ellipsis" />
      </button>
      <mat-menu #menu xPosition="before">
        <button mat-menu-item (click)="removeChapterLabels()" i18n>Remove this chapter's labels</button>
        <button mat-menu-item [matMenuTriggerFor]="convert.convertMenu()" (menuOpened)="chapterOpen.set(false)" i18n>
          Convert all labels
        </button>
        <button mat-menu-item [matMenuTriggerFor]="convert.convertMenu()" (menuOpened)="chapterOpen.set(true)" i18n>
          Convert this chapter's labels
        </button>
      </mat-menu>
    }
  `,
  host: { class: "flex" },
})
export class LabelsGlobalActionsComponent {
  /**
   * The bare attribute counts as true. While it is false, neither the button nor the menus are
   * created.
   */
  readonly showOptions = input(false, { transform: booleanAttribute });

  private readonly store = inject(Store);
  private readonly studioLabelsService = inject(StudioLabelsService);

  /**
   * Both lists are live signals from the store, so the convert menu's ticks and wording follow
   * changes made while it is open.
   */
  protected readonly labels = this.store.selectSignal(LabelsState.getLabels);
  protected readonly chapterLabels = this.store.selectSignal(LabelsState.getChapterLabels);
  /** The convert menu was opened for the chapter's labels. */
  protected readonly chapterOpen = signal(false);

  protected removeChapterLabels(): void {
    // A chapter without labels makes no call to the service. The service takes no list here, so
    // the check is the only use of `chapterLabels` in this method.
    if (this.chapterLabels().length) this.studioLabelsService.removeChapterLabels();
  }
}
