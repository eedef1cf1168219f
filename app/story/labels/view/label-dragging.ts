import { DestroyRef, type ElementRef, Injectable, type Signal, afterRenderEffect, inject } from "@angular/core";
import { Store } from "@ngxs/store";
import { ErrandType } from "@app/engine/camera/camera.records";
import { CameraService } from "@app/engine/camera/camera.service";
import { EngineRendererService } from "@app/engine/engine-renderer.service";
import { EngineSelectors } from "@app/engine/engine.selectors";
import type { PickHit } from "@app/engine/pick-hit";
import { type Gesture, GestureRecognizer, passPan } from "@app/ui/gesture-recognizer";
import { CONTEXT_LABEL_ID, FlyToObjectErrand, type Label, type LabelErrand } from "../label";
import { LabelsService } from "../labels.service";
import { copyRecord } from "@app/core/undo/state-patch";
import type { GenericLabelComponent } from "./generic-label.component";

type Part = Signal<ElementRef<HTMLElement> | undefined>;

/** Pixels from which tag and pin follow the pointer. */
const TAG_THRESHOLD = 3;
const PIN_THRESHOLD = 4;
/** A dragged pin stands beside the finger that would cover it. */
const PIN_SHIFT = 16;

/** What a pick found, as the anchor of a label. */
export function getAnchor(hit: PickHit, dir: number[]): Partial<Label> {
  return {
    objectId: hit.objectId,
    barycentric: hit.barycentric && [...hit.barycentric],
    pos: hit.worldPos && [...hit.worldPos],
    primitiveIndex: hit.triIndex,
    renderableIndex: hit.renderableIndex ?? 0,
    dir,
  };
}

/** The label at another place. Where it flew to its former object, it flies to the new one. */
function moveLabel(label: Label, anchor: Partial<Label>): Label {
  const moved = copyRecord(label, anchor);
  const redirect = (errand: LabelErrand) =>
    errand.type === ErrandType.flyToObject && errand.value === label.objectId
      ? new FlyToObjectErrand(moved.objectId)
      : errand;
  moved.states &&= moved.states.map((state) => copyRecord(state, { errands: state.errands.map(redirect) }));
  return moved;
}

/** Lets a label's tag be moved around its pin, and the pin to another place on the model. */
@Injectable()
export class LabelDragging {
  private readonly store = inject(Store);
  private readonly cameraService = inject(CameraService);
  private readonly rendererService = inject(EngineRendererService);
  private readonly labelsService = inject(LabelsService);
  private readonly destroyRef = inject(DestroyRef);
  private owner!: GenericLabelComponent;
  private startOffset?: readonly number[];
  private pinPosition = { x: 0, y: 0 };

  pinDragging = false;

  bind(owner: GenericLabelComponent, { tag, pin }: { tag: Part; pin: Part }): void {
    this.owner = owner;
    this.bindTagEvents(tag);
    this.bindPinEvents(pin);
  }

  private bindTagEvents(tag: Part): void {
    const { owner } = this;
    this.recognize(tag, (element) => {
      const recognizer = new GestureRecognizer(element, { threshold: TAG_THRESHOLD });
      this.bindTaps(recognizer, owner.tagClicked);
      return recognizer.on("pan", (gesture) => this.dragTag(gesture)).on("panend", () => this.dropTag());
    });
  }

  private bindPinEvents(pin: Part): void {
    const { owner } = this;
    this.recognize(pin, (element) => {
      const isDraggable = owner.pinDraggable();
      const recognizer = new GestureRecognizer(element, isDraggable ? { threshold: PIN_THRESHOLD } : {});
      this.bindTaps(recognizer, owner.pinClicked);
      // A pin that stays where it is must not be in the way of turning the model.
      if (!isDraggable)
        return recognizer.on("panstart", (gesture) => passPan(gesture, this.rendererService.getCanvas()));
      return recognizer.on("pan", (gesture) => this.dragPin(gesture)).on("panend", () => this.dropPin());
    });
  }

  /** The pin comes and goes with the label's kind of pin. */
  private recognize(part: Part, create: (element: HTMLElement) => GestureRecognizer): void {
    let recognizer: GestureRecognizer | undefined;
    afterRenderEffect(() => {
      const element = part()?.nativeElement;
      recognizer?.destroy();
      recognizer = element && create(element);
    });
    this.destroyRef.onDestroy(() => recognizer?.destroy());
  }

  /** The second tap of a double tap would close the label that the first one has opened. */
  private bindTaps(recognizer: GestureRecognizer, output: { emit(gesture: Gesture): void }): void {
    let second: Event | undefined;
    recognizer
      .on("doubletap", ({ srcEvent }) => (second = srcEvent))
      .on("singletap", (gesture) => {
        gesture.srcEvent.stopImmediatePropagation();
        gesture.preventDefault();
        if (gesture.srcEvent !== second) output.emit(gesture);
      });
  }

  private get engineScale(): number {
    return this.store.selectSnapshot(EngineSelectors.getEnginePosition).scale;
  }

  private dragTag({ deltaX, deltaY, srcEvent }: Gesture): void {
    const { owner } = this;
    if (!owner.tagDraggable()) return;
    srcEvent.stopPropagation();
    this.startOffset ??= owner.settleTag();
    const [x = 0, y = 0] = this.startOffset;
    // The offset is in pixels before scaling, the pointer's distance in screen pixels.
    const scale = owner.scale() * this.engineScale;
    const isMirrored = owner.label().id === CONTEXT_LABEL_ID && owner.direction === "rtl";
    owner.offset.set([x + (deltaX / scale) * (isMirrored ? -1 : 1), y + deltaY / scale]);
  }

  private dropTag(): void {
    if (!this.startOffset) return;
    this.startOffset = undefined;
    this.owner.offsetUpdated.emit({ labelId: this.owner.label().id, offset: this.owner.offset() });
  }

  private dragPin({ center, srcEvent }: Gesture): void {
    srcEvent.stopPropagation();
    this.pinDragging = true;
    const { left = 0, top = 0 } = this.labelsService.getLabelContainer()?.getBoundingClientRect() ?? {};
    const scale = this.engineScale;
    this.pinPosition = { x: (center.x - left) / scale - PIN_SHIFT, y: (center.y - top) / scale - PIN_SHIFT };
    this.owner.moveTo(this.pinPosition.x, this.pinPosition.y);
  }

  private dropPin(): void {
    if (!this.pinDragging) return;
    this.pinDragging = false;
    const { owner } = this;
    const hit = this.rendererService.pick(this.pinPosition.x, this.pinPosition.y);
    const isHit = typeof hit.objectId === "string";
    const anchor = isHit ? getAnchor(hit, [...this.cameraService.getDirection(hit)]) : {};
    if (!isHit) owner.returnToAnchor();
    owner.labelUpdated.emit({ label: moveLabel(owner.label(), anchor), shouldPreserve: isHit });
  }
}
