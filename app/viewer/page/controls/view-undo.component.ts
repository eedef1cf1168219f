/*
 * Builds the list of undo, redo and reset buttons from the store's state and the space available.
 * The buttons do nothing themselves: each calls the view service, and the selectors bring the
 * changed state back, which rebuilds the list.
 */
import { Component, computed, inject, input } from "@angular/core";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { UndoState } from "@app/story/undo/undo.state";
import { PillboxButtonComponent, injectTooltipPosition } from "@app/ui/buttons/pillbox-button.component";
import { PillboxComponent } from "@app/ui/buttons/pillbox.component";
import { Store } from "@ngxs/store";
import { PreventFadeoutDirective } from "./prevent-fadeout.directive";
import { ViewService } from "../state/view.service";

/** Undo, redo and reset for the user's changes to the chapter; shown only while there is something to undo. */
@Component({
  selector: "app-view-undo",
  imports: [PillboxButtonComponent, PillboxComponent, PreventFadeoutDirective],
  templateUrl: "./view-undo.component.html",
  styles: `
    :host {
      display: block;
      pointer-events: none;
    }

    .bar {
      animation: bar-enter 150ms ease-in-out;
    }

    .bar:dir(rtl) {
      --from: 100%;
    }

    @keyframes bar-enter {
      from {
        opacity: 0;
        transform: translateX(var(--from, -100%));
      }
    }
  `,
})
export class ViewUndoComponent {
  /** "full", or reset alone where there is little room. */
  readonly layout = input("full");

  private readonly viewService = inject(ViewService);
  private readonly store = inject(Store);
  private readonly hasSteps = this.store.selectSignal(UndoState.canUndo);
  private readonly revealedIds = this.store.selectSignal(EngineNodesState.getRevealedIds);
  /**
   * Revealed ids count as a change even when no undo step exists. An unset value means that
   * nothing was revealed.
   */
  protected readonly canUndo = computed(() => this.hasSteps() || !!this.revealedIds());
  private readonly canRedo = this.store.selectSignal(UndoState.canRedo);
  protected readonly tooltipPosition = injectTooltipPosition();

  protected readonly buttons = computed(() => {
    const view = this.viewService;
    // Undo is never disabled, as the bar itself goes away when there is nothing to undo. Redo can
    // be empty while undo is not, so it needs its own check.
    const steps = [
      { test: "undo-btn", label: $localize`Undo`, icon: "undo", custom: true, disabled: false, run: () => view.undo() },
      {
        test: "redo-btn",
        label: $localize`Redo`,
        icon: "redo",
        custom: true,
        disabled: !this.canRedo(),
        run: () => view.redo(),
      },
    ];
    const reset = {
      test: "reset-btn",
      label: $localize`Reset`,
      icon: "rotate-left",
      custom: false,
      disabled: false,
      run: () => view.resetChapter(),
    };
    // Only exactly "full" gives all three, in the order undo, redo, reset; any other value gives
    // reset alone.
    return this.layout() === "full" ? [...steps, reset] : [reset];
  });
}
