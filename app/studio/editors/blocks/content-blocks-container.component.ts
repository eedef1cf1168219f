/*
 * Holds a list of blocks as a form array with one control per block and tracks which block is
 * open. Typing in a block schedules the edit window, which later copies the whole form into the
 * control's value; leaving a field or starting a command flushes it early. Adding, pasting,
 * duplicating, moving and deleting leave the form alone and emit an event, and the changed list
 * comes back through valueToForm. Commands must flush before they emit, because the parent would
 * otherwise work on a list without the last edits.
 */
import {
  Component,
  ElementRef,
  Injector,
  type OnDestroy,
  afterNextRender,
  booleanAttribute,
  computed,
  inject,
  input,
  model,
  output,
  signal,
} from "@angular/core";
import { FormArray, FormControl, ReactiveFormsModule } from "@angular/forms";
import { deepEqual } from "fast-equals";
import { deepCopy } from "@app/core/util/deep-copy";
import type { ContentBlock } from "@app/story/blocks/content-block";
import { ContentBlockType } from "@app/core/records/content-block-type";
import { contentBlockDisplayNames } from "@app/story/blocks/content-blocks";
import { MessageService } from "@app/core/events/message.service";
import { PendingEditsService, createEditWindow } from "@app/core/undo/pending-edits.service";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconButtonComponent } from "@app/ui/buttons/icon-button.component";
import { IconComponent } from "@app/ui/icon.component";
import { DragFeedback } from "../dragging/drag-feedback";
import { DragListImports } from "../dragging/drag-list-imports";
import { InsertStripComponent } from "../dragging/insert-strip.component";
import { EditToggleComponent } from "../edit-toggle.component";
import { ContentBlockEditComponent } from "./content-block-edit.component";
import { RecordControl, provideValueAccessor } from "./record-control";
import { silently } from "./record-forms";

export interface AddBlockEvent {
  type: ContentBlockType;
  /** Undefined to append the block. */
  index?: number;
}

export interface PasteBlockEvent {
  copied: ContentBlock;
  /**
   * Where the block goes in, already one past the row it was pasted on: pasting on row 2 gives 3.
   */
  index: number;
}

export interface BlocksSortedEvent {
  /**
   * Both positions refer to the contentBlocks sent along, so a receiver should apply them to that
   * list and not to one read later.
   */
  previousIndex: number;
  currentIndex: number;
  /** The list before the move. */
  contentBlocks: ContentBlock[];
}

type BlockField = FormControl<ContentBlock>;

const { RichText, Images, Videos, Audio, AnimatedImages, Ticker, Positions, Legend, CTA } = ContentBlockType;

const createField = (block: ContentBlock): BlockField => new FormControl(block, { nonNullable: true });

/**
 * An editable list of content blocks, of which at most one is open. Edited and pasted blocks are emitted as form
 * values. Adding, duplicating, moving and deleting emit events only; the parent updates the store.
 */
@Component({
  selector: "app-content-blocks-container",
  imports: [
    ButtonComponent,
    ContentBlockEditComponent,
    DragListImports,
    EditToggleComponent,
    IconButtonComponent,
    IconComponent,
    InsertStripComponent,
    ReactiveFormsModule,
  ],
  templateUrl: "./content-blocks-container.component.html",
  styleUrl: "../dragging/drag-list.css",
  host: { class: "block", "(focusout)": "pendingEdits.flush()" },
  providers: [provideValueAccessor(() => ContentBlocksContainerComponent)],
})
export class ContentBlocksContainerComponent
  extends RecordControl<ContentBlock[], FormArray<BlockField>>
  implements OnDestroy
{
  readonly sortable = input(false, { transform: booleanAttribute });
  readonly contentBlockAddTypes = input<readonly ContentBlockType[]>([
    RichText,
    Images,
    Videos,
    Audio,
    AnimatedImages,
    Ticker,
    Positions,
    Legend,
    CTA,
  ]);
  readonly addButtonPosition = input<"static" | "sticky">("static");
  readonly dragHandlePosition = input<"outside" | "inside">("outside");
  readonly copiedContentBlock = model<ContentBlock>();

  readonly addBlock = output<AddBlockEvent>();
  readonly duplicateBlock = output<string>();
  readonly pasteBlock = output<PasteBlockEvent>();
  readonly deleteBlock = output<ContentBlock>();
  readonly blocksSorted = output<BlocksSortedEvent>();

  /** The id of the block that is open for editing. */
  readonly activeEditId = signal<string | undefined>(undefined);

  protected readonly pendingEdits = inject(PendingEditsService);
  private readonly messages = inject(MessageService);
  private readonly injector = inject(Injector);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  /**
   * Edits are gathered and written as one value when the window ends or is flushed. The callback
   * reads the form at that moment, so it includes each change made since the scheduling.
   */
  private readonly editWindow = createEditWindow(() => (this.value = this.formToValue()));

  protected readonly names = contentBlockDisplayNames;
  protected readonly drag = new DragFeedback(380);
  protected readonly hasOuterHandles = computed(() => this.dragHandlePosition() === "outside");
  protected readonly closedHandleClass = computed(() =>
    this.hasOuterHandles() ? "absolute -start-6 top-0" : "absolute start-0 top-0 z-1 bg-surface shadow-card",
  );

  ngOnDestroy(): void {
    // The parent's form control is still connected here, but not in later destroy callbacks.
    this.editWindow.flush();
  }

  /** Opens the block's editor and focuses its text field. Without an id, closes the open editor. */
  editBlock(id: string | undefined): void {
    // Edits of the block that was open are stored before another one opens or the list closes.
    this.pendingEdits.flush();
    this.activeEditId.set(id);
    const focusText = () =>
      this.findElement(id)?.querySelector<HTMLElement>("app-rich-text-block-edit [role=textbox]")?.focus();
    // The editor is rendered only after activeEditId has changed, so its text box cannot be found
    // before the next render. The injector is passed because this runs outside an injection
    // context. Blocks without a rich text box get no focus.
    if (id) afterNextRender(focusText, { injector: this.injector });
  }

  scrollToBlock(id: string): void {
    afterNextRender(() => this.findElement(id)?.scrollIntoView({ block: "center" }), { injector: this.injector });
  }

  protected createForm() {
    return new FormArray<BlockField>([]);
  }

  /** Reuses the controls by block id, so that an open editor and its uploads survive changes to other blocks. */
  protected valueToForm(blocks: ContentBlock[]): void {
    // Controls that are still in this map after the loop belong to removed blocks and are dropped.
    // With controls a and b and the blocks b and c, b keeps its control, c gets a new one and a
    // goes. Taking a used control out of the map also prevents two blocks with the same id from
    // sharing it.
    const unused = new Map(this.form.controls.map((field) => [field.value.id, field]));
    const fields = blocks.map((block) => {
      const field = unused.get(block.id) ?? createField(block);
      unused.delete(block.id);
      // A control whose block has equal content is not written, which leaves its editor
      // undisturbed.
      if (!deepEqual(field.value, block)) field.setValue(block, silently);
      return field;
    });
    // The array is rebuilt in the order of the blocks, so a move changes only the positions of the
    // controls and not their identity.
    this.form.clear(silently);
    for (const field of fields) this.form.push(field, silently);
  }

  protected override handleEdit(): void {
    this.editWindow.schedule();
  }

  protected add(type: ContentBlockType, index?: number): void {
    // The parent inserts into the list it has stored, so the last edits must reach it first.
    this.pendingEdits.flush();
    this.addBlock.emit({ type, index });
  }

  protected duplicate(index: number): void {
    this.duplicateBlock.emit(this.readBlocks()[index].id);
  }

  protected copy(index: number): void {
    // A deep copy keeps the clipboard independent of later changes to the block in the list.
    this.copiedContentBlock.set(deepCopy(this.readBlocks()[index]));
  }

  protected paste(index: number): void {
    this.pendingEdits.flush();
    const copied = this.copiedContentBlock();
    if (copied) this.pasteBlock.emit({ copied, index: index + 1 });
  }

  protected move(previousIndex: number, currentIndex: number): void {
    this.blocksSorted.emit({ previousIndex, currentIndex, contentBlocks: this.readBlocks() });
  }

  protected remove(index: number): void {
    // Read before the event, because the parent may change the list in response, and the index
    // would then point to another block. Reading also flushes, so the editor can be closed below
    // without going through editBlock.
    const block = this.readBlocks()[index];
    this.deleteBlock.emit(block);
    void this.messages.show($localize`Removed ${this.names[block.type]}:kind: block`);
    this.activeEditId.set(undefined);
  }

  protected getRemoveText({ type }: ContentBlock): string {
    return $localize`Remove ${this.names[type]}:kind: block`;
  }

  /** Flushes pending edits, so that the list includes the text typed last. */
  private readBlocks(): ContentBlock[] {
    this.pendingEdits.flush();
    return this.formToValue();
  }

  private findElement(id: string | undefined): Element | null {
    // Escaping keeps an id with quotes or backslashes from breaking the selector. The result is
    // null while the block is not rendered, which the callers accept.
    return this.element.querySelector(`[data-block-id="${CSS.escape(id ?? "")}"]`);
  }
}
