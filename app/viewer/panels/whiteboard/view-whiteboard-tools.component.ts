/*
 * Describes the toolbar as a list of tools with menu options, which the template can render alike.
 * An option carries its own test for being current and its own action, so the component needs no
 * setter for each kind of size. The values stay in the store: choosing dispatches, and the tests
 * read the store's signals again. A listener on the document closes the menus, so a press
 * elsewhere can do its own work at the same time.
 */
import { Component, ElementRef, type Signal, effect, inject, output, viewChildren } from "@angular/core";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { IconComponent } from "@app/ui/icon.component";
import { PillboxButtonComponent } from "@app/ui/buttons/pillbox-button.component";
import { PillboxComponent, PillboxDividerComponent } from "@app/ui/buttons/pillbox.component";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewState } from "@app/viewer/page/state/view.state";
import { Store } from "@ngxs/store";
import { WhiteboardDefaults, type WhiteboardSizeOption, brushColors } from "./whiteboard-defaults";
import { WhiteboardAnnotateMode } from "@app/core/view/whiteboard-annotate-mode";

/**
 * One entry of a menu. A colour fills in color, a brush or eraser size fills in dot, and a text
 * size has neither.
 */
interface ToolOption {
  label: string;
  color?: string;
  /** Pixels: of the dot, and of the largest one in its menu. */
  dot?: { size: number; column: number };
  /**
   * A function and not a value, because the options are built once and the answer changes with the
   * store.
   */
  isCurrent: () => boolean;
  choose: () => void;
}

/** A button of the bar with its menu. The colours belong to no mode. */
interface Tool {
  label: string;
  icon: string;
  /**
   * Left out for the colours, which can be picked without leaving the current tool.
   */
  mode?: WhiteboardAnnotateMode;
  options: ToolOption[];
}

/** The whiteboard's toolbar: tool, colour and size. */
@Component({
  selector: "app-view-whiteboard-tools",
  imports: [
    IconComponent,
    MatMenu,
    MatMenuItem,
    MatMenuTrigger,
    PillboxButtonComponent,
    PillboxComponent,
    PillboxDividerComponent,
  ],
  templateUrl: "./view-whiteboard-tools.component.html",
  host: { "[style.--brush-color]": "color()", "(document:pointerdown)": "closeMenus($event)" },
  styles: `
    .option {
      display: flex;
      gap: 10px;
      align-items: center;
    }

    .mark {
      width: 14px;
      color: var(--color-blue-600);
    }

    .swatch {
      display: inline-block;
      width: 14px;
      height: 14px;
      border-radius: 50%;
      box-shadow: 0 0 0 1px var(--color-gray-300);
      forced-color-adjust: none;
    }

    .colors {
      position: relative;
    }

    /* The colour in use. */
    .colors::after {
      position: absolute;
      right: 8px;
      bottom: 9px;
      border-radius: 50%;
      background: var(--brush-color);
      content: "";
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
      padding-block: 4px;
    }
  `,
})
export class ViewWhiteboardToolsComponent {
  private readonly store = inject(Store);

  readonly clearClick = output();

  private readonly triggers = viewChildren(MatMenuTrigger);
  /**
   * The same query as triggers, read as elements. Both come in template order, so one index fits a
   * trigger and its button.
   */
  private readonly buttons = viewChildren(MatMenuTrigger, { read: ElementRef });

  protected readonly Mode = WhiteboardAnnotateMode;
  protected readonly mode = this.store.selectSignal(ViewState.getWhiteboardAnnotateMode);
  protected readonly color = this.store.selectSignal(ViewState.getWhiteboardBrushColor);
  private readonly brushSize = this.store.selectSignal(ViewState.getWhiteboardBrushSize);
  private readonly textSize = this.store.selectSignal(ViewState.getWhiteboardTextSize);
  private readonly eraserSize = this.store.selectSignal(ViewState.getWhiteboardEraserSize);
  protected readonly hasPaint = this.store.selectSignal(ViewState.getWhiteboardHasPaint);
  protected readonly hasText = this.store.selectSignal(ViewState.getWhiteboardHasText);

  /**
   * Has to stand below the signals: fields are set in order, and offerSizes is handed the size
   * signals right here. Placed above them, it would keep undefined and isCurrent would fail.
   */
  protected readonly tools: Tool[] = [
    { label: $localize`Color`, icon: "tint", options: this.offerColors() },
    {
      label: $localize`Brush`,
      icon: "paint-brush",
      mode: WhiteboardAnnotateMode.Paint,
      options: this.offerSizes(WhiteboardDefaults.brushSizes, this.brushSize, ViewActions.SetWhiteboardBrushSize),
    },
    {
      label: $localize`Text`,
      icon: "text-size",
      mode: WhiteboardAnnotateMode.Text,
      options: this.offerSizes(WhiteboardDefaults.textSizes, this.textSize, ViewActions.SetWhiteboardTextSize, false),
    },
    {
      label: $localize`Eraser`,
      icon: "eraser",
      mode: WhiteboardAnnotateMode.Erase,
      options: this.offerSizes(WhiteboardDefaults.eraserSizes, this.eraserSize, ViewActions.SetWhiteboardEraserSize),
    },
  ];

  constructor() {
    // Switches from the eraser to the brush when nothing is left to erase.
    effect(() => {
      // Applies as well when the eraser is chosen on a board without paint: hasPaint is false, the
      // mode is Erase, and the brush takes over.
      if (!this.hasPaint() && this.mode() === WhiteboardAnnotateMode.Erase) this.setMode(WhiteboardAnnotateMode.Paint);
    });
  }

  /** A backdrop would do it too, but take the stroke that begins there. */
  protected closeMenus({ target }: Event): void {
    // Menu panels are rendered in an overlay outside this component. Without this test, the press
    // on an option would close its menu before the click could choose it.
    if ((target as Element).closest(".mat-mdc-menu-panel")) return;
    this.triggers().forEach((trigger, index) => {
      // Its own click closes it.
      if (!this.buttons()[index].nativeElement.contains(target)) trigger.closeMenu();
    });
  }

  protected setMode(mode: WhiteboardAnnotateMode): void {
    this.store.dispatch(new ViewActions.SetWhiteboardAnnotateMode(mode));
  }

  /**
   * Reads the colour only inside isCurrent, so building the list does not depend on the present
   * one.
   */
  private offerColors(): ToolOption[] {
    return brushColors.map(({ label, color }) => ({
      label,
      color,
      isCurrent: () => this.color() === color,
      choose: () => this.store.dispatch(new ViewActions.SetWhiteboardBrushColor(color)),
    }));
  }

  /**
   * Builds the options of any tool with sizes. The caller passes the signal to compare with and
   * the class of the action to dispatch, which keeps a brush size from being sent as an eraser
   * size.
   */
  private offerSizes(
    sizes: WhiteboardSizeOption[],
    current: Signal<number>,
    SetSize: new (size: number) => object,
    withDots = true,
  ): ToolOption[] {
    // The largest size gives all dots of a menu the same column: with sizes 4, 8 and 16 each
    // option gets column 16. An empty list gives -Infinity, but then there is no option to carry
    // it.
    const column = Math.max(...sizes.map(({ size }) => size));
    // Without dots the label gets the unit instead, so a label of 24 reads "24 px".
    return sizes.map(({ label, size }) => ({
      label: withDots ? label : `${label} px`,
      dot: withDots ? { size, column } : undefined,
      isCurrent: () => current() === size,
      choose: () => this.store.dispatch(new SetSize(size)),
    }));
  }
}
