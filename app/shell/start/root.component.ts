import { ChangeDetectionStrategy, Component, type OnInit, inject } from "@angular/core";
import { RouterOutlet } from "@angular/router";
import { MissingCodeMessageComponent } from "../frame/missing-code-message.component";
import { OfflineMessageComponent } from "../frame/offline-message.component";
import { PreviousRouteService } from "./previous-route.service";
import { StartUpService } from "./start-up.service";

/** Hosts every screen for the life of the page. */
@Component({
  selector: "app-root",
  imports: [MissingCodeMessageComponent, OfflineMessageComponent, RouterOutlet],
  template: `<app-missing-code-message /><app-offline-message /><router-outlet />`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class RootComponent implements OnInit {
  private readonly startUp = inject(StartUpService);

  constructor() {
    inject(PreviousRouteService).loadRouting();
  }

  ngOnInit(): void {
    this.startUp.start();
  }
}
