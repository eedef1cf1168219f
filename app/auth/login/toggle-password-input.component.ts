/*
 * Switches a password input between hidden and readable text. The parent passes the input in
 * through `element`; a click flips that element's `type` and mirrors it in the `isHidden` signal,
 * from which the button takes its icon and label. With `autoHide`, showing the password also
 * starts a timer that hides it again.
 */
import { Component, DestroyRef, booleanAttribute, inject, input, numberAttribute, signal } from "@angular/core";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";

/** Adds a button to a password input that shows what was typed. */
@Component({
  selector: "app-toggle-password-input",
  imports: [ButtonComponent, IconComponent],
  template: `
    <ng-content />
    <button
      app-button
      type="button"
      buttonType="ghost"
      buttonSize="sm"
      square
      class="absolute end-1.5 top-1/2 -translate-y-1/2 opacity-50 focus-visible:opacity-100 hover:opacity-100"
      [title]="label()"
      [attr.aria-label]="label()"
      (click)="togglePasswordVisiblity()"
    >
      <app-icon [icon]="isHidden() ? 'eye' : 'eye-slash'" />
    </button>
  `,
  host: { class: "relative block" },
})
export class TogglePasswordInputComponent {
  readonly element = input.required<HTMLInputElement>();
  /** Hides a shown password again after a while. */
  readonly autoHide = input(false, { transform: booleanAttribute });
  /**
   * In milliseconds, so 5000 is five seconds. Read at the moment the password is shown.
   */
  readonly autoHideDuration = input(5000, { transform: numberAttribute });

  protected readonly isHidden = signal(true);
  protected readonly label = () => (this.isHidden() ? $localize`Show Password` : $localize`Hide Password`);
  private timer?: ReturnType<typeof setTimeout>;

  constructor() {
    // Without this the callback could still write to the input after the component is gone.
    inject(DestroyRef).onDestroy(() => clearTimeout(this.timer));
  }

  togglePasswordVisiblity(): void {
    // Asks the input itself, whose `type` decides what is visible.
    const wasHidden = this.element().type === "password";
    this.setHidden(!wasHidden);
    // Takes the focus back from the button, so that typing can go on.
    this.element().focus();
    if (wasHidden && this.autoHide()) this.timer = setTimeout(() => this.setHidden(true), this.autoHideDuration());
  }

  private setHidden(isHidden: boolean): void {
    this.element().type = isHidden ? "password" : "text";
    this.isHidden.set(isHidden);
  }
}
