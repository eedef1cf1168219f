import { Component, Injector, afterNextRender, inject, input, model } from "@angular/core";
import { MatDivider } from "@angular/material/divider";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import type { Chapter } from "@app/story/chapters/chapter";
import { watchOpening } from "@app/story/open/opening";
import { ChapterEditingService } from "@app/story/chapters/chapter-editing.service";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { IconComponent } from "@app/ui/icon.component";
import { ReorderChapters, SelectChapter } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { Store } from "@ngxs/store";
import { injectChapterCapture } from "./chapter-capture";
import { injectChapterDuplication, quoteChapterName } from "./chapter-duplication";

/**
 * The grip of a chapter in the studio's list, with the menu of what can be done to it. The up and down arrow keys move
 * the chapter as a drop would.
 */
@Component({
  selector: "app-chapter-list-item-actions",
  imports: [ButtonComponent, IconComponent, MatDivider, MatMenu, MatMenuItem, MatMenuTrigger, MatTooltip],
  template: `
    <button
      app-button
      buttonType="ghost"
      buttonSize="xs"
      square
      aria-keyshortcuts="ArrowUp ArrowDown"
      matTooltip="Drag to move, click to open menu"
      i18n-matTooltip
      [matTooltipShowDelay]="300"
      aria-label="Drag to move, click to open menu"
      i18n-aria-label
      [matMenuTriggerFor]="menu"
      (keydown.arrowup)="move($event, -1)"
      (keydown.arrowdown)="move($event, 1)"
      (menuOpened)="menuOpen.set(true)"
      (menuClosed)="menuOpen.set(false)"
    >
      <app-icon icon="grip-dots-vertical" />
    </button>
    <mat-menu #menu="matMenu">
      <button mat-menu-item (click)="editSettings()" i18n>Edit Settings</button>
      <mat-divider />
      <button mat-menu-item (click)="capture(chapter(), 'both')" i18n>Capture starting position and thumbnail</button>
      <button mat-menu-item (click)="capture(chapter(), 'position')" i18n>Capture starting position only</button>
      <button mat-menu-item (click)="capture(chapter(), 'thumbnail')" i18n>Capture thumbnail only</button>
      <mat-divider />
      <button mat-menu-item (click)="duplicate(chapter())">
        <ng-container i18n>Duplicate</ng-container>&ngsp;<strong>{{ quoteChapterName(chapter()) }}</strong>
      </button>
      <mat-divider />
      <button mat-menu-item [disabled]="chapters().length < 2" (click)="remove()" i18n>Delete chapter</button>
    </mat-menu>
  `,
})
export class ChapterListItemActionsComponent {
  private readonly store = inject(Store);
  private readonly dialogs = inject(DialogService);
  private readonly chapterEditing = inject(ChapterEditingService);
  private readonly injector = inject(Injector);

  readonly chapter = input.required<Chapter>();
  readonly menuOpen = model(false);

  protected readonly chapters = this.store.selectSignal(StoryChaptersState.getStoryChapters);
  protected readonly capture = injectChapterCapture();
  protected readonly quoteChapterName = quoteChapterName;
  protected readonly duplicate = injectChapterDuplication();

  protected move(event: Event, step: number): void {
    event.preventDefault();
    event.stopPropagation();
    const index = this.chapters().findIndex(({ id }) => id === this.chapter().id);
    if (!this.chapters()[index + step]) return;
    // An element that is moved in the document loses the focus.
    const grip = event.currentTarget as HTMLElement;
    this.store
      .dispatch(new ReorderChapters(index, index + step))
      .subscribe(() => afterNextRender(() => grip.focus(), { injector: this.injector }));
  }

  /** The dialog edits the selected chapter. */
  protected async editSettings(): Promise<void> {
    this.store.dispatch(new SelectChapter(this.chapter()));
    const isOpen = watchOpening(this.store);
    const { openChapterSettings } = await import("@app/studio/workspace/settings/chapter-settings-dialog");
    if (isOpen()) openChapterSettings(this.dialogs);
  }

  protected remove(): void {
    const chapter = this.chapter();
    this.dialogs
      .openConfirmDialog({
        data: {
          titleText: $localize`Delete chapter`,
          bodyText: $localize`This cannot be undone.`,
          confirmText: $localize`Delete`,
          confirmColor: "warn",
        },
      })
      .closed.subscribe((isConfirmed) => isConfirmed && this.chapterEditing.removeChapter(chapter));
  }
}
