/*
 * Offers undo and redo for the chapter by joining store state to a template. The store says
 * whether each step is possible, and the view service is handed to the template; no history is
 * kept here.
 */
import { Directionality } from "@angular/cdk/bidi";
import { ChangeDetectionStrategy, Component, inject, input } from "@angular/core";
import { MatTooltipModule } from "@angular/material/tooltip";
import { UndoState } from "@app/story/undo.state";
import { ButtonComponent } from "@app/ui/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { LogicalDirDirective } from "@app/ui/logical-dir.directive";
import { PillboxComponent } from "@app/ui/pillbox.component";
import { Store } from "@ngxs/store";
import { PreventFadeoutDirective } from "./prevent-fadeout.directive";
import { ViewService } from "./view.service";

/** Takes back what the person changed in the chapter; there only once something was changed. */
@Component({
  selector: "app-view-undo",
  imports: [
    ButtonComponent,
    IconComponent,
    LogicalDirDirective,
    MatTooltipModule,
    PillboxComponent,
    PreventFadeoutDirective,
  ],
  templateUrl: "./view-undo.component.html",
  styles: `
    :host {
      display: block;
      pointer-events: none;
    }

    .bar {
      animation: bar-enter 150ms ease-in-out;
    }

    @keyframes bar-enter {
      from {
        opacity: 0;
        transform: translateX(-100%);
      }
    }
  `,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class ViewUndoComponent {
  /** "full", or reset alone where there is little room. */
  readonly layout = input("full");

  /**
   * Protected, not private, because the template in its own file reads it.
   */
  protected readonly viewService = inject(ViewService);
  private readonly store = inject(Store);
  /**
   * Signals from the store, so the template updates under OnPush without a subscription to end.
   */
  protected readonly canUndo = this.store.selectSignal(UndoState.canUndo);
  protected readonly canRedo = this.store.selectSignal(UndoState.canRedo);
  /**
   * Read once on creation: "rtl" gives left, anything else right. A later change of direction
   * doesn't move the tooltips of an existing component.
   */
  protected readonly tooltipPosition = inject(Directionality).value === "rtl" ? "left" : "right";
}
