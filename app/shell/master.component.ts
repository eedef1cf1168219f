import { ChangeDetectionStrategy, Component } from "@angular/core";
import { RouterOutlet } from "@angular/router";

/** The frame of the main screens. */
@Component({
  selector: "app-master",
  imports: [RouterOutlet],
  template: `<main><router-outlet /></main>`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class MasterComponent {}
