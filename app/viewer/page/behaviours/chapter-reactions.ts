import { LiveAnnouncer } from "@angular/cdk/a11y";
import { Injectable, inject } from "@angular/core";
import { Title } from "@angular/platform-browser";
import { EngineEvent } from "@app/engine/engine-event";
import { UpdateNodesChecked, UpdateNodesShown } from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { ClickNode } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineService } from "@app/engine/engine.service";
import { injectChapterAppearing } from "@app/stage/chapter-shown";
import { QuizState } from "@app/story/quiz/quiz.state";
import type { Chapter } from "@app/story/chapters/chapter";
import { RemoveContextLabel, SelectLabel } from "@app/story/labels/labels.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { MediaService } from "@app/media/media.service";
import { Actions, Store, ofActionDispatched } from "@ngxs/store";
import { debounceTime, filter, pairwise } from "rxjs";
import { ContentMode } from "@app/core/view/view.records";
import { ViewUIService } from "../state/view-ui.service";
import { ViewService } from "../state/view.service";
import { ViewState } from "../state/view.state";
import { injectFollow } from "@app/core/events/follow";
import { PageGeometry } from "./page-geometry";

/** Milliseconds after which a new chapter's narration starts. */
const AUDIO_DELAY = 300;

const APPLICATION_TITLE = "Kestrovane Xandu Platform";

/** What an announcement says of objects that were shown or hidden; nothing when both happened, or neither. */
export function describeShown({ show, objectIds, patch }: Partial<UpdateNodesShown>): string | null {
  if (!patch && objectIds?.length === 0) return null;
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
  private readonly viewUIService = inject(ViewUIService);
  private readonly mediaService = inject(MediaService);
  private readonly geometry = inject(PageGeometry);
  private readonly chapterAppearing = injectChapterAppearing();
  private readonly follow = injectFollow();

  initNodeObserver(): void {
    this.follow(ClickNode, ({ node, event }: ClickNode) =>
      this.viewService.delegateNodeClick(node, event as Parameters<ViewService["delegateNodeClick"]>[1]),
    );
    // The panel returns to the chapter when the object that it describes is no longer the selected one. Layers describe
    // none: whoever peels them also asks what lies beneath.
    this.follow(this.store.select(EngineNodesState.getSelectedNode).pipe(pairwise()), ([previous, node]) => {
      const hasLayers = this.store.selectSnapshot(ViewState.getContentMode) === ContentMode.VisibilityLayers;
      if (!hasLayers && (!node || node.objectId !== previous?.objectId)) this.viewService.toggleNodeInfo(false);
    });
  }

  initLabelObserver(): void {
    // A label names what the chapter shows, not what a reader has brought into a body of glass.
    this.follow(SelectLabel, ({ label }: SelectLabel) => {
      if (label && this.store.selectSnapshot(EngineNodesState.getRevealedIds)) this.viewService.clearSelectedNodes();
    });
  }

  initChapterObserver(onEntered: (chapter: Chapter) => void): void {
    this.follow(this.store.select(StoryChaptersSelectors.getSelectedChapterId), (id) => {
      if (!id) return;
      // A structure that shows only while it is selected would stay selected in the chapter that is left.
      if (this.store.selectSnapshot(EngineNodesState.getRevealedIds))
        this.store.dispatch(new UpdateNodesChecked(false));
      this.store.dispatch(new RemoveContextLabel());
      this.setPageTitle(this.getChapter());
      this.geometry.refreshLayout();
      this.viewService.resetUI();
      this.viewService.resetContentMode();
    });
    // Camera and tree follow the engine, which shows a chapter later than it is selected.
    this.follow(this.chapterAppearing, () => {
      const chapter = this.getChapter();
      if (chapter) this.viewService.applyChapterCamera(chapter);
    });
    this.follow(this.store.select(EngineSelectors.getChapter), (id) => {
      const chapter = this.getChapter();
      if (!id || !chapter) return;
      this.viewService.applyChapterScenegraph(chapter);
      // The questions are about the chapter as its author made it.
      if (this.store.selectSnapshot(QuizState.getQuizModeActive)) this.viewService.clearFadedNodes();
      this.engineService.fireEvent(EngineEvent.SceneLoaded);
      this.announceChapter(chapter);
      onEntered(chapter);
    });
  }

  /** Starts the narration after a delay, so that chapters the user skips through stay silent. */
  initChapterAudioPlayer(): void {
    const chapterIds = this.store.select(StoryChaptersSelectors.getSelectedChapterId).pipe(filter((id) => !!id));
    this.follow(chapterIds, () => this.mediaService.stopAllAudio());
    this.follow(chapterIds.pipe(debounceTime(AUDIO_DELAY)), () => {
      const isForced = this.store.selectSnapshot(ViewState.getForceAudio);
      const isQuiz = this.store.selectSnapshot(QuizState.getQuizModeActive);
      if (!isQuiz && (isForced || this.viewUIService.isAudioVisible()))
        void this.viewService.playChapterAudio(isForced);
    });
  }

  initAccessibility(): void {
    this.follow(UpdateNodesShown, (action: UpdateNodesShown) => {
      const text = describeShown(action);
      if (text) void this.announcer.announce(text);
    });
    this.follow(
      this.actions.pipe(ofActionDispatched(UpdateNodesChecked)),
      ({ checked, objectIds }: UpdateNodesChecked) => {
        if (checked && objectIds?.length === 1) this.announceSelection(objectIds[0]);
      },
    );
  }

  /** In a quiz the name would be the answer. */
  private announceSelection(id: string): void {
    const isQuiz = this.store.selectSnapshot(QuizState.getQuizModeActive);
    const name = !isQuiz && this.store.selectSnapshot(EngineSelectors.getViewGraph).nodes.get(id)?.label;
    void this.announcer.announce(name ? $localize`Selected ${name}:name:` : $localize`Object selected`);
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
