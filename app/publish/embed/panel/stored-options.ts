import { Injectable, inject } from "@angular/core";
import { AuthState } from "@app/auth/auth.state";
import { LocalStorageKey } from "@app/core/storage/storage-keys";
import { StorageService } from "@app/core/storage/storage.service";
import { WidgetOptions } from "@app/core/view/view-ui.records";
import { extendWidgetOptions } from "@app/core/view/widget-options";
import { OrganizationsState } from "@app/teams/organizations.state";
import { Store } from "@ngxs/store";

type Entry = Record<string, unknown> & { timestamp?: number };

/** Options written before this time (November 2019) had another form. */
const OLDEST_TIMESTAMP = 1573675067505;

/** Remembers each user's last widget options in this browser. */
@Injectable({ providedIn: "root" })
export class StoredOptions {
  private readonly store = inject(Store);
  private readonly storage = inject(StorageService);

  /** The options that the publish panel starts with: the user's last ones, the team's, or the defaults. */
  getWidgetOptions(): WidgetOptions {
    const ofTeam = structuredClone(this.store.selectSnapshot(OrganizationsState.getWidgetOptions));
    const stored = this.readEmbedOptions();
    if (!stored) return ofTeam ?? new WidgetOptions();
    const options = extendWidgetOptions(new WidgetOptions(), stored);
    return Object.assign(options, { background: ofTeam?.background ?? { colors: null }, uiAudio: true });
  }

  /** The quiz lock belongs to one model and isn't remembered. */
  writeEmbedOptions({ uiQuiz, ...options }: WidgetOptions): void {
    const entries = { ...this.readEntries(), [this.userId]: { ...options, timestamp: Date.now() } };
    this.storage.setLocalItem(LocalStorageKey.WidgetOptions, entries);
  }

  private readEmbedOptions(): Entry | undefined {
    const { [this.userId]: entry, ...others } = this.readEntries();
    if (entry === undefined) return undefined;
    if ((entry?.timestamp ?? 0) >= OLDEST_TIMESTAMP) return entry!;
    this.storage.setLocalItem(LocalStorageKey.WidgetOptions, others);
    return undefined;
  }

  private readEntries(): Record<string, Entry | null | undefined> {
    const entries = this.storage.getLocalJSON<Record<string, Entry>>(LocalStorageKey.WidgetOptions);
    return entries && typeof entries === "object" && !Array.isArray(entries) ? entries : {};
  }

  private get userId(): string {
    return this.store.selectSnapshot(AuthState.getUserProfile)?.eid ?? "";
  }
}
