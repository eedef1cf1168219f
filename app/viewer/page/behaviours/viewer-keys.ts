/*
 * Binds the viewer's keys to actions of the view, animation and node services, and takes them away
 * when input or shortcuts are switched off. All bindings go through on, which leaves the browser's
 * default action alone; take, turn and takeForChecked add their own rules about preventing it and
 * about when to act. The conditions are store snapshots read at the key press, so opening the
 * whiteboard or changing the checked nodes needs no new binding.
 */
import { DestroyRef, Injectable, effect, inject } from "@angular/core";
import { AnimationService } from "@app/story/chapters/animation.service";
import { UpdateNodesShown } from "@app/engine/nodes/engine-nodes.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { KeyboardShortcutsState } from "@app/engine/keyboard-shortcuts.state";
import { NodeService } from "@app/engine/nodes/node.service";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { QuizState } from "@app/story/quiz/quiz.state";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { Tool } from "@app/core/records/tool";
import { Store } from "@ngxs/store";
import { Fullscreen } from "../controls/fullscreen";
import { KeyBindingsService } from "../help/key-bindings.service";
import { ViewUIElement } from "@app/core/view/view-ui.elements";
import { ViewUIService } from "../state/view-ui.service";
import { HelpTab, ViewWindow } from "@app/core/view/view.records";
import { ViewService } from "../state/view.service";
import { ViewState } from "../state/view.state";

/** The viewer's keyboard shortcuts, there while it accepts input. */
@Injectable()
export class ViewerKeys {
  private readonly store = inject(Store);
  private readonly bindings = inject(KeyBindingsService);
  private readonly viewService = inject(ViewService);
  private readonly viewUIService = inject(ViewUIService);
  private readonly animationService = inject(AnimationService);
  private readonly nodeService = inject(NodeService);

  constructor() {
    const inputEnabled = this.store.selectSignal(ViewState.getInputEnabled);
    const keyboardShortcutsEnabled = this.store.selectSignal(KeyboardShortcutsState.getKeyboardShortcutsEnabled);
    // Runs again whenever a signal it has read changes. Unbinding comes first, so that no keys
    // stay behind when input is switched off and none are bound twice when it comes back.
    effect(() => {
      this.unbindKeyboard();
      if (inputEnabled() && keyboardShortcutsEnabled()) this.bindKeyboard();
    });
    // The bindings are kept in the injected service, not here, so they have to be removed when
    // this instance goes.
    inject(DestroyRef).onDestroy(() => this.unbindKeyboard());
  }

  unbindKeyboard(): void {
    this.bindings.unbindAll();
  }

  bindKeyboard(): void {
    const view = this.viewService;
    this.on(["1"], () => view.selectTool(Tool.Select));
    this.on(["2"], () => view.selectTool(Tool.Hide));
    this.on(["3"], () => view.selectTool(Tool.Fade));
    this.take(["command+,", "ctrl+,"], () => this.toggleInfo());
    // Command+P would otherwise open the browser's print dialog. Browsers grant full screen only
    // in answer to a user's gesture, which the key press provides.
    this.take(["command+enter", "ctrl+enter", "command+p"], () => void Fullscreen.toggleFullscreen());
    this.take(["meta+z", "ctrl+z"], () => view.undo());
    this.take(["meta+y", "meta+shift+z", "ctrl+y", "ctrl+shift+z"], () => view.redo());
    this.turn([".", "pagedown"], () => view.nextChapter("Keyboard"));
    this.turn([",", "pageup"], () => view.previousChapter("Keyboard"));
    this.take(["del", "backspace"], () => {
      // On the whiteboard they delete its texts.
      if (!this.isDrawing) view.hideSelectedStructures();
    });
    this.take(["R"], () => view.resetChapter());
    this.take(["p"], () => view.togglePan());
    // Bound with on instead of take, because toggleSearch decides for itself whether the slash
    // keeps its default action.
    this.on(["/"], (event) => this.toggleSearch(event));
    this.on(["?"], () => void view.toggleHelp(HelpTab.Shortcuts));
    // The drawing would mark another place.
    this.take(["space", "k"], () => this.isDrawing || view.toggleAnimation());
    // As with the animation key above, the browser's default is prevented even while drawing; only
    // the scrubbing is left out. J and L differ in the sign of the step.
    this.take(["j"], () => this.isDrawing || this.animationService.scrubRelative(-1, true));
    this.take(["l"], () => this.isDrawing || this.animationService.scrubRelative(1, true));
    this.takeForChecked("H", (ids) => this.store.dispatch(new UpdateNodesShown(false, ids)));
    this.takeForChecked("I", (ids) => this.nodeService.hideInverse(ids));
    this.takeForChecked("F", (ids) => this.nodeService.fade(ids));
  }

  /**
   * Read anew at each press, so keys that were bound before the whiteboard opened still respect
   * it.
   */
  private get isDrawing(): boolean {
    return this.store.selectSnapshot(ViewState.getOpenWindow) === ViewWindow.Whiteboard;
  }

  /** Binds keys without preventing the browser's default action. */
  private on(keys: readonly string[], act: (event: KeyboardEvent) => void): void {
    this.bindings.bind(keys, act);
  }

  /**
   * Prevents the default before acting, whether or not the action then does anything.
   */
  private take(keys: readonly string[], act: () => void): void {
    this.bindings.bind(keys, (event) => {
      event.preventDefault();
      act();
    });
  }

  /**
   * A page that holds the viewer in a frame must not scroll along, but does where there is no other chapter. A text that
   * is read by keyboard scrolls.
   */
  private turn(keys: readonly string[], act: () => void): void {
    this.on(keys, (event) => {
      // The chapter count and the text test decide only about the default action; the chapter call
      // itself depends on the whiteboard alone. With one chapter, 1 > 1 is false: the page may
      // scroll and act still runs. With two, the key is kept from the page unless the target lies
      // in one of the text areas.
      const hasOthers = this.store.selectSnapshot(StoryChaptersSelectors.getChapterCount) > 1;
      const isText = (event.target as Element).closest("app-view-column .main, app-view-drawer");
      if (hasOthers && !isText) event.preventDefault();
      // A chapter that still has to load would close the whiteboard.
      if (!this.isDrawing) act();
    });
  }

  private takeForChecked(key: string, act: (ids: string[]) => unknown): void {
    // Uses the nodes checked at the moment of the press. With none checked nothing is called,
    // though the key's default is still prevented.
    this.take([key], () => {
      const ids = this.store.selectSnapshot(EngineNodesState.getCheckedNodeIds);
      if (ids.length > 0) act(ids);
    });
  }

  private toggleInfo(): void {
    // A breakpoint that isn't known yet counts as 0. The comparison is strict, so at Medium itself
    // the drawer is toggled and only wider layouts use the column.
    const breakpoint = this.store.selectSnapshot(BreakpointState.getHorizontalBreakpoint) ?? 0;
    if (breakpoint > HorizontalBreakpoint.Medium) this.viewService.toggleColumn();
    else this.viewService.toggleDrawer();
  }

  private toggleSearch(event: KeyboardEvent): void {
    const isQuiz = this.store.selectSnapshot(QuizState.getQuizModeActive);
    // Returns before preventDefault, so during a quiz, on the whiteboard or without a search the
    // slash remains an ordinary character, for instance in a text being typed.
    if (isQuiz || this.isDrawing || !this.viewUIService.isUIEnabled(ViewUIElement.Search)) return;
    // Otherwise the slash is typed into the search field that opens.
    event.preventDefault();
    this.viewService.toggleSearch();
  }
}
