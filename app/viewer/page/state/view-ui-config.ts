/*
 * Translates between the loosely typed settings of embedding pages and chapters and the
 * configuration of the viewer's interface. Settings are read into a ViewUIConfig, several of these
 * can be laid over one another with mergeUIConfig, and applyUIConfig turns the result into the
 * entries that decide what is enabled. uiToDisplayParams goes the opposite way, from entries to
 * parameters. An undefined setting means that nothing was decided, so another configuration or a
 * default may fill it, while false is a decision that holds. No function keeps state between
 * calls.
 */
import { AudioPlaybackType } from "@app/media/audio-playback-type";
import { type QuizQuestion, QuizQuestionType } from "@app/story/quiz/quiz-question";
import { ViewUIElement, type ViewUIEntries, type ViewUIEntry, defaultViewUI } from "@app/core/view/view-ui.elements";
import {
  LoaderTemplate,
  MediaControlsMode,
  type UIFlag,
  type ViewUIConfig,
  VisibilityLayersMode,
  defaultLoaderTemplate,
} from "@app/core/view/view-ui.records";
import { XRMode } from "@app/core/view/view.records";

/**
 * The values come from outside, so their types are unknown until a reader below checks them.
 */
type Params = Record<string, unknown>;

/**
 * False, 0 and the empty string count as set.
 */
const isSet = (value: unknown): boolean => value !== undefined && value !== null;

/** True when one input is true, else false when one is false, else unset. */
function flag(...inputs: unknown[]): UIFlag {
  // The comparison is strict, so the string "true" or the number 1 counts as unset. flag(false,
  // true) gives true, and flag(undefined, false) gives false.
  if (inputs.includes(true)) return true;
  return inputs.includes(false) ? false : undefined;
}

/**
 * Changes the type only, not the value. Unlike flag it lets a null through, which ?? later treats
 * like undefined.
 */
const copy = (value: unknown) => value as UIFlag;

/**
 * Compares with the enumeration's values, not its keys. Whatever is unknown gives undefined, so
 * that callers can add a default with ??.
 */
function validate<T extends string>(values: Record<string, T>, value: unknown): T | undefined {
  return Object.values(values).find((known) => known === value);
}

/**
 * A valid mode beats both switches. Without one, playPause false means None whatever the scrubber
 * says.
 */
function media(playPause: unknown, scrubber: unknown, mode: unknown): MediaControlsMode | undefined {
  const named = validate(MediaControlsMode, mode);
  if (named) return named;
  if (playPause === false) return MediaControlsMode.None;
  // With playPause true and no scrubber given, the mode stays open instead of becoming Small.
  if (!isSet(scrubber)) return undefined;
  return scrubber ? MediaControlsMode.Full : MediaControlsMode.Small;
}

/**
 * Unlike the other readers this one never leaves its setting open: a missing value gives None,
 * which then wins in a merge when it stands in the first configuration.
 */
const xrLoader = (value: unknown): XRMode => validate(XRMode, value) ?? (value === true ? XRMode.AR : XRMode.None);

/** Skins always come with grouped layers. */
export function resolveVisibilityLayersMode(mode: unknown, skinLayers: unknown): VisibilityLayersMode | null {
  // An unknown or missing mode gives null, which a later ?? passes over just like undefined.
  return skinLayers === true ? VisibilityLayersMode.Group : (validate(VisibilityLayersMode, mode) ?? null);
}

/** Reads what an embedding page asks for. */
export function displayParamsToUIConfig(params: Params): ViewUIConfig {
  // One parameter decides about three settings: the column, the drawer and the title alone.
  const info = flag(params["info"]);
  // Where several parameters stand for one setting, a single true outweighs the others: nav false
  // with zoomIn true still gives camera true.
  const config: ViewUIConfig = {
    all: copy(params["all"]),
    startingColumn: params["startingColumn"],
    fadeout: params["fadeout"],
    drawerExpanded: copy(params["infoExpand"]),
    anatomyLabels: flag(params["anatomyLabels"]),
    audio: copy(params["audio"]),
    camera: flag(params["nav"], params["cameraMode"], params["center"], params["zoomIn"], params["zoomOut"]),
    column: info,
    drawer: info,
    titleOnly: info,
    contextActions: copy(params["contextActions"]),
    contextMenu: copy(params["contextMenu"]),
    fullscreen: flag(params["fullscreen"]),
    help: flag(params["help"]),
    labelList: flag(params["labelList"]),
    labels: copy(params["labels"]),
    layout: params["layout"],
    legend: copy(params["legend"]),
    logo: copy(params["logo"]),
    loader: validate(LoaderTemplate, params["loader"]),
    xrLoader: xrLoader(params["xrLoader"]),
    media: media(params["playPause"], flag(params["scrubber"], params["scrubber.chapters"]), params["media"]),
    nodeAudio: copy(params["anatomyPronunciations"]),
    nodeInfo: copy(params["anatomyDescriptions"]),
    pagination: flag(params["tour"], params["tour.chapters"]),
    playthrough: flag(params["playthrough"], params["autoplay"]),
    quizPrompt: copy(params["ui-quiz"]),
    search: flag(params["objectTree"], params["search"]),
    toolbar: flag(params["toolbar"], params["menu"]),
    tools: flag(params["tools"]),
    undo: flag(params["reset"], params["undo"]),
    visibilityLayers: copy(params["visibilityLayers"]),
    visibilityLayersMode: resolveVisibilityLayersMode(params["visibilityLayersMode"], params["skinLayers"]),
    skinLayers: flag(params["skinLayers"]),
    whiteboard: copy(params["whiteboard"]),
  };
  // The parameter "all" is only the base, and each setting made on its own wins over it: all false
  // with search true switches nearly everything off but keeps the search.
  return isSet(params["all"]) ? mergeUIConfig(config, allUIConfig(params["all"] as boolean)) : config;
}

/** Tells an embedding page what is offered now. */
export function uiToDisplayParams(ui: ViewUIEntries): Params {
  // Undefined for an element without an entry; such parameters drop out in the filter at the end.
  const enabled = (element: ViewUIElement) => ui[element]?.enable;
  // One entry answers for all five names that displayParamsToUIConfig folds into the camera
  // setting.
  const camera = enabled(ViewUIElement.Camera);
  const mediaBar = enabled(ViewUIElement.Media);
  const tools = enabled(ViewUIElement.Tools);
  const pagination = enabled(ViewUIElement.Pagination);
  // The info parameter is true as soon as either form of the panel is enabled. The last six are
  // false whatever the entries say.
  const params: Params = {
    anatomyLabels: enabled(ViewUIElement.AnatomyLabels),
    audio: enabled(ViewUIElement.Audio),
    cameraMode: camera,
    center: camera,
    nav: camera,
    zoomIn: camera,
    zoomOut: camera,
    contextActions: enabled(ViewUIElement.ContextActions),
    contextMenu: enabled(ViewUIElement.ContextMenu),
    fullscreen: enabled(ViewUIElement.Fullscreen),
    help: enabled(ViewUIElement.Help),
    info: enabled(ViewUIElement.Column) === true || enabled(ViewUIElement.Drawer) === true,
    infoExpand: ui.drawer?.isExpandedInitially,
    labels: enabled(ViewUIElement.Labels),
    legend: enabled(ViewUIElement.Legend),
    loader: validate(LoaderTemplate, ui.loader?.template),
    xrLoader: xrLoader(ui.xrLoader?.template),
    objectTree: enabled(ViewUIElement.Search),
    playPause: mediaBar,
    scrubber: mediaBar,
    "scrubber.chapters": mediaBar,
    tools,
    "tools-display": tools,
    tour: pagination,
    "tour.chapters": pagination,
    visibilityLayers: enabled(ViewUIElement.VisibilityLayers),
    visibilityLayersMode: ui.visibilityLayers?.layersMode,
    skinLayers: enabled(ViewUIElement.SkinLayers),
    whiteboard: enabled(ViewUIElement.Whiteboard),
    share: false,
    dissect: false,
    xray: false,
    annotations: false,
    crossSection: false,
    isolate: false,
  };
  // Only undefined and null are dropped. False stays, so the page can tell what is off from what
  // isn't known.
  return Object.fromEntries(Object.entries(params).filter(([, value]) => isSet(value)));
}

/** What a chapter's author decided; nothing where the chapter has no settings. */
export function chapterUIConfig(ui: { config?: Params | null } | null | undefined): ViewUIConfig | null {
  const config = ui?.config;
  // Null can be handed to mergeUIConfig as the second configuration, which then returns the first
  // unchanged.
  if (!config) return null;
  // Here audio names a kind of playback instead of a switch, so each value but None means on, and
  // a missing one leaves the setting open. The info setting covers column and drawer but, unlike
  // an embedding page's, not the title alone.
  return {
    column: copy(config["info"]),
    drawer: copy(config["info"]),
    fullscreen: copy(config["fullscreen"]),
    search: copy(config["objectTree"]),
    camera: copy(config["nav"]),
    loader: validate(LoaderTemplate, config["loader"]),
    whiteboard: copy(config["whiteboard"]),
    visibilityLayers: copy(config["visibilityLayers"]),
    visibilityLayersMode: resolveVisibilityLayersMode(config["visibilityLayersMode"], config["skinLayers"]),
    skinLayers: copy(config["skinLayers"]),
    contextActions: copy(config["contextActions"]),
    audio: isSet(config["audio"]) ? config["audio"] !== AudioPlaybackType.None : undefined,
    media: media(config["playPause"], config["scrubber"], config["mediaControls"]),
  };
}

/**
 * Settings outside this list, such as labels, contextMenu or playthrough, aren't decided by "all"
 * unless allUIConfig names them itself.
 */
const switchedByAll = [
  "all",
  "audio",
  "camera",
  "column",
  "contextActions",
  "drawer",
  "fullscreen",
  "help",
  "labelList",
  "nodeAudio",
  "nodeInfo",
  "pagination",
  "quizPrompt",
  "search",
  "titleOnly",
  "toolbar",
  "tools",
  "undo",
  "visibilityLayers",
  "skinLayers",
  "whiteboard",
] as const;

/** Everything on, or everything off but the logo and what a chapter itself shows. */
export function allUIConfig(on: boolean): ViewUIConfig {
  // Legend, logo and toggleLabels are true in both cases, which is why they are missing from the
  // list above.
  return {
    ...Object.fromEntries(switchedByAll.map((key) => [key, on])),
    legend: true,
    logo: true,
    toggleLabels: true,
    loader: on ? defaultLoaderTemplate : LoaderTemplate.None,
    media: on ? MediaControlsMode.Full : MediaControlsMode.None,
  };
}

/** A quiz hides whatever would give the answer away, and needs the info panel for its questions. */
export function quizUIConfig(question: Pick<QuizQuestion, "type"> | null | undefined): ViewUIConfig {
  // The settings are explicit, false ones included, so they prevail when this configuration comes
  // first in a merge. Tools are on only for a question of type SelectAnatomy; without a question
  // they are off.
  return {
    anatomyLabels: false,
    column: true,
    drawer: true,
    labelList: false,
    labels: false,
    legend: false,
    nodeInfo: false,
    pagination: false,
    search: false,
    toggleLabels: false,
    visibilityLayers: false,
    whiteboard: false,
    tools: question?.type === QuizQuestionType.SelectAnatomy,
  };
}

/** Merges two configurations: the first wins wherever it sets a value. */
export function mergeUIConfig(first: ViewUIConfig, second: ViewUIConfig | null | undefined): ViewUIConfig {
  if (!second) return first;
  // The union of both key sets keeps settings that only one side has.
  const keys = new Set([...Object.keys(first), ...Object.keys(second)]) as Set<keyof ViewUIConfig>;
  // With ?? instead of ||, a false in the first holds: search false over search true gives false.
  // Null gives way like undefined.
  return Object.fromEntries([...keys].map((key) => [key, first[key] ?? second[key]]));
}

/** Elements whose entry is switched by the setting of the same name. */
const switchedElements = [
  ViewUIElement.AnatomyLabels,
  ViewUIElement.Audio,
  ViewUIElement.Camera,
  ViewUIElement.Column,
  ViewUIElement.ContextActions,
  ViewUIElement.ContextMenu,
  ViewUIElement.Description,
  ViewUIElement.Drawer,
  ViewUIElement.Fullscreen,
  ViewUIElement.Help,
  ViewUIElement.LabelList,
  ViewUIElement.Labels,
  ViewUIElement.Legend,
  ViewUIElement.Logo,
  ViewUIElement.NodeAudio,
  ViewUIElement.NodeInfo,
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
  ViewUIElement.VisibilityLayers,
  ViewUIElement.SkinLayers,
  ViewUIElement.Whiteboard,
] as const;

/** The entries with the settings applied; whatever these leave open falls back to its default, not to what was. */
export function applyUIConfig(entries: ViewUIEntries, config: ViewUIConfig): ViewUIEntries {
  // The caller's entries stay untouched. They have to be plain data, since structuredClone throws
  // on functions.
  const ui = structuredClone(entries);
  // For an element without an entry the fields land in a throwaway object, so no entry is created
  // here.
  const change = (element: ViewUIElement, fields: Partial<ViewUIEntry>) => Object.assign(ui[element] ?? {}, fields);
  for (const element of switchedElements) {
    // Each listed element needs an entry in defaultViewUI; without one, a setting left open would
    // throw here.
    change(element, { enable: (config[element] as UIFlag) ?? defaultViewUI[element]!.enable });
  }
  change(ViewUIElement.Drawer, {
    isExpandedInitially: config.drawerExpanded ?? defaultViewUI.drawer!.isExpandedInitially,
  });
  change(ViewUIElement.Logo, { isHyperLink: config.logoIsHyperLink ?? defaultViewUI.logo!.isHyperLink });
  // These three are switched by their template instead of a flag, and only None turns them off.
  const templates = [
    [ViewUIElement.Loader, config.loader, LoaderTemplate.None],
    [ViewUIElement.XRLoader, config.xrLoader, XRMode.None],
    [ViewUIElement.Media, config.media, MediaControlsMode.None],
  ] as const;
  for (const [element, template, none] of templates) {
    change(element, { enable: template !== none, ...(template && { template }) });
  }
  const mode = config.visibilityLayersMode ?? defaultViewUI.visibilityLayers!.layersMode;
  // Resolved once more, because mode and skins may come from different configurations: a mode set
  // by one and skinLayers true from another still give Group.
  change(ViewUIElement.VisibilityLayers, { layersMode: resolveVisibilityLayersMode(mode, config.skinLayers) });
  return ui;
}
