/*
 * Shows the open story's title, tags and source information in a form and stores each edit at
 * once. `showStory` copies the story into the form without a value event, and `write` sends the
 * form's values to the store when they differ from the story. Light libraries stay outside the
 * form: `loadLibrary` loads one by its typed id and adds it to the story's list. Both paths
 * compare through `readSettings`, so an edit that comes back from the store causes no second
 * write.
 */
import { NgTemplateOutlet, UpperCasePipe } from "@angular/common";
import { Component, computed, effect, inject, signal, untracked } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { FormControl, FormGroup, FormsModule, ReactiveFormsModule } from "@angular/forms";
import { Store, select } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { SetBookmarkText } from "@app/bookmarks/bookmarks.actions";
import { BookmarksSelectors } from "@app/bookmarks/bookmarks.selectors";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { AssetService } from "@app/story/chapters/asset.service";
import { MessageService } from "@app/core/events/message.service";
import { MAX_TITLE_LENGTH } from "@app/story/open/bookmark";
import { SetStoryLightLibs, SetStorySourceInfo, SetStoryTags, SetStoryText } from "@app/story/open/story.actions";
import type { SourceInfo, Story } from "@app/story/open/story.records";
import { watchOpening } from "@app/story/open/opening";
import { StoryState } from "@app/story/open/story.state";
import { PendingEditsService } from "@app/core/undo/pending-edits.service";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { TabComponent } from "@app/ui/containers/tab.component";
import { TabsComponent } from "@app/ui/containers/tabs.component";
import { DialogHeaderComponent } from "@app/ui/dialog/dialog-header.component";
import { DialogContentDirective } from "@app/ui/dialog/dialog-parts.directive";
import { CharacterCounterComponent } from "@app/ui/forms/character-counter.component";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { SourceInfoFormComponent } from "../../editors/story/source-info-form.component";
import { StoryTagsComponent } from "../../editors/story/story-tags.component";
import { injectStoryLightLibraries } from "./story-light-libraries";

/**
 * Fills gaps so that a story without these fields equals the form that shows it. A missing
 * `references` becomes an empty list, and `audit` gets `enabled: false` unless the story has its
 * own value.
 */
function readSettings({ displayName, tags, sourceInfo }: Story) {
  return {
    displayName: displayName ?? "",
    tags: tags ?? [],
    sourceInfo: {
      ...sourceInfo,
      references: sourceInfo?.references ?? [],
      audit: { enabled: false, ...sourceInfo?.audit },
    } as SourceInfo,
  };
}

/** The dialog for the story's title, source information, tags and light libraries. Every change applies at once. */
@Component({
  selector: "app-story-settings",
  imports: [
    ButtonComponent,
    CharacterCounterComponent,
    DialogContentDirective,
    DialogHeaderComponent,
    FormFieldComponent,
    FormsModule,
    InputDirective,
    NgTemplateOutlet,
    ReactiveFormsModule,
    SourceInfoFormComponent,
    StoryTagsComponent,
    TabComponent,
    TabsComponent,
    UpperCasePipe,
  ],
  templateUrl: "./story-settings.component.html",
  host: { class: "block", "(keydown.escape)": "pendingEdits.flush()" },
})
export class StorySettingsComponent {
  private readonly store = inject(Store);
  private readonly assetService = inject(AssetService);
  private readonly messages = inject(MessageService);
  private readonly story = select(StoryState.getStory);
  private readonly bookmark = select(BookmarksSelectors.getSelectedBookmark);

  protected readonly pendingEdits = inject(PendingEditsService);
  protected readonly isPartner = environment.application === Application.Vond;
  protected readonly maxTitleLength = MAX_TITLE_LENGTH;
  protected readonly lights = injectStoryLightLibraries(this.isPartner);
  protected readonly newLightLibId = signal("");
  /**
   * A bookmark without an update date shows its creation date; without a selected bookmark there
   * is none.
   */
  protected readonly updateDate = computed(
    () => this.bookmark()?.update_date_time ?? this.bookmark()?.create_date_time,
  );
  protected readonly form = new FormGroup({
    displayName: new FormControl("", { nonNullable: true }),
    tags: new FormControl<string[]>([], { nonNullable: true }),
    sourceInfo: new FormControl<SourceInfo>({}, { nonNullable: true }),
  });

  constructor() {
    // Fills the form during construction, since the effect doesn't run until later. Being ahead of
    // the subscription doesn't matter, as `show` emits nothing.
    this.showStory();
    effect(() => this.showStory());
    this.form.valueChanges.pipe(takeUntilDestroyed()).subscribe(() => this.write());
  }

  protected async loadLibrary(): Promise<void> {
    const id = this.newLightLibId().trim();
    // An id already in the list ends here, and the field keeps its text.
    if (this.lights.ids().includes(id)) return this.messages.show($localize`${id}:id: is already loaded.`);
    // Must be created before the await, so that it covers the time of loading. If another story
    // was opened meanwhile, the result is dropped without a message.
    const isOpen = watchOpening(this.store);
    // A failed load becomes undefined, so it takes the same branch as an empty result.
    const library = await this.assetService.loadLightLib(id).catch(() => undefined);
    if (!isOpen()) return;
    if (!library) return this.messages.show($localize`Unable to load ${id}:id:.`);
    // The library's own `libId` is stored, which may differ from the typed id, hence the set: with
    // ["a", "b"] in the list, typing "c" for a library whose `libId` is "b" leaves ["a", "b"].
    this.store.dispatch(new SetStoryLightLibs([...new Set([...this.lights.ids(), library.libId])]));
    // Cleared on success only, so an id that failed can be corrected.
    this.newLightLibId.set("");
    await this.messages.show($localize`Successfully loaded ${id}:id:.`);
  }

  /** Brings back the title after its field was left empty. */
  protected showStory(): void {
    this.show(this.story());
  }

  private show(story: Story | undefined): void {
    const settings = story && readSettings(story);
    // After `write` the story matches the form and this returns, so the fields aren't set again
    // while the user types. Without a story the form stays as it is.
    if (!settings || deepEqual(settings, this.form.getRawValue())) return;
    // The effect is to depend on the story alone, not on signals that the controls read while they
    // take their values.
    untracked(() => this.form.setValue(settings, { emitEvent: false }));
  }

  private write(): void {
    const story = this.story();
    const value = this.form.getRawValue();
    // The service stores no model without a title.
    if (!value.displayName.trim()) value.displayName = story?.displayName ?? "";
    // A blank title was replaced by the stored one in `value`, not in the field. With "Heart"
    // stored and the field emptied, nothing differs and nothing is sent; a changed tag is still
    // stored, along with "Heart".
    if (!story || deepEqual(value, readSettings(story))) return;
    // The title goes to both the story and the bookmark, which each hold a copy.
    this.store.dispatch([
      new SetStoryText(value.displayName),
      new SetBookmarkText(value.displayName),
      new SetStorySourceInfo(value.sourceInfo),
      new SetStoryTags(value.tags),
    ]);
  }
}
