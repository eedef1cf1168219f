/*
 * Lists client directories as buttons and hands the chosen name to the parent. The choice isn't
 * remembered here: the highlight is derived from the search config in the store, so it moves only
 * when that config does. Loading runs at creation and again from the retry button.
 */
import { Component, DestroyRef, computed, inject, output, signal } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { SearchType } from "@app/bookmarks/search/search.records";
import { ModulesService } from "@app/story/modules/modules.service";
import { NavigationListItemComponent } from "@app/ui/containers/navigation-list.component";
import { NavigationPanelComponent } from "@app/ui/containers/navigation-panel.component";
import { LoadFailedComponent } from "@app/ui/feedback/load-failed.component";
import { select } from "@ngxs/store";
import { GalleryState } from "../state/gallery.state";
import { HumanizePipe } from "./humanize.pipe";

/** The content directories of client accounts, for the internal library. */
@Component({
  selector: "app-gallery-clients",
  imports: [HumanizePipe, LoadFailedComponent, NavigationListItemComponent, NavigationPanelComponent],
  template: `
    <app-navigation-panel label="Clients" i18n-label collapsible>
      @for (client of clients(); track client) {
        <button
          type="button"
          app-navigation-list-item
          dense
          [selected]="client === selectedClient()"
          [attr.aria-current]="client === selectedClient()"
          (click)="handleSelectClient(client)"
        >
          {{ client | humanize }}
        </button>
      }
      @if (!clients()) {
        <app-load-failed class="mx-3" size="sm" (retry)="loadClients()" />
      }
    </app-navigation-panel>
  `,
})
export class GalleryClientsComponent {
  readonly clientSelected = output<string>();

  private readonly modules = inject(ModulesService);
  private readonly destroyRef = inject(DestroyRef);
  private readonly config = select(GalleryState.getSearchConfig);

  /** Nothing when they couldn't be read. */
  protected readonly clients = signal<string[] | undefined>([]);
  protected readonly selectedClient = computed(() => {
    const config = this.config();
    // Matches the client's own directory and nothing below it: "client/acme" gives "acme", while
    // "client/acme/heart" gives undefined and highlights no button.
    return config?.type === SearchType.Internal ? /^client\/([^/]*)$/.exec(config.directory)?.[1] : undefined;
  });

  constructor() {
    this.loadClients();
  }

  /**
   * The retry button calls this outside the injection context, where `takeUntilDestroyed` can't
   * find a `DestroyRef` by itself, so it is passed in.
   */
  protected loadClients(): void {
    this.modules
      .getClients()
      .pipe(takeUntilDestroyed(this.destroyRef))
      .subscribe({
        // Empty names are dropped, as they would show as blank buttons.
        next: (names) => this.clients.set(names.filter(Boolean)),
        // Must be undefined and not an empty array, because the template offers the retry only for
        // a missing list.
        error: () => this.clients.set(undefined),
      });
  }

  handleSelectClient(client: string): void {
    this.clientSelected.emit(client);
  }
}
