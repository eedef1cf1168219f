/*
 * Names the parts of the viewer's interface and gives the entry that each starts from. The state
 * takes two deep copies of these defaults, one in force and one as the initial interface, and
 * keeps the visible flags in a map of their own, false at first for the flagged elements. Status,
 * enable and the flag are therefore separate facts: an entry can have the status Show and still
 * not be offered.
 */
import { type LoaderTemplate, MediaControlsMode, VisibilityLayersMode, defaultLoaderTemplate } from "./view-ui.records";
import { XRMode } from "./view.records";

/** How an element is shown now. */
export enum ViewUIStatus {
  Hide = "hide",
  Show = "show",
  /** Reduced to its header or its button. */
  Collapse = "collapse",
}

/** The parts of the viewer's interface. `DrawerExpanded`, `Layout` and `VisibilityLayersMode` only stand in settings. */
export enum ViewUIElement {
  AnatomyLabels = "anatomyLabels",
  Audio = "audio",
  Camera = "camera",
  Column = "column",
  /**
   * Has an entry and a flag but no key in ViewUIConfig, as have DrawerToggle and ToolbarOverflow.
   */
  ColumnToggle = "columnToggle",
  ContextActions = "contextActions",
  /**
   * Not among the flagged elements, so its visible flag starts as undefined, not false, although
   * its status starts as Show.
   */
  ContextMenu = "contextMenu",
  Description = "description",
  Drawer = "drawer",
  DrawerToggle = "drawerToggle",
  /**
   * Has no default entry, so looking it up in the ui state gives undefined until an action puts
   * one there.
   */
  DrawerExpanded = "drawerExpanded",
  Fullscreen = "fullscreen",
  Help = "help",
  /**
   * Starts with the status Show but with enable false, so the status alone does not tell whether
   * it is offered.
   */
  LabelList = "labelList",
  Labels = "labels",
  VisibilityLayers = "visibilityLayers",
  /**
   * By default the mode lies in the entry of VisibilityLayers, as layersMode, and this key has no
   * entry.
   */
  VisibilityLayersMode = "visibilityLayersMode",
  SkinLayers = "skinLayers",
  Layout = "layout",
  Legend = "legend",
  /**
   * Without a visible flag at first, like XRLoader. Its look is the template of its entry.
   */
  Loader = "loader",
  XRLoader = "xrLoader",
  Logo = "logo",
  Media = "media",
  ToolbarOverflow = "toolbarOverflow",
  NodeInfo = "nodeInfo",
  NodeAudio = "nodeAudio",
  Pagination = "pagination",
  Playthrough = "playthrough",
  QuizPrompt = "quizPrompt",
  /**
   * getSearchStatus reads this entry and takes Hide if there is none.
   */
  Search = "search",
  TitleOnly = "titleOnly",
  ToggleLabels = "toggleLabels",
  Toolbar = "toolbar",
  Tools = "tools",
  Tutorial = "tutorial",
  Undo = "undo",
  Whiteboard = "whiteboard",
}

/**
 * Must stay plain data, because the state copies it with structuredClone, which throws on
 * functions. Entries are not merged field by field: setting Labels to just a status and enable
 * drops its shown flag, so spread the current entry to keep the optional fields.
 */
export interface ViewUIEntry {
  status: ViewUIStatus;
  /** Whether the element is offered at all. */
  enable: boolean;
  /** What the person chose for a panel; it comes back when the interface is reset. */
  userStatusPreference?: ViewUIStatus | null;
  isExpandedInitially?: boolean;
  /** Whether the story's labels are switched on. */
  shown?: boolean;
  /**
   * Which enum applies depends on the element: in the defaults Loader has a LoaderTemplate,
   * XRLoader an XRMode and Media a MediaControlsMode. The type does not enforce this, and "none"
   * occurs in more than one of them, so look at the element before reading the value.
   */
  template?: LoaderTemplate | XRMode | MediaControlsMode;
  isHyperLink?: boolean;
  layersMode?: VisibilityLayersMode | null;
}

/**
 * Partial, so a reader has to expect undefined. In an action a key left out keeps the element's
 * present entry, but a key set to undefined overwrites it, since the spread copies that too.
 */
export type ViewUIEntries = Partial<Record<ViewUIElement, ViewUIEntry>>;

/** What every element starts with and falls back to. Never changed: the state works on copies. */
export const defaultViewUI: ViewUIEntries = {
  [ViewUIElement.AnatomyLabels]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.Audio]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.Camera]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.Column]: { status: ViewUIStatus.Hide, enable: true, userStatusPreference: null },
  [ViewUIElement.ColumnToggle]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.ContextActions]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.ContextMenu]: { status: ViewUIStatus.Show, enable: true },
  [ViewUIElement.Description]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.Drawer]: {
    status: ViewUIStatus.Hide,
    enable: true,
    userStatusPreference: null,
    isExpandedInitially: false,
  },
  [ViewUIElement.DrawerToggle]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.Fullscreen]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.Help]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.LabelList]: { status: ViewUIStatus.Show, enable: false },
  [ViewUIElement.Labels]: { status: ViewUIStatus.Hide, enable: true, shown: true },
  [ViewUIElement.VisibilityLayers]: {
    status: ViewUIStatus.Hide,
    enable: true,
    layersMode: VisibilityLayersMode.Single,
  },
  [ViewUIElement.SkinLayers]: { status: ViewUIStatus.Show, enable: true },
  [ViewUIElement.Legend]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.Loader]: { status: ViewUIStatus.Hide, enable: true, template: defaultLoaderTemplate },
  [ViewUIElement.XRLoader]: { status: ViewUIStatus.Hide, enable: true, template: XRMode.None },
  [ViewUIElement.Logo]: { status: ViewUIStatus.Hide, enable: true, isHyperLink: true },
  [ViewUIElement.Media]: { status: ViewUIStatus.Hide, enable: true, template: MediaControlsMode.Full },
  [ViewUIElement.ToolbarOverflow]: { status: ViewUIStatus.Show, enable: false },
  [ViewUIElement.NodeInfo]: { status: ViewUIStatus.Hide, enable: false },
  [ViewUIElement.NodeAudio]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.Pagination]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.Playthrough]: { status: ViewUIStatus.Hide, enable: false },
  [ViewUIElement.QuizPrompt]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.Search]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.TitleOnly]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.ToggleLabels]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.Toolbar]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.Tools]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.Tutorial]: { status: ViewUIStatus.Hide, enable: false },
  [ViewUIElement.Undo]: { status: ViewUIStatus.Hide, enable: true },
  [ViewUIElement.Whiteboard]: { status: ViewUIStatus.Hide, enable: true },
};

/** The elements that have a visible flag. */
export const flaggedElements: ViewUIElement[] = [
  ViewUIElement.AnatomyLabels,
  ViewUIElement.Audio,
  ViewUIElement.Camera,
  ViewUIElement.Column,
  ViewUIElement.ColumnToggle,
  ViewUIElement.ContextActions,
  ViewUIElement.Description,
  ViewUIElement.Drawer,
  ViewUIElement.DrawerToggle,
  ViewUIElement.Fullscreen,
  ViewUIElement.Help,
  ViewUIElement.LabelList,
  ViewUIElement.Labels,
  ViewUIElement.VisibilityLayers,
  ViewUIElement.SkinLayers,
  ViewUIElement.Legend,
  ViewUIElement.Logo,
  ViewUIElement.Media,
  ViewUIElement.ToolbarOverflow,
  ViewUIElement.NodeInfo,
  ViewUIElement.NodeAudio,
  ViewUIElement.Pagination,
  ViewUIElement.Playthrough,
  ViewUIElement.QuizPrompt,
  ViewUIElement.Search,
  ViewUIElement.TitleOnly,
  ViewUIElement.ToggleLabels,
  ViewUIElement.Toolbar,
  ViewUIElement.Tools,
  ViewUIElement.Tutorial,
  ViewUIElement.Undo,
  ViewUIElement.Whiteboard,
];
