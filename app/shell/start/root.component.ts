/*
 * Renders the notices and the current screen, keeps the body's theme class in step with the layout
 * state, and begins the start-up once. The waiting message goes when the outlet activates its
 * first screen; later activations find nothing to remove.
 */
import { Component, type OnInit, effect, inject } from "@angular/core";
import { RouterOutlet } from "@angular/router";
import { LayoutTheme } from "@app/core/view/site-frame.records";
import { LayoutState } from "@app/viewer/page/state/layout.state";
import { Store } from "@ngxs/store";
import { NoticesComponent } from "../frame/notices.component";
import { PreviousRouteService } from "./previous-route.service";
import { StartUpService } from "./start-up.service";

/** Hosts every screen for the life of the page. */
@Component({
  selector: "app-root",
  imports: [NoticesComponent, RouterOutlet],
  template: `<app-notices /><router-outlet (activate)="removeStartMessage()" />`,
})
export class RootComponent implements OnInit {
  private readonly startUp = inject(StartUpService);

  constructor() {
    // Subscribes this early because router events that have passed are not repeated and would be
    // absent from the history.
    inject(PreviousRouteService).loadRouting();
    const theme = inject(Store).selectSignal(LayoutState.getTheme);
    effect(() => {
      const { classList } = document.body;
      // Removes every theme's class first, so that a change never leaves two on the body.
      classList.remove(...Object.values(LayoutTheme));
      classList.add(theme());
    });
  }

  ngOnInit(): void {
    this.startUp.start();
  }

  protected removeStartMessage(): void {
    document.getElementById("start-waiting")?.remove();
  }
}
