/*
 * Lets the user type into an editable box that grows with its text and can be moved or resized by
 * handles. The box lives in one signal, which the typing, the font size and the handles all update
 * and from which the template takes position and size. The parent holds the list of labels: this
 * component only reports that it became active or that it should be removed. Listeners on the
 * document end the edit or ask for removal when the user presses or deletes elsewhere.
 */
import {
  Component,
  DestroyRef,
  ElementRef,
  LOCALE_ID,
  type OnInit,
  afterRenderEffect,
  computed,
  inject,
  input,
  output,
  signal,
  untracked,
  viewChild,
} from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { TakeSnapshot } from "@app/story/snapshot/snapshot.actions";
import { findLocaleById } from "@app/core/text/locales";
import { ViewState } from "@app/viewer/page/state/view.state";
import { Actions, Store, ofActionDispatched } from "@ngxs/store";
import { filter, merge } from "rxjs";
import type { Point } from "./whiteboard-drawing";
import {
  type LabelBox,
  type LabelHandle,
  createLabelBox,
  dragHandle,
  getHandlePosition,
  labelHandles,
} from "./whiteboard-label-box";
import { WhiteboardAnnotateMode } from "@app/core/view/whiteboard-annotate-mode";

/** A text label on the whiteboard, with handles to move and resize it while it is edited. */
@Component({
  selector: "app-view-whiteboard-label",
  template: `
    <div
      #text
      class="whiteboard-label__label"
      contenteditable="plaintext-only"
      role="textbox"
      tabindex="0"
      aria-multiline="true"
      aria-label="Text"
      i18n-aria-label
      data-placeholder="Type.."
      i18n-data-placeholder
      [class.active]="active()"
      [class.empty]="isTextEmpty()"
      [attr.data-id]="id()"
      [dir]="dir"
      [style.color]="color()"
      [style.font-size.px]="size()"
      [style.transform]="'translate(' + textareaTransform().x + 'px, ' + textareaTransform().y + 'px)'"
      [style.width.px]="textareaTransform().width"
      [style.height.px]="textareaTransform().height"
      (mousedown)="select()"
      (keydown)="handleKey($event)"
      (input)="readText()"
    ></div>
    @if (active()) {
      @for (position of handleCoords(); track position.handle) {
        <span
          [class]="'handle ' + position.handle"
          [style.transform]="'translate(' + position.x + 'px, ' + position.y + 'px)'"
          (pointerdown)="startDrag($event)"
          (pointermove)="drag($event, position.handle)"
          (pointerup)="dragOffset = undefined"
          (pointercancel)="dragOffset = undefined"
        ></span>
      }
    }
  `,
  styleUrl: "./view-whiteboard-label.component.css",
  host: {
    "(document:mousedown)": "handleOutsidePress($event.target)",
    "(document:keydown.backspace)": "handleOutsideBackspace($event.target)",
  },
})
export class ViewWhiteboardLabelComponent implements OnInit {
  private readonly store = inject(Store);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;

  readonly id = input.required<string>();
  /** The top left corner of the new label. */
  readonly initialPos = input.required<Point>();
  readonly color = input.required<string>();
  readonly size = input.required<number>();

  readonly labelActive = output<string | undefined>();
  readonly labelEmpty = output<string>();

  private readonly text = viewChild.required<ElementRef<HTMLElement>>("text");
  /**
   * Starts as true, so a new label shows its handles without a first press.
   */
  protected readonly active = signal(true);
  protected readonly isTextEmpty = signal(true);
  /**
   * Zeros stand here until ngOnInit, because a required input cannot be read while the fields are
   * being set.
   */
  protected readonly textareaTransform = signal<LabelBox>({ x: 0, y: 0, width: 0, height: 0 });
  protected readonly dir = findLocaleById(inject(LOCALE_ID))?.direction ?? "ltr";
  /**
   * Computed from the box, so the handles move along when typing makes it higher, not only when
   * they are dragged.
   */
  protected readonly handleCoords = computed(() =>
    labelHandles.map((handle) => ({ handle, ...getHandlePosition(this.textareaTransform(), handle) })),
  );
  /** Offset from the pointer to the middle of the dragged handle. */
  protected dragOffset?: Point;
  /**
   * False until the timer in the constructor has run. It keeps a new label, which is still empty,
   * from being removed by a press that comes before.
   */
  private initialized = false;

  constructor() {
    const leftText = this.store
      .select(ViewState.getWhiteboardAnnotateMode)
      .pipe(filter((mode) => mode !== WhiteboardAnnotateMode.Text));
    // The action is reported when it is dispatched, not when it is done, so the label gives up its
    // handles at the start of a snapshot.
    merge(inject(Actions).pipe(ofActionDispatched(TakeSnapshot)), leftText)
      .pipe(takeUntilDestroyed())
      .subscribe(() => {
        this.active.set(false);
        this.labelActive.emit(undefined);
      });
    // The text element does not exist during construction and reading it would throw, so the focus
    // waits for a later turn.
    const timer = setTimeout(() => {
      this.text().nativeElement.focus();
      this.initialized = true;
    });
    // A label removed before that turn must not try to focus its text.
    inject(DestroyRef).onDestroy(() => clearTimeout(timer));
    // Runs after rendering, when the new font size is in the DOM and scrollHeight can be measured
    // with it. Reading size() makes it the trigger. The box is read and written untracked, or each
    // drag would run this again.
    afterRenderEffect(() => {
      this.size();
      untracked(() => this.growToText());
    });
  }

  ngOnInit(): void {
    this.textareaTransform.set(createLabelBox(this.initialPos()));
  }

  protected select(): void {
    this.active.set(true);
    this.labelActive.emit(this.id());
  }

  protected readText(): void {
    // An emptied editable element can keep one line break, so that counts as empty too. Spaces do
    // not.
    this.isTextEmpty.set(["", "\n"].includes(this.text().nativeElement.innerText));
    this.growToText();
  }

  /** Keeps the viewer's shortcuts from handling typed keys. */
  protected handleKey(event: KeyboardEvent): void {
    event.stopPropagation();
    // The keydown comes before the text changes. Backspace on the last letter therefore only
    // empties the label, and the next one removes it.
    if (event.key === "Backspace" && this.isTextEmpty()) this.labelEmpty.emit(this.id());
  }

  /**
   * An empty label asks for its removal at a press outside it. One with text only loses its
   * handles, and only for a press on another label or on the canvas, so it stays active while the
   * toolbar is used.
   */
  protected handleOutsidePress(target: EventTarget | null): void {
    const element = target instanceof Element ? target : undefined;
    const isOwn = element?.getAttribute("data-id") === this.id();
    if (this.isTextEmpty() && this.initialized && !isOwn) {
      this.labelEmpty.emit(this.id());
      return;
    }
    const isOtherLabel = element?.classList.contains("whiteboard-label__label") && !isOwn;
    if (isOtherLabel || element?.classList.contains("view-whiteboard__canvas")) this.active.set(false);
  }

  protected handleOutsideBackspace(target: EventTarget | null): void {
    // With the focus outside the text, Backspace removes the active label whole, even when it has
    // text.
    if (this.active() && target !== this.text().nativeElement) this.labelEmpty.emit(this.id());
  }

  protected startDrag(event: PointerEvent): void {
    const handle = event.target as HTMLElement;
    const { left, top, width, height } = handle.getBoundingClientRect();
    // The handle goes on receiving the moves when the pointer runs ahead of it.
    handle.setPointerCapture(event.pointerId);
    // Keeps the handle from jumping to the pointer. A handle 10px wide at left 100 has its middle
    // at 105; pressed at 102 the offset is 3, and a move to 152 puts the middle at 155.
    this.dragOffset = { x: left + width / 2 - event.clientX, y: top + height / 2 - event.clientY };
    // Also suppresses the mousedown that would follow. A handle has no data-id, so
    // handleOutsidePress would take it for a press outside and remove an empty label.
    event.preventDefault();
  }

  protected drag({ clientX, clientY }: PointerEvent, handle: LabelHandle): void {
    const offset = this.dragOffset;
    // Moves also arrive when the pointer merely passes over the handle.
    if (!offset) return;
    const toWindow = new DOMMatrix(getComputedStyle(this.element).transform);
    // The pointer is measured in the window but the box inside the host, which may be scaled. At a
    // scale of 2, a path of 10px in the window changes the box by 5.
    const to = toWindow.inverse().transformPoint({ x: clientX + offset.x, y: clientY + offset.y });
    this.textareaTransform.update((box) => dragHandle(box, handle, to));
  }

  /** More or larger text makes the box higher; less never shrinks it. */
  private growToText(): void {
    const { scrollHeight } = this.text().nativeElement;
    if (scrollHeight > this.textareaTransform().height)
      this.textareaTransform.update((box) => ({ ...box, height: scrollHeight }));
  }
}
