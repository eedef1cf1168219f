import { Directive, ElementRef, inject } from "@angular/core";

/** A click into the field selects its text, so that typing replaces it. */
@Directive({ selector: "input[appSelectOnFocus]", host: { "(click)": "input.select()" } })
export class SelectOnFocusDirective {
  protected readonly input = inject<ElementRef<HTMLInputElement>>(ElementRef).nativeElement;
}
