import { ChangeDetectionStrategy, Component, computed, inject, output } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { SearchType } from "@app/bookmarks/search/search.records";
import { ModulesService } from "@app/story/modules/modules.service";
import { NavigationListItemComponent } from "@app/ui/containers/navigation-list.component";
import { NavigationPanelComponent } from "@app/ui/containers/navigation-panel.component";
import { select } from "@ngxs/store";
import { EMPTY, catchError, map } from "rxjs";
import { GalleryState } from "../state/gallery.state";
import { HumanizePipe } from "./humanize.pipe";

/** The content directories of client accounts, for the internal library. */
@Component({
  selector: "app-gallery-clients",
  imports: [HumanizePipe, NavigationListItemComponent, NavigationPanelComponent],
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
    </app-navigation-panel>
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GalleryClientsComponent {
  readonly clientSelected = output<string>();

  private readonly config = select(GalleryState.getSearchConfig);

  protected readonly clients = toSignal(
    inject(ModulesService)
      .getClients()
      .pipe(
        map((names) => names.filter(Boolean)),
        catchError(() => EMPTY),
      ),
    { initialValue: [] },
  );
  protected readonly selectedClient = computed(() => {
    const config = this.config();
    return config?.type === SearchType.Internal ? /^client\/([^/]*)$/.exec(config.directory)?.[1] : undefined;
  });

  handleSelectClient(client: string): void {
    this.clientSelected.emit(client);
  }
}
