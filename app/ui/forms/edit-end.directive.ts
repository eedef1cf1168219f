import { Directive, output } from "@angular/core";

/**
 * Emits when an edit in a native control inside the host is complete: a slider is released, or a typed value is
 * confirmed. An arrow key that is held down counts as one edit.
 */
@Directive({
  selector: "[appEditEnd]",
  host: {
    "(keydown)": "isKeyDown = true",
    "(keyup)": "release()",
    "(focusout)": "release()",
    "(change)": "handleChange()",
  },
})
export class EditEndDirective {
  readonly appEditEnd = output();

  protected isKeyDown = false;
  private hasChanged = false;

  protected handleChange(): void {
    this.hasChanged = true;
    if (!this.isKeyDown) this.release();
  }

  protected release(): void {
    if (this.hasChanged) this.appEditEnd.emit();
    this.isKeyDown = this.hasChanged = false;
  }
}
