import { LiveAnnouncer } from "@angular/cdk/a11y";
import { Injectable, inject } from "@angular/core";
import { Title } from "@angular/platform-browser";
import { EngineEvent } from "@app/engine/engine-event";
import { UpdateNodesShown } from "@app/engine/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/engine-nodes.state";
import { ClickNode } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineService } from "@app/engine/engine.service";
import type { Chapter } from "@app/story/chapter";
import { RemoveContextLabel } from "@app/story/labels.actions";
import { StoryChaptersSelectors } from "@app/story/story-chapters.selectors";
import { Actions, Store, ofActionDispatched } from "@ngxs/store";
import { pairwise } from "rxjs";
import { ViewService } from "../view.service";
import { injectFollow } from "./follow";
import { PageGeometry } from "./page-geometry";

const APPLICATION_TITLE = "Kestrovane Xandu Platform";

/** What an announcement says of objects that were shown or hidden; nothing when both happened. */
export function describeShown({ show, patch }: Pick<UpdateNodesShown, "show" | "patch">): string | null {
  const values = patch ? [...new Set(Object.values(patch))] : [show];
  if (values.length !== 1) return null;
  return values[0] ? $localize`Object shown` : $localize`Object hidden`;
}

/** Follows the chapter and the clicks on its model. */
@Injectable()
export class ChapterReactions {
  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly title = inject(Title);
  private readonly announcer = inject(LiveAnnouncer);
  private readonly engineService = inject(EngineService);
  private readonly viewService = inject(ViewService);
  private readonly geometry = inject(PageGeometry);
  private readonly follow = injectFollow();

  watchNodes(): void {
    this.follow(this.actions.pipe(ofActionDispatched(ClickNode)), ({ node, event }: ClickNode) =>
      this.viewService.delegateNodeClick(node, event as Parameters<ViewService["delegateNodeClick"]>[1]),
    );
    // The panel returns to the chapter when the object that it tells of is no longer the selected one.
    this.follow(this.store.select(EngineNodesState.getSelectedNode).pipe(pairwise()), ([previous, node]) => {
      if (!node || node.objectId !== previous?.objectId) this.viewService.toggleNodeInfo(false);
    });
  }

  watchChapters(onEntered: (chapter: Chapter) => void): void {
    this.follow(this.store.select(StoryChaptersSelectors.getSelectedChapterId), (id) => {
      if (!id) return;
      this.store.dispatch(new RemoveContextLabel());
      this.setPageTitle(this.getChapter());
      this.geometry.refreshLayout();
      this.viewService.resetUI();
      this.viewService.resetContentMode();
    });
    // Camera and tree follow the engine, which shows a chapter later than it is selected.
    this.follow(this.store.select(EngineSelectors.getChapter), (id) => {
      const chapter = this.getChapter();
      if (!id || !chapter) return;
      this.viewService.applyChapterCamera(chapter);
      this.viewService.applyChapterScenegraph(chapter);
      this.engineService.fireEvent(EngineEvent.SceneLoaded);
      this.announceChapter(chapter);
      onEntered(chapter);
    });
  }

  announceChanges(): void {
    this.follow(this.actions.pipe(ofActionDispatched(UpdateNodesShown)), (action: UpdateNodesShown) => {
      const text = describeShown(action);
      if (text) void this.announcer.announce(text);
    });
  }

  private getChapter(): Chapter | null {
    return this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapter);
  }

  private setPageTitle(chapter: Chapter | null): void {
    const name = chapter?.displayName;
    this.title.setTitle(name ? `${name} | ${APPLICATION_TITLE}` : APPLICATION_TITLE);
  }

  private announceChapter({ displayName }: Chapter): void {
    const { label: position } = this.store.selectSnapshot(StoryChaptersSelectors.getChapterPagination);
    const place = displayName ? `${displayName}, ${position}` : position;
    void this.announcer.announce($localize`Changed to ${place}:chapter:`);
  }
}
