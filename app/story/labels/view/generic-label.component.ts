import {
  ChangeDetectorRef,
  Component,
  ElementRef,
  LOCALE_ID,
  type OnDestroy,
  afterRenderEffect,
  computed,
  inject,
  input,
  linkedSignal,
  output,
  signal,
  untracked,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { Actions, Store, ofActionDispatched, ofActionErrored, ofActionSuccessful } from "@ngxs/store";
import { merge } from "rxjs";
import type { KestrovaneScreenMarker } from "@engine";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EngineNodesState } from "@app/engine/nodes/engine-nodes.state";
import { MarkerService } from "@app/engine/scene/marker.service";
import { defaultLocale, findLocaleById } from "@app/core/text/locales";
import { ColorUtils } from "@app/core/color/color-utils";
import type { Gesture } from "@app/ui/gesture-recognizer";
import { CONTEXT_LABEL_ID, type Label, PinType } from "../label";
import { TakePicture, TakePictureSuccess } from "@app/story/chapters/story-chapters.actions";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { LabelDragging } from "./label-dragging";
import type {
  LabelDisplayEvent,
  LabelHoverEvent,
  LabelOffsetEvent,
  LabelPositionEvent,
  LabelUpdatedEvent,
} from "../label-events";
import {
  avoidPins,
  getBoxTransform,
  getControlsGap,
  getLabelLook,
  getLabelScale,
  getLogoGap,
  getTagPosition,
  getWire,
  keepInside,
} from "./label-geometry";
import { LabelPinComponent } from "./label-pin.component";
import { LabelPlacementService, type Pin, type PlacedLabel } from "./label-placement.service";

/** A label over the 3D view: a pin on the model, and a wire from it to a tag. Emits events only; the parent updates the store. */
@Component({
  selector: "app-generic-label",
  imports: [LabelPinComponent],
  templateUrl: "./generic-label.component.html",
  styleUrl: "./generic-label.component.css",
  providers: [LabelDragging],
  host: {
    "[class.selected]": "selected()",
    "[class.hovered]": "hovered()",
    "[class.context]": "look() === 'context'",
    "(pointerenter)": "setHovered($event, true)",
    "(pointerleave)": "setHovered($event, false)",
  },
})
export class GenericLabelComponent implements PlacedLabel, OnDestroy {
  readonly label = input.required<Label>();
  readonly selected = input(false);
  /** 0 lets the label grow with the canvas. */
  readonly fixedScale = input(0);
  readonly sequence = input<string | number>();
  readonly hasContent = input<boolean>();
  /** Hides everything but the pin. */
  readonly isCollapsed = input(false);
  readonly tagCollapsed = input(false);
  readonly descriptionCollapsed = input<boolean>();
  readonly pinDraggable = input(true);
  readonly tagDraggable = input(true);
  /** "auto" makes the tag exactly as wide as its content. */
  readonly fit = input<"fixed" | "auto">("fixed");
  readonly opaque = input(false);

  readonly positionUpdated = output<LabelPositionEvent>();
  readonly displayUpdated = output<LabelDisplayEvent>();
  readonly offsetUpdated = output<LabelOffsetEvent>();
  readonly labelUpdated = output<LabelUpdatedEvent>();
  readonly tagClicked = output<Gesture>();
  readonly pinClicked = output<Gesture>();
  readonly hoverStart = output<LabelHoverEvent>();
  readonly hoverEnd = output<LabelHoverEvent>();

  private readonly store = inject(Store);
  private readonly markerService = inject(MarkerService);
  private readonly placement = inject(LabelPlacementService);
  private readonly dragging = inject(LabelDragging);
  private readonly host = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly box = viewChild.required<ElementRef<HTMLElement>>("box");
  private readonly wire = viewChild.required<ElementRef<HTMLElement>>("wire");
  private readonly tag = viewChild.required<ElementRef<HTMLElement>>("tag");
  private readonly title = viewChild.required<ElementRef<HTMLElement>>("title");
  private readonly pin = viewChild<ElementRef<HTMLElement>>("pin");

  private readonly enginePosition = this.store.selectSignal(EngineSelectors.getEnginePosition);
  private readonly viewGraph = this.store.selectSignal(EngineSelectors.getViewGraph);
  private readonly nodes = this.store.selectSignal(EngineNodesState.getNodes);
  private readonly background = this.store.selectSignal(StoryChaptersState.getSelectedChapterBackground);

  readonly direction = (findLocaleById(inject(LOCALE_ID)) ?? defaultLocale).direction;
  protected readonly look = computed(() => getLabelLook(this.label().theme));
  protected readonly hasPin = computed(() => this.label().pinType !== PinType.None);
  protected readonly isTagHidden = computed(() => this.isCollapsed() || this.tagCollapsed());
  protected readonly hovered = signal(false);
  protected readonly screenshotMode = signal(false);
  protected readonly isBackgroundDark = computed(() => {
    const { colors } = this.background();
    return !ColorUtils.isLight(colors.slice(0, 3), colors.length > 4 ? colors.slice(4, 7) : undefined);
  });

  /** The tag's offset. It follows a drag, also when the parent doesn't store the result. */
  readonly offset = linkedSignal(() => this.label().offset ?? []);
  readonly scale = computed(() => getLabelScale(this.fixedScale(), this.enginePosition().width));
  /** The last known value stays while the object has no node. */
  private readonly objectShown = linkedSignal<boolean | undefined, boolean | undefined>({
    source: () => this.viewGraph().nodes.get(this.label().objectId)?.boolState["shown"],
    computation: (shown, previous) => shown ?? previous?.value,
  });

  private readonly variant = computed(() => this.nodes()[this.label().objectId]?.variant ?? 0);

  private marker?: KestrovaneScreenMarker;
  /** The last visibility decision; undefined before the first. */
  private isShown?: boolean;
  private isMisplaced = true;
  /** As the browser reports them, in pixels before scaling. */
  private tagSize = { width: 0, height: 0 };
  private titleHeight = 0;
  /** Keeps the tag inside the canvas, in pixels before scaling. */
  private tagShift = { x: 0, y: 0 };
  /** From the anchor, in pixels of the canvas. */
  private readonly tagEdges = { left: 0, right: 0, top: 0, bottom: 0 };
  private readonly shownAt = { x: NaN, y: NaN, occluded: false, onCanvas: false };

  constructor() {
    // A marker measures the canvas. All labels make theirs before the first of them is arranged, or the browser would
    // lay out the page once for each.
    afterRenderEffect({
      earlyRead: () => {
        const label = this.label();
        // A marker belongs to one variant of its object.
        this.variant();
        untracked(() => this.initLabel(label));
      },
      write: () => this.arrange(),
    });
    this.initListeners();
    this.dragging.bind(this, { tag: this.tag, pin: this.pin });
  }

  /** A lifecycle hook, because outputs no longer emit by the time `DestroyRef` callbacks run. */
  ngOnDestroy(): void {
    this.destroyLabel();
    const { id } = this.label();
    if (id === CONTEXT_LABEL_ID) return;
    this.displayUpdated.emit({ id, inView: false, shown: false, objectShown: this.objectShown() });
  }

  /** Runs in every frame: nothing is measured, and only what has changed is written. */
  setCanvasPos(width: number, height: number): void {
    const { marker, shownAt } = this;
    if (!marker || this.dragging.pinDragging) return;
    const [x, y] = [marker.screenPosition[0], marker.screenPosition[1]];
    const occluded = marker.occluded && !this.selected() && this.label().occludable !== false;
    // Points behind the camera also project onto the canvas.
    const onCanvas = !marker.clipped && x > 0 && x < width && y > 0 && y < height;
    this.setDisplay(onCanvas && !occluded && this.objectShown() !== false, onCanvas);
    const hasMoved = x !== shownAt.x || y !== shownAt.y;
    if (hasMoved || this.isMisplaced) this.moveToAnchor(x, y, width, height);
    if (!hasMoved && occluded === shownAt.occluded && onCanvas === shownAt.onCanvas) return;
    Object.assign(shownAt, { x, y, occluded, onCanvas });
    const { id } = this.label();
    this.positionUpdated.emit({ positionUpdate: { id, canvasPos: { x, y }, occluded }, onCanvas });
  }

  getPin(): Pin | undefined {
    const { marker } = this;
    if (!marker || marker.clipped || marker.occluded || !this.hasPin()) return undefined;
    return [marker.screenPosition[0], marker.screenPosition[1]];
  }

  /** Puts the anchor's end of the label at a point of the canvas. */
  moveTo(x: number, y: number): void {
    this.host.style.transform = `translate(${x}px, ${y}px)`;
  }

  /** After a dragged pin was let go the label stands at its anchor again. */
  returnToAnchor(): void {
    this.isMisplaced = true;
  }

  /** Moves to the anchor. What would leave the canvas is shifted: the context label whole, of others the tag alone. */
  private moveToAnchor(x: number, y: number, width: number, height: number): void {
    this.isMisplaced = false;
    const { left, right, top, bottom } = this.tagEdges;
    const side = getControlsGap(right - left, width);
    const insideX = keepInside(x, left - side, right + side, width);
    const insideY = keepInside(
      y,
      top - getControlsGap(bottom - top, height),
      bottom + getLogoGap(bottom - top, height),
      height,
    );
    if (this.look() === "context") return this.moveTo(insideX, insideY);
    this.moveTo(x, y);
    let shiftY = insideY - y;
    if (insideX !== x || insideY !== y) {
      const box = { left: insideX + left, right: insideX + right, top: insideY + top, bottom: insideY + bottom };
      shiftY += avoidPins(box, this.placement.getPins(), height);
    }
    this.shiftTag((insideX - x) / this.scale(), shiftY / this.scale());
  }

  private shiftTag(x: number, y: number): void {
    if (x === this.tagShift.x && y === this.tagShift.y) return;
    this.tagShift = { x, y };
    this.setTagPosition();
    this.setWirePosition();
  }

  /** Makes the place where the tag stands its offset: a drag begins there. */
  settleTag(): readonly number[] {
    const [x = 0, y = 0] = this.offset();
    this.offset.set([x + this.tagShift.x, y + this.tagShift.y]);
    this.tagShift = { x: 0, y: 0 };
    return this.offset();
  }

  protected setHovered({ pointerType }: PointerEvent, hovered: boolean): void {
    // Touch has no hover, but a tap fires the same pointer events.
    if (pointerType !== "mouse" || hovered === this.hovered()) return;
    this.hovered.set(hovered);
    (hovered ? this.hoverStart : this.hoverEnd).emit({ labelId: this.label().id });
  }

  private initLabel(label: Label): void {
    this.deleteMarker();
    this.marker = label?.objectId ? this.markerService.createMarker(label) : undefined;
    this.returnToAnchor();
  }

  private destroyLabel(): void {
    this.placement.remove(this);
    this.deleteMarker();
  }

  private deleteMarker(): void {
    const { marker } = this;
    this.marker = undefined;
    // The label may have a new component already, which has made a marker of its own.
    if (marker && this.markerService.getMarkerById(marker.id) === marker) this.markerService.deleteMarker(marker.id);
  }

  private setDisplay(shown: boolean, inView?: boolean): void {
    if (shown === this.isShown) return;
    this.isShown = shown;
    this.host.style.visibility = shown ? "visible" : "hidden";
    const { id } = this.label();
    if (inView === undefined || id === CONTEXT_LABEL_ID) return;
    this.displayUpdated.emit({ id, inView, shown, objectShown: this.objectShown() });
  }

  /** Places wire and tag around the pin. */
  private arrange(): void {
    if (!this.marker) this.setDisplay(false);
    this.setElementScale();
    this.setTagPosition();
    this.setWirePosition();
    this.isMisplaced = true;
  }

  private setElementScale(): void {
    this.box().nativeElement.style.transform = getBoxTransform(this.scale());
  }

  private setTagPosition(): void {
    const { width, height } = this.tagSize;
    const [x, y] = getTagPosition(this.label(), this.offset(), width, this.direction === "rtl");
    const { x: shiftX, y: shiftY } = this.tagShift;
    this.tag().nativeElement.style.transform = `translate(${x + shiftX}px, ${y + shiftY}px)`;
    const fromAnchor = (value: number): number => (value - 16) * this.scale();
    const [left, right] = [fromAnchor(x), fromAnchor(x + width)];
    Object.assign(this.tagEdges, { left, right, top: fromAnchor(y), bottom: fromAnchor(y + height) });
  }

  private setWirePosition(): void {
    const [x = 0, y = 0] = this.offset();
    const end = [x + this.tagShift.x, y + this.tagShift.y];
    const { length, angle } = getWire(this.label(), end, this.titleHeight);
    this.wire().nativeElement.style.transform = `rotate(${angle}rad) scaleX(${length})`;
  }

  private initListeners(): void {
    this.placement.add(this);
    this.followSizes();
    this.followPictures();
  }

  /** Rearranges when the tag's size changes: a tag left of its wire is placed by its width. */
  private followSizes(): void {
    const { placement } = this;
    afterRenderEffect((onCleanup) => {
      const [tag, title] = [this.tag().nativeElement, this.title().nativeElement];
      placement.watchSize(tag, (width, height) => {
        this.tagSize = { width, height };
        this.arrange();
      });
      placement.watchSize(title, (_, height) => {
        this.titleHeight = height;
        this.arrange();
      });
      onCleanup(() => [tag, title].forEach((element) => placement.unwatchSize(element)));
    });
  }

  private followPictures(): void {
    const actions = inject(Actions);
    const detector = inject(ChangeDetectorRef);
    actions.pipe(ofActionDispatched(TakePicture), takeUntilDestroyed()).subscribe(() => {
      this.screenshotMode.set(true);
      // The snapshot is taken before the next change detection.
      detector.detectChanges();
    });
    merge(actions.pipe(ofActionSuccessful(TakePictureSuccess)), actions.pipe(ofActionErrored(TakePicture)))
      .pipe(takeUntilDestroyed())
      .subscribe(() => this.screenshotMode.set(false));
  }
}
