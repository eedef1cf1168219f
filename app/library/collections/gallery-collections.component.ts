import { CdkDrag, type CdkDragDrop, CdkDropList } from "@angular/cdk/drag-drop";
import {
  ChangeDetectionStrategy,
  Component,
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
import { injectFollow } from "@app/core/events/follow";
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
import { IconComponent } from "@app/ui/icon.component";
import { Actions, Store, ofActionDispatched, select } from "@ngxs/store";
import { filter, take } from "rxjs";
import { GalleryActions } from "../state/gallery.actions";
import { GalleryState } from "../state/gallery.state";
import { openCollectionNameDialog } from "./collection-name-dialog.component";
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
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GalleryCollectionsComponent {
  readonly actionMode = input(GalleryActionMode.Explore);

  private readonly store = inject(Store);
  private readonly actions = inject(Actions);
  private readonly dialogs = inject(DialogService);
  private readonly messages = inject(MessageService);
  private readonly injector = inject(Injector);
  private readonly follow = injectFollow();
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly searchConfig = select(GalleryState.getSearchConfig);
  private readonly storedCollections = select(OrganizationsState.getCollections);

  protected readonly types = SearchType;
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
  protected readonly collectionId = computed(() => {
    const config = this.searchConfig();
    return config?.type === SearchType.Collection ? config.collectionId : undefined;
  });

  constructor() {
    this.observeCollections();
  }

  handleSelectPrivate(): void {
    this.store.dispatch(new GalleryActions.SetSearchConfig(new PrivateSearchConfig()));
  }

  loadAllTeamModels(): void {
    this.store.dispatch(new GalleryActions.SetSearchConfig(new OrganizationSearchConfig(this.organization()!.id)));
  }

  handleAddCollection(): void {
    openCollectionNameDialog(this.dialogs, { groupId: this.organization()!.id });
  }

  handleDrop({ previousIndex, currentIndex }: CdkDragDrop<unknown>): void {
    if (previousIndex === currentIndex) return;
    this.collections.update((collections) => moveArrayItem(collections, previousIndex, currentIndex));
    this.store.dispatch(new Teams.ReorderCollections(this.organization()!.id, this.collections()));
  }

  handleTeamJoinInteracted(): void {
    this.store.dispatch(
      new GalleryActions.SetSidenav({ ...this.store.selectSnapshot(GalleryState.getSidenav), enabled: false }),
    );
  }

  private observeCollections(): void {
    this.store
      .select(OrganizationsState.getOrganization)
      .pipe(filter(Boolean), takeUntilDestroyed())
      .subscribe(({ id }) => this.store.dispatch(new Teams.GetCollections(id)));

    const show = (message: string) => void this.messages.show(message);
    this.follow(Teams.AddCollectionSuccess, (action) => this.handleAddCollectionSuccess(action));
    this.follow(Teams.RemoveCollectionSuccess, (action) => this.handleRemoveCollectionSuccess(action));
    this.follow(Teams.RenameCollectionSuccess, (action) => this.handleRenameCollectionSuccess(action));
    this.follow(Teams.AddCollectionError, () => show($localize`There was a problem adding the collection.`));
    this.follow(Teams.RemoveCollectionError, () => show($localize`There was a problem deleting the collection.`));
    this.follow(Teams.RenameCollectionError, () => show($localize`There was a problem renaming the collection.`));
    this.follow(Teams.ReorderCollectionsError, () => {
      this.collections.set(this.copyCollections());
      show($localize`There was a problem re-ordering the collections.`);
    });
    // Somebody else may have deleted the collection, and no second try would help.
    this.follow([Teams.RemoveCollectionError, Teams.RenameCollectionError, Teams.ReorderCollectionsError], () =>
      this.store.dispatch(new Teams.GetCollections(this.organization()!.id)),
    );
  }

  private handleAddCollectionSuccess({ organizationId, collectionName }: Teams.AddCollectionSuccess): void {
    this.reloadCollections(organizationId, (collections) => {
      const added = collections.find(({ collection_name }) => collection_name === collectionName);
      if (!added) return;
      this.loadCollection(added);
      this.scrollToCollection(added.collection_id);
    });
    void this.messages.show($localize`Successfully added "${collectionName}:name:".`);
  }

  private handleRemoveCollectionSuccess({ collection }: Teams.RemoveCollectionSuccess): void {
    this.scrollToCollection(ALL_MODELS_ID);
    this.loadAllTeamModels();
    this.store.dispatch(new Teams.GetCollections(collection.group_id));
    void this.messages.show($localize`Successfully deleted "${collection.collection_name}:name:".`);
  }

  private handleRenameCollectionSuccess({ collection }: Teams.RenameCollectionSuccess): void {
    this.reloadCollections(collection.group_id, () => this.scrollToCollection(collection.collection_id));
  }

  private reloadCollections(organizationId: number, then: (collections: OrganizationCollection[]) => void): void {
    this.follow(this.actions.pipe(ofActionDispatched(Teams.GetCollectionsSuccess), take(1)), ({ collections }) =>
      then(collections),
    );
    this.store.dispatch(new Teams.GetCollections(organizationId));
  }

  private loadCollection({ group_id, collection_id }: OrganizationCollection): void {
    this.store.dispatch(new GalleryActions.SetSearchConfig(new CollectionSearchConfig(group_id, collection_id)));
  }

  private scrollToCollection(id: number): void {
    afterNextRender(() => this.element.querySelector(`[data-id="${id}"]`)?.scrollIntoView({ block: "center" }), {
      injector: this.injector,
    });
  }

  private copyCollections(): OrganizationCollection[] {
    const collections = this.storedCollections();
    return Array.isArray(collections) ? [...collections] : [];
  }
}
