import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import { HoverNode, SetContextmenu } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { CameraDrive } from "./camera-drive";
import { CanvasPicker } from "./canvas-picker";

const SECONDARY_BUTTON = 2;
const AUXILIARY_BUTTON = 4;
const PAN_DIVISOR = 16;
/** Hands tremble: a button that moved by fewer pixels than this has clicked. */
const TREMBLE = 5;
/** Milliseconds between two picks under a moving mouse. */
const HOVER_INTERVAL = 10;

/** Hovering, the context menu, and panning with the other buttons. */
@Injectable()
export class MouseInput {
  private readonly store = inject(Store);
  private readonly picker = inject(CanvasPicker);
  private readonly drive = inject(CameraDrive);
  private lastHover = -Infinity;
  /** How far the mouse has dragged the model since the button went down, in pixels. */
  private dragged = 0;
  private isMenuDue = false;
  /** The event before. Browsers may report several moves as one, whose own distance is that of the last. */
  private last?: MouseEvent;

  onMouseDown(event: MouseEvent): void {
    this.last = event;
    this.dragged = 0;
    this.isMenuDue = false;
  }

  onMouseMove(event: MouseEvent): void {
    const { last } = this;
    const { buttons } = event;
    this.last = event;
    if (buttons === last?.buttons && (buttons === SECONDARY_BUTTON || buttons === AUXILIARY_BUTTON)) {
      const [x, y] = [event.clientX - last.clientX, event.clientY - last.clientY];
      this.dragged += Math.hypot(x, y);
      this.drive.move({ panX: x / PAN_DIVISOR, panY: y / PAN_DIVISOR });
    }
    if (buttons === 0) this.hover(event);
  }

  onPointerOut(): void {
    if (this.store.selectSnapshot(EngineSelectors.getHoveredNode)) this.store.dispatch(new HoverNode(null));
  }

  onMouseUp(event: MouseEvent): void {
    if (this.isMenuDue) this.openMenu(event);
  }

  /** Windows asks for the menu when the button is released, other systems when it goes down. */
  onContextMenu(event: MouseEvent): void {
    event.preventDefault();
    if (event.buttons === SECONDARY_BUTTON) this.isMenuDue = true;
    else this.openMenu(event);
  }

  private openMenu({ clientX, clientY }: MouseEvent): void {
    const isDrag = this.dragged >= TREMBLE;
    this.dragged = 0;
    this.isMenuDue = false;
    if (isDrag) return;
    const { node, hit } = this.picker.pick(clientX, clientY);
    this.store.dispatch(new SetContextmenu(node, hit));
  }

  private hover(event: MouseEvent): void {
    if (event.timeStamp - this.lastHover < HOVER_INTERVAL) return;
    if (!this.store.selectSnapshot(EngineSelectors.getHoverPickEnabled)) return;
    this.lastHover = event.timeStamp;
    const hovered = this.store.selectSnapshot(EngineSelectors.getHoveredNode);
    const { node, hit } = this.picker.pick(event.clientX, event.clientY, { full: false });
    if (node?.id !== hovered?.id) this.store.dispatch(node ? new HoverNode(node, event, hit) : new HoverNode(null));
  }
}
