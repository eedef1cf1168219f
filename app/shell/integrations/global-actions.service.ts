import { DOCUMENT, Injectable, inject } from "@angular/core";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewWindow } from "@app/core/view/view.records";
import { Store } from "@ngxs/store";

/** Functions that scripts outside the application may call. */
export interface GlobalActions {
  toggleTutorial(show: boolean): void;
}

@Injectable({ providedIn: "root" })
export class GlobalActionsService {
  private readonly store = inject(Store);
  private readonly page = inject(DOCUMENT).defaultView as unknown as { KVGlobalActions?: GlobalActions };

  initialize(): void {
    this.page.KVGlobalActions = { toggleTutorial: (show) => this.toggleTutorial(show) };
  }

  /** Opens or closes the getting-started tour. Only sets the store, so the viewer's code isn't loaded here. */
  private toggleTutorial(show: boolean): void {
    this.store.dispatch(new ViewActions.ToggleWindow(ViewWindow.Tutorial, show));
    if (show) this.store.dispatch(new ViewActions.StartTutorial(true));
  }
}
