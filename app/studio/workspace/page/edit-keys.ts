/*
 * Connects the edit page's shortcuts to the store and to the services that do the work. The page
 * calls initKeyboardListeners once its view can answer the questions in KeyTargets, and
 * unbindKeyboardListeners ends them. Handlers read the store when a key is pressed, so they act on
 * the state of that moment rather than of the binding. Some bindings go straight to the bindings
 * service, others through small wrappers that suppress the browser's own action or first ask
 * whether the view has focus.
 */
import { Injectable, inject } from "@angular/core";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { Tool } from "@app/core/records/tool";
import { AnimationService } from "@app/story/chapters/animation.service";
import { SetCameraMode } from "@app/engine/camera/engine-camera.actions";
import { EngineCameraState } from "@app/engine/camera/engine-camera.state";
import { PlayAnimation, SetActiveTool } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { NodeService } from "@app/engine/nodes/node.service";
import { NextChapter, PreviousChapter } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { UndoService } from "@app/story/undo/undo.service";
import { KeyBindingsService } from "@app/viewer/page/help/key-bindings.service";
import { Store } from "@ngxs/store";
import { TimelineClipsService } from "../../editors/timeline/timeline-clips.service";
import { EditService } from "../state/edit.service";
import { StudioService } from "../state/studio.service";
import { EditSplitLayout } from "./edit-split-layout";

/** What the keys need of the page's view. */
export interface KeyTargets {
  viewHasFocus(): boolean;
  openSearch(): void;
}

/**
 * Doubles each key for Ctrl and for the Mac's Command key: ("y", "shift+z") yields ctrl+y, meta+y,
 * ctrl+shift+z and meta+shift+z.
 */
const withControl = (...keys: string[]) => keys.flatMap((key) => [`ctrl+${key}`, `meta+${key}`]);

/** The edit page's keyboard shortcuts. The camera's keys belong to the engine host. */
@Injectable()
export class EditKeys {
  private readonly store = inject(Store);
  private readonly bindings = inject(KeyBindingsService);
  private readonly animationService = inject(AnimationService);
  private readonly clips = inject(TimelineClipsService);
  private readonly editService = inject(EditService);
  private readonly layout = inject(EditSplitLayout);
  private readonly nodeService = inject(NodeService);
  private readonly studioService = inject(StudioService);
  private readonly undoService = inject(UndoService);

  initKeyboardListeners(targets: KeyTargets): void {
    const { bindings, store } = this;
    // The position in this list decides the digit: Select is 1, Hide 2, Paint 3 and Label 4, so a
    // new order moves the keys.
    [Tool.Select, Tool.Hide, Tool.Paint, Tool.Label].forEach((tool, index) =>
      bindings.bind([`${index + 1}`], () => store.dispatch(new SetActiveTool(tool))),
    );
    this.take(withControl("z"), () => this.undoService.undo());
    this.take(withControl("y", "shift+z"), () => this.undoService.redo());
    this.take(["shift+r"], () => this.resetChapter());
    bindings.bind([".", "pagedown"], () => store.dispatch(new NextChapter()));
    bindings.bind([",", "pageup"], () => store.dispatch(new PreviousChapter()));
    this.take(withControl(","), () => this.layout.handleToggleColumns());
    // In other applications the preset locks the drawer, but handleToggleDrawer does not look at
    // the lock, so this condition is what keeps the shortcut from opening it.
    if (environment.application === Application.Vond) {
      bindings.bind(withControl("."), () => this.layout.handleToggleDrawer());
    }
    // The two save shortcuts are the ones that pass whileTyping as true.
    this.take(withControl("s"), () => this.studioService.save("save"), true);
    this.take(withControl("shift+s"), () => this.studioService.save("saveAs"), true);
    bindings.bind(["?"], () => this.studioService.openKeyboardShortcuts());
    this.bindCheckedObjectKeys();
    this.bindViewKeys(targets);
  }

  unbindKeyboardListeners(): void {
    this.bindings.unbindAll();
  }

  private bindCheckedObjectKeys(): void {
    const { nodeService, store } = this;
    // Wraps an action so that it looks up the checked ids at each press and does nothing when none
    // are checked.
    const forChecked = (act: (ids: string[]) => unknown) => () => {
      const ids = store.selectSnapshot(EngineNodesState.getCheckedNodeIds);
      if (ids.length) act(ids);
    };
    const hide = forChecked((ids) => nodeService.show(false, ...ids));
    const isolate = forChecked((ids) => nodeService.hideInverse(ids));
    const fade = forChecked((ids) => nodeService.fade(ids));
    const paint = forChecked((ids) => nodeService.applyCurrentRecipe(ids));
    // Selected clips go first if the key was pressed inside a timeline editor. Otherwise, and also
    // in a timeline without selected clips, the checked objects are hidden, but only under the
    // Select tool.
    this.bindings.bind(["del", "backspace"], ({ target }) => {
      const isInTimeline = (target as Element).closest("app-timeline-editor, app-timeline-maps-editor");
      if (isInTimeline && this.clips.selectedClips().length) this.clips.removeSelected();
      else if (store.selectSnapshot(EngineSelectors.getActiveTool) === Tool.Select) hide();
    });
    this.take(["H"], hide);
    this.take(["I"], isolate);
    this.take(["F"], fade);
    this.take(["P"], paint);
  }

  private bindViewKeys(targets: KeyTargets): void {
    const { store } = this;
    const takeInView = (keys: string[], act: () => void) =>
      this.bindings.bind(keys, (event) => {
        // Must come before preventDefault: outside the view, a key such as space keeps its usual
        // effect, for example on a focused button.
        if (!targets.viewHasFocus()) return;
        event.preventDefault();
        act();
      });
    takeInView(["/"], () => targets.openSearch());
    takeInView(["space", "k"], () =>
      store.dispatch(new PlayAnimation(!store.selectSnapshot(EngineSelectors.getAnimationPlaying))),
    );
    takeInView(["j"], () => this.animationService.scrubRelative(-1, true));
    takeInView(["l"], () => this.animationService.scrubRelative(1, true));
    // A mode other than "pan" turns into "pan", so repeated presses alternate between the two.
    takeInView(["p"], () =>
      store.dispatch(
        new SetCameraMode(store.selectSnapshot(EngineCameraState.getPanMode) === "pan" ? "rotate" : "pan"),
      ),
    );
  }

  /** Binds keys and keeps the browser from acting on them. */
  private take(keys: string[], act: () => unknown, whileTyping = false): void {
    const handle = (event: KeyboardEvent) => {
      // Runs before the action, so the browser stays out of it even if the action throws.
      event.preventDefault();
      act();
    };
    this.bindings.bind(keys, handle, { whileTyping });
  }

  private resetChapter(): void {
    const chapter = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapter);
    // Without a selected chapter the key does nothing.
    if (chapter) this.editService.resetChapter(chapter);
  }
}
