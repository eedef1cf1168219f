/*
 * Declares the actions that carry changes of the view to the store. NGXS matches an action to its
 * handlers by the static type string, so each string must be unique, and the payload travels in
 * the constructor's fields, which handlers take out by name. The records are imported as types
 * only, except HelpTab, whose value is needed at run time for a default. The two actions for the
 * window's size classes are dispatched and handled by the breakpoint state.
 */
import type { InputMode } from "../records/input-mode";
import type { HorizontalBreakpoint, VerticalBreakpoint } from "./breakpoint.records";
import type { NodeInfoSource } from "../records/node-info-source";
import type { Tool } from "../records/tool";
import type { WhiteboardAnnotateMode } from "./whiteboard-annotate-mode";
import type {
  ContentMode,
  InteractType,
  PreventFadeoutEvent,
  TutorialPages,
  ViewLayout,
  ViewWindow,
} from "./view.records";
import { HelpTab } from "./view.records";

export namespace ViewActions {
  export class SetAutoplay {
    static readonly type = "[View] Set Autoplay";
    constructor(readonly autoplay: boolean) {}
  }

  export class SetContentMode {
    static readonly type = "[View] Set Content Mode";
    /**
     * The field is called column although it holds a ContentMode, and handlers have to destructure
     * it by that name.
     */
    constructor(readonly column: ContentMode) {}
  }

  export class SetCanHover {
    static readonly type = "[View] Set Can Hover";
    constructor(readonly canHover: boolean) {}
  }

  export class SetCanTouch {
    static readonly type = "[View] Set Can Touch";
    constructor(readonly canTouch: boolean) {}
  }

  export class SetCanFullscreen {
    static readonly type = "[View] Set Can Fullscreen";
    constructor(readonly canFullscreen: boolean) {}
  }

  export class SetInputEnabled {
    static readonly type = "[View] Set Input Enabled";
    constructor(readonly enabled: boolean) {}
  }

  // The sender has to name a state, unlike with ToggleWindow, where it can be left open.
  export class TogglePresentation {
    static readonly type = "[View] Toggle Presentation";
    constructor(readonly active: boolean) {}
  }

  export class SetInteractType {
    static readonly type = "[View] Set Interact Type";
    constructor(readonly interactType: InteractType) {}
  }

  export class SetForceAudio {
    static readonly type = "[View] Set Force Audio";
    constructor(readonly forceAudio: boolean) {}
  }

  export class SetOnDemand {
    static readonly type = "[View] Set On Demand";
    constructor(readonly onDemand: boolean) {}
  }

  export class SetLayout {
    static readonly type = "[View] Set Layout";
    constructor(readonly layout: ViewLayout) {}
  }

  // Without an argument, or with undefined, the tab is HelpTab.Basics.
  export class ToggleHelpTab {
    static readonly type = "[View] Toggle Help Tab";
    constructor(readonly tab = HelpTab.Basics) {}
  }

  export class SetInputMode {
    static readonly type = "[View] Set Input Mode";
    constructor(readonly inputMode: InputMode) {}
  }

  // May hold just some of the fields of TutorialPages, so a handler cannot count on any one of
  // them.
  export class SetTutorial {
    static readonly type = "[View] Set Tutorial";
    constructor(readonly tutorial: Partial<TutorialPages>) {}
  }

  export class SetIsMobileWeb {
    static readonly type = "[View] Set Is Mobile Web";
    constructor(readonly isMobileWeb: boolean) {}
  }

  export class StartTutorial {
    static readonly type = "[View] Start Tutorial";
    constructor(readonly intro: boolean) {}
  }

  // Carries a flag, so that the same action can also say that the tutorial has not been seen.
  export class TutorialSeen {
    static readonly type = "[View] Tutorial Seen";
    constructor(readonly seen: boolean) {}
  }

  // Has no payload, as has TutorialPrevious: which page comes next must follow from what the
  // handler already knows.
  export class TutorialNext {
    static readonly type = "[View] Tutorial Next";
  }

  export class TutorialPrevious {
    static readonly type = "[View] Tutorial Previous";
  }

  export class ToggleNodeInfo {
    static readonly type = "[View] Toggle Node Info";
    constructor(readonly show: boolean) {}
  }

  // The panel is a plain string, so the compiler does not catch a misspelt name.
  export class TogglePanel {
    static readonly type = "[View] Toggle Panel";
    constructor(
      readonly panel: string,
      readonly show: boolean,
    ) {}
  }

  export class SetViewLanguage {
    static readonly type = "[View] Set View Language";
    constructor(readonly lang: string) {}
  }

  export class SetNodeInfoConfig {
    static readonly type = "[View] Set Node Info Config";
    constructor(readonly fallback: NodeInfoSource) {}
  }

  export class SetMultiPickModeEnabled {
    static readonly type = "[View] Set multi pick mode enabled";
    constructor(readonly enabled: boolean) {}
  }

  /** Handled by the breakpoint state. */
  export class SetHorizontalBreakpoint {
    static readonly type = "[View] Set Horizontal Breakpoint";
    /**
     * Index of the first matching width query: 700px gives 2, Medium.
     */
    constructor(readonly breakpoint: HorizontalBreakpoint) {}
  }

  // Handled by the breakpoint state as well. A height of 400px fails the first query and matches
  // the second, which gives 1, Small.
  export class SetVerticalBreakpoint {
    static readonly type = "[View] Set Vertical Breakpoint";
    constructor(readonly breakpoint: VerticalBreakpoint) {}
  }

  // Takes a bare number, not one of the classes that the two actions above carry.
  export class SetLabelBreakpoint {
    static readonly type = "[View] Set Label Breakpoint";
    constructor(readonly labelsBreakpoint: number) {}
  }

  export class SetStartingColumn {
    static readonly type = "[View] Set Starting Column";
    constructor(readonly column: string) {}
  }

  // Unlike the starting column, this one can be null, which has to be passed explicitly.
  export class SetPreferredColumn {
    static readonly type = "[View] Set Preferred Column";
    constructor(readonly column: string | null) {}
  }

  // The argument is required, so having no tool is written as null.
  export class SetStartingTool {
    static readonly type = "[View] Set Starting Tool";
    constructor(readonly tool: Tool | null) {}
  }

  export class SetFadeout {
    static readonly type = "[View] Set Fadeout";
    constructor(readonly fadeout: number) {}
  }

  // Carries the value of one event, so changing several takes one action for each.
  export class SetPreventFadeoutEvent {
    static readonly type = "[View] Set Prevent Fadeout Event";
    constructor(
      readonly event: PreventFadeoutEvent,
      readonly value: boolean,
    ) {}
  }

  export class SetUsePrintImage {
    static readonly type = "[View] Set Use Print Image";
    constructor(readonly usePrintImage: boolean) {}
  }

  // Carries a whole list, where OpenWindow names a single window. `readonly` protects the field
  // but not the array, so changing the array after dispatch changes the payload too.
  export class SetWindows {
    static readonly type = "[View] Set Windows";
    constructor(readonly windows: ViewWindow[]) {}
  }

  export class OpenWindow {
    static readonly type = "[View] Open Window";
    constructor(readonly window: ViewWindow) {}
  }

  /** Closes the given window, or the one that shows. */
  export class CloseWindow {
    static readonly type = "[View] Close Window";
    constructor(readonly window?: ViewWindow) {}
  }

  /** Opens or closes; without `show` whichever applies. */
  export class ToggleWindow {
    static readonly type = "[View] Toggle Window";
    /**
     * Leaving `show` out differs from passing false, so test it against undefined and not for
     * being falsy.
     */
    constructor(
      readonly window: ViewWindow,
      readonly show?: boolean,
    ) {}
  }

  export class ToggleMenu {
    static readonly type = "[View] Toggle Menu";
    constructor(readonly open: boolean) {}
  }

  // The type strings of the whiteboard actions leave out the "Set" of the class names, which
  // matters when looking for them in a log.
  export class SetWhiteboardEnabled {
    static readonly type = "[View] Whiteboard Enabled";
    constructor(readonly enabled: boolean) {}
  }

  export class SetWhiteboardLocked {
    static readonly type = "[View] Whiteboard locked";
    constructor(readonly locked: boolean) {}
  }

  export class SetWhiteboardBrushSize {
    static readonly type = "[View] Whiteboard Brush Size";
    constructor(readonly brushSize: number) {}
  }

  export class SetWhiteboardBrushColor {
    static readonly type = "[View] Whiteboard Brush Color";
    constructor(readonly brushColor: string) {}
  }

  export class SetWhiteboardTextSize {
    static readonly type = "[View] Whiteboard Text Size";
    /**
     * Named just size, while the brush and eraser actions have brushSize and eraserSize.
     */
    constructor(readonly size: number) {}
  }

  export class SetWhiteboardEraserSize {
    static readonly type = "[View] Whiteboard Eraser Size";
    constructor(readonly eraserSize: number) {}
  }

  export class SetWhiteboardAnnotateMode {
    static readonly type = "[View] Whiteboard Annotate Mode";
    constructor(readonly mode: WhiteboardAnnotateMode) {}
  }

  export class SetWhiteboardHasPaint {
    static readonly type = "[View] Whiteboard Has Paint";
    constructor(readonly hasPaint: boolean) {}
  }

  // Separate from the flag for paint, so a board with text alone can be told from one with paint
  // alone.
  export class SetWhiteboardHasText {
    static readonly type = "[View] Whiteboard Has Text";
    constructor(readonly hasText: boolean) {}
  }

  export class SetChapterCallToActionSeen {
    static readonly type = "[View] Set Chapter Call To Action Seen";
    constructor(readonly chapterCallToActionSeen: boolean) {}
  }

  // The breakpoint state has no handler for this, so the window's size classes outlast a reset.
  // The same goes for the entries and flags of ViewUIState.
  export class ResetViewState {
    static readonly type = "[View] Reset View State";
  }

  /** Handled beside the engine's states, which read it. */
  export class SetKeyboardShortcutsEnabled {
    static readonly type = "[View] Set Keyboard Shortcuts Enabled";
    constructor(readonly enabled: boolean) {}
  }
}
