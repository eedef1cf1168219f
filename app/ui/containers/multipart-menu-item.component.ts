import { Component, computed, input } from "@angular/core";
import { IconComponent } from "../icon.component";
import { KbdPipe } from "../kbd.pipe";

/** The content of a menu's entry: check mark, icon, label, keyboard shortcut and a line of help. */
@Component({
  selector: "app-multipart-menu-item",
  imports: [IconComponent, KbdPipe],
  template: `
    <span class="flex items-center gap-2.5">
      @if (selected() !== undefined) {
        <span class="w-4 shrink-0 text-center text-blue-600">
          @if (selected()) {
            <app-icon icon="check" />
          }
        </span>
      }
      @if (icon(); as name) {
        <span class="w-4 shrink-0 text-center"><app-icon size="lg" [icon]="name" /></span>
      }
      <span class="min-w-0 flex-1"><ng-content /></span>
      @if (keyboardShortcut(); as shortcut) {
        <span class="ms-4 shrink-0" [innerHTML]="shortcut | kbd"></span>
      }
    </span>
    @if (helperText()) {
      <span class="block text-xs text-ink-muted" [style.padding-inline-start.px]="indent()">{{ helperText() }}</span>
    }
  `,
  host: { class: "block w-full py-1.5" },
})
export class MultipartMenuItemComponent {
  /** Give it to every entry of a menu whose entries can be chosen, so that all labels line up. */
  readonly selected = input<boolean>();
  readonly icon = input<string>();
  readonly helperText = input<string>();
  readonly keyboardShortcut = input<string>();

  /** The help text stands under the label: behind the 16 px columns and their gaps. */
  protected readonly indent = computed(() => (this.selected() === undefined ? 0 : 26) + (this.icon() ? 26 : 0));
}
