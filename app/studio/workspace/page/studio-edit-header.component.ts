/*
 * Supplies the edit page's header with its state and passes its commands on. What it shows comes
 * from store selections and computed signals, so it follows changes of user, bookmark or story by
 * itself. Saving, publishing, previewing and merging are left to services, whereas the exports,
 * the statistics popup and the link to the viewer are put together here. Exports first flush
 * pending edits, then read the store and hand the text to one shared download method.
 */
import { Component, computed, inject, input, signal } from "@angular/core";
import { MatDivider } from "@angular/material/divider";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import { RouterLink } from "@angular/router";
import { HelpMenuComponent } from "@app/account/support/help-menu.component";
import { AuthState } from "@app/auth/auth.state";
import { canPublish } from "@app/auth/permissions";
import { BookmarksSelectors } from "@app/bookmarks/bookmarks.selectors";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { outsideAddresses } from "@app/core/environment/outside-addresses";
import { encodePath } from "@app/core/util/request-path";
import { saveFile } from "@app/core/util/save-file";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineStatsComponent } from "@app/stage/stats/engine-stats.component";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { LabelsState } from "@app/story/labels/labels.state";
import { StoryService } from "@app/story/open/story.service";
import { StoryState } from "@app/story/open/story.state";
import { QuizState } from "@app/story/quiz/quiz.state";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { ButtonGroupComponent } from "@app/ui/buttons/button-group.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { IconComponent } from "@app/ui/icon.component";
import type { PopupRef } from "@app/ui/popup/popup-ref";
import { PopupService } from "@app/ui/popup/popup.service";
import { Store } from "@ngxs/store";
import { StudioPreviewService } from "../preview/studio-preview.service";
import { MergeCommand } from "../save/merge-command";
import { StorySettingsComponent } from "../settings/story-settings.component";
import { CORNER_POSITION, type SaveType, StudioService } from "../state/studio.service";
import { EditSplitLayout } from "./edit-split-layout";
import { TextNormalizePipe } from "./text-normalize.pipe";

/** The edit page's top bar: the model's title and the file actions. */
@Component({
  selector: "app-studio-edit-header",
  imports: [
    ButtonComponent,
    ButtonGroupComponent,
    HelpMenuComponent,
    IconComponent,
    MatDivider,
    MatMenu,
    MatMenuItem,
    MatMenuTrigger,
    MatTooltip,
    RouterLink,
    SpinnerComponent,
    TextNormalizePipe,
  ],
  providers: [MergeCommand],
  templateUrl: "./studio-edit-header.component.html",
  host: { class: "flex items-center gap-3 border-b border-line px-3", role: "banner" },
})
export class StudioEditHeaderComponent {
  private readonly store = inject(Store);
  private readonly dialogService = inject(DialogService);
  /**
   * Comes from this component's own providers, so it is created and destroyed with the header.
   */
  private readonly mergeCommand = inject(MergeCommand);
  private readonly pendingEdits = inject(PendingEditsService);
  private readonly popupService = inject(PopupService);
  private readonly storyService = inject(StoryService);
  private readonly studioPreviewService = inject(StudioPreviewService);
  private readonly studioService = inject(StudioService);
  /**
   * The instance must be the one the page's gutters and shortcuts use, or folding from here would
   * not show there.
   */
  protected readonly layout = inject(EditSplitLayout);

  /** The 3D view, in whose corner the statistics open. */
  readonly statsOrigin = input.required<HTMLElement>();

  private readonly role = this.store.selectSignal(AuthState.getUserRole);
  private readonly bookmark = this.store.selectSignal(BookmarksSelectors.getSelectedBookmark);
  protected readonly story = this.store.selectSignal(StoryState.getStory);
  protected readonly saving = this.studioService.isSaving;
  protected readonly hasQuiz = this.store.selectSignal(QuizState.hasQuiz);

  protected readonly isVond = environment.application === Application.Vond;
  /**
   * Vond rules out publishing whatever the role; elsewhere the role decides, and a change of role
   * is picked up.
   */
  protected readonly canPublish = computed(() => !this.isVond && canPublish(this.role()));
  protected readonly logo = `./assets/shared/images/${this.isVond ? "vond" : "studio"}-logo.svg`;
  /**
   * The selected bookmark's title wins over the story's name. Only a missing title falls through,
   * an empty one does not, and the result is undefined until one of them is there.
   */
  protected readonly title = computed(() => this.bookmark()?.title ?? this.story()?.displayName);
  /**
   * Counts as busy before a story has loaded too, not only during a save.
   */
  protected readonly isBusy = computed(() => this.saving() || !this.story());
  /**
   * Holds the open popup, or null; this is what lets one button both open and close it.
   */
  protected readonly statsPopupRef = signal<PopupRef | null>(null);

  protected handleEditTourClick(): void {
    this.dialogService.openCustom(StorySettingsComponent, { width: "640px" });
  }

  protected handleToggleStats(origin: HTMLElement): void {
    const open = this.statsPopupRef();
    // Closing is enough here, because the afterClosed$ subscription below resets the signal.
    if (open) return open.close();
    // Read once on opening, so a later change of the setting reaches the popup only when it is
    // opened again.
    const showAdvancedTools = this.store.selectSnapshot(EngineSelectors.getShowAdvancedStatsTools);
    // Without a backdrop the page behind stays usable while the statistics are open.
    const popup = this.popupService.open(
      { origin, positions: [CORNER_POSITION], padded: true, draggable: true, hasBackdrop: false },
      { content: EngineStatsComponent, title: $localize`Stats`, data: { theme: "light", showAdvancedTools } },
    );
    this.statsPopupRef.set(popup);
    // Covers every way of closing, including the popup's own. Without the reset, the next click
    // would try to close a popup that is already gone instead of opening a new one.
    popup.afterClosed$.subscribe(() => this.statsPopupRef.set(null));
  }

  protected preview(): void {
    void this.studioPreviewService.open();
  }

  protected handleSaveClick(type?: SaveType): void {
    // The promise is deliberately not awaited; progress shows through the service's isSaving
    // signal. A missing type is passed on as it is, so the service decides what to do.
    void this.studioService.save(type);
  }

  protected publishBookmark(): void {
    void this.studioService.publishBookmark();
  }

  protected handleMergeModuleClick(): void {
    this.mergeCommand.run();
  }

  protected handleExportWrittenContentClick(): void {
    // Has to precede the snapshots, so that whatever the flush writes to the store is in the
    // exported text.
    this.pendingEdits.flush();
    const chapters = this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapters);
    const labels = this.store.selectSnapshot(LabelsState.getLabels);
    // An empty object stands in while no story is loaded, so the export still runs.
    this.download(this.storyService.exportWrittenContent(this.story() ?? {}, chapters, labels), "txt");
  }

  protected handleExportQuizKeyClick(): void {
    // Needed before the questions are read, for the same reason as in the export of the written
    // content.
    this.pendingEdits.flush();
    this.download(this.storyService.exportQuizKey(this.store.selectSnapshot(QuizState.getAllQuestions)), "md");
  }

  /** Opens the QA viewer, or the application's own viewer where no QA address is set. */
  protected handleOpenInViewerClick(): void {
    const page = outsideAddresses.qaViewer ? `${outsideAddresses.qaViewer}/viewer/` : "/view";
    // The id is encoded because it goes into a query string, where characters such as & would
    // otherwise end the value.
    const id = encodePath(this.store.selectSnapshot(StoryState.getStoryId) ?? "");
    // With noopener the new tab gets no reference to this window.
    window.open(`${page}?id=${id}&ui-label-list=true`, "_blank", "noopener");
  }

  private download(text: string, extension: string): void {
    // The type stays plain text for both extensions, txt and md; the charset matches the UTF-8 in
    // which a Blob stores strings.
    const file = new Blob([text], { type: "text/plain;charset=utf-8" });
    // Here an empty name falls back as well as a missing one, so a quiz key without a story name
    // is saved as story.md.
    saveFile(file, `${this.story()?.displayName || "story"}.${extension}`);
  }
}
