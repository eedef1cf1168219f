/*
 * Sets up and tears down the edit page, and brings the engine in line with a chapter. The service
 * keeps no state of its own: it sends actions in a fixed order and hands opening, undo and chapter
 * changes to other services. `initEditState` comes first when a story is edited, and
 * `destroyEditState` when the page is left.
 */
import { Injectable, inject } from "@angular/core";
import { Router } from "@angular/router";
import { AuthState } from "@app/auth/auth.state";
import { canReadChapters, hiddenChaptersText } from "@app/auth/permissions";
import { ModelOpener } from "@app/bookmarks/model-opener.service";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { ExportType } from "@app/core/environment/environment.types";
import { MessageService } from "@app/core/events/message.service";
import { Tool } from "@app/core/records/tool";
import { LayoutTheme } from "@app/core/view/site-frame.records";
import { LockCamera, SetCamera } from "@app/engine/camera/engine-camera.actions";
import { SetShowUnavailableNodes } from "@app/engine/engine-config.actions";
import * as engine from "@app/engine/engine.actions";
import { SetActiveChapter, UpdateNodesChecked } from "@app/engine/nodes/engine-nodes.actions";
import type { GraphMetadata } from "@app/engine/nodes/graph-metadata";
import { SceneService } from "@app/engine/scene/scene.service";
import type { Bookmark } from "@app/story/open/bookmark";
import type { Chapter } from "@app/story/chapters/chapter";
import { ChapterEditingService } from "@app/story/chapters/chapter-editing.service";
import { EnableContextLabel, RemoveContextLabel, SetDraggable } from "@app/story/labels/labels.actions";
import { LoadCurrentStory } from "@app/story/open/story.actions";
import { UndoService } from "@app/story/undo/undo.service";
import { LayoutActions } from "@app/viewer/page/state/layout.actions";
import { Store } from "@ngxs/store";
import { EditReset } from "./edit.actions";

/** The studio's operations on the open story that take more than one action. */
@Injectable({ providedIn: "root" })
export class EditService {
  private readonly store = inject(Store);
  private readonly sceneService = inject(SceneService);
  private readonly undoService = inject(UndoService);
  private readonly chapterEditing = inject(ChapterEditingService);
  private readonly opener = inject(ModelOpener);
  private readonly messages = inject(MessageService);
  private readonly router = inject(Router);

  initEditState(id: string, type: ExportType): void {
    // Sent before the story is opened, so that the view, canvas size and panel flags of an earlier
    // visit don't carry over to it.
    this.dispatchEach(
      new LayoutActions.SetTheme(LayoutTheme.Dark),
      new engine.SetActiveTool(Tool.Select),
      new EditReset(),
      new engine.SetDisplayOf3DScene(true),
      new engine.ToggleLabels(true),
      new engine.ToggleProgressBar(true),
      new LockCamera(true),
      new EnableContextLabel(false),
    );
    // Only a bookmark is checked by `mayOpen`; other export types are opened without that check.
    this.opener.open(new LoadCurrentStory(id, type), type === ExportType.Bookmark ? this.mayOpen : undefined);
    // Nothing here waits for the result of `open`, so these may be handled while the story is
    // still loading.
    this.dispatchEach(
      new SetDraggable({ tag: true, pin: true }),
      new engine.SetAutoplay(false),
      new engine.SetAnimationPlaying(false),
    );
    if (environment.application === Application.Vond) this.store.dispatch(new SetShowUnavailableNodes(true));
  }

  /**
   * Leaves the `edit` state as it is; the next `initEditState` resets it.
   */
  destroyEditState(): void {
    this.dispatchEach(
      new LayoutActions.SetTheme(LayoutTheme.Light),
      new engine.SetDisplayOf3DScene(false),
      new EnableContextLabel(false),
    );
  }

  applyChapterState(chapter: Chapter, includeRoot = false, viewGraphMetadata?: GraphMetadata): void {
    const { id, availableObjects, transparencyMode } = chapter;
    // Keeps only the keys that begin with "camera.", so other properties of the chapter aren't
    // sent to the engine from here. A chapter without properties gives an empty object.
    const cameraProperties = Object.entries(chapter.properties ?? {}).filter(([key]) => key.startsWith("camera."));
    this.dispatchEach(
      new engine.SetGraph(this.sceneService.createViewGraph({ includeRoot, availableObjects, viewGraphMetadata })),
      new SetActiveChapter(id),
      new engine.SetTransparencyMode(transparencyMode),
      // "Apply to all chapters" changes the store, not the engine's copies of the chapters.
      new engine.SetProperties(Object.fromEntries(cameraProperties)),
    );
  }

  applyChapterCamera({ location, action, rotationCenter }: NonNullable<Chapter["camera"]>): void {
    // Any action other than "flyTo" passes false. The `undefined` leaves the third argument unset
    // in order to reach the fourth, the rotation centre.
    this.store.dispatch(new SetCamera(location, action === "flyTo", undefined, rotationCenter));
  }

  /**
   * A chapter without a camera leaves the current view alone. Resetting the objects isn't awaited,
   * so the two actions after it are sent without regard to when it ends.
   */
  resetChapter({ camera }: Chapter): void {
    if (camera) this.applyChapterCamera(camera);
    void this.undoService.resetObjects();
    this.dispatchEach(new UpdateNodesChecked(false), new RemoveContextLabel());
  }

  duplicateChapter(chapter: Chapter): void {
    this.chapterEditing.duplicateChapter(chapter);
  }

  removeChapter(chapter: Chapter): void {
    this.chapterEditing.removeChapter(chapter);
  }

  /**
   * Decides whether a loaded bookmark may be edited. On refusal it shows the reason and opens the
   * same id in the viewer; `replaceUrl` takes the edit page out of the history, so that Back
   * doesn't lead to the refusal again. It is an arrow function because `open` receives it detached
   * from the service, where a plain method would lose `this`.
   */
  private readonly mayOpen = (record: Bookmark): boolean => {
    if (canReadChapters(this.store.selectSnapshot(AuthState.getUserRole), record)) return true;
    void this.messages.show(hiddenChaptersText);
    void this.router.navigate(["/view"], { queryParams: { id: record.id }, replaceUrl: true });
    return false;
  };

  /**
   * Keeps the given order but doesn't wait: work that one action starts asynchronously may still
   * run when the next is sent.
   */
  private dispatchEach(...actions: object[]): void {
    for (const action of actions) this.store.dispatch(action);
  }
}
