/*
 * Translates viewer options and a camera into query parameters. addWidgetOptions writes into the
 * caller's map in a fixed order: switches, quiz, loading, scrolling, rotation, colors, camera. The
 * values stay raw, as encoding happens when the URL is put together.
 */
import type { CameraLocation } from "@app/engine/camera/camera.records";
import type { WidgetOptions } from "@app/core/view/view-ui.records";
import { UIQuizMode } from "@app/core/view/publish.records";

/**
 * A Map keeps the order of insertion, which becomes the order in the address.
 */
export type WidgetQuery = Map<string, string | number | boolean>;

/** The interface switches in the order in which they stand in an address. */
const switches: [string, keyof WidgetOptions][] = [
  ["ui-anatomy-descriptions", "uiAnatomyDescriptions"],
  ["ui-anatomy-pronunciations", "uiAnatomyPronunciations"],
  ["ui-anatomy-labels", "uiAnatomyLabels"],
  ["ui-audio", "uiAudio"],
  ["ui-chapter-list", "uiChapterList"],
  ["ui-fullscreen", "uiFullscreen"],
  ["ui-help", "uiHelp"],
  ["ui-info", "uiInfo"],
  ["ui-label-list", "uiLabelList"],
  ["ui-layers", "uiVisibilityLayers"],
  ["ui-skin-layers", "uiSkinLayers"],
  ["ui-loader", "uiLoader"],
  ["ui-media-controls", "uiMedia"],
  ["ui-menu", "uiMenu"],
  ["ui-nav", "uiNav"],
  ["ui-search", "uiSearch"],
  ["ui-tools", "uiTools"],
  ["ui-tutorial", "uiTutorial"],
  ["ui-undo", "uiUndo"],
  ["ui-whiteboard", "uiWhiteboard"],
];

/** Three decimals, halves upward; never "-0". */
const round = (value: number) => Math.round(value * 1000) / 1000 + 0;
/**
 * Rounds each number before joining: 1.23456 and -0.0625 become "1.235,-0.062".
 */
const join = (values: readonly number[]) => values.map(round).join(",");

function addQuiz(query: WidgetQuery, { mode, number }: WidgetOptions["uiQuiz"]) {
  if (mode === UIQuizMode.Disabled) query.set("ui-quiz", false);
  if (mode === UIQuizMode.Locked) query.set("ui-quiz-locked", true);
  // Checked against undefined and null, not for truth, so that a number 0 is still written.
  if (number === undefined || number === null) return;
  // Start and end are the same number, so 3 gives "ui-quiz-start=3&ui-quiz-end=3".
  query.set("ui-quiz-start", number);
  query.set("ui-quiz-end", number);
}

function addLoading(query: WidgetQuery, { autoLoad, initial, playthrough }: WidgetOptions) {
  if (autoLoad === false) query.set("auto-load", false);
  const experiences: [boolean, string][] = [
    [initial.button, "button"],
    [initial.handHint, "hand"],
    [initial.play, "play"],
    [initial.summary, "summary"],
  ];
  // Exactly one start is written, the first that is on in the list's order: button and play
  // together give "initial.button", and none at all gives "initial.none".
  query.set(`initial.${experiences.find(([isOn]) => isOn)?.[1] ?? "none"}`, true);
  if (playthrough) query.set("playthrough", true);
}

function addScroll(query: WidgetQuery, { alert, overlay }: WidgetOptions["disableScroll"]) {
  // Alert takes precedence; overlay is written only without it, even when false.
  if (alert) query.set("disable-scroll.alert", true);
  else query.set("disable-scroll", overlay);
}

/** Writes what the options and the camera say into an address's query. */
export function addWidgetOptions(query: WidgetQuery, options: WidgetOptions, camera?: CameraLocation | null): void {
  // Every switch is written, also at its default value.
  for (const [key, option] of switches) query.set(key, options[option] as string | boolean);
  addQuiz(query, options.uiQuiz);
  addLoading(query, options);
  addScroll(query, options.disableScroll);
  // The type check lets a rotation of 0 through, which a test for truth would drop.
  if (typeof options.loadRotate === "number") query.set("load-rotate", options.loadRotate);
  const { colors } = options.background;
  // Fewer than three numbers make no color and are left out; of five, the first four are kept.
  if (colors && colors.length >= 3) query.set("background.colors", join(colors.slice(0, 4)));
  // Nine numbers in the order eye, look, up, each as x, y, z.
  if (camera) query.set("camera", join([camera.eye, camera.look, camera.up].flatMap(({ x, y, z }) => [x, y, z])));
}
