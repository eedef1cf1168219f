/*
 * Runs one dialog for several ways of storing a model: copying it, saving the open story as a new
 * model, or changing a saved model's title, access and team collections. The action in the dialog
 * data decides what the form starts with, which fields are enabled and which of three requests
 * goes out. Start values and fetched memberships are kept beside the form, so that a submit can
 * work out what differs from them. Each save is tracked by model id outside the dialog, and its
 * outcome ends in a message and, on success, in closing with the result.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, DestroyRef, computed, inject, signal } from "@angular/core";
import { takeUntilDestroyed, toSignal } from "@angular/core/rxjs-interop";
import { NonNullableFormBuilder, ReactiveFormsModule, Validators } from "@angular/forms";
import { MatOption, MatSelect } from "@angular/material/select";
import { AuthState } from "@app/auth/auth.state";
import { canEdit, canEditItem, hasPermission, isTeamModule } from "@app/auth/permissions";
import {
  BookmarkSaveFailed,
  BookmarkSaved,
  CopyBookmark,
  CopyBookmarkFailure,
  CopyBookmarkSuccess,
  SaveBookmark,
  UpdateBookmarkCollections,
  UpdateBookmarkCollectionsError,
  UpdateBookmarkCollectionsSuccess,
} from "@app/bookmarks/bookmarks.actions";
import { BookmarksService } from "@app/bookmarks/bookmarks.service";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";
import type { ExportType } from "@app/core/environment/environment.types";
import { injectRequest } from "@app/core/events/inject-request";
import { idWithPrefix } from "@app/core/util/ids";
import { type OrganizationCollection, TeamPermission } from "@app/core/records/team.records";
import { SetChapterCameraPosition } from "@app/engine/camera/engine-camera.actions";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { PositionsService } from "@app/stage/positions.service";
import { BookmarkAction } from "@app/library/bulk/bookmark-action";
import { CollectionsMissingComponent } from "@app/library/collections/collections-missing.component";
import { GalleryActions } from "@app/library/state/gallery.actions";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { describeRefusedSave } from "@app/core/http/server-errors";
import { MessageService } from "@app/core/events/message.service";
import { type BookmarkEntry, MAX_TITLE_LENGTH } from "@app/story/open/bookmark";
import { StoryService } from "@app/story/open/story.service";
import { GetCollections } from "@app/teams/organizations.actions";
import { OrganizationsService } from "@app/teams/organizations.service";
import { OrganizationsState } from "@app/teams/organizations.state";
import { CharacterCounterComponent } from "@app/ui/forms/character-counter.component";
import { AlertComponent } from "@app/ui/feedback/alert.component";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { SpinnerComponent } from "@app/ui/feedback/spinner.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import {
  DialogActionsDirective,
  DialogContentDirective,
  DialogTitleDirective,
} from "@app/ui/dialog/dialog-parts.directive";
import { Store } from "@ngxs/store";
import { deepEqual } from "fast-equals";
import { map } from "rxjs";
import { describeSaved } from "./describe-saved";
import type { SaveDialogData, SaveDialogResult, SaveFormValue } from "./save-dialog.records";
import { SavesUnderWay } from "./saves-under-way.service";
import { type Memberships, type TeamChanges, getTeamChanges, noTeamChanges } from "./team-changes";

/** Milliseconds for which the viewer offers to open the saved model. */
const OPEN_DURATION = 5000;

const { AddToMyLibrary, Duplicate, Manage, SaveFromEdit, SaveFromView } = BookmarkAction;

/** Saves a model into the user's library, or changes a saved model's title, access and collections. */
@Component({
  selector: "app-save-bookmark-dialog",
  imports: [
    ReactiveFormsModule,
    AlertComponent,
    ButtonComponent,
    SpinnerComponent,
    InputDirective,
    FormFieldComponent,
    DialogActionsDirective,
    DialogContentDirective,
    DialogTitleDirective,
    CharacterCounterComponent,
    CollectionsMissingComponent,
    MatOption,
    MatSelect,
  ],
  templateUrl: "./save-bookmark-dialog.component.html",
})
export class SaveBookmarkDialogComponent {
  private readonly store = inject(Store);
  private readonly dialogRef = inject<DialogRef<SaveDialogResult>>(DialogRef);
  private readonly bookmarksService = inject(BookmarksService);
  private readonly organizationsService = inject(OrganizationsService);
  private readonly positionsService = inject(PositionsService);
  private readonly storyService = inject(StoryService);
  private readonly analytics = inject(VendorAnalyticsService);
  private readonly messages = inject(MessageService);
  private readonly request = injectRequest();
  private readonly destroyRef = inject(DestroyRef);

  readonly settings = inject<SaveDialogData>(DIALOG_DATA);
  private readonly bookmark = this.settings.bookmark;
  private readonly action = this.settings.action;
  /**
   * Role and team are read once. The permissions and the form's start values below derive from
   * these snapshots and don't follow later changes in the store.
   */
  private readonly role = this.store.selectSnapshot(AuthState.getUserRole);
  private readonly organization = this.store.selectSnapshot(OrganizationsState.getOrganization);

  protected readonly canAddTeamBookmarks =
    !!this.organization && hasPermission(this.role, TeamPermission.AddTeamBookmarks);
  /**
   * A save from the studio creates a new model, so the user's rights on the source don't count
   * there.
   */
  protected readonly canEditBookmark = this.action === SaveFromEdit || canEditItem(this.role, this.bookmark);
  protected readonly canEditInStudio = canEdit(this.role);
  /** Of a team's module only the collections can be managed. Saved as a new model, it is a source like any other. */
  private readonly isGroupModule = this.action === Manage && isTeamModule(this.bookmark);
  /** Who else may edit a model keeps its access as it is: the service refuses other wishes. */
  private readonly canChangeAccess =
    this.action !== Manage || !!this.bookmark.is_owner || hasPermission(this.role, TeamPermission.EditAllTeamBookmarks);
  /** Members of a team share with it alone, but can take back what they shared with everybody before. */
  protected readonly offersSharing = this.organization
    ? this.action === Manage && !!this.bookmark.is_owner && this.bookmark.tags.includes("public")
    : this.action !== AddToMyLibrary;
  protected readonly isFromView = this.action === SaveFromView;
  protected readonly dialogTitle = this.getDialogTitle();
  protected readonly maxTitleLength = MAX_TITLE_LENGTH;

  /**
   * What the form opened with, kept for comparison when saving. It reads the action, the team and
   * isGroupModule through the two methods, so it has to come after those fields and before the
   * form.
   */
  private readonly start = { title: this.initFormTitle(), ...this.initFormAccess() };
  /**
   * The pattern asks for at least one visible character, because Validators.required alone accepts
   * a title made of spaces.
   */
  protected readonly form = inject(NonNullableFormBuilder).group({
    title: [this.start.title, [Validators.required, Validators.maxLength(MAX_TITLE_LENGTH), Validators.pattern(/\S/)]],
    addTo: [this.start.addTo, Validators.required],
    modelPermissions: [this.start.modelPermissions],
    publicAccess: [this.start.publicAccess],
    selectedCollections: [[] as number[]],
    includeViewChanges: [false],
  });
  /**
   * Values that valueChanges emits leave out disabled controls, and title, access or collections
   * may be disabled here. The raw value holds every field, so comparisons and the saved entry
   * don't lose any.
   */
  protected readonly value = toSignal(this.form.valueChanges.pipe(map(() => this.form.getRawValue())), {
    initialValue: this.form.getRawValue(),
  });

  protected readonly collections = this.store.selectSignal(OrganizationsState.getCollections);
  private readonly loadingCollections = this.store.selectSignal(OrganizationsState.getCollectionsLoading);
  protected readonly membershipsMissing = signal(false);
  private readonly saves = inject(SavesUnderWay);
  /**
   * Looked up by the model's id and not by this dialog, so a dialog opened again for the same
   * model is busy until the earlier save ends.
   */
  protected readonly saving = computed(() => this.saves.has(this.bookmark.id));
  /**
   * Maps the id of each collection that holds the model to the id of the model's entry in it, or
   * to null where none came along. Empty until the query has answered.
   */
  private readonly contentCollectionsMap = signal<Memberships>(new Map());
  /**
   * Made once per dialog, so that a repeated submit after a failure carries the same id as the
   * first one.
   */
  private readonly attempt = idWithPrefix();

  protected readonly addToTeam = computed(() => this.value().addTo === "team");
  /**
   * Lays the start values over the current ones. The result equals the current value only if title
   * and access are untouched: with "Heart" at the start and "Mine" typed, the overlay says "Heart"
   * and the form is dirty. Collections and includeViewChanges aren't among the start values, so
   * they don't count here.
   */
  private readonly titleAccessDirty = computed(() => !deepEqual({ ...this.value(), ...this.start }, this.value()));
  /**
   * Compared as sets, because the order of selection means nothing: 12 and 11 equal 11 and 12.
   */
  private readonly collectionsDirty = computed(
    () => !deepEqual(new Set(this.value().selectedCollections), new Set(this.contentCollectionsMap().keys())),
  );
  private readonly formUnchanged = computed(() => !this.titleAccessDirty() && !this.collectionsDirty());

  constructor() {
    const { title, addTo, modelPermissions } = this.form.controls;
    // A disabled control is also left out of validation, so a module's title that breaks the rules
    // for titles doesn't block a change of its collections.
    if (this.isGroupModule) title.disable();
    if (this.isGroupModule || !this.canChangeAccess) for (const control of [addTo, modelPermissions]) control.disable();
    // Asks for the team's collections unless the store already has them. While they load,
    // canSubmit is false.
    if (this.organization && !this.collections()) this.store.dispatch(new GetCollections(this.organization.id));
    this.getMemberships();
  }

  protected get canSubmit(): boolean {
    // An unchanged form is a reason to refuse only when managing. A copy is worth saving just as
    // the form opened.
    const isPointless = this.action === Manage && this.formUnchanged();
    return !isPointless && !this.loadingCollections() && !this.saving() && !this.form.invalid;
  }

  /** Going back closes the dialog, but a save runs on, and the user still hears what came of it. */
  async handleSubmit(): Promise<void> {
    if (!this.canSubmit) return;
    const entry = this.getBookmarkEntry();
    // The request for a team's module carries nothing but collections. With none to add or remove
    // there is nothing to send, so the dialog closes without a result.
    if (this.isGroupModule && !entry.addCollections.length && !entry.removeCollections.size) {
      return this.dialogRef.close();
    }
    const { includeViewChanges } = this.value();
    this.analytics.track("Save Bookmark", { action: this.action, includeChanges: includeViewChanges });
    // Preventing this event makes the browser ask before the tab is closed. The function is kept
    // in a constant because removing the listener needs the same reference.
    const keepTab = (event: Event) => event.preventDefault();
    window.addEventListener("beforeunload", keepTab);
    // The code after this await also runs when the dialog has been destroyed meanwhile, so
    // whatever follows must cope with a missing view.
    const { success, failure } = await this.saves.track(this.bookmark.id, this.send(entry));
    window.removeEventListener("beforeunload", keepTab);
    if (success) this.handleSaveSuccess(success);
    else if (failure) this.handleSaveFailure(entry.title, failure);
  }

  handleCancelClick(): void {
    this.dialogRef.close();
  }

  /**
   * Turns the form into what is sent. Team changes are worked out only for a user with a team, the
   * permission to add to it and the right to edit the model; for others the entry carries none.
   */
  getBookmarkEntry(): BookmarkEntry & TeamChanges {
    const value = this.value();
    // A new model is in no collection yet, and the memberships of its source are not its to end.
    const memberships = this.action === Manage ? this.contentCollectionsMap() : new Map();
    // A new model states its public access outright, a managed one only after a change. A public
    // model that the user unticks sends false; left ticked, it sends no such key at all.
    const isNewOrChanged = this.action !== Manage || value.publicAccess !== this.start.publicAccess;
    // Without an id the open story is stored as a new model. Title and storedTitle are equal when
    // the user left the name alone.
    return {
      isOwner: true,
      id: this.savesOpenStory ? undefined : this.bookmark.id,
      attempt: this.attempt,
      title: value.title,
      storedTitle: this.start.title,
      viewMode: this.bookmark.viewMode,
      // A user who isn't shown the choice, or doesn't touch it, leaves it as it is.
      ...(this.offersSharing && isNewOrChanged && { public_access: value.publicAccess }),
      ...(this.organization && this.canAddTeamBookmarks && this.canEditBookmark
        ? getTeamChanges(value, this.start, this.bookmark, this.organization.id, this.collections() ?? [], memberships)
        : noTeamChanges()),
    };
  }

  /**
   * Tells whether the story as it is open gets saved, or the stored model is addressed by its id.
   * From the viewer this follows the includeViewChanges choice, so it can change while the dialog
   * is open.
   */
  private get savesOpenStory(): boolean {
    return this.action === SaveFromEdit || (this.isFromView && this.value().includeViewChanges);
  }

  private getDialogTitle(): string {
    if (this.action === Manage) return $localize`Manage`;
    if (this.action === Duplicate) return $localize`Duplicate`;
    const isSaveAs = this.action === SaveFromEdit || (this.isFromView && this.bookmark.type === "bookmark");
    return isSaveAs ? $localize`Save As` : $localize`Save this Model`;
  }

  /**
   * Shortens a copy's title after the prefix is added, so that the form doesn't open invalid.
   * "Copy of " takes 8 characters: a title of 58 makes 66 and is cut to the limit of 60. A missing
   * title becomes empty, which the form refuses until the user types one.
   */
  private initFormTitle(): string {
    const title = this.bookmark.title ?? "";
    const isCopy = this.action === Duplicate || (this.isFromView && this.bookmark.type === "bookmark");
    return isCopy ? $localize`Copy of ${title}:title:`.slice(0, MAX_TITLE_LENGTH) : title;
  }

  /**
   * Reads the team's present access only when managing. A copy starts as private and view-only,
   * even if its source is shared with the team. A team's module is fixed to the team, and its
   * access controls are disabled.
   */
  private initFormAccess(): Pick<SaveFormValue, "addTo" | "modelPermissions" | "publicAccess"> {
    const { organization, bookmark } = this;
    const publicAccess = bookmark.tags.includes("public");
    if (this.isGroupModule) return { addTo: "team", modelPermissions: "view", publicAccess };
    const access =
      organization && this.action === Manage
        ? this.bookmarksService.getOrganizationBookmarkGroup(bookmark, organization)
        : undefined;
    return {
      addTo: access?.visible ? "team" : "private",
      modelPermissions: access?.member_edit ? "viewEdit" : "view",
      publicAccess,
    };
  }

  /** Until the model's memberships are known their field is disabled, and saving changes none. */
  protected getMemberships(): void {
    // A save from the studio starts with no collections selected, so there is nothing to ask for.
    if (!this.organization || this.action === SaveFromEdit) return;
    const { id: group_id } = this.organization;
    const { id: content_id, type: content_type } = this.bookmark;
    const { selectedCollections } = this.form.controls;
    // Disabled before subscribing: an answer that arrives at once enables the field again, and
    // disabling it afterwards would leave it locked.
    selectedCollections.disable();
    this.membershipsMissing.set(false);
    // With include_content each returned collection brings the model's own entry, whose id is kept
    // for removals. The query is dropped when the dialog is destroyed.
    this.organizationsService
      .getCollections({ group_id, content_type, content_id, include_content: 1 })
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        next: (holders) => {
          selectedCollections.enable();
          this.initFormSelectedCollections(holders);
        },
        error: () => this.membershipsMissing.set(true),
      });
  }

  /**
   * Collection 11 with entry 501 becomes the pair 11 to 501, and 11 is preselected. For a copy the
   * same preselection holds the source's collections, which getBookmarkEntry then treats as
   * additions.
   */
  private initFormSelectedCollections(contentCollections: readonly OrganizationCollection[]): void {
    const memberships = new Map(
      contentCollections.map(({ collection_id, collection_content }) => [
        collection_id,
        collection_content?.[0]?.collection_content_id ?? null,
      ]),
    );
    this.contentCollectionsMap.set(memberships);
    this.form.controls.selectedCollections.setValue([...memberships.keys()]);
  }

  /**
   * Chooses the request: collections alone for a team's module, a copy by id for a new model
   * without the viewer's changes, and SaveBookmark for the open story or a managed model. Each
   * comes with the two outcomes it waits for.
   */
  private send(entry: BookmarkEntry & TeamChanges) {
    const { addCollections, removeCollections } = entry;
    if (this.isGroupModule) {
      return this.request(
        new UpdateBookmarkCollections(this.bookmark, addCollections, removeCollections),
        UpdateBookmarkCollectionsSuccess,
        UpdateBookmarkCollectionsError,
      );
    }
    if (this.action !== Manage && !this.savesOpenStory) {
      return this.request(this.createCopy(entry), CopyBookmarkSuccess, CopyBookmarkFailure);
    }
    const includeCameraPositions = this.savesOpenStory && this.value().includeViewChanges;
    // Has to precede the request, so that the chapter already has its new camera position when the
    // story is saved.
    if (includeCameraPositions) this.recordCamera();
    return this.request(
      new SaveBookmark(entry, this.savesOpenStory, includeCameraPositions),
      BookmarkSaved,
      BookmarkSaveFailed,
    );
  }

  /**
   * The copy takes a single team grant, the entry's first. A private copy has an empty list, which
   * gives undefined. A user who may not add to the team sends no collection list at all, not an
   * empty one.
   */
  private createCopy(entry: BookmarkEntry & TeamChanges): CopyBookmark {
    const { attempt, title, add_group_access: grants, addCollections, public_access: publicAccess } = entry;
    const { id, type } = this.bookmark;
    const language = this.store.selectSnapshot(AuthState.getUserLanguage);
    const collections = this.canAddTeamBookmarks ? addCollections : undefined;
    return new CopyBookmark(id, title, type as ExportType, language, grants[0], collections, attempt, publicAccess);
  }

  private recordCamera(): void {
    const chapterId = this.store.selectSnapshot(StoryChaptersSelectors.getSelectedChapterId);
    // Without the selection, the view of a revealed structure would show what covers it.
    if (!chapterId || this.store.selectSnapshot(EngineNodesState.getRevealedIds)) return;
    try {
      this.store.dispatch(new SetChapterCameraPosition(chapterId, this.positionsService.captureCamera()));
    } catch {
      // Still loading: it begins where it did.
    }
  }

  private handleSaveSuccess(result: SaveDialogResult): void {
    // The dialog of a team's module stands over the gallery that lists it.
    if (this.isGroupModule) this.store.dispatch(new GalleryActions.SearchStudio());
    // Opening is offered only from the viewer, while the dialog still exists, and for a result
    // that carries a story. A user who has left gets the plain message.
    const open =
      !this.destroyRef.destroyed && this.isFromView && "story" in result
        ? {
            label: $localize`Open`,
            duration: OPEN_DURATION,
            run: () => this.storyService.loadNewBookmark(result.bookmark),
          }
        : undefined;
    void this.messages.show(this.describeSuccess(result), open);
    this.dialogRef.close(result);
  }

  /**
   * New models, and managed ones whose collections were refused, are described by describeSaved.
   * Otherwise the text depends on whose library the model is in now: made private by someone other
   * than its owner, it leaves that person's reach. A team's module keeps "team" as its access and
   * gets the general text.
   */
  private describeSuccess(result: SaveDialogResult): string {
    if ("story" in result && (this.action !== Manage || result.lacksCollections)) return describeSaved(result);
    const { title } = result.bookmark;
    return !this.bookmark.is_owner && this.value().addTo === "private"
      ? $localize`"${title}:title:" was moved to its author's private library.`
      : $localize`Your updates to "${title}:title:" have been saved to your library.`;
  }

  /**
   * Prefers the explanation drawn from the error, and falls back on a general message when there
   * is no error or the explanation is empty. The dialog isn't closed, so the input is kept for
   * another try.
   */
  private handleSaveFailure(title: string, failure: object): void {
    const refusal = "error" in failure ? describeRefusedSave(title, failure.error) : "";
    const message =
      failure instanceof CopyBookmarkFailure
        ? $localize`There was an error adding to your library`
        : $localize`Unable to save bookmark "${title}:title:". Please try again.`;
    void this.messages.show(refusal || message);
  }
}
