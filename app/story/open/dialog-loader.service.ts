import { Injectable, inject } from "@angular/core";
import { Router } from "@angular/router";
import type { DialogService } from "@app/ui/dialog/dialog.service";
import { injectDialogs } from "@app/ui/dialog/inject-dialogs";
import { Store } from "@ngxs/store";
import { watchOpening } from "./opening";

/** For dialogs whose code is fetched on first use, which may take a while. */
@Injectable({ providedIn: "root" })
export class DialogLoader {
  private readonly store = inject(Store);
  private readonly router = inject(Router);
  private readonly getDialogs = injectDialogs();
  private newest?: object;

  /**
   * Resolves with the dialogs once `work` is done: the import of a dialog's code, or the reading of what it shows. Resolves
   * with nothing when the user has gone on meanwhile, to another page, model or dialog, or has asked for a newer one.
   */
  async load<T>(work: T | Promise<T>): Promise<{ dialogs: DialogService; result: T } | undefined> {
    const request = {};
    this.newest = request;
    // A save may put the model's id into the address.
    const getPage = () => this.router.url.split("?")[0];
    const page = getPage();
    const isOpen = watchOpening(this.store);
    const listing = this.getDialogs().then((dialogs) => ({ dialogs, known: [...dialogs.openDialogs] }));
    const [{ dialogs, known }, result] = await Promise.all([listing, work]);
    const isCurrent =
      this.newest === request &&
      isOpen() &&
      getPage() === page &&
      dialogs.openDialogs.every((dialog) => known.includes(dialog));
    return isCurrent ? { dialogs, result } : undefined;
  }
}
