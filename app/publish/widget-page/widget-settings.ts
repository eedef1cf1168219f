import { ColorUtils } from "@app/core/color/color-utils";
import { InteractType, ScrollCaptureMode, ViewLayout } from "@app/core/view/view.records";
import type { CameraLocation } from "@app/engine/camera/camera.records";
import { Vector3Utils } from "@app/core/util/vector3-utils";

/** What a widget URL asks for, in the terms of the embed API. A key that is absent or unreadable asks for nothing. */
export interface WidgetSettings {
  /** Parameters of "ui.setDisplay". */
  display: Record<string, unknown>;
  /** Milliseconds; 0 keeps the controls. */
  fadeout?: number;
  /** Where the information panel stands. */
  layout?: ViewLayout;
  tutorial: boolean;
  onDemand: boolean;
  loadingExperience: InteractType;
  scrollMode: ScrollCaptureMode;
  quiz: { enabled: boolean; locked: boolean; startNumber?: number; endNumber?: number };
  /** Degrees per second. */
  rotation?: number;
  /** Red, green, blue (0 to 255) and alpha. */
  background?: number[];
  camera?: CameraLocation;
}

interface Query {
  get(key: string): string | null;
}

/** URL key → display parameter. */
const DISPLAY_FLAGS = {
  "ui-all": "all",
  "ui-anatomy-descriptions": "anatomyDescriptions",
  "ui-anatomy-pronunciations": "anatomyPronunciations",
  "ui-anatomy-labels": "anatomyLabels",
  "ui-audio": "audio",
  "ui-chapter-list": "chapterList",
  "ui-fullscreen": "fullscreen",
  "ui-help": "help",
  "ui-info": "info",
  "ui-label-list": "labelList",
  "ui-layers": "visibilityLayers",
  "ui-skin-layers": "skinLayers",
  "ui-menu": "menu",
  "ui-nav": "nav",
  "ui-search": "search",
  "ui-tools": "tools",
  "ui-tour": "tour",
  "ui-undo": "undo",
  "ui-whiteboard": "whiteboard",
  "ui-quiz": "ui-quiz",
  playthrough: "playthrough",
};

const LOADING_EXPERIENCES = [InteractType.Button, InteractType.Hand, InteractType.Play, InteractType.Summary];

function readFlag(query: Query, key: string): boolean | undefined {
  const text = query.get(key);
  return text === "true" || text === "false" ? text === "true" : undefined;
}

/** Empty unless every entry of the list is a number. */
function readNumbers(query: Query, key: string): number[] {
  const numbers = (query.get(key) ?? "").split(",").map((text) => (text.trim() ? Number(text) : Number.NaN));
  return numbers.every(Number.isFinite) ? numbers : [];
}

function readScrollMode(query: Query): ScrollCaptureMode {
  if (readFlag(query, "disable-scroll.alert")) return ScrollCaptureMode.DoNotCaptureShowMessage;
  return readFlag(query, "disable-scroll") ? ScrollCaptureMode.DoNotCapture : ScrollCaptureMode.Capture;
}

function readBackground(query: Query): number[] | undefined {
  const channels = readNumbers(query, "background.colors");
  if (channels.length < 3) return undefined;
  return ColorUtils.convertChannels(ColorUtils.is255(channels) ? channels : ColorUtils.scaleColor(channels));
}

function readCamera(query: Query): CameraLocation | undefined {
  const numbers = readNumbers(query, "camera");
  if (numbers.length !== 9) return undefined;
  const [eye, look, up] = [0, 3, 6].map((start) => Vector3Utils.fromArray(numbers.slice(start)));
  return { eye, look, up };
}

export function readWidgetSettings(query: Query): WidgetSettings {
  const flags = Object.entries(DISPLAY_FLAGS).map(([key, parameter]) => [parameter, readFlag(query, key)] as const);
  return {
    display: { ...Object.fromEntries(flags), loader: query.get("ui-loader"), media: query.get("ui-media-controls") },
    fadeout: readNumbers(query, "ui-fadeout").at(0),
    layout: [ViewLayout.DrawerOnly, ViewLayout.ColumnOnly].find((layout) => layout === query.get("ui-layout")),
    tutorial: readFlag(query, "ui-tutorial") === true,
    onDemand: readFlag(query, "auto-load") === false,
    loadingExperience: LOADING_EXPERIENCES.find((type) => readFlag(query, `initial.${type}`)) ?? InteractType.None,
    scrollMode: readScrollMode(query),
    quiz: {
      enabled: readFlag(query, "ui-quiz") !== false,
      locked: readFlag(query, "ui-quiz-locked") === true,
      startNumber: readNumbers(query, "ui-quiz-start").at(0),
      endNumber: readNumbers(query, "ui-quiz-end").at(0),
    },
    rotation: readNumbers(query, "load-rotate").at(0),
    background: readBackground(query),
    camera: readCamera(query),
  };
}
