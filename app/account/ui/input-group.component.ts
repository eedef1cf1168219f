import { Component, input } from "@angular/core";
import { IconComponent } from "@app/ui/icon.component";

/** Puts an icon at the start of a text input, and elements marked `input-after` at its end. */
@Component({
  selector: "app-input-group",
  imports: [IconComponent],
  template: `
    <div [class]="icon() ? '[&>input]:ps-9' : ''"><ng-content /></div>
    @if (icon()) {
      <span class="pointer-events-none absolute inset-y-0 start-0 flex w-9 items-center justify-center text-ink-muted">
        <app-icon [icon]="icon()" />
      </span>
    }
    <span class="absolute inset-y-0 end-1.5 flex items-center"><ng-content select="[input-after]" /></span>
  `,
  host: { class: "relative block" },
})
export class InputGroupComponent {
  readonly icon = input("");
}
