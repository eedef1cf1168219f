/*
 * Writes the open story and its bookmark to the browser's database and shows them in a preview
 * dialog, whose viewer reads them from there. `open` first flushes pending edits, then loads the
 * dialog's code and stores both entries side by side, and opens the dialog once all of this is
 * done. The entries are temporary and are removed when the dialog closes. Any failure on the way
 * ends in a message to the user.
 */
import { Injectable, inject } from "@angular/core";
import { AuthState } from "@app/auth/auth.state";
import { BookmarksSelectors } from "@app/bookmarks/bookmarks.selectors";
import { Application } from "@app/core/environment/application";
import { Deploy } from "@app/core/environment/deploy";
import { environment } from "@app/core/environment/environment";
import { DatabaseKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { PublishService } from "@app/publish/embed/publish.service";
import { createChapterIdMap } from "@app/core/util/ids";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { MessageService } from "@app/core/events/message.service";
import { TrimConfig } from "@app/story/modules/module.records";
import { DialogLoader } from "@app/story/open/dialog-loader.service";
import { watchOpening } from "@app/story/open/opening";
import { StoryState } from "@app/story/open/story.state";
import { SerializeModuleService } from "@app/story/save/serialize-module.service";
import { STORY_THUMBNAILS } from "@app/story/state-tokens";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { OrganizationsState } from "@app/teams/organizations.state";
import type { Theme } from "@app/ui/forms/control-size";
import { Store } from "@ngxs/store";
import { type PreviewData, getLocalPreviewUrl, getPreviewQuery } from "./preview-url";

const DIALOG_ID = "StudioPreviewDialog";

/** Shows the open story in the viewer without saving it. */
@Injectable({ providedIn: "root" })
export class StudioPreviewService {
  private readonly store = inject(Store);
  private readonly dialogLoader = inject(DialogLoader);
  private readonly messages = inject(MessageService);
  private readonly pendingEdits = inject(PendingEditsService);
  private readonly publishService = inject(PublishService);
  private readonly serializer = inject(SerializeModuleService);
  private readonly storage = inject(StorageService);

  /** With `questionNumber` (from 0) the preview is that one question. */
  async open(theme: Theme = "light", quizLocked = false, questionNumber?: number): Promise<void> {
    const data: PreviewData = {
      theme,
      quizLocked: quizLocked || questionNumber !== undefined,
      questionNumber,
      lang: this.store.selectSnapshot(AuthState.getUserLanguage),
      productAccountId: this.store.selectSnapshot(OrganizationsState.getSelectedOrganizationProductAccountId),
    };
    // Has to precede the serialization below, or the preview would lack edits that have not
    // reached the store yet.
    this.pendingEdits.flush();
    // Taken before the wait, so that `isOpen` can tell afterwards whether the opening still holds.
    const isOpen = watchOpening(this.store);
    try {
      const loaded = await this.dialogLoader.load(
        Promise.all([
          import("./studio-preview-dialog.component"),
          this.storePreviewStory(),
          this.storePreviewBookmark(),
        ]),
      );
      // If the opening has lapsed during the wait, the stored preview is removed right here and
      // not left for a dialog to clean up.
      if (!isOpen()) this.storage.forgetPreview();
      if (!loaded) return;
      const [{ StudioPreviewDialogComponent }] = loaded.result;
      const { closed } = loaded.dialogs.openCustom(
        StudioPreviewDialogComponent,
        {
          id: DIALOG_ID,
          width: "100vw",
          maxWidth: "100vw",
          height: "100vh",
          maxHeight: "100vh",
          data: { ...data, url: this.buildEmbedUrl(data) },
        },
        { disablePadding: true, disableStyling: true },
      );
      // Another tab may have signed out meanwhile: nobody would remove it later.
      closed.subscribe(() => this.storage.forgetPreview());
    } catch (error) {
      // Also reached when no story is open: `storePreviewStory` throws while the array for
      // `Promise.all` is being built, which is inside the `try`.
      console.error("The preview could not be opened:", error);
      void this.messages.show($localize`The preview could not be opened. Please try again.`);
    }
  }

  buildEmbedUrl(data: PreviewData): string {
    const { deploy, application } = environment;
    // A QA deployment counts as local only for the Vond application. There and in local
    // deployments the address is the `/view` page of the same origin; everywhere else it is built
    // by the publish service for `/viewer`.
    const isLocal = deploy === Deploy.Local || (deploy === Deploy.QA && application === Application.Vond);
    const query = getPreviewQuery(data);
    return isLocal ? getLocalPreviewUrl(query) : this.publishService.buildWidgetURL("/viewer", query);
  }

  storePreviewStory(): Promise<void> {
    const open = this.store.selectSnapshot(StoryState.getStory);
    // Thrown directly and not as a rejected promise, since the method is not async. Callers need a
    // `try` around the call itself.
    if (!open) throw new Error("No story is open that could be previewed.");
    const version = this.store.selectSnapshot(StoryState.getStoryVersion);
    const chapters = this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapters);
    const ids = createChapterIdMap(chapters, false);
    const { story } = this.serializer.serialize(version, {}, new TrimConfig(), false, open, chapters, ids, false);
    const { thumbnails } = this.store.selectSnapshot(STORY_THUMBNAILS);
    // Thumbnails are looked up by the id of the serialized chapter, so this works only as long as
    // serialization keeps the ids under which they are stored. A chapter without a snapshot keeps
    // what the serializer gave it.
    for (const chapter of story.chapters) {
      // An object URL: it holds for the preview's page as long as the studio is open.
      const snapshot = thumbnails[chapter.id]?.snapshot;
      // One snapshot serves for both sizes, as nothing is scaled for the preview.
      if (snapshot) chapter.thumbnails = { small: snapshot, large: snapshot };
    }
    return this.storage.setDatabaseItem(DatabaseKey.PreviewStory, story);
  }

  /**
   * Kept under its own key beside the story. Both writes must finish before the dialog opens,
   * because its viewer reads them from the database.
   */
  storePreviewBookmark(): Promise<void> {
    const bookmark = this.store.selectSnapshot(BookmarksSelectors.getSelectedBookmark);
    return this.storage.setDatabaseItem(DatabaseKey.PreviewBookmark, bookmark);
  }
}
