import { type AfterContentInit, DestroyRef, Directive, ElementRef, inject } from "@angular/core";
import { isHoverSupported } from "@app/core/environment/device";

/** Focuses its input when it appears; not on touch devices, where the on-screen keyboard would open by itself. */
@Directive({ selector: "input[appAutoFocus]" })
export class AutoFocusDirective implements AfterContentInit {
  private readonly input = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
  private readonly destroyRef = inject(DestroyRef);

  ngAfterContentInit(): void {
    if (isHoverSupported()) {
      // Scrolling to the input would lose the position to which Back has returned.
      const timer = setTimeout(() => this.input.focus({ preventScroll: true }));
      this.destroyRef.onDestroy(() => clearTimeout(timer));
    }
  }
}
