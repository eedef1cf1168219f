/*
 * Keeps a form and the selected chapter's stored settings in step, in both directions. The store
 * leads: `settings` is computed from the chapter, and an effect copies it into the form without a
 * value event. A user's edit raises `valueChanges`, and `write` turns the difference from the
 * stored settings into store actions, after which the effect runs again if the settings changed.
 * Both directions compare deeply first, which ends the loop.
 */
import { UpperCasePipe } from "@angular/common";
import { Component, computed, effect, inject, untracked } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { type AbstractControl, NonNullableFormBuilder, ReactiveFormsModule } from "@angular/forms";
import { Store, select } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { firstValueFrom } from "rxjs";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { findLocaleByLang } from "@app/core/text/locales";
import { mergeObjects } from "@app/core/util/records";
import { VisibilityLayersMode } from "@app/core/view/view-ui.records";
import { CameraAction } from "@app/engine/camera/camera.records";
import { getChapterLightLibrary } from "@app/story/chapters/light-libraries";
import { AudioPlaybackType } from "@app/media/audio-playback-type";
import { AudioPlayerComponent } from "@app/media/audio-player.component";
import type { Chapter } from "@app/story/chapters/chapter";
import {
  SetChapterAltText,
  SetChapterCameraAction,
  SetChapterUI,
  SetTheLights,
} from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { MessageService } from "@app/core/events/message.service";
import { StoryState } from "@app/story/open/story.state";
import { IconButtonComponent } from "@app/ui/buttons/icon-button.component";
import { DialogHeaderComponent } from "@app/ui/dialog/dialog-header.component";
import { DialogContentDirective } from "@app/ui/dialog/dialog-parts.directive";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { resolveVisibilityLayersMode } from "@app/viewer/page/state/view-ui-config";
import { injectStoryLightLibraries } from "./story-light-libraries";

type Config = Record<string, unknown>;

/**
 * Turns a chapter into the exact shape of the form, with every gap filled by a default. A chapter
 * that stores nothing therefore still compares equal to the form that shows it, and opening the
 * dialog writes nothing.
 */
function readSettings(chapter: Chapter, skinSchema: object | undefined) {
  const config: Config = chapter.ui?.config ?? {};
  // A stored `false` is kept; the fallback counts for null or undefined only.
  const flag = (key: string, fallback: boolean) => Boolean(config[key] ?? fallback);
  // Without a stored choice, skin layers count as on if the skin schema has at least one key.
  const skinLayers = flag("skinLayers", Object.keys(skinSchema ?? {}).length > 0);
  return {
    cameraAction: chapter.camera.action ?? CameraAction.FlyTo,
    ttsEnabled: config["audio"] === AudioPlaybackType.TTS,
    lightLibId: getChapterLightLibrary(chapter)?.libId ?? "",
    altText: chapter.altText ?? "",
    layers: {
      skinLayers,
      visibilityLayers: flag("visibilityLayers", !!chapter.sliderLayers?.src?.layers?.length),
      visibilityLayersMode:
        resolveVisibilityLayersMode(config["visibilityLayersMode"], skinLayers) ?? VisibilityLayersMode.Single,
      trimVisibilityLayers: flag("trimVisibilityLayers", true),
    },
  };
}

function toAudioConfig(ttsEnabled: boolean): Config {
  return { audio: ttsEnabled ? AudioPlaybackType.TTS : AudioPlaybackType.None };
}

function setEnabled(control: AbstractControl, enabled: boolean): void {
  // With its event: the field's looks follow it.
  if (enabled) control.enable();
  else control.disable();
}

/** The dialog for the selected chapter's options that have no place on the canvas. Every change applies at once. */
@Component({
  selector: "app-chapter-settings",
  imports: [
    AudioPlayerComponent,
    DialogContentDirective,
    DialogHeaderComponent,
    FormFieldComponent,
    IconButtonComponent,
    InputDirective,
    ReactiveFormsModule,
    UpperCasePipe,
  ],
  templateUrl: "./chapter-settings.component.html",
  host: { class: "block" },
})
export class ChapterSettingsComponent {
  private readonly store = inject(Store);
  private readonly dialogService = inject(DialogService);
  private readonly messages = inject(MessageService);
  private readonly builder = inject(NonNullableFormBuilder);
  private readonly chapter = select(StoryChaptersSelectors.getSelectedChapter);
  private readonly skinSchema = select(StoryState.getVariantSchema("skin"));
  private readonly language = select(StoryState.getStoryLanguage);

  protected readonly CameraAction = CameraAction;
  protected readonly VisibilityLayersMode = VisibilityLayersMode;
  protected readonly isPartner = environment.application === Application.Vond;
  /**
   * When `isPartner` is false no library is asked for, so `offeredLibraries` stays empty and the
   * effect disables the `lightLibId` control.
   */
  private readonly lights = injectStoryLightLibraries(this.isPartner);

  protected readonly description = select(StoryChaptersSelectors.getSelectedChapterDescription);
  protected readonly storyLocaleId = computed(() => findLocaleByLang(this.language() || "en")?.id ?? "en-US");
  /**
   * Deep equality keeps the old object when a chapter changes in something the form doesn't show,
   * so the effect isn't run for it. Undefined while no chapter is selected.
   */
  protected readonly settings = computed(
    () => {
      const chapter = this.chapter();
      return chapter && readSettings(chapter, this.skinSchema() as object | undefined);
    },
    { equal: deepEqual },
  );
  /**
   * Offers libraries of the chapter's own type. A chapter without a light library counts as
   * "legacy".
   */
  protected readonly offeredLibraries = computed(() => {
    const chapter = this.chapter();
    const ownType = chapter && (getChapterLightLibrary(chapter)?.type ?? "legacy");
    return this.lights.libraries().filter(({ type }) => type === ownType);
  });
  /**
   * The keys must match what `readSettings` returns: `setValue` throws on a missing or extra key,
   * and the deep comparisons would never find the two equal.
   */
  protected readonly form = this.builder.group({
    cameraAction: CameraAction.FlyTo,
    ttsEnabled: false,
    lightLibId: "",
    altText: "",
    layers: this.builder.group({
      skinLayers: false,
      visibilityLayers: false,
      visibilityLayersMode: VisibilityLayersMode.Single,
      trimVisibilityLayers: false,
    }),
  });

  constructor() {
    const { layers, lightLibId } = this.form.controls;
    // Depends on the two signals read before `untracked`; whatever signals the form's controls and
    // listeners read must not trigger it as well.
    effect(() => {
      const settings = this.settings();
      const hasLibraries = this.offeredLibraries().length > 0;
      untracked(() => {
        // Without `emitEvent: false`, showing another chapter's settings would call `write`. Equal
        // values are skipped, so a control isn't set again after its own edit was stored.
        if (settings && !deepEqual(settings, this.form.getRawValue()))
          this.form.setValue(settings, { emitEvent: false });
        // Comes after `setValue`, because enabling and disabling do emit and so call `write`. By
        // then the form equals the stored settings and `write` returns at once; in the reverse
        // order it could store the previous chapter's values in the new one.
        setEnabled(layers.controls.visibilityLayersMode, !settings?.layers.skinLayers);
        setEnabled(lightLibId, hasLibraries);
      });
    });
    this.form.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.write());
  }

  protected async handleApplyTTSAllClick(): Promise<void> {
    const { ttsEnabled } = this.form.getRawValue();
    const data = {
      titleText: $localize`Audio Settings`,
      bodyText: $localize`Apply audio setting to all chapters?`,
      confirmText: $localize`Apply`,
      confirmColor: "warn",
    };
    // Closing without a truthy result changes nothing.
    if (!(await firstValueFrom(this.dialogService.openConfirmDialog({ data }).closed))) return;
    // The chapters are read after the confirmation, so the list is the current one, while
    // `ttsEnabled` is the value from the moment of the click.
    this.applyChapterUI(this.store.selectSnapshot(StoryChaptersSelectors.getStoryChapters), toAudioConfig(ttsEnabled));
    await this.messages.show($localize`Audio settings applied to all chapters.`);
  }

  private write(): void {
    // `getRawValue` includes disabled controls. `form.value` would leave out
    // `visibilityLayersMode` and `lightLibId` while they are disabled, and the comparison with the
    // stored settings would fail each time.
    const [chapter, stored, value] = [this.chapter(), this.settings(), this.form.getRawValue()];
    if (!chapter || !stored || deepEqual(value, stored)) return;
    const { layers } = value;
    // Skin layers go with group mode. If the user turns them on while the mode is single, the
    // patch holds `skinLayers: true` and the group mode. The raw value is changed, not the
    // control, so no further value event arises here.
    if (layers.skinLayers) layers.visibilityLayersMode = VisibilityLayersMode.Group;
    // Both are sent on any change, even if just a layer option differs; the values are then the
    // stored ones or their defaults.
    this.store.dispatch([
      new SetChapterAltText(chapter.id, value.altText),
      new SetChapterCameraAction(chapter.id, value.cameraAction),
    ]);
    // The form can't express a recorded narration or several lights: only their own controls may overwrite them.
    this.applyChapterUI(
      [chapter],
      value.ttsEnabled === stored.ttsEnabled ? {} : toAudioConfig(value.ttsEnabled),
      layers,
    );
    // `stored` was read before the dispatches above, so this still compares with the state before
    // the edit.
    if (value.lightLibId !== stored.lightLibId) this.store.dispatch(new SetTheLights(chapter.id, value.lightLibId));
  }

  /** Lays the patches over each chapter's `ui.config`; later ones win. */
  private applyChapterUI(chapters: readonly Chapter[], ...patches: Config[]): void {
    // Spreading `ui` keeps its other fields, and a chapter without a `config` starts from an empty
    // one. An empty patch, as `write` passes when the audio choice is unchanged, leaves the stored
    // `audio` alone.
    this.store.dispatch(
      chapters.map(
        ({ id, ui }) => new SetChapterUI(id, { ...ui, config: mergeObjects([ui?.config ?? {}, ...patches]) }),
      ),
    );
  }
}
