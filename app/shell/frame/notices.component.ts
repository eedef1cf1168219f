import { Component, DOCUMENT, DestroyRef, ElementRef, inject } from "@angular/core";
import { MissingCodeMessageComponent } from "./missing-code-message.component";
import { OfflineMessageComponent } from "./offline-message.component";

/**
 * The banners at the top of the window. Their height is the CSS variable `--notices`, by which every screen moves down:
 * a banner never covers a header or its buttons.
 */
@Component({
  selector: "app-notices",
  imports: [MissingCodeMessageComponent, OfflineMessageComponent],
  template: `<app-missing-code-message /><app-offline-message />`,
  host: { class: "fixed inset-x-0 top-0 z-[1100]" },
})
export class NoticesComponent {
  constructor() {
    const notices = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
    const { style } = inject(DOCUMENT).documentElement;
    const observer = new ResizeObserver(() => style.setProperty("--notices", `${notices.offsetHeight}px`));
    observer.observe(notices);
    inject(DestroyRef).onDestroy(() => {
      observer.disconnect();
      style.removeProperty("--notices");
    });
  }
}
