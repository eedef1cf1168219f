/*
 * Shows the given initials, or a user icon without them, and is hidden from screen readers, so the
 * name has to be available as text elsewhere.
 */
import { Component, input } from "@angular/core";
import { IconComponent } from "@app/ui/icon.component";

/** A round badge with a person's initials. */
@Component({
  selector: "app-avatar",
  imports: [IconComponent],
  template: `
    @if (initials()) {
      {{ initials() }}
    } @else {
      <app-icon icon="user" />
    }
  `,
  host: {
    class: "flex size-8 shrink-0 items-center justify-center rounded-full text-xs font-semibold uppercase",
    "aria-hidden": "true",
  },
})
export class AvatarComponent {
  readonly initials = input<string>();
}
