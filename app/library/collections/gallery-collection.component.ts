/*
 * Draws one collection entry, selects it, and lets an administrator rename or delete it. Renaming
 * in place runs through the store: setRenameMode records this collection as the one being renamed,
 * and handleCollectionRename checks the text and leaves the mode again. The name dialog is a
 * second way in and ends in the same private method. No request for a new name or a deletion is
 * sent from here: the component emits renamed or removed, and the listener has to carry out the
 * change.
 */
import {
  Component,
  type ElementRef,
  Injector,
  afterNextRender,
  afterRenderEffect,
  computed,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  viewChild,
} from "@angular/core";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import { AuthState } from "@app/auth/auth.state";
import { CollectionSearchConfig } from "@app/bookmarks/search/search.records";
import type { OrganizationCollection } from "@app/core/records/team.records";
import { SetCollectionRenameMode } from "@app/teams/organizations.actions";
import { OrganizationsState } from "@app/teams/organizations.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { IconComponent } from "@app/ui/icon.component";
import { Store, select } from "@ngxs/store";
import { GalleryActions } from "../state/gallery.actions";
import { GalleryState } from "../state/gallery.state";
import { MAX_NAME_LENGTH, openCollectionNameDialog } from "./collection-name-dialog.component";

/** One collection of the side panel. Administrators rename it in place, or use its menu. */
@Component({
  selector: "app-gallery-collection",
  imports: [ButtonComponent, IconComponent, MatMenu, MatMenuItem, MatMenuTrigger, MatTooltip],
  templateUrl: "./gallery-collection.component.html",
  styles: `
    :host(:hover),
    :host(.gallery-collection--menu-open),
    :host(.gallery-collection--selected) {
      background: var(--surface-sunken);
    }

    :host(.gallery-collection--selected) {
      font-weight: 600;
    }

    :host(.gallery-collection--disabled) {
      pointer-events: none;
    }

    @media (hover: hover) {
      :host(:not(:hover, :focus-within, .gallery-collection--menu-open)) .options {
        opacity: 0;
      }
    }
  `,
  host: {
    class: "mx-2 flex h-9 items-center rounded-md text-sm",
    "[class.gallery-collection--disabled]": "loading() || removing() || updating()",
    "[class.gallery-collection--menu-open]": "menuOpen()",
    "[class.gallery-collection--selected]": "selected()",
    "[class.gallery-collection--renaming]": "renameMode()",
  },
})
export class GalleryCollectionComponent {
  readonly collection = input.required<OrganizationCollection>();
  /**
   * Undefined when the gallery shows something other than a single collection; no entry is
   * selected then.
   */
  readonly curCollectionId = input<number>();
  readonly renamed = output<string>();
  readonly removed = output();

  private readonly store = inject(Store);
  private readonly dialogs = inject(DialogService);
  private readonly injector = inject(Injector);
  private readonly renaming = select(OrganizationsState.getCollectionRenaming);
  private readonly field = viewChild<ElementRef<HTMLInputElement>>("field");
  private readonly entry = viewChild<ElementRef<HTMLElement>>("entry");

  protected readonly maxLength = MAX_NAME_LENGTH;
  protected readonly isAdmin = select(AuthState.isAdmin);
  protected readonly loading = select(OrganizationsState.getCollectionsLoading);
  protected readonly removing = select(OrganizationsState.getRemovingCollection);
  protected readonly updating = select(OrganizationsState.getUpdatingCollection);
  protected readonly menuOpen = signal(false);
  protected readonly selected = computed(() => this.collection().collection_id === this.curCollectionId());
  /**
   * Compares objects, not ids. When a newly read list brings a new record for the same collection,
   * the entry is no longer in rename mode.
   */
  protected readonly renameMode = computed(() => this.renaming() === this.collection());
  /** Shows a new name at once; the next list from the service replaces it. */
  protected readonly name = linkedSignal({
    source: this.collection,
    // Runs again whenever the input gets another record, and so discards a name that was set
    // locally.
    computation: ({ collection_name }) => collection_name,
  });

  constructor() {
    // The field can take the focus only once it is in the page, hence after rendering. The effect
    // depends on the field's query alone, so it selects the text when the field appears and not
    // again on each keystroke.
    afterRenderEffect(() => {
      const field = this.field()?.nativeElement;
      field?.focus();
      field?.select();
    });
  }

  handleSelectCollection(): void {
    // A second click would otherwise dispatch a new config for the collection already on show.
    if (this.selected()) return;
    const { group_id, collection_id } = this.collection();
    this.store.dispatch(new GalleryActions.SetSearchConfig(new CollectionSearchConfig(group_id, collection_id)));
  }

  setRenameMode(on: boolean): void {
    if (!this.isAdmin()) return;
    // Both belong together: disableClose holds for the sidenav as long as the renaming lasts. Each
    // call with true needs a later one with false, or the sidenav keeps the setting. The spread
    // preserves its other settings.
    this.store.dispatch([
      new SetCollectionRenameMode(on ? this.collection() : null),
      new GalleryActions.SetSidenav({ ...this.store.selectSnapshot(GalleryState.getSidenav), disableClose: on }),
    ]);
  }

  handleCollectionRename(name: string): void {
    // Enter and Escape remove the field, which then reports that it lost the focus.
    if (this.store.selectSnapshot(OrganizationsState.getCollectionRenaming) !== this.collection()) return;
    const collections = this.store.selectSnapshot(OrganizationsState.getCollections) ?? [];
    // A blank or taken name is dropped without a message, and the old one stays. The unchanged
    // name is in the list as well, so confirming without an edit sends nothing.
    if (name.trim() && !collections.some(({ collection_name }) => collection_name === name)) {
      this.rename(name);
    }
    // Runs for a rejected name too, since it also lifts disableClose.
    this.setRenameMode(false);
  }

  openCollectionNameDialog(): void {
    // Without "this" the name means the imported function, not this method. Cancel closes the
    // dialog without a name, and nothing is renamed.
    openCollectionNameDialog(this.dialogs, this.collection()).closed.subscribe((name) => name && this.rename(name));
  }

  handleDeleteCollection(): void {
    const data = {
      titleText: $localize`Delete "${this.name()}:name:"`,
      bodyText: $localize`Are you sure you want to delete this collection? Its saved 3D models will still be available in Team → All Models, the others in the library.`,
      confirmText: $localize`Delete`,
      confirmColor: "warn",
    };
    // Only reports the confirmed wish; the entry stays until the parent's list no longer has it.
    this.dialogs
      .openConfirmDialog({ maxWidth: "480px", data })
      .closed.subscribe((confirmed) => confirmed && this.removed.emit());
  }

  /**
   * The new name shows before anything is saved. If saving fails, it stays until the input brings
   * another record, so the listener has to read the list again after a failure as well.
   */
  private rename(name: string): void {
    this.name.set(name);
    this.renamed.emit(name);
  }

  /** Ends renaming from the keyboard, with the name or without, and gives the focus back to the entry. */
  protected finishRenaming(event: Event, name = ""): void {
    // Keeps the key from the elements around the field, which could act on Enter or Escape
    // themselves.
    event.preventDefault();
    event.stopPropagation();
    this.handleCollectionRename(name);
    // Waits for the render that ends the rename mode, because the field still holds the focus
    // before it. The injector is passed on since an event handler has no injection context.
    afterNextRender(() => this.entry()?.nativeElement.focus(), { injector: this.injector });
  }
}
