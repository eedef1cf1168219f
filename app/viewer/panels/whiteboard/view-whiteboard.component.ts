/*
 * Lays a canvas and a container of text labels over the 3D view and keeps both fastened to the
 * model. Camera updates and window resizes pass through followModel into the view signal, from
 * which the drawing is adjusted and the labels get their transforms. Mode, colour and sizes live
 * in the store, and effects carry them to the drawing, to the active label and to the choice of
 * gestures. exit asks before content is lost, while close runs on destroy and gives back what the
 * layer had taken: the animation, the snapshot elements and the flags in the store.
 */
import {
  type AfterViewInit,
  Component,
  DestroyRef,
  ElementRef,
  computed,
  effect,
  inject,
  signal,
  untracked,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { injectFollow } from "@app/core/events/follow";
import { CameraService } from "@app/engine/camera/camera.service";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineService } from "@app/engine/engine.service";
import { AnimationService } from "@app/story/chapters/animation.service";
import { SnapshotService } from "@app/story/snapshot/snapshot.service";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { isBackgroundLight } from "@app/core/color/background-gradient";
import { MessageService } from "@app/core/events/message.service";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { injectDialogs } from "@app/ui/dialog/inject-dialogs";
import { GestureRecognizer } from "@app/ui/gesture-recognizer";
import { PillboxButtonComponent } from "@app/ui/buttons/pillbox-button.component";
import { PillboxComponent } from "@app/ui/buttons/pillbox.component";
import { CoverHistory } from "@app/core/view/cover-history";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewService } from "@app/viewer/page/state/view.service";
import { ViewState } from "@app/viewer/page/state/view.state";
import { Store } from "@ngxs/store";
import { hideSiteHeader } from "../info/hidden-header";
import { ViewWhiteboardLabelComponent } from "./view-whiteboard-label.component";
import { ViewWhiteboardToolsComponent } from "./view-whiteboard-tools.component";
import { WhiteboardDefaults } from "./whiteboard-defaults";
import { type Point, WhiteboardDrawing } from "./whiteboard-drawing";
import { drawWithPointers } from "./whiteboard-gestures";
import { WhiteboardPictures } from "./whiteboard-pictures";
import { WhiteboardAnnotateMode } from "@app/core/view/whiteboard-annotate-mode";

/**
 * What the layer knows of a label. The typed text is not part of it and stays in the DOM.
 */
export interface WhiteboardLabel {
  id: string;
  /** Top left corner in the window. */
  pos: Point;
  color: string;
  /** pixels */
  size: number;
  /** Leads from the window, as it was when the label was placed, to the model. */
  toModel: DOMMatrix;
}

/**
 * Kept outside the class, so the ids go on rising when the layer is opened again.
 */
let nextLabelId = 0;

/** A layer over the 3D view for drawings and text labels, which are lost when it closes. */
@Component({
  selector: "app-view-whiteboard",
  imports: [
    ButtonComponent,
    PillboxButtonComponent,
    PillboxComponent,
    ViewWhiteboardLabelComponent,
    ViewWhiteboardToolsComponent,
  ],
  providers: [WhiteboardPictures],
  templateUrl: "./view-whiteboard.component.html",
  styleUrl: "./view-whiteboard.component.css",
  host: { class: "theme-light outline-0", tabindex: "-1", "(window:resize)": "followModel()" },
})
export class ViewWhiteboardComponent implements AfterViewInit {
  private readonly store = inject(Store);
  private readonly animation = inject(AnimationService);
  private readonly camera = inject(CameraService);
  private readonly events = inject(ApplicationEventService);
  private readonly snapshots = inject(SnapshotService);
  private readonly viewService = inject(ViewService);
  /**
   * Provided by this component, so the instance lives and ends with the layer.
   */
  private readonly pictures = inject(WhiteboardPictures);
  private readonly messages = inject(MessageService);
  private readonly getDialogs = injectDialogs();

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly canvas = viewChild.required<ElementRef<HTMLCanvasElement>>("canvas");
  private readonly labelContainer = viewChild.required<ElementRef<HTMLElement>>("labelContainer");

  protected readonly Mode = WhiteboardAnnotateMode;
  protected readonly mode = this.store.selectSignal(ViewState.getWhiteboardAnnotateMode);
  protected readonly isLocked = this.store.selectSignal(ViewState.isWhiteboardLocked);
  private readonly brushSize = this.store.selectSignal(ViewState.getWhiteboardBrushSize);
  private readonly eraserSize = this.store.selectSignal(ViewState.getWhiteboardEraserSize);
  private readonly brushColor = this.store.selectSignal(ViewState.getWhiteboardBrushColor);
  private readonly textSize = this.store.selectSignal(ViewState.getWhiteboardTextSize);

  /**
   * Labels are added and removed through setLabels, which keeps the store's flag in step. A change
   * of style may update the list directly, as the number of labels stays the same.
   */
  protected readonly labels = signal<WhiteboardLabel[]>([]);
  protected readonly drawing = signal(false);
  /**
   * Undefined while no label is being edited.
   */
  private readonly activeLabelId = signal<string | undefined>(undefined);
  /**
   * Brush and eraser share one drawing, so the mode picks which of the two sizes it gets.
   */
  private readonly lineWidth = computed(() =>
    this.mode() === WhiteboardAnnotateMode.Erase ? this.eraserSize() : this.brushSize(),
  );

  /** Leads from the model to the window. */
  private readonly view = signal(this.readView(), { equal: (a, b) => `${a}` === `${b}` });
  /**
   * Made on the first read and not during construction, when there is no canvas yet. Later reads
   * return the same drawing, which the effects and gestures therefore share.
   */
  private readonly surface = computed(() => new WhiteboardDrawing(this.canvas().nativeElement));
  /**
   * Noted once at the opening, so that close resumes only an animation which this layer paused.
   */
  private readonly wasPlaying = this.animation.isPlaying();
  /** Whether a label was being edited on pointer down. The tap then only ends the edit. */
  private wasEditing = false;

  constructor() {
    hideSiteHeader();
    this.store
      .select(StoryChaptersState.getSelectedChapterBackground)
      .pipe(takeUntilDestroyed())
      .subscribe((background) => {
        // Picks a pen that stands out from the background, for the current chapter at once and
        // again when the background changes. It replaces a colour chosen by the user.
        const { penOnLight, penOnDark } = WhiteboardDefaults;
        const color = isBackgroundLight(background) ? penOnLight : penOnDark;
        this.store.dispatch(new ViewActions.SetWhiteboardBrushColor(color));
      });
    if (this.wasPlaying) this.animation.pause();

    injectFollow()(inject(EngineService).getEvent(EngineEvent.CameraUpdated), () => this.followModel());
    // The window's size is no signal. A resize gets here through the view, whose matrix holds half
    // the width and half the height.
    effect(() => this.surface().resize(window.innerWidth, window.innerHeight, this.view()));
    effect(() => this.surface().setColor(this.brushColor()));
    effect(() => this.surface().setBrush(this.lineWidth(), this.mode() === WhiteboardAnnotateMode.Erase));
    effect(() => this.restyleActiveLabel({ color: this.brushColor(), size: this.textSize() }));
    // The cleanup runs before the next listeners are attached, so a press is not taken for a
    // stroke and a text tap at once.
    effect((onCleanup) => {
      const mode = this.mode();
      const gestures = mode === WhiteboardAnnotateMode.Text ? this.listenForTexts() : this.listenForStrokes();
      this.events.fireEvent(ApplicationEvent.WhiteboardModeUpdated, mode);
      onCleanup(() => gestures.destroy());
    });
    inject(DestroyRef).onDestroy(() => this.close());
    // Stays open when the user decides to go on drawing.
    inject(DestroyRef).onDestroy(inject(CoverHistory).open(() => void this.exit()));
  }

  ngAfterViewInit(): void {
    // The button that opened the layer is removed, so the layer takes the focus.
    this.element.focus();
    // Only now do both elements exist. A snapshot can take the drawing and the labels from them
    // until close sets them back to null.
    this.snapshots.setDrawCanvas(this.canvas().nativeElement);
    this.snapshots.setAnnotateElement(this.labelContainer().nativeElement);
  }

  protected followModel(): void {
    // This is a new matrix at each call, but the signal compares matrices as text, so a camera
    // event that changes nothing updates nothing.
    this.view.set(this.readView());
  }

  /** Keeps a label at its place on the model, and as large as that. */
  protected place({ toModel }: WhiteboardLabel): string {
    // Right after placing, the product leaves the label where it is. Later it applies what changed
    // since: in a window 1000 wide, with the scale gone from 100 to 200, a point at x 600 is 1
    // unit from the middle at 500 and moves to 700.
    return `${this.view().multiply(toModel)}`;
  }

  protected notePress(): void {
    // Has to be noted this early, because removeLabel can clear the id during the same press when
    // the label was empty. The tap that follows could then not tell that an edit was under way.
    this.wasEditing = this.activeLabelId() !== undefined;
  }

  /**
   * Brings the label's own size and colour into the store, so that the toolbar shows them and the
   * restyling effect does not apply those of the label edited before. An id without a label only
   * changes the active id.
   */
  protected activate(id: string | undefined): void {
    this.activeLabelId.set(id);
    const label = this.labels().find((one) => one.id === id);
    if (!label) return;
    this.store.dispatch([
      new ViewActions.SetWhiteboardTextSize(label.size),
      new ViewActions.SetWhiteboardBrushColor(label.color),
    ]);
  }

  protected removeLabel(id: string): void {
    // Removing some other label leaves the current edit alone.
    if (this.activeLabelId() === id) this.activeLabelId.set(undefined);
    this.setLabels(this.labels().filter((label) => label.id !== id));
  }

  /**
   * Asks nothing, unlike exit. close uses it too, to leave no flags of paint or text behind in the
   * store.
   */
  protected clear(): void {
    this.clearPaint();
    this.setLabels([]);
  }

  protected async copy(): Promise<void> {
    // The strokes are on the canvas and the texts in the container, so a picture needs both.
    const isCopied = await this.pictures.copy(this.canvas().nativeElement, this.labelContainer().nativeElement);
    void this.messages.show(isCopied ? "Image copied" : "Error copying image");
  }

  protected async download(): Promise<void> {
    const isSaved = await this.pictures.download(this.canvas().nativeElement, this.labelContainer().nativeElement);
    if (!isSaved) void this.messages.show($localize`The image could not be made. Please try again.`);
  }

  protected async exit(): Promise<void> {
    // An empty layer closes without a question. If the user declines, nothing has been touched yet
    // and the layer stays as it is.
    if (this.hasContent() && !(await this.isSure())) return;
    this.clearPaint();
    this.viewService.toggleWhiteboard(false);
  }

  /** An empty label has nothing to lose. */
  private hasContent(): boolean {
    const hasPaint = this.store.selectSnapshot(ViewState.getWhiteboardHasPaint);
    // The texts exist only in the DOM, so they are read from there. The store's flag for text
    // would not do, as it counts labels that are still empty. Blanks alone do not count as
    // content.
    return hasPaint || !!this.labelContainer().nativeElement.textContent?.trim();
  }

  private async isSure(): Promise<boolean> {
    const bodyText = $localize`Your drawing and notes will be lost. To keep them, download the image first.`;
    return (await this.getDialogs()).confirmExit($localize`Exit Draw`, bodyText);
  }

  /** The model stands in the middle of the window, and grows with its height and with the camera's approach. */
  private readView(): DOMMatrix {
    const { innerWidth, innerHeight } = window;
    // Pixels for one unit of the model: a height of 800 and a distance of 8 give 100, and coming
    // closer to 4 gives 200.
    const size = innerHeight / this.camera.getLookDistance();
    return new DOMMatrix().translate(innerWidth / 2, innerHeight / 2).scale(size);
  }

  /**
   * The mode is not passed on, since one recognizer serves brush and eraser. The effect on the
   * drawing sets which of them a stroke is.
   */
  private listenForStrokes(): GestureRecognizer {
    return drawWithPointers(this.canvas().nativeElement, this.surface(), {
      started: () => {
        this.drawing.set(true);
        this.events.fireEvent(ApplicationEvent.WhiteboardDrawingStarted);
      },
      // Asks the drawing and does not assume true, because a stroke of the eraser may take the
      // last paint away. The toolbar then goes back to the brush.
      painted: () => this.store.dispatch(new ViewActions.SetWhiteboardHasPaint(this.surface().hasPaint())),
      finished: () => {
        this.drawing.set(false);
        this.events.fireEvent(ApplicationEvent.WhiteboardDrawingFinished);
      },
    });
  }

  private listenForTexts(): GestureRecognizer {
    return new GestureRecognizer(this.canvas().nativeElement).on("singletap", ({ center }) => {
      // While a label is being edited the first tap only ends that, and the next one places a new
      // label.
      if (this.wasEditing) this.activeLabelId.set(undefined);
      else this.addLabel(center);
    });
  }

  private addLabel(pos: Point): void {
    // Taken at the moment of placing, so that place can later compare the view with how it was
    // then.
    const toModel = this.view().inverse();
    // Counts up before use, so the first id is "1".
    const label = { id: String(++nextLabelId), pos, color: this.brushColor(), size: this.textSize(), toModel };
    this.setLabels([...this.labels(), label]);
    // Set directly and not through activate, as the label was just made with the store's colour
    // and size.
    this.activeLabelId.set(label.id);
  }

  private restyleActiveLabel(style: Pick<WhiteboardLabel, "color" | "size">): void {
    // Read untracked, so the effect that calls this runs for a new colour or size and not for a
    // change of label. Otherwise selecting a label could give it the style of the previous one.
    const activeId = untracked(this.activeLabelId);
    if (!activeId) return;
    // Replaces the changed label by a copy and keeps the others as they are, so its id, position
    // and matrix survive.
    this.labels.update((labels) => labels.map((label) => (label.id === activeId ? { ...label, ...style } : label)));
  }

  private setLabels(labels: WhiteboardLabel[]): void {
    this.labels.set(labels);
    // The flag tells whether there are labels, even empty ones, and not whether anything was
    // typed.
    this.store.dispatch(new ViewActions.SetWhiteboardHasText(labels.length > 0));
  }

  /**
   * Drawing and flag are cleared together. A flag left at true would make exit ask about paint
   * that is gone.
   */
  private clearPaint(): void {
    this.surface().clear();
    this.store.dispatch(new ViewActions.SetWhiteboardHasPaint(false));
  }

  /**
   * Runs on destroy, whichever way the layer was closed, so the cleanup does not depend on exit.
   */
  private close(): void {
    this.clear();
    if (this.wasPlaying) this.animation.unpause();
    this.snapshots.setDrawCanvas(null);
    this.snapshots.setAnnotateElement(null);
  }
}
