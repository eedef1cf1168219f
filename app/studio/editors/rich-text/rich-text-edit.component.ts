import {
  type AfterViewInit,
  Component,
  ElementRef,
  Input,
  LOCALE_ID,
  type OnDestroy,
  ViewEncapsulation,
  afterRenderEffect,
  booleanAttribute,
  computed,
  effect,
  forwardRef,
  inject,
  input,
  model,
  signal,
  untracked,
  viewChild,
} from "@angular/core";
import { formatNumber } from "@angular/common";
import { type ControlValueAccessor, NG_VALUE_ACCESSOR } from "@angular/forms";
import { Editor, createDocument, getHTMLFromFragment, posToDOMRect } from "@tiptap/core";
import { createParagraphNear } from "@tiptap/pm/commands";
import type { Node as TextDocument } from "@tiptap/pm/model";
import { EditorState } from "@tiptap/pm/state";
import type { EditorView } from "@tiptap/pm/view";
import { type Observable, Subject } from "rxjs";
import { MessageService } from "@app/core/events/message.service";
import { renderForEditing } from "@app/core/text/markdown-renderer";
import { PendingEditsService, createEditWindow } from "@app/core/undo/pending-edits.service";
import type { CountableField } from "@app/ui/forms/character-counter.component";
import type { ControlSize, Theme } from "@app/ui/forms/control-size";
import { InputDirective } from "@app/ui/forms/input.directive";
import { htmlToMarkdown } from "./html-to-markdown";
import { richTextExtensions, unfoldTables } from "./rich-text-schema";
import { RichTextEditMode, richTextToolbarPresets } from "./rich-text-toolbar-presets";
import { RichTextToolbarComponent } from "./rich-text-toolbar.component";

const ROW_HEIGHT = 16;
const TOOLBAR_GAP = 6;

const getPlainText = ({ textContent }: TextDocument) => textContent.trim();

/** Gives what is typed or pasted a paragraph of its own while a table is selected, which it would replace. */
function leaveTable(view: EditorView): false {
  if (view.editable) createParagraphNear(view.state, view.dispatch);
  return false;
}

/** A rich-text field whose form value is Markdown. The Markdown is only rewritten when the text is edited. */
@Component({
  selector: "app-rich-text-edit",
  imports: [InputDirective, RichTextToolbarComponent],
  templateUrl: "./rich-text-edit.component.html",
  styleUrl: "./rich-text-edit.component.css",
  // The editor creates its own elements, to which scoped styles don't apply.
  encapsulation: ViewEncapsulation.None,
  host: { class: "block", "(keydown)": "keepFromShortcuts($event)" },
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => RichTextEditComponent), multi: true }],
})
export class RichTextEditComponent implements ControlValueAccessor, CountableField, AfterViewInit, OnDestroy {
  readonly rows = input<number>();
  readonly disabled = model<boolean>();
  readonly resizable = input(true, { transform: booleanAttribute });
  /** Shows the toolbar below the text instead of floating it at the selection. */
  readonly inline = input(true, { transform: booleanAttribute });
  readonly compact = input(false, { transform: booleanAttribute });
  readonly mode = input<`${RichTextEditMode}`>(RichTextEditMode.Full);
  readonly textMode = input<"text" | "textarea">("textarea");
  readonly size = input<ControlSize>("lg");
  readonly placeholder = input<string>();
  /** "light" follows the region around the field, like every other control. */
  readonly theme = input<Theme>("light");
  /** Maximum length of the plain text; 0 for no limit. */
  @Input() maxLength = 0;

  private readonly pendingEdits = inject(PendingEditsService);
  private readonly messages = inject(MessageService);
  private readonly locale = inject(LOCALE_ID);
  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly editable = viewChild.required<ElementRef<HTMLElement>>("editable");
  private readonly toolbar = viewChild<unknown, ElementRef<HTMLElement>>("toolbar", { read: ElementRef });

  protected readonly editor = signal<Editor | undefined>(undefined);
  /** The editor's last accepted state. */
  protected readonly state = signal<EditorState | undefined>(undefined);
  protected readonly editorFocused = signal(false);
  protected readonly buttons = computed(() => richTextToolbarPresets[this.mode()]);
  protected readonly isEmpty = computed(
    () => !!this.state() && this.editor()!.isEmpty && this.state()!.doc.nodeSize <= 4,
  );
  private readonly sizing = computed(() => (this.textMode() === "textarea" && this.rows() ? "fixed" : "auto"));
  protected readonly height = computed(() =>
    this.sizing() === "fixed" ? `${ROW_HEIGHT * (1 + this.rows()!)}px` : "auto",
  );

  value = "";
  private readonly valueChanges = new Subject<string>();
  private readonly editWindow = createEditWindow(() => this.handOn());
  /** The Markdown as it was written into the field. */
  private loaded?: { markdown: string; doc: TextDocument };
  private reportChange: (markdown: string) => void = () => undefined;

  constructor() {
    effect(() => {
      const [editor, disabled] = [this.editor(), this.disabled()];
      untracked(() => editor?.setEditable(!disabled, false));
    });
    afterRenderEffect((onCleanup) => {
      const toolbar = this.toolbar()?.nativeElement;
      if (!toolbar || this.inline()) return;
      const isShown = this.editorFocused() && this.state()?.selection.empty === false;
      toolbar.togglePopover(isShown);
      if (!isShown) return;
      const place = () => this.placeToolbar(toolbar);
      place();
      document.addEventListener("scroll", place, true);
      onCleanup(() => document.removeEventListener("scroll", place, true));
    });
  }

  get textValue(): string {
    const state = this.state();
    return state ? getPlainText(state.doc) : "";
  }

  ngAfterViewInit(): void {
    this.initEditor();
    this.initContentLabel();
  }

  ngOnDestroy(): void {
    // The parent forms are still connected here, but not in later destroy callbacks.
    this.pendingEdits.flush();
    this.editor()?.destroy();
    this.valueChanges.complete();
  }

  /** Before writing another record's text, the parent must flush pending edits, which belong to the old record. */
  writeValue(markdown: string | null | undefined): void {
    const text = markdown ?? "";
    if (text === this.value) return;
    this.editWindow.cancel();
    this.value = text;
    this.setEditorValue(text);
  }

  registerOnChange(callback: (markdown: string) => void): void {
    this.reportChange = callback;
  }

  registerOnTouched(): void {
    // The field never counts as touched.
  }

  setDisabledState(isDisabled: boolean): void {
    this.disabled.set(isDisabled || undefined);
  }

  getValueChanges(): Observable<string> {
    return this.valueChanges.asObservable();
  }

  /** Keeps key events from triggering the studio's shortcuts while typing, except those that save. */
  protected keepFromShortcuts(event: KeyboardEvent): void {
    const saves = (event.ctrlKey || event.metaKey) && event.key.toLowerCase() === "s";
    // Escape closes the surrounding dialog or popup, or in the toolbar the link form.
    const closes = event.key === "Escape" && event.target === this.editable().nativeElement;
    if (!saves && !closes) event.stopPropagation();
  }

  protected handleFocusOut({ relatedTarget }: FocusEvent): void {
    this.pendingEdits.flush();
    if (!this.element.contains(relatedTarget as Node | null)) this.editorFocused.set(false);
  }

  private initEditor(): void {
    const editor = new Editor({
      element: { mount: this.editable().nativeElement },
      extensions: richTextExtensions,
      injectCSS: false,
      enableInputRules: false,
      enablePasteRules: false,
      editorProps: {
        handleKeyDown: (_view, { key }) => key === "Enter" && this.textMode() === "text",
        handleTextInput: leaveTable,
        // What was cut or copied in such a field is marked so.
        transformPastedHTML: (html) => (html.includes("data-pm-slice") ? html : unfoldTables(html)),
        handleDOMEvents: {
          paste: (view, event) => leaveTable(view) || this.pastePlainText(view, event),
          // The editor reads the composed text shortly after the event.
          compositionend: () => void setTimeout(() => this.takeEdit(editor), 50),
        },
      },
      onTransaction: ({ transaction }) => {
        if (!this.takeEdit(editor) && transaction.getMeta("uiEvent") === "paste") this.reportTooLong();
      },
    });
    this.editor.set(editor);
    this.setEditorValue(this.value);
  }

  private initContentLabel(): void {
    const label = this.element.closest("label")?.getAttribute("aria-label");
    this.editable().nativeElement.setAttribute("aria-label", label || (this.placeholder() ?? ""));
  }

  /** Synchronous: text that arrived later would overwrite what the user types right after the field is rendered. */
  private setEditorValue(markdown: string): void {
    const editor = untracked(this.editor);
    if (!editor) return;
    const doc = createDocument(markdown && renderForEditing(markdown), editor.schema);
    // A new state also clears the editor's undo history, which belongs to the previous text.
    editor.view.updateState(EditorState.create({ doc, plugins: editor.state.plugins }));
    this.loaded = { markdown, doc };
    this.state.set(editor.state);
    this.valueChanges.next(markdown);
  }

  /** Returns false for an edit that exceeds the maximum length, after taking it back. */
  private takeEdit(editor: Editor): boolean {
    const accepted = untracked(this.state);
    if (!this.loaded || !accepted || editor.isDestroyed) return true;
    const { state, view } = editor;
    const isChanged = state.doc !== accepted.doc;
    if (isChanged && this.isTooLong(state.doc, accepted.doc)) {
      if (!view.composing) view.updateState(accepted);
      return false;
    }
    untracked(() => this.state.set(state));
    if (isChanged) this.editWindow.schedule();
    return true;
  }

  /** Typing needs no message: the counter shows why it ends. */
  private reportTooLong(): void {
    const max = formatNumber(this.maxLength, this.locale);
    void this.messages.show($localize`The text was not pasted. Up to ${max}:MAX: characters fit here.`);
  }

  /** Stored text that exceeds the limit can still be shortened. */
  private isTooLong(doc: TextDocument, before: TextDocument): boolean {
    return this.maxLength > 0 && getPlainText(doc).length > Math.max(this.maxLength, getPlainText(before).length);
  }

  private handOn(): void {
    const doc = this.state()?.doc;
    if (!doc || !this.loaded) return;
    const markdown = doc.eq(this.loaded.doc)
      ? this.loaded.markdown
      : htmlToMarkdown(getHTMLFromFragment(doc.content, doc.type.schema));
    if (markdown === this.value) return;
    this.value = markdown;
    this.valueChanges.next(markdown);
    this.reportChange(markdown);
  }

  private pastePlainText(view: EditorView, event: ClipboardEvent): boolean {
    const isOneLine = this.textMode() === "text";
    if (!view.editable || (!isOneLine && this.mode() !== "basic")) return false;
    event.preventDefault();
    const text = event.clipboardData?.getData("text/plain") ?? "";
    if (text) view.pasteText(isOneLine ? text.replace(/\s*[\r\n]\s*/g, " ") : text);
    return true;
  }

  /** Centres the floating toolbar above the selection, or below it at the window's top. */
  private placeToolbar(toolbar: HTMLElement): void {
    const { view, state } = this.editor()!;
    const { left, top, bottom, width } = posToDOMRect(view, state.selection.from, state.selection.to);
    const { offsetWidth, offsetHeight } = toolbar;
    const centred = left + (width - offsetWidth) / 2;
    const above = top - offsetHeight - TOOLBAR_GAP;
    toolbar.style.left = `${Math.max(TOOLBAR_GAP, Math.min(centred, innerWidth - offsetWidth - TOOLBAR_GAP))}px`;
    toolbar.style.top = `${above > 0 ? above : bottom + TOOLBAR_GAP}px`;
  }
}
