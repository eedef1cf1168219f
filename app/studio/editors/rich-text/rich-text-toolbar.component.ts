/*
 * Shows a row of formatting buttons for a Tiptap editor and, in its place, a small form while a
 * link's address is asked for. A click goes to run, which executes the button's own toggle,
 * removes an active link or opens the form. A valid address or a cancel closes the form again and
 * returns the focus to the editor. The pressed states are read from the editor but recomputed by
 * the separate state input.
 */
import { Component, ElementRef, computed, effect, inject, input, signal, viewChild } from "@angular/core";
import type { Editor } from "@tiptap/core";
import type { EditorState } from "@tiptap/pm/state";
import { IconComponent } from "@app/ui/icon.component";
import { toLinkAddress } from "./rich-text-schema";
import type { RichTextButton } from "./rich-text-toolbar-presets";

/** The formatting buttons of a rich-text field, and the form that asks for a link's address. */
@Component({
  selector: "app-rich-text-toolbar",
  imports: [IconComponent],
  template: `
    @if (askingForLink()) {
      <div class="flex items-center">
        <input
          #address
          type="text"
          inputmode="url"
          class="me-1 h-7 w-40 min-w-0 flex-1 rounded border border-line bg-transparent px-2 text-xs -outline-offset-2"
          placeholder="Paste or type a link"
          i18n-placeholder
          aria-label="Hyperlink"
          i18n-aria-label
          [attr.aria-invalid]="linkInvalid()"
          (input)="linkInvalid.set(false)"
          (keydown.enter)="$event.preventDefault(); applyLink(address.value)"
          (keydown.escape)="closeLinkForm()"
        />
        <!-- A clicked button gets no focus on a Mac: the field would lose it to nothing, and the form close first. -->
        <button
          type="button"
          aria-label="Apply"
          i18n-aria-label
          (mousedown)="$event.preventDefault()"
          (click)="applyLink(address.value)"
        >
          <app-icon icon="check" />
        </button>
        <button
          type="button"
          aria-label="Cancel"
          i18n-aria-label
          (mousedown)="$event.preventDefault()"
          (click)="closeLinkForm()"
        >
          <app-icon icon="times" />
        </button>
      </div>
      @if (linkInvalid()) {
        <p class="link-error px-2 pb-1 text-xs" role="alert" i18n>Please enter a valid web address.</p>
      }
    } @else {
      <div role="toolbar" class="flex flex-wrap" aria-label="Text formatting" i18n-aria-label>
        @for (button of buttons(); track button.name; let index = $index) {
          <button
            type="button"
            [attr.data-action]="button.name"
            [attr.aria-label]="button.label"
            [attr.aria-pressed]="pressed()[index]"
            [tabindex]="index === focusIndex() ? 0 : -1"
            [disabled]="disabled()"
            (mousedown)="$event.preventDefault()"
            (keydown.arrowright)="moveFocus(1)"
            (keydown.arrowleft)="moveFocus(-1)"
            (click)="run(button)"
          >
            <app-icon [icon]="button.icon" />
            @if (button.suffix) {
              <app-icon class="ms-px translate-y-0.5" size="2xs" [icon]="button.suffix" />
            }
          </button>
        }
      </div>
    }
  `,
  styles: `
    :host {
      display: block;
    }

    button {
      --fa-width: auto;

      display: flex;
      flex: none;
      align-items: center;
      justify-content: center;
      width: var(--button-size);
      height: var(--button-size);
      border-radius: 4px;
      font-size: 0.75rem;
      outline-offset: -2px;
    }

    button:hover:enabled {
      background: color-mix(in srgb, currentColor 8%, transparent);
    }

    button[aria-pressed="true"] {
      background: color-mix(in srgb, currentColor 14%, transparent);
      color: var(--link);
    }

    .link-error {
      color: light-dark(var(--color-red-700), var(--color-red-300));
    }
  `,
})
export class RichTextToolbarComponent {
  readonly editor = input.required<Editor>();
  /** The editor's current state, on which the pressed buttons depend. */
  readonly state = input.required<EditorState | undefined>();
  readonly buttons = input.required<readonly RichTextButton[]>();
  readonly disabled = input(false);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly address = viewChild<ElementRef<HTMLInputElement>>("address");

  protected readonly askingForLink = signal(false);
  protected readonly linkInvalid = signal(false);
  /** The toolbar is a single tab stop; the arrow keys move the focus within it. */
  protected readonly focusIndex = signal(0);
  /**
   * The editor's own state is no signal, so reading the state input is what recomputes this after
   * a change. Without a state, all buttons are unpressed. The results keep the order of the
   * buttons, because the template looks them up by index.
   */
  protected readonly pressed = computed(() => {
    const state = this.state();
    return this.buttons().map(({ format }) => !!state && this.editor().isActive(...format));
  });

  constructor() {
    // The field exists only while the form is open, so the query yields it after the form is
    // rendered, and the effect then moves the focus there.
    effect(() => this.address()?.nativeElement.focus());
  }

  protected run(button: RichTextButton): void {
    if (button.name !== "anchor") {
      // toggle only adds its step to the chain; nothing happens to the text until run is called at
      // the end.
      button.toggle(this.editor().chain().focus()).run();
    } else if (this.editor().isActive("link")) {
      // With extendEmptyMarkRange, a bare cursor inside a link removes the mark from the whole
      // link.
      this.editor().chain().focus().unsetMark("link", { extendEmptyMarkRange: true }).run();
    } else {
      // A button used from the keyboard has the focus and disappears with the toolbar, so the
      // focus goes to the editor before the form takes over.
      this.editor().view.focus();
      // A rejected address followed by a cancel leaves this flag set, and the form would open with
      // the old error.
      this.linkInvalid.set(false);
      this.askingForLink.set(true);
    }
  }

  protected applyLink(typed: string): void {
    const href = toLinkAddress(typed);
    // The form stays open with the typed text, and the error disappears with the next input.
    if (!href) return this.linkInvalid.set(true);
    this.closeLinkForm();
    const { state, commands } = this.editor();
    // A selection gets the link laid over its text. A bare cursor has nothing to mark, so the
    // typed text itself is inserted: "example.org" appears as typed, while the href comes from
    // toLinkAddress, which puts a scheme in front.
    if (!state.selection.empty) commands.setMark("link", { href });
    else commands.insertContent({ type: "text", text: typed.trim(), marks: [{ type: "link", attrs: { href } }] });
  }

  protected closeLinkForm(): void {
    // The focus moves while the field still exists, since removing a focused field would leave the
    // focus on nothing.
    this.editor().view.focus();
    this.askingForLink.set(false);
  }

  protected moveFocus(step: number): void {
    // The arrow keys are handled only by the toolbar's buttons, which are never rendered together
    // with those of the link form, so these indexes match the buttons input.
    const buttons = this.element.querySelectorAll("button");
    // Wraps around at both ends: with 4 buttons, a step of 1 from index 3 gives 8 % 4 = 0, and a
    // step of -1 from index 0 gives 3 % 4 = 3. Without the added length, the latter would be -1.
    this.focusIndex.update((index) => (index + step + buttons.length) % buttons.length);
    // This works before the template has updated tabindex, as a button with tabindex -1 can still
    // be focused by code.
    buttons[this.focusIndex()].focus();
  }
}
