import { inject, Injectable } from "@angular/core";
import { Store } from "@ngxs/store";
import { CameraService } from "@app/engine/camera/camera.service";
import { HoverNode, SetContextmenu } from "@app/engine/engine.actions";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { CameraDrive } from "./camera-drive";
import { CanvasPicker } from "./canvas-picker";

const SECONDARY_BUTTON = 2;
const AUXILIARY_BUTTON = 4;
const PAN_DIVISOR = 16;
/** Milliseconds between two picks under a moving mouse. */
const HOVER_INTERVAL = 10;

/** Hovering, the context menu, and panning with the other buttons. */
@Injectable()
export class MouseInput {
  private readonly store = inject(Store);
  private readonly cameraService = inject(CameraService);
  private readonly picker = inject(CanvasPicker);
  private readonly drive = inject(CameraDrive);
  private lastHover = -Infinity;

  onMouseMove(event: MouseEvent): void {
    const { buttons, movementX, movementY } = event;
    if (buttons === SECONDARY_BUTTON || buttons === AUXILIARY_BUTTON) {
      const [x, y] = [movementX, movementY].map((distance) => this.drive.toVelocity(distance / PAN_DIVISOR));
      this.cameraService.setCameraPan(x, y);
    }
    if (buttons === 0) this.hover(event);
  }

  onPointerOut(): void {
    if (this.store.selectSnapshot(EngineSelectors.getHoveredNode)) this.store.dispatch(new HoverNode(null));
  }

  onContextMenu(event: MouseEvent): void {
    event.preventDefault();
    const { node, hit } = this.picker.pick(event.clientX, event.clientY);
    this.store.dispatch(new SetContextmenu(node, hit));
  }

  private hover(event: MouseEvent): void {
    if (event.timeStamp - this.lastHover < HOVER_INTERVAL) return;
    if (!this.store.selectSnapshot(EngineSelectors.getHoverPickEnabled)) return;
    this.lastHover = event.timeStamp;
    const hovered = this.store.selectSnapshot(EngineSelectors.getHoveredNode);
    const { node, hit } = this.picker.pick(event.clientX, event.clientY, false);
    if (node?.id !== hovered?.id) this.store.dispatch(node ? new HoverNode(node, event, hit) : new HoverNode(null));
  }
}
