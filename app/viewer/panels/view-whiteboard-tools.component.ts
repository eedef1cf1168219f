/*
 * Supplies the toolbar's template with the current whiteboard settings and with the choices for
 * each of them. The component stores no setting itself: a setter dispatches an action, and the new
 * value comes back through the store's signals. Clearing is handed to the parent through
 * clearClick, as the drawing is not held here.
 */
import { NgTemplateOutlet } from "@angular/common";
import { Component, effect, inject, output } from "@angular/core";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { MatTooltip } from "@angular/material/tooltip";
import { ButtonComponent } from "@app/ui/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { PillboxComponent, PillboxDividerComponent } from "@app/ui/pillbox.component";
import { ViewActions } from "@app/viewer/page/view.actions";
import { ViewState } from "@app/viewer/page/view.state";
import { Store } from "@ngxs/store";
import { WhiteboardDefaults, brushColors } from "./whiteboard-defaults";
import { WhiteboardAnnotateMode } from "./whiteboard.records";

/** Chooses what the pointer does on the whiteboard, in which colour and size. */
@Component({
  selector: "app-view-whiteboard-tools",
  imports: [
    ButtonComponent,
    IconComponent,
    MatMenu,
    MatMenuItem,
    MatMenuTrigger,
    MatTooltip,
    NgTemplateOutlet,
    PillboxComponent,
    PillboxDividerComponent,
  ],
  templateUrl: "./view-whiteboard-tools.component.html",
  styles: `
    .option {
      display: inline-flex;
      gap: 10px;
      align-items: center;
    }

    .mark {
      display: inline-block;
      width: 22px;
      color: var(--color-blue-600);
    }

    .swatch {
      display: inline-block;
      width: 14px;
      height: 14px;
      border-radius: 50%;
      box-shadow: 0 0 0 1px var(--color-gray-300);
    }

    .swatch.current {
      position: absolute;
      right: -5px;
      bottom: -2px;
      width: 8px;
      height: 8px;
      box-shadow:
        0 0 0 1px #fff,
        0 0 0 2px var(--color-gray-400);
    }

    .dot {
      display: inline-flex;
      align-items: center;
      justify-content: center;
      min-width: 16px;
    }
  `,
})
export class ViewWhiteboardToolsComponent {
  private readonly store = inject(Store);

  readonly clearClick = output();

  /**
   * A template reaches only the members of its component, so the imported enum and the lists of
   * choices are repeated as fields.
   */
  protected readonly Mode = WhiteboardAnnotateMode;
  protected readonly brushColors = brushColors;
  protected readonly textSizes = WhiteboardDefaults.textSizes;
  protected readonly brushSizes = WhiteboardDefaults.brushSizes;
  protected readonly eraserSizes = WhiteboardDefaults.eraserSizes;

  /**
   * What is marked as chosen comes from these signals, so it also follows changes dispatched
   * elsewhere, such as another colour set by the whiteboard.
   */
  protected readonly mode = this.store.selectSignal(ViewState.getWhiteboardAnnotateMode);
  protected readonly color = this.store.selectSignal(ViewState.getWhiteboardBrushColor);
  protected readonly brushSize = this.store.selectSignal(ViewState.getWhiteboardBrushSize);
  protected readonly textSize = this.store.selectSignal(ViewState.getWhiteboardTextSize);
  protected readonly eraserSize = this.store.selectSignal(ViewState.getWhiteboardEraserSize);
  /**
   * Read by the effect below, where a change to false ends the erasing.
   */
  protected readonly hasPaint = this.store.selectSignal(ViewState.getWhiteboardHasPaint);
  protected readonly hasText = this.store.selectSignal(ViewState.getWhiteboardHasText);

  constructor() {
    // Where nothing is left to erase, the brush comes back.
    effect(() => {
      // While there is paint, the test stops before it reads the mode, so the effect then waits
      // for hasPaint alone. Once that is false it follows the mode too, so choosing the eraser on
      // an empty board also leads back to Paint. With the mode at Paint the test fails, and
      // nothing more is dispatched.
      if (!this.hasPaint() && this.mode() === WhiteboardAnnotateMode.Erase) this.setMode(WhiteboardAnnotateMode.Paint);
    });
  }

  /**
   * The effect above takes this way too, so its switch to the brush looks to the store just like a
   * choice by the user.
   */
  protected setMode(mode: WhiteboardAnnotateMode): void {
    this.store.dispatch(new ViewActions.SetWhiteboardAnnotateMode(mode));
  }

  /**
   * Sends the colour alone and no mode, so picking one asks for no change of tool.
   */
  protected setColor(color: string): void {
    this.store.dispatch(new ViewActions.SetWhiteboardBrushColor(color));
  }

  /**
   * Brush, text and eraser have separate size actions and selectors. A size set here is not sent
   * to the eraser, whose choices come from a list of their own.
   */
  protected setBrushSize(size: number): void {
    this.store.dispatch(new ViewActions.SetWhiteboardBrushSize(size));
  }

  protected setTextSize(size: number): void {
    this.store.dispatch(new ViewActions.SetWhiteboardTextSize(size));
  }

  protected setEraserSize(size: number): void {
    this.store.dispatch(new ViewActions.SetWhiteboardEraserSize(size));
  }
}
