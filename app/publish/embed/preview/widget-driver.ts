/*
 * Translates settings into named calls to the `send` function it is given. Labels, display options
 * and the scale are sent on each call, while the quiz, the tutorial and the background are
 * compared with what was sent before, to avoid repeating them. Rotation is a loop of animation
 * frames that runs only while it is allowed and the rate isn't zero.
 */
import { UIQuizMode } from "@app/core/view/publish.records";
import type { WidgetOptions } from "@app/core/view/view-ui.records";
import { deepEqual } from "fast-equals";
import type { EmbedBackground, WidgetEmbedSettings } from "./embed-settings";

type Options = Partial<WidgetOptions>;
export type Send = (name: string, params?: unknown) => void;

/**
 * Options that a partial object leaves out come out as undefined, not as false.
 */
export function convertWidgetOptionsToDisplayParams(options: Options) {
  return {
    anatomyDescriptions: options.uiAnatomyDescriptions,
    anatomyPronunciations: options.uiAnatomyPronunciations,
    anatomyLabels: options.uiAnatomyLabels,
    audio: options.uiAudio,
    chapterList: options.uiChapterList,
    fullscreen: options.uiFullscreen,
    help: options.uiHelp,
    info: options.uiInfo,
    labelList: options.uiLabelList,
    legend: options.uiLegend,
    loader: options.uiLoader,
    media: options.uiMedia,
    menu: options.uiMenu,
    nav: options.uiNav,
    playthrough: options.playthrough,
    search: options.uiSearch,
    tools: options.uiTools,
    undo: options.uiUndo,
    visibilityLayers: options.uiVisibilityLayers,
    skinLayers: options.uiSkinLayers,
    whiteboard: options.uiWhiteboard,
  };
}

/**
 * The order decides when several are set: `button` together with `play` gives "button".
 */
function getLoadingExperience({ initial }: Options): string | undefined {
  if (initial?.button) return "button";
  if (initial?.handHint) return "hand";
  if (initial?.play) return "play";
  return initial?.summary ? "summary" : undefined;
}

/**
 * `alert` wins when `overlay` is set too.
 */
function getScrollCaptureMode({ disableScroll }: Options): string {
  if (disableScroll?.alert) return "do_not_capture_show_message";
  return disableScroll?.overlay ? "do_not_capture" : "capture";
}

/** Turns preview settings into embed API calls. It remembers what it has sent, so a reloaded widget needs a new one. */
export class WidgetDriver {
  private quiz?: WidgetOptions["uiQuiz"];
  private tutorial?: boolean;
  private modelBackground?: EmbedBackground;
  /**
   * False from the moment a chosen background is sent until the model's own is sent again.
   */
  private hasOwnBackground = true;
  /** Degrees per second. */
  private rotationRate = 0;
  private mayRotate = false;
  /**
   * Set exactly while a frame is pending, which keeps `rotate` from starting a second loop.
   */
  private rotationFrame?: number;

  /** @param isQuizModel The model opens as its quiz, whatever the options say. */
  constructor(
    private readonly send: Send,
    private readonly isQuizModel: boolean,
  ) {}

  apply({ labelsEnabled, labelScale, options, backgroundColor }: WidgetEmbedSettings): void {
    this.send(labelsEnabled ? "labels.show" : "labels.hide");
    this.send("labels.setScale", { scale: labelScale });
    if (options) this.setUIConfig(options);
    this.setBackground(backgroundColor);
  }

  setUIConfig(options: Options): void {
    this.send("ui.setDisplay", convertWidgetOptionsToDisplayParams(options));
    // Only an explicit false turns this on; a missing `autoLoad` doesn't.
    this.send("ui.setOndemand", { enabled: options.autoLoad === false });
    this.send("ui.setLoadingExperience", getLoadingExperience(options));
    this.send("ui.setScrollCaptureMode", getScrollCaptureMode(options));
    this.setQuiz(options.uiQuiz);
    if (options.uiTutorial !== this.tutorial) this.send("ui.setTutorial", { enabled: options.uiTutorial });
    this.tutorial = options.uiTutorial;
    this.rotationRate = options.loadRotate ?? 0;
    // Starts the loop if none is running. A running one takes up the new rate at its next frame,
    // and ends there if the rate is 0.
    this.rotate();
  }

  /**
   * Until this is called, a null background after a chosen one sends nothing, but a later `apply`
   * can still restore the model's.
   */
  rememberBackground(background: EmbedBackground): void {
    this.modelBackground = background;
  }

  /** Call it once the model is there: steps sent earlier would pile up and make the camera jump. */
  allowRotation(): void {
    this.mayRotate = true;
    this.rotate();
  }

  stop(): void {
    this.mayRotate = false;
    if (this.rotationFrame !== undefined) cancelAnimationFrame(this.rotationFrame);
    this.rotationFrame = undefined;
  }

  /** A preset covers every chapter, so the model's own background is sent only to replace another one. */
  private setBackground(chosen: EmbedBackground | null): void {
    // Null first sends nothing; null after a chosen one sends the model's background, once.
    const background = chosen ?? (this.hasOwnBackground ? undefined : this.modelBackground);
    if (!background) return;
    this.hasOwnBackground = !chosen;
    this.send("ui.presetBackground", background);
  }

  private setQuiz(quiz: Options["uiQuiz"]): void {
    // A missing quiz leaves the widget's quiz as it is. The comparison is by value, so an equal
    // copy doesn't restart it.
    if (!quiz || deepEqual(quiz, this.quiz)) return;
    this.quiz = quiz;
    if (!this.isQuizModel && quiz.mode !== UIQuizMode.Locked) {
      this.send("quiz.set", { locked: false });
      this.send("quiz.exit");
      return;
    }
    // The text "2" gives 2, so start and end are both 2. An undefined number gives NaN, and the
    // quiz starts at 1 without an end.
    const parsed = Number.parseInt(String(quiz.number), 10);
    const number = Number.isNaN(parsed) ? undefined : parsed;
    this.send("quiz.reset");
    this.send("quiz.set", { locked: true, startNumber: number ?? 1, endNumber: number });
    this.send("quiz.enter");
  }

  /**
   * `previousTime` is missing when a loop starts, so its first frame sends no step and a pause
   * isn't made up for.
   */
  private rotate(previousTime?: number): void {
    if (!this.mayRotate || !this.rotationRate || this.rotationFrame !== undefined) return;
    this.rotationFrame = requestAnimationFrame((time) => {
      // Cleared first, or the call to `rotate` below would return at once and the loop would end.
      this.rotationFrame = undefined;
      if (this.rotationRate && previousTime !== undefined) {
        // At 10 degrees per second, a frame 16 ms after the last one turns the camera by 0.16
        // degrees.
        this.send("camera.orbit", { yaw: (this.rotationRate * (time - previousTime)) / 1000 });
      }
      this.rotate(time);
    });
  }
}
