import { DOCUMENT, Injectable, inject } from "@angular/core";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewWindow } from "@app/core/view/view.records";
import { Store } from "@ngxs/store";

/** What scripts outside the application may ask of it. */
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

  /** The viewer's getting-started tour; its code loads with the viewer, so this only tells the store. */
  private toggleTutorial(show: boolean): void {
    this.store.dispatch(new ViewActions.ToggleWindow(ViewWindow.Tutorial, show));
    if (show) this.store.dispatch(new ViewActions.StartTutorial(true));
  }
}
