/*
 * Ties an `EmbedForm` to the live preview, the store and the browser's storage, and runs the
 * requests behind the save and copy buttons. Each change of an option is stored at once, while the
 * preview and the stored dimensions wait for a pause in typing. In the other direction, the
 * preview reports which layers the model has, and the form adapts its tools to them. Saving
 * replaces `modelToPublish` with the copy, which later links and embed codes then use.
 */
import {
  Component,
  DestroyRef,
  type OnDestroy,
  type OnInit,
  computed,
  effect,
  inject,
  input,
  linkedSignal,
  signal,
  untracked,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { AuthState } from "@app/auth/auth.state";
import { CopyBookmark, CopyBookmarkFailure, CopyBookmarkSuccess } from "@app/bookmarks/bookmarks.actions";
import { ExportType } from "@app/core/environment/environment.types";
import { type DeviceType, ViewerSizeType } from "@app/core/view/publish.records";
import { injectRequest } from "@app/core/events/inject-request";
import { idWithPrefix } from "@app/core/util/ids";
import { MessageService } from "@app/core/events/message.service";
import type { Bookmark } from "@app/story/open/bookmark";
import { StoryService } from "@app/story/open/story.service";
import { getQuestionsFromChapters } from "@app/story/quiz/quiz-order";
import type { QuizQuestion } from "@app/story/quiz/quiz-question";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { ClipboardService } from "@app/ui/clipboard.service";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { EMPTY, catchError, debounceTime, filter } from "rxjs";
import { EmbedViewerComponent } from "../preview/embed-viewer.component";
import {
  GetIFrame,
  GetIFrameFail,
  GetIFrameSuccess,
  GetURL,
  GetURLFail,
  GetURLSuccess,
  SetDimensions,
  SetPublishing,
} from "../publish.actions";
import { SavesUnderWay } from "../../save/saves-under-way.service";
import { PublishState } from "../publish.state";
import { describeSaved } from "../../save/describe-saved";
import { EmbedForm } from "./embed-form";
import { PublishOptionsComponent } from "./publish-options.component";
import { StoredOptions } from "./stored-options";

// Pauses in milliseconds.
const PREVIEW_PAUSE = 100;
/**
 * Longer than the preview's pause, so a new fixed size shows in the preview before it reaches the
 * store.
 */
const DIMENSIONS_PAUSE = 300;

/** Sets a model's widget up beside a live preview, and copies its link or embed code. */
@Component({
  selector: "app-publish",
  imports: [ButtonComponent, EmbedViewerComponent, PublishOptionsComponent, SpinnerComponent],
  templateUrl: "./publish.component.html",
  host: { class: "flex h-full gap-x-6 gap-y-2 max-[719px]:flex-col-reverse" },
})
export class PublishComponent implements OnInit, OnDestroy {
  readonly model = input.required<Bookmark>();
  readonly device = input<DeviceType>();

  private readonly store = inject(Store);
  private readonly request = injectRequest();
  private readonly storedOptions = inject(StoredOptions);
  private readonly storyService = inject(StoryService);
  private readonly clipboardService = inject(ClipboardService);
  private readonly messages = inject(MessageService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly preview = viewChild(EmbedViewerComponent);
  private readonly saves = inject(SavesUnderWay);
  /** Shared by repeated attempts to save: the first may have been stored although its answer was lost. */
  private readonly attempt = idWithPrefix();

  /**
   * Field initializers run in order, so `store` and `storedOptions` must stay above this field,
   * and `widgetEmbedSettings` below it.
   */
  protected readonly form = new EmbedForm(
    this.storedOptions.getWidgetOptions(),
    {
      dimensions: this.store.selectSnapshot(PublishState.getDimensions),
      aspectRatio: this.store.selectSnapshot(PublishState.getAspectRatio),
    },
    this.store.selectSnapshot(PublishState.getMinDimensions),
  );
  /**
   * `getSettings` builds a new object each time; comparing by content keeps the preview from
   * getting a new value when nothing has changed.
   */
  protected readonly widgetEmbedSettings = signal(this.form.getSettings(), { equal: deepEqual });
  /** The model itself, or its copy once that is saved. */
  protected readonly modelToPublish = linkedSignal(this.model);
  /** The platform's own models are published as a copy in the user's library. */
  protected readonly requiresSave = computed(() => {
    const { type, module_accessor_level } = this.modelToPublish();
    return type === ExportType.Module && !module_accessor_level;
  });
  /**
   * Looks up the original model's id, the one under which `handleSaveClick` tracks the request.
   */
  protected readonly saving = computed(() => this.saves.has(this.model().id));
  protected readonly generating = signal(false);
  protected readonly quizQuestions = signal<QuizQuestion[]>([]);
  /**
   * False until the preview exists, and also while an entry in its list is still undefined.
   */
  protected readonly hasAnatomyLayers = computed(
    () =>
      !!this.preview()
        ?.allVisibilityLayers()
        .some((layers) => layers?.length > 0),
  );
  protected readonly hasSkinVariants = computed(
    () => Object.keys(this.preview()?.variantSchemas()["skin"] ?? {}).length > 0,
  );

  constructor() {
    // Belongs in the constructor: `effect` and `takeUntilDestroyed` without an argument need its
    // injection context.
    this.followForm();
  }

  ngOnInit(): void {
    // The required `model` input has no value yet in the constructor.
    this.loadQuizQuestions();
    this.store.dispatch(new SetPublishing(true));
  }

  ngOnDestroy(): void {
    this.store.dispatch(new SetPublishing(false));
  }

  async handleSaveClick(): Promise<void> {
    if (this.saving()) return;
    const { id, title, type } = this.model();
    const language = this.store.selectSnapshot(AuthState.getUserLanguage);
    const copy = new CopyBookmark(id, title, type as ExportType, language, undefined, undefined, this.attempt);
    const request = this.request(copy, CopyBookmarkSuccess, CopyBookmarkFailure);
    // The outcome may hold neither success nor failure; then nothing is shown and the model stays
    // as it was.
    const { success, failure } = await this.saves.track(id, request);
    if (success) {
      this.modelToPublish.set(success.bookmark);
      void this.messages.show(describeSaved(success));
    } else if (failure) void this.messages.show($localize`There was an error adding to your library`);
  }

  async generateIFrameCode(): Promise<void> {
    const { options, dimensions } = this.form.getSettings();
    const action = new GetIFrame(this.modelToPublish(), options, null, dimensions);
    const outcome = this.generate(action, GetIFrameSuccess, GetIFrameFail);
    // Without a success this read throws, so `code` rejects instead of resolving to undefined.
    const code = outcome.then(({ success }) => success!.embed);
    // The promise is handed over before the first `await`, so copying begins within the user's
    // click and not after the answer.
    const isCopied = await this.clipboardService.copyWhenReady(code, "embed");
    const { success, failure } = await outcome;
    if (failure) void this.messages.show($localize`Unable to generate embed code.`);
    // Covers a failure as well as an attempt that `generate` ended without an answer, which stays
    // silent.
    if (!success) return;
    void this.messages.show(
      isCopied
        ? $localize`Successfully copied embed code to clipboard.`
        : $localize`Unable to copy embed code to clipboard.`,
    );
  }

  async generateURL(): Promise<void> {
    const action = new GetURL(this.modelToPublish(), this.form.options);
    const outcome = this.generate(action, GetURLSuccess, GetURLFail);
    const url = outcome.then(({ success }) => success!.url);
    const isCopied = await this.clipboardService.copyWhenReady(url, "url");
    if (!(await outcome).success) return;
    void this.messages.show(
      isCopied ? $localize`Successfully copied link to clipboard.` : $localize`Unable to copy link to clipboard.`,
    );
  }

  /** Answers nothing once the panel is closed: the user may have copied something else since. */
  private generate: typeof this.request = async (action, success, failure) => {
    // One flag serves both link and embed code, so a second request is turned away while either is
    // running.
    if (this.generating()) return { succeeded: false };
    this.generating.set(true);
    const outcome = await this.request(action, success, failure);
    this.generating.set(false);
    return this.destroyRef.destroyed ? { succeeded: false } : outcome;
  };

  private loadQuizQuestions(): void {
    const { id, type, tags } = this.model();
    if (!tags?.includes("quiz")) return;
    // `ngOnInit` has no injection context, so `takeUntilDestroyed` gets the `DestroyRef`
    // explicitly.
    this.storyService
      .getStory(id, type as ExportType)
      .pipe(
        // The model can still be published, only without the quiz settings.
        catchError(() => EMPTY),
        takeUntilDestroyed(this.destroyRef),
      )
      .subscribe(({ chapters }) => this.quizQuestions.set(getQuestionsFromChapters(chapters)));
  }

  private followForm(): void {
    const { formEmbed } = this.form;
    const { options, dimensions } = formEmbed.controls;
    // The emitted value is older than the quiet write of `uiMenu` in `deriveToolStates`, so the
    // options are read from the form again. The form's own rules subscribed first and have run by
    // now.
    options.valueChanges
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.storedOptions.writeEmbedOptions(this.form.options));
    formEmbed.valueChanges
      .pipe(debounceTime(PREVIEW_PAUSE), takeUntilDestroyed())
      .subscribe(() => this.updatePreview());
    // Validity is checked after the pause: typing 450 without stopping dispatches once, and
    // stopping at 45 dispatches nothing, as that is below the minimum.
    dimensions.valueChanges
      .pipe(
        debounceTime(DIMENSIONS_PAUSE),
        // An invalid size would come back with the next panel, hidden under "Responsive".
        filter(() => dimensions.valid),
        takeUntilDestroyed(),
      )
      .subscribe(() => this.store.dispatch(new SetDimensions(dimensions.getRawValue())));
    this.store
      .select(PublishState.getDimensions)
      .pipe(takeUntilDestroyed())
      .subscribe(({ width, height }) => {
        // Writing back what was just typed would move the caret.
        if (!deepEqual({ width, height }, dimensions.value))
          dimensions.setValue({ width, height }, { emitEvent: false });
      });
    effect(() => {
      // These two reads are the effect's only dependencies; signals read inside `untracked` don't
      // make it run again.
      const offered = [this.hasAnatomyLayers(), this.hasSkinVariants()] as const;
      untracked(() => {
        this.form.setOfferedLayers(...offered);
        // `setOfferedLayers` changes `uiMenu` without an event, so the subscription on the form
        // would not refresh the preview.
        this.updatePreview();
      });
    });
  }

  /** A size that is still being typed leaves the preview at its last valid one. */
  private updatePreview(): void {
    const settings = this.form.getSettings();
    const { dimensions, aspectRatio } = this.form.formEmbed.controls;
    const size = settings.dimensions.type === ViewerSizeType.Fixed ? dimensions : aspectRatio;
    // The kept dimensions include their type: switching to Fixed with an invalid width leaves the
    // preview at the former type too, while the other settings still update.
    this.widgetEmbedSettings.update((last) => (size.valid ? settings : { ...settings, dimensions: last.dimensions }));
  }
}
