import { Component, inject } from "@angular/core";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { DialogLoader } from "@app/story/open/dialog-loader.service";
import { IconComponent } from "@app/ui/icon.component";
import { AuthState } from "@app/auth/auth.state";
import type { ExportType } from "@app/core/environment/environment.types";
import type { Bookmark } from "@app/story/open/bookmark";
import { Import } from "@app/story/open/story.actions";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { DialogId } from "@app/ui/dialog/dialog-id";
import { LARGE_DIALOG } from "@app/ui/dialog/dialog.service";
import { Store } from "@ngxs/store";
import { injectChapterDuplication, quoteChapterName } from "./chapter-duplication";

/** Adds chapters to the studio's list. */
@Component({
  selector: "app-chapter-list-actions",
  imports: [IconComponent, MatMenu, MatMenuItem, MatMenuTrigger, MatTooltip],
  template: `
    <button
      type="button"
      class="group flex h-20 w-full cursor-pointer items-center justify-center outline-0"
      matTooltip="Add Chapter"
      i18n-matTooltip
      matTooltipPosition="after"
      aria-label="Add Chapter"
      i18n-aria-label
      [matMenuTriggerFor]="menu"
    >
      <span
        class="flex size-14 items-center justify-center rounded border border-dashed border-gray-400 bg-surface text-ink-muted group-hover:border-gray-600 group-hover:text-ink group-focus-visible:outline-2 group-focus-visible:outline-offset-2 group-focus-visible:outline-blue-600"
      >
        <app-icon icon="plus" />
      </span>
    </button>
    <mat-menu #menu="matMenu">
      @if (chapter(); as selected) {
        <button mat-menu-item (click)="duplicate(selected)">
          <ng-container i18n>Duplicate</ng-container>&ngsp;<strong>{{ quoteChapterName(selected) }}</strong>
        </button>
      }
      <button mat-menu-item (click)="importChapters()" i18n>Import chapter(s)</button>
    </mat-menu>
  `,
  host: { class: "block" },
})
export class ChapterListActionsComponent {
  private readonly store = inject(Store);
  private readonly dialogLoader = inject(DialogLoader);
  private readonly pendingEdits = inject(PendingEditsService);

  protected readonly chapter = this.store.selectSignal(StoryChaptersState.getSelectedChapter);
  protected readonly quoteChapterName = quoteChapterName;
  protected readonly duplicate = injectChapterDuplication();

  protected async importChapters(): Promise<void> {
    const loaded = await this.dialogLoader.load(import("@app/studio/workspace/pickers/import-model-dialog.component"));
    loaded?.dialogs
      .openCustom<Bookmark>(loaded.result.ImportModelDialogComponent, { id: DialogId.ImportDialog, ...LARGE_DIALOG })
      .closed.subscribe((model) => {
        if (!model) return;
        const lang = this.store.selectSnapshot(AuthState.getUserLanguage);
        const imported = this.store.dispatch(new Import(model.id, model.type as ExportType, lang));
        imported.pipe(this.pendingEdits.trackUpload()).subscribe();
      });
  }
}
