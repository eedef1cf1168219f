import {
  Component,
  type ElementRef,
  type OnDestroy,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { FormControl, FormGroup, ReactiveFormsModule } from "@angular/forms";
import { MatTooltip } from "@angular/material/tooltip";
import { Store } from "@ngxs/store";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import type { ContentBlock } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import type { Chapter } from "@app/story/chapters/chapter";
import { SetChapterInfo, SetTheContentBlocks } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { LabelsState } from "@app/story/labels/labels.state";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { CharacterCounterComponent } from "@app/ui/forms/character-counter.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { ChapterSettingsComponent } from "../../workspace/settings/chapter-settings.component";
import { BlockListCommands } from "../blocks/block-list-commands";
import { ContentBlocksContainerComponent } from "../blocks/content-blocks-container.component";
import { silently } from "../blocks/record-forms";
import { EditToggleComponent } from "../edit-toggle.component";

const { RichText, Images, Videos, Audio, AnimatedImages, Positions, Legend, Labels, Ticker } = ContentBlockType;

/** Edits the selected chapter's title and content blocks. */
@Component({
  selector: "app-edit-chapter-content",
  imports: [
    ButtonComponent,
    CharacterCounterComponent,
    ContentBlocksContainerComponent,
    EditToggleComponent,
    IconComponent,
    InputDirective,
    MatTooltip,
    ReactiveFormsModule,
  ],
  templateUrl: "./edit-chapter-content.component.html",
  host: { class: "block pe-3" },
})
export class EditChapterContentComponent implements OnDestroy {
  private readonly store = inject(Store);
  private readonly pendingEdits = inject(PendingEditsService);
  private readonly dialogService = inject(DialogService);
  private readonly blockList = viewChild(ContentBlocksContainerComponent);
  private readonly titleField = viewChild<ElementRef<HTMLElement>>("titleField");

  protected readonly shownTitle = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterTitle);
  protected readonly editingTitle = signal(false);
  protected readonly form = new FormGroup({
    title: new FormControl("", { nonNullable: true }),
    contentBlocks: new FormControl<ContentBlock[]>([], { nonNullable: true }),
  });
  protected readonly addTypes = [
    ...[RichText, Images, Videos, Audio, AnimatedImages, Positions, Legend, Labels],
    ...(environment.application === Application.Vond ? [Ticker] : []),
  ];
  protected readonly commands = new BlockListCommands({
    region: "chapter",
    getList: () => this.blockList(),
    read: () => this.getChapter()?.contentBlocks ?? [],
    write: (blocks) => this.writeBlocks(blocks, true),
    getPreset: (type) => (type === Labels ? { labelIds: this.getLabelIds() } : {}),
    adapt: (block) => {
      if (block.type !== Labels) return block;
      // A list of another chapter's labels would be empty here.
      const labelIds = this.getLabelIds();
      return block.labelIds?.some((id) => labelIds.includes(id)) ? block : { ...block, labelIds };
    },
  });

  /** The chapter that the form shows. Edits go to it, even when another one has been selected since. */
  private chapterId: string | null = null;
  private hasUnrecordedEdits = false;

  constructor() {
    // Depends on the chapter, not its blocks: undoing an edit can restore the same list, but the form must update.
    const selected = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapter);
    effect(() => {
      const chapter = selected();
      untracked(() => this.show(chapter?.id ?? null, this.shownTitle(), chapter?.contentBlocks ?? []));
    });
    effect(() => {
      this.blockList()?.activeEditId();
      untracked(() => this.recordEdits());
    });
    effect(() => this.titleField()?.nativeElement.focus());
    this.pendingEdits.commits$.pipe(takeUntilDestroyed()).subscribe(() => this.recordEdits());

    const { title, contentBlocks } = this.form.controls;
    title.valueChanges.subscribe(
      (text) => this.chapterId && this.store.dispatch(new SetChapterInfo(this.chapterId, text)),
    );
    contentBlocks.valueChanges.subscribe((edited) => this.getChapter() && this.writeBlocks(edited, false));
  }

  ngOnDestroy(): void {
    this.recordEdits();
  }

  protected openChapterSettings(): void {
    this.dialogService.openCustom(ChapterSettingsComponent, { width: "480px" });
  }

  private show(chapterId: string | null, title: string, blocks: ContentBlock[]): void {
    const { controls } = this.form;
    if (chapterId !== this.chapterId) {
      this.pendingEdits.commit();
      this.chapterId = chapterId;
      // Chapters may share block ids: without this, an editor open in one chapter would open in the other too, and an
      // upload would end in the other's block.
      this.blockList()?.activeEditId.set(undefined);
      controls.contentBlocks.setValue([], silently);
    }
    // Compares the stored title, not the decoded one, so that the text being typed is never overwritten.
    if (controls.title.value !== this.getChapter()?.displayName) controls.title.setValue(title, silently);
    controls.contentBlocks.setValue(blocks, silently);
  }

  private getChapter(): Chapter | undefined {
    return this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapters).find(({ id }) => id === this.chapterId);
  }

  private getLabelIds(): string[] {
    return this.store.selectSnapshot(LabelsState.getChapterLabels).map(({ id }) => id);
  }

  private writeBlocks(blocks: ContentBlock[], record: boolean): void {
    if (!this.chapterId) return;
    this.hasUnrecordedEdits = !record;
    this.store.dispatch(new SetTheContentBlocks(this.chapterId, blocks, record, false));
  }

  /** Records the edits made inside blocks since the last step as one undo step. */
  private recordEdits(): void {
    const chapter = this.getChapter();
    if (this.hasUnrecordedEdits && chapter) this.writeBlocks(chapter.contentBlocks, true);
    this.hasUnrecordedEdits = false;
  }
}
