/*
 * Opens dialogs, popups, a menu, a tooltip and a snack bar from a row of buttons, and shows
 * callouts and rendered Markdown below them. The two small components at the top are popup
 * contents: they are handed to the popup service as classes and do not appear in a template here.
 * Answers from the confirm dialog, the tabbed popup and the first callout meet in one signal,
 * whose text stands beside the buttons. A new outcome replaces the previous one.
 */
import { Component, inject, signal } from "@angular/core";
import { MatMenu, MatMenuItem, MatMenuTrigger } from "@angular/material/menu";
import { MatSnackBar } from "@angular/material/snack-bar";
import { MatTooltip } from "@angular/material/tooltip";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { type CalloutContent, CalloutContentComponent } from "@app/ui/containers/callout-content.component";
import { DialogService } from "@app/ui/dialog/dialog.service";
import { FormFieldComponent } from "@app/ui/forms/form-field.component";
import { HtmlComponent } from "@app/ui/html.component";
import { IconComponent } from "@app/ui/icon.component";
import { InputDirective } from "@app/ui/forms/input.directive";
import { MultipartMenuItemComponent } from "@app/ui/containers/multipart-menu-item.component";
import type { PopupContent } from "@app/ui/popup/popup-config";
import { PopupService } from "@app/ui/popup/popup.service";
import { SpecimenComponent } from "./specimen.component";

/**
 * Gives the first tab of the large popup something to type into. The fields are bound to no form,
 * so what is typed lives in the input elements themselves and lasts as long as they do.
 */
@Component({
  selector: "app-popup-form",
  imports: [FormFieldComponent, InputDirective],
  template: `
    <app-form-field label="Name"><input appInput size="md" value="Left ventricle" /></app-form-field>
    <app-form-field label="Note" isCompact><textarea appInput size="md"></textarea></app-form-field>
  `,
})
export class PopupFormComponent {}

/**
 * Static content without inputs or state, so the same class can fill two tabs of the large popup
 * and the small popup as well.
 */
@Component({
  selector: "app-popup-text",
  template: `<p class="text-xs text-ink-muted">The other tabs keep what was typed into them.</p>`,
})
export class PopupTextComponent {}

/**
 * The menu is declared once and tied to its button through the template reference passed to
 * matMenuTriggerFor. Its items have fixed selected values, one true and one false, so both looks
 * are visible together and choosing an item changes neither. The result text is an aria-live
 * region, which lets a screen reader announce an outcome without the focus moving there.
 */
@Component({
  selector: "app-overlays-section",
  imports: [
    ButtonComponent,
    CalloutContentComponent,
    HtmlComponent,
    IconComponent,
    MatMenu,
    MatMenuItem,
    MatMenuTrigger,
    MatTooltip,
    MultipartMenuItemComponent,
    SpecimenComponent,
  ],
  template: `
    <app-specimen name="Dialogs, popups, menus and messages">
      <div class="flex flex-wrap items-center gap-3">
        <button app-button buttonType="secondary" (click)="confirm()">Confirm</button>
        <button app-button buttonType="secondary" (click)="confirm('Don’t save')">Three buttons</button>
        <button app-button buttonType="secondary" (click)="openTabs($event)">Popup with tabs</button>
        <button app-button buttonType="secondary" (click)="openSmall($event)">Small popup</button>
        <button app-button buttonType="secondary" [matMenuTriggerFor]="menu">
          Menu <app-icon icon="caret-down" size="xs" />
        </button>
        <button app-button buttonType="secondary" matTooltip="Hides everything else">Tooltip</button>
        <button app-button buttonType="secondary" (click)="snackBar.open('Model saved', undefined, { duration: 4000 })">
          Snack bar
        </button>
        <span class="text-xs text-ink-muted" aria-live="polite">{{ result() }}</span>
      </div>
      <mat-menu #menu>
        <button mat-menu-item>
          <app-multipart-menu-item icon="eye" keyboardShortcut="Shift + H" [selected]="true"
            >Show</app-multipart-menu-item
          >
        </button>
        <button mat-menu-item>
          <app-multipart-menu-item icon="eye-slash" helperText="Fades what lies around" [selected]="false"
            >Isolate</app-multipart-menu-item
          >
        </button>
      </mat-menu>
    </app-specimen>

    <app-specimen name="Callouts"
      ><app-callout-content [content]="callout" (actionClick)="result.set('action')"
    /></app-specimen>
    <app-specimen followsPage name="Callouts, compact"
      ><app-callout-content compact [content]="callout"
    /></app-specimen>
    <app-specimen followsPage name="Markdown"><app-html class="max-w-prose" [markdownText]="markdown" /></app-specimen>
  `,
})
export class OverlaysSectionComponent {
  private readonly dialogService = inject(DialogService);
  private readonly popupService = inject(PopupService);
  /**
   * Protected rather than private because the template calls it directly. The button passes
   * undefined in place of an action label, so the message has no action to press, and the duration
   * of 4000 milliseconds closes it after four seconds.
   */
  protected readonly snackBar = inject(MatSnackBar);
  /**
   * The latest outcome as text, written by confirm, openTabs and the action of the first callout.
   * The compact callout binds no handler and leaves it alone.
   */
  protected readonly result = signal("");

  /**
   * Shared by the normal and the compact callout, so a change to the text shows in both layouts.
   * The asterisks in the description are Markdown, unlike the plain title.
   */
  protected readonly callout: CalloutContent = {
    title: "Teach with your own models",
    tag: "New",
    tagIcon: "star",
    description: "Arrange **chapters**, labels and quizzes, and share them with your class.",
    signInUrl: "/login",
    actionText: "Start a trial",
    secondaryActionText: "See what is included",
    image: "/assets/shared/images/logo-dark-transparent.svg",
  };

  /**
   * Joining with an empty line makes separate blocks of the entries, as Markdown needs for a
   * heading followed by a paragraph. Backslashes are doubled because these are ordinary string
   * literals: \\times in the source reaches the renderer as \times. Single dollar signs enclose a
   * formula within a sentence, double ones a formula of its own.
   */
  protected readonly markdown = [
    "## Cardiac output",
    "The heart pumps about **five litres** a minute: $CO = HR \\times SV$.",
    "- H<sub>2</sub>O and CO<sub>2</sub> leave through the lungs",
    "- Read more in the [atlas](https://example.org) or [nowhere](javascript:alert(1))",
    '<img src=x onerror="alert(1)"> $$\\frac{\\Delta P}{R} = Q$$',
  ].join("\n\n");

  /**
   * One method serves two buttons: the first passes nothing, the second passes "Don’t save" as the
   * text of a further choice. The outcome is put into a template string, so a result of true reads
   * "Answer: true", and a dialog closed without a value would read "Answer: undefined".
   */
  protected confirm(miscText = ""): void {
    this.dialogService
      .openConfirmDialog({
        data: { titleText: "Delete chapter", bodyText: "This cannot be undone.", confirmText: "Delete", miscText },
      })
      .closed.subscribe((result) => this.result.set(`Answer: ${result}`));
  }

  /**
   * Takes currentTarget, the button that carries the listener, and not target, which could be an
   * element inside it. The browser clears currentTarget after the event has been handled, so it
   * has to be read right away, as the destructuring does.
   */
  protected openTabs({ currentTarget }: Event): void {
    // The tuple type states that there is at least one content, which a plain array type could not
    // promise once the list is spread into the call.
    const contents: [PopupContent, ...PopupContent[]] = [
      { content: PopupFormComponent, title: "Content" },
      { content: PopupTextComponent, title: "Styles" },
      { content: PopupTextComponent, title: "Interaction" },
    ];
    // The options come first and the contents follow as separate arguments, one for each tab. When
    // the popup closes, the type of the closing event goes into the result text.
    this.popupService
      .open(
        { origin: currentTarget as HTMLElement, size: "md", padded: true, draggable: true, positions: ["below"] },
        ...contents,
      )
      .afterClosed$.subscribe(({ type }) => this.result.set(`Popup: ${type}`));
  }

  /**
   * Passes a single content and does not follow the closing, so the result text keeps whatever it
   * showed before.
   */
  protected openSmall({ currentTarget }: Event): void {
    this.popupService.open(
      { origin: currentTarget as HTMLElement, size: "sm", padded: true },
      { content: PopupTextComponent, title: "Details" },
    );
  }
}
