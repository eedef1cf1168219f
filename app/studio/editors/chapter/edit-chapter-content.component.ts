import { Component, type ElementRef, effect, inject, signal, untracked, viewChild } from "@angular/core";
import { FormControl, ReactiveFormsModule } from "@angular/forms";
import { MatTooltip } from "@angular/material/tooltip";
import { Store } from "@ngxs/store";
import type { ContentBlock } from "@app/story/blocks/content-block";
import { SetChapterInfo } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { CharacterCounterComponent } from "@app/ui/forms/character-counter.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { ChapterSettingsComponent } from "../../workspace/settings/chapter-settings.component";
import { EditToggleComponent } from "../edit-toggle.component";
import { silently } from "../blocks/record-forms";
import { ChapterBlocksComponent } from "./chapter-blocks.component";

/** Edits the selected chapter's title and content blocks. */
@Component({
  selector: "app-edit-chapter-content",
  imports: [
    ButtonComponent,
    ChapterBlocksComponent,
    CharacterCounterComponent,
    EditToggleComponent,
    IconComponent,
    InputDirective,
    MatTooltip,
    ReactiveFormsModule,
  ],
  templateUrl: "./edit-chapter-content.component.html",
  host: { class: "block pe-3" },
})
export class EditChapterContentComponent {
  private readonly store = inject(Store);
  private readonly pendingEdits = inject(PendingEditsService);
  private readonly dialogService = inject(DialogService);
  private readonly titleField = viewChild<ElementRef<HTMLElement>>("titleField");

  protected readonly shownTitle = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterTitle);
  protected readonly editingTitle = signal(false);
  protected readonly title = new FormControl("", { nonNullable: true });
  /** A block that was copied in one chapter can be pasted in another. */
  protected readonly copiedBlock = signal<ContentBlock | undefined>(undefined);
  /** The selected chapter, and those that were left while files were being uploaded, which still go into their blocks. */
  protected readonly chapterIds = signal<string[]>([]);

  /** The chapter whose title the field shows. Edits go to it, even when another one has been selected since. */
  private chapterId: string | null = null;

  constructor() {
    const selected = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapter);
    effect(() => {
      const chapter = selected();
      untracked(() => this.show(chapter?.id ?? null, chapter?.displayName));
    });
    effect(() => this.titleField()?.nativeElement.focus());
    this.title.valueChanges.subscribe(
      (text) => this.chapterId && this.store.dispatch(new SetChapterInfo(this.chapterId, text)),
    );
  }

  protected openChapterSettings(): void {
    this.dialogService.openCustom(ChapterSettingsComponent, { width: "480px" });
  }

  private show(chapterId: string | null, storedTitle?: string): void {
    if (chapterId !== this.chapterId) {
      this.pendingEdits.commit();
      this.chapterId = chapterId;
      const left = this.pendingEdits.uploads$.value > 0 ? this.chapterIds() : [];
      this.chapterIds.set(chapterId ? [...new Set([...left, chapterId])] : []);
    }
    // Compares the stored title, not the decoded one, so that the text being typed is never overwritten.
    if (this.title.value !== storedTitle) this.title.setValue(this.shownTitle(), silently);
  }
}
