/*
 * Holds the state behind the publish panel's controls and turns it into the options and size of a
 * widget. The user edits small groups such as `loader` or `rotate`, and subscriptions made in the
 * constructor carry each change into `formEmbed.controls.options`, which `options` and
 * `getSettings` read. The quiz form stands apart and reaches those options through
 * `writeQuizOption`. Where two controls follow each other, one of the two directions is written
 * without events, which keeps them from looping.
 */
import { signal } from "@angular/core";
import { FormControl, FormGroup, type ValidatorFn, Validators } from "@angular/forms";
import { UIQuizMode, type ViewerDimensions, ViewerSizeType } from "@app/core/view/publish.records";
import {
  LoaderTemplate,
  MediaControlsMode,
  WidgetOptions,
  defaultLoaderTemplate,
} from "@app/core/view/view-ui.records";
import { deepEqual } from "fast-equals";
import { distinctUntilChanged } from "rxjs";
import type { WidgetEmbedSettings } from "../preview/embed-settings";
import { type PublishStateModel, publishDefaults } from "../publish.state";

type Controls<Value> = { [Key in keyof Value]: FormControl<Value[Key]> };
type Sizes = Pick<PublishStateModel, "dimensions" | "aspectRatio">;

const PROMPTS = ["button", "handHint", "play", "summary"] as const;
const SCROLL_MODES = ["alert", "overlay"] as const;
const PLAIN_TOOLS = ["uiTools", "uiSearch", "uiWhiteboard", "uiHelp"] as const;
/**
 * The menu switch sets both layer tools whether or not the model offers them; `deriveToolStates`
 * counts only the offered ones.
 */
const MENU_TOOLS = [...PLAIN_TOOLS, "uiVisibilityLayers", "uiSkinLayers"] as const;
/**
 * `uiMedia` is a mode and not a flag, so `hideAllUI` sets it separately.
 */
const HIDEABLE = [
  ...MENU_TOOLS,
  "uiAnatomyLabels",
  "uiInfo",
  "uiAudio",
  "uiNav",
  "uiUndo",
  "uiMenu",
  "uiFullscreen",
] as const;

/** `loadRotate` is the rate that switching rotation on starts with. */
const defaultWidgetOptions = Object.assign(new WidgetOptions(), { loadRotate: 10 });
/**
 * Values still update, in the control and its parents, but no `valueChanges` fires.
 */
const QUIETLY = { emitEvent: false };

const control = <Value>(value: Value, validators?: ValidatorFn[]) =>
  new FormControl(value, { nonNullable: true, validators });

/** One control for each field; a nested record is the value of a single control. */
function group<Value extends object>(value: Value): FormGroup<Controls<Value>> {
  const entries = Object.entries(value).map(([name, field]) => [name, control(field)]);
  return new FormGroup(Object.fromEntries(entries) as Controls<Value>);
}

/**
 * `Validators.min` lets an empty field pass, so `required` has to reject null.
 */
function sizeGroup({ width, height }: ViewerDimensions, min: ViewerDimensions) {
  return new FormGroup({
    width: control(width, [Validators.required, Validators.min(min.width)]),
    height: control(height, [Validators.required, Validators.min(min.height)]),
  });
}

function getFormValue(options: WidgetOptions, { dimensions, aspectRatio }: Sizes) {
  // The form shows a single prompt, the first match in the order of `PROMPTS`: with `play` and
  // `button` both true, the mode is `button`.
  const prompt: (typeof PROMPTS)[number] | "" = PROMPTS.find((name) => options.initial[name]) ?? "";
  const scrollMode: (typeof SCROLL_MODES)[number] | "" = SCROLL_MODES.find((name) => options.disableScroll[name]) ?? "";
  // No size type is passed in, so a new form starts as Responsive even when the stored dimensions
  // differ from the defaults.
  return {
    viewerSizeType: ViewerSizeType.Responsive,
    dimensions: { width: dimensions.width, height: dimensions.height },
    aspectRatio: { width: aspectRatio.width, height: aspectRatio.height },
    options: { ...options },
    loader: { enabled: options.uiLoader !== LoaderTemplate.None, mode: options.uiLoader },
    rotate: { enabled: options.loadRotate !== null, value: options.loadRotate },
    autoLoad: options.autoLoad,
    playthrough: options.playthrough,
    initial: { enabled: options.autoLoad && !!prompt, mode: prompt as typeof prompt | "" },
    disableScroll: { enabled: !!scrollMode, mode: scrollMode as typeof scrollMode | "" },
  };
}

const getEmbedFormDefaults = () => getFormValue(new WidgetOptions(), publishDefaults);

function createForm(value: ReturnType<typeof getFormValue>, minDimensions: ViewerDimensions) {
  return new FormGroup({
    viewerSizeType: control(value.viewerSizeType),
    dimensions: sizeGroup(value.dimensions, minDimensions),
    aspectRatio: sizeGroup(value.aspectRatio, { width: 1, height: 1 }),
    options: group(value.options),
    loader: group(value.loader),
    rotate: group(value.rotate),
    autoLoad: control(value.autoLoad),
    playthrough: control(value.playthrough),
    initial: group(value.initial),
    disableScroll: group(value.disableScroll),
  });
}

/** The publish panel's forms, with the rules by which their controls follow each other. */
export class EmbedForm {
  readonly formEmbed: ReturnType<typeof createForm>;
  readonly formQuiz = new FormGroup({
    locked: control(false),
    options: new FormGroup({ mode: control<"all" | "single">("all"), number: control(1) }),
  });
  /** The checkbox over both kinds of layers. */
  readonly uiLayersEnabled = control(false);
  readonly uiLayersIndeterminate = signal(false);

  private readonly defaultEmbedFormValues = getEmbedFormDefaults();
  /** The layer tools that the model offers. */
  private layerTools: (typeof MENU_TOOLS)[number][] = [];

  constructor(options: WidgetOptions, sizes: Sizes, minDimensions: ViewerDimensions) {
    const value = getFormValue(options, sizes);
    this.formEmbed = createForm(value, minDimensions);
    // Values given at construction leave a form pristine, so options or sizes that differ from the
    // defaults must mark it by hand.
    if (!deepEqual(value, this.defaultEmbedFormValues)) this.formEmbed.markAsDirty();
    this.addQuizRules();
    this.addLoadingRules();
    this.addToolRules();
  }

  /**
   * Each read builds a new object, but nested records such as `uiQuiz` are the controls' own
   * values and must not be changed in place.
   */
  get options(): WidgetOptions {
    return this.formEmbed.controls.options.getRawValue();
  }

  /**
   * An invalid size is passed on as it is, so the caller has to check the group that belongs to
   * the chosen type.
   */
  getSettings(): WidgetEmbedSettings & { options: WidgetOptions } {
    const { viewerSizeType: type, dimensions, aspectRatio, options } = this.formEmbed.getRawValue();
    return {
      dimensions: { ...(type === ViewerSizeType.Fixed ? dimensions : aspectRatio), type },
      labelsEnabled: true,
      labelScale: 1,
      scalable: true,
      backgroundColor: null,
      options,
    };
  }

  /**
   * Starts from an empty list, so it can be called again when the preview reports other layers. No
   * control changes here, hence the direct call to derive the states.
   */
  setOfferedLayers(hasAnatomyLayers: boolean, hasSkinVariants: boolean): void {
    this.layerTools = [];
    if (hasAnatomyLayers) this.layerTools.push("uiVisibilityLayers");
    if (hasSkinVariants) this.layerTools.push("uiSkinLayers");
    this.deriveToolStates();
  }

  hideAllUI(): void {
    const hidden = Object.fromEntries(HIDEABLE.map((name) => [name, false]));
    this.formEmbed.controls.options.patchValue({ ...hidden, uiMedia: MediaControlsMode.None });
    // Writes from code don't make a form dirty.
    this.formEmbed.markAsDirty();
  }

  reset(): void {
    // This also clears the dirty mark, and the rules that run meanwhile don't set it again, since
    // they write through `setValue`.
    this.formEmbed.reset(this.defaultEmbedFormValues);
    // The quiz form stays as it is, so the option must go on saying the same.
    this.writeQuizOption();
  }

  private get optionControls() {
    return this.formEmbed.controls.options.controls;
  }

  private addQuizRules(): void {
    const { locked, options } = this.formQuiz.controls;
    locked.valueChanges.subscribe((isLocked) => (isLocked ? options.enable(QUIETLY) : options.disable(QUIETLY)));
    // Only a number that differs from the last one selects `single`. If the same number is emitted
    // again after the user chose `all`, the mode stays `all`.
    options.controls.number.valueChanges.pipe(distinctUntilChanged()).subscribe(() => {
      if (locked.value) options.controls.mode.setValue("single");
    });
    this.formQuiz.valueChanges.subscribe(() => this.writeQuizOption());
    // Runs the rules once: the quiz options start disabled, and a lock among the given options is
    // cleared.
    locked.setValue(false);
  }

  private writeQuizOption(): void {
    // The raw value is needed because disabled controls are left out of `value`. With the mode
    // `all` and the number 3, the lock is written with `number` undefined.
    const { locked, options } = this.formQuiz.getRawValue();
    const number = options.mode === "single" ? options.number : undefined;
    this.optionControls.uiQuiz.setValue(locked ? { mode: UIQuizMode.Locked, number } : {});
  }

  private addLoadingRules(): void {
    const options = this.optionControls;
    const { autoLoad, playthrough, ...groups } = this.formEmbed.controls;
    autoLoad.valueChanges.subscribe((isOn) => options.autoLoad.setValue(isOn));
    playthrough.valueChanges.subscribe((isOn) => options.playthrough.setValue(isOn));

    const loader = groups.loader.controls;
    loader.enabled.valueChanges.subscribe((isOn) =>
      loader.mode.setValue(isOn ? defaultLoaderTemplate : LoaderTemplate.None),
    );
    loader.mode.valueChanges.subscribe((mode) => {
      options.uiLoader.setValue(mode);
      // Choosing a template while the loader is off also switches it on. With events, the rule
      // above would replace the chosen template with the default one.
      if (mode !== LoaderTemplate.None) loader.enabled.setValue(true, QUIETLY);
    });

    const rotate = groups.rotate.controls;
    rotate.enabled.valueChanges.subscribe((isOn) => {
      // The value is set even if it stays the same, because its event is what fills `loadRotate`
      // again: after 25, off and on, `loadRotate` goes from null back to 25.
      if (isOn) rotate.value.setValue(rotate.value.value ?? defaultWidgetOptions.loadRotate);
      else options.loadRotate.setValue(null);
    });
    rotate.value.valueChanges.subscribe((rate) => options.loadRotate.setValue(rate));

    const initial = groups.initial.controls;
    initial.enabled.valueChanges.subscribe((isOn) => initial.mode.setValue(isOn ? "button" : ""));
    initial.mode.valueChanges.subscribe((mode) => {
      // Quiet for the same reason as the loader: choosing `play` would otherwise be turned into
      // `button` by the rule for `enabled`.
      initial.enabled.setValue(!!mode, QUIETLY);
      options.initial.setValue({
        button: mode === "button",
        handHint: mode === "handHint",
        play: mode === "play",
        summary: mode === "summary",
      });
    });

    const scroll = groups.disableScroll.controls;
    scroll.enabled.valueChanges.subscribe((isOn) => scroll.mode.setValue(isOn ? "alert" : ""));
    scroll.mode.valueChanges.subscribe((mode) => {
      scroll.enabled.setValue(!!mode, QUIETLY);
      options.disableScroll.setValue({ alert: mode === "alert", overlay: mode === "overlay" });
    });
  }

  private addToolRules(): void {
    const { options } = this.formEmbed.controls;
    this.uiLayersEnabled.valueChanges.subscribe((isOn) => {
      options.patchValue({ uiVisibilityLayers: isOn, uiSkinLayers: isOn });
      // This checkbox lies outside `formEmbed`, so a click on it would not make that form dirty.
      this.formEmbed.markAsDirty();
    });
    options.controls.uiMenu.valueChanges.subscribe((isOn) =>
      options.patchValue(Object.fromEntries(MENU_TOOLS.map((name) => [name, isOn]))),
    );
    options.valueChanges.subscribe(() => this.deriveToolStates());
    this.deriveToolStates();
  }

  /** Quietly, or the menu and its tools would switch each other for ever. */
  private deriveToolStates(): void {
    const { options } = this;
    const tools = [...PLAIN_TOOLS, ...this.layerTools];
    const count = tools.filter((name) => options[name]).length;
    // With four plain tools and one layer tool, a count of 1 to 4 turns the menu on and 0 turns it
    // off. At 5 of 5, `uiMenu` keeps its value.
    if (count < tools.length) this.optionControls.uiMenu.setValue(count > 0, QUIETLY);
    this.uiLayersEnabled.setValue(options.uiSkinLayers || options.uiVisibilityLayers, QUIETLY);
    this.uiLayersIndeterminate.set(options.uiSkinLayers !== options.uiVisibilityLayers);
  }
}
