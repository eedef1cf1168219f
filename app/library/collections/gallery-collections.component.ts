/*
 * Lists the user's private models, the team's models and the team's collections, and carries out
 * the changes to those collections. Adding, renaming, removing and reordering each send an action
 * through request, wait for its outcome and read the list again where it may be out of date. The
 * list on screen is a copy of the stored one, so a drop can show before the service answers.
 * Selecting dispatches a search config, and the config in the gallery state decides in turn which
 * collection is current. Adding and removing lead the user to another search only if the gallery
 * still shows the one they started from.
 */
import { CdkDrag, type CdkDragDrop, CdkDropList } from "@angular/cdk/drag-drop";
import {
  Component,
  DestroyRef,
  ElementRef,
  Injector,
  afterNextRender,
  computed,
  inject,
  input,
  linkedSignal,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { MatTooltip } from "@angular/material/tooltip";
import { injectRequest } from "@app/core/events/inject-request";
import { AuthState } from "@app/auth/auth.state";
import {
  CollectionSearchConfig,
  OrganizationSearchConfig,
  PrivateSearchConfig,
  SearchType,
} from "@app/bookmarks/search/search.records";
import { GalleryActionMode } from "@app/core/environment/shared-enums";
import type { OrganizationCollection } from "@app/core/records/team.records";
import { moveArrayItem } from "@app/core/util/arrays";
import { MessageService } from "@app/core/events/message.service";
import * as Teams from "@app/teams/organizations.actions";
import { OrganizationsState } from "@app/teams/organizations.state";
import { UsersState } from "@app/teams/users.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { NavigationListItemComponent } from "@app/ui/containers/navigation-list.component";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { DropListScrollDirective } from "@app/ui/drop-list-scroll.directive";
import { IconComponent } from "@app/ui/icon.component";
import { Store, select } from "@ngxs/store";
import { filter } from "rxjs";
import { GalleryActions } from "../state/gallery.actions";
import { isPicker } from "../state/gallery.records";
import { GalleryState } from "../state/gallery.state";
import { openCollectionNameDialog } from "./collection-name-dialog.component";
import { CollectionsMissingComponent } from "./collections-missing.component";
import { GalleryBannerComponent } from "./gallery-banner.component";
import { GalleryCollectionComponent } from "./gallery-collection.component";
import { TeamJoinNotificationComponent } from "./team-join-notification.component";

/** The `data-id` of the team's "All Models". */
const ALL_MODELS_ID = 0;

/** The side panel of the user's own library: private models, the team's models and its collections. */
@Component({
  selector: "app-gallery-collections",
  imports: [
    ButtonComponent,
    CdkDrag,
    CdkDropList,
    CollectionsMissingComponent,
    DropListScrollDirective,
    GalleryBannerComponent,
    GalleryCollectionComponent,
    IconComponent,
    MatTooltip,
    NavigationListItemComponent,
    TeamJoinNotificationComponent,
  ],
  templateUrl: "./gallery-collections.component.html",
  styles: `
    .cdk-drag-preview {
      border-radius: 6px;
      background: white;
      box-shadow: var(--shadow-popup);
      list-style: none;
    }

    .cdk-drag-placeholder {
      opacity: 0.3;
    }

    .cdk-drop-list-dragging .cdk-drag {
      transition: transform 150ms;
    }
  `,
  host: { class: "block py-4" },
})
export class GalleryCollectionsComponent {
  readonly actionMode = input(GalleryActionMode.Explore);

  private readonly store = inject(Store);
  private readonly dialogs = inject(DialogService);
  private readonly messages = inject(MessageService);
  private readonly injector = inject(Injector);
  private readonly destroyRef = inject(DestroyRef);
  private readonly request = injectRequest();
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly searchConfig = select(GalleryState.getSearchConfig);
  /**
   * A missing list and an empty one differ: readCollections treats only the first as never loaded,
   * whereas copyCollections gives an empty array for both.
   */
  private readonly storedCollections = select(OrganizationsState.getCollections);

  protected readonly types = SearchType;
  protected readonly isPicker = computed(() => isPicker(this.actionMode()));
  protected readonly searchType = select(GalleryState.getSearchType);
  protected readonly userProfile = select(AuthState.getUserProfile);
  protected readonly isAdmin = select(AuthState.isAdmin);
  protected readonly organization = select(OrganizationsState.getOrganization);
  protected readonly loading = select(OrganizationsState.getCollectionsLoading);
  protected readonly adding = select(OrganizationsState.getAddingCollection);
  protected readonly reordering = select(OrganizationsState.getReorderingCollections);
  private readonly renaming = select(OrganizationsState.getCollectionRenaming);
  protected readonly isPrivateUser = select(AuthState.isPrivateUser);
  protected readonly eligibleOrganizations = select(UsersState.getEligibleOrganizations);
  /** A copy, so that a drop shows before the service has agreed. */
  protected readonly collections = linkedSignal(() => this.copyCollections());
  /** False for an unfinished rename: it refers to a record of an earlier list. */
  protected readonly isRenaming = computed(() => this.collections().some((entry) => entry === this.renaming()));
  /**
   * Other kinds of search have no collection, so no entry is marked for them.
   */
  protected readonly collectionId = computed(() => {
    const config = this.searchConfig();
    return config?.type === SearchType.Collection ? config.collectionId : undefined;
  });

  constructor() {
    // Reads the collections for the first team and again whenever the store gives another one; the
    // filter skips the time without a team. takeUntilDestroyed has no argument here and therefore
    // works only in an injection context such as the constructor.
    this.store
      .select(OrganizationsState.getOrganization)
      .pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe(({ id }) => void this.readCollections(id));
  }

  handleSelectPrivate(): void {
    this.store.dispatch(new GalleryActions.SetSearchConfig(new PrivateSearchConfig()));
  }

  /**
   * Needs a team: the id is read without a check.
   */
  loadAllTeamModels(): void {
    this.store.dispatch(new GalleryActions.SetSearchConfig(new OrganizationSearchConfig(this.organization()!.id)));
  }

  handleAddCollection(): void {
    // Taken before the dialog opens, so the collection goes to the team it was asked for even if
    // the store's team changes meanwhile.
    const { id } = this.organization()!;
    openCollectionNameDialog(this.dialogs).closed.subscribe((name) => name && void this.addCollection(id, name));
  }

  protected async renameCollection(collection: OrganizationCollection, name: string): Promise<void> {
    const { group_id, collection_id } = collection;
    // The entry itself already shows the new name at this point. If the request reports neither
    // success nor failure, nothing further happens.
    const { succeeded, failure } = await this.request(
      new Teams.RenameCollection(collection, name),
      Teams.RenameCollectionSuccess,
      Teams.RenameCollectionError,
    );
    if (failure) void this.messages.show($localize`There was a problem renaming the collection.`);
    // After a failure, too: somebody else may have deleted the collection, and no second try would help.
    if (succeeded || failure) await this.readCollections(group_id);
    // Comes after the list has been read again, as the renamed collection may have another place
    // in it.
    if (succeeded) this.scrollToCollection(collection_id);
  }

  protected async removeCollection(collection: OrganizationCollection): Promise<void> {
    const { group_id, collection_name } = collection;
    // Has to be taken before the request, to remember the search that was on show when the
    // deletion was asked for.
    const isAsBefore = this.watchSearch();
    const { succeeded, failure } = await this.request(
      new Teams.RemoveCollection(collection),
      Teams.RemoveCollectionSuccess,
      Teams.RemoveCollectionError,
    );
    if (failure) void this.messages.show($localize`There was a problem deleting the collection.`);
    if (succeeded) void this.messages.show($localize`Successfully deleted "${collection_name}:name:".`);
    // Leaves for the team's models before the list is read again, so that the gallery doesn't stay
    // on a collection that has just been deleted.
    if (succeeded && isAsBefore()) {
      this.scrollToCollection(ALL_MODELS_ID);
      this.loadAllTeamModels();
    }
    // Also after a failure, because the list on show may no longer match the service's.
    if (succeeded || failure) await this.readCollections(group_id);
  }

  /**
   * The two indexes are positions in the drop list, so the template has to draw the entries in the
   * order of collections.
   */
  handleDrop({ previousIndex, currentIndex }: CdkDragDrop<unknown>): void {
    // An entry dropped where it was picked up causes no request.
    if (previousIndex === currentIndex) return;
    // Changes the local copy first and then sends the whole new order. The copy keeps it until the
    // stored collections change or a failure resets it.
    this.collections.update((collections) => moveArrayItem(collections, previousIndex, currentIndex));
    void this.reorderCollections(this.organization()!.id, this.collections());
  }

  /**
   * Switches the sidenav off and keeps its other settings.
   */
  handleTeamJoinInteracted(): void {
    this.store.dispatch(
      new GalleryActions.SetSidenav({ ...this.store.selectSnapshot(GalleryState.getSidenav), enabled: false }),
    );
  }

  private async addCollection(organizationId: number, name: string): Promise<void> {
    // Adding takes two requests, during which the user may well open something else.
    const isAsBefore = this.watchSearch();
    const { succeeded, failure } = await this.request(
      new Teams.AddCollection(organizationId, name),
      Teams.AddCollectionSuccess,
      Teams.AddCollectionError,
    );
    if (failure) void this.messages.show($localize`There was a problem adding the collection.`);
    if (!succeeded) return;
    void this.messages.show($localize`Successfully added "${name}:name:".`);
    // The id of the new collection is known only from the list, so the list has to be read before
    // the lookup. The lookup goes by name and relies on names being unique, which the dialog
    // checks against the stored collections.
    await this.readCollections(organizationId);
    const added = this.storedCollections()?.find(({ collection_name }) => collection_name === name);
    // Without the collection, for instance after a failed read, or with another search on show,
    // the user stays where they are.
    if (!added || !isAsBefore()) return;
    this.loadCollection(added);
    this.scrollToCollection(added.collection_id);
  }

  private async reorderCollections(organizationId: number, collections: OrganizationCollection[]): Promise<void> {
    const { failure } = await this.request(
      new Teams.ReorderCollections(organizationId, collections),
      Teams.ReorderCollectionsSuccess,
      Teams.ReorderCollectionsError,
    );
    // Success needs no further step: the drop already shows the new order.
    if (!failure) return;
    // Puts the stored order back at once. Waiting for the read wouldn't be enough: if that fails
    // too, the stored list doesn't change and the rejected order would stay on screen.
    this.collections.set(this.copyCollections());
    void this.messages.show($localize`There was a problem re-ordering the collections.`);
    await this.readCollections(organizationId);
  }

  private async readCollections(organizationId: number): Promise<void> {
    const { failure } = await this.request(
      new Teams.GetCollections(organizationId),
      Teams.GetCollectionsSuccess,
      Teams.GetCollectionsError,
    );
    // Without any stored list the message is left out, since CollectionsMissingComponent reports
    // that case in the panel. The message is for a failed refresh of a list that is still on show.
    if (!failure || !this.storedCollections()) return;
    // Calls this method again for the same team, so another failure offers another try.
    const retry = { label: $localize`Try again`, run: () => void this.readCollections(organizationId) };
    // Callers that await the reading go on after a failure only when the message's promise has
    // settled.
    await this.messages.show($localize`The collections could not be loaded.`, retry);
  }

  /** Gives a function that tells whether the gallery still shows the same search: nobody is led away from another. */
  private watchSearch(): () => boolean {
    // The object itself serves as the mark. Selecting the same collection again creates a new
    // config, and that counts as a change.
    const config = this.searchConfig();
    // Once the panel is gone the answer is false, so a late reply can't change the search.
    return () => !this.destroyRef.destroyed && this.searchConfig() === config;
  }

  private loadCollection({ group_id, collection_id }: OrganizationCollection): void {
    this.store.dispatch(new GalleryActions.SetSearchConfig(new CollectionSearchConfig(group_id, collection_id)));
  }

  private scrollToCollection(id: number): void {
    // A request may end after the panel was destroyed, and its injector can't be used then.
    if (this.destroyRef.destroyed) return;
    // A newly added entry is in the page only after the next render. The query stays within this
    // panel, and an id that isn't drawn is passed over.
    afterNextRender(() => this.element.querySelector(`[data-id="${id}"]`)?.scrollIntoView({ block: "center" }), {
      injector: this.injector,
    });
  }

  private copyCollections(): OrganizationCollection[] {
    const collections = this.storedCollections();
    // The array is new but the records in it are the stored ones. Reordering therefore leaves the
    // store's array alone, while isRenaming can still find its record by identity.
    return Array.isArray(collections) ? [...collections] : [];
  }
}
