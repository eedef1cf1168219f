import { Component } from "@angular/core";
import { studioShortcutGroups } from "@app/viewer/page/help/shortcut-groups";
import { ViewShortcutsComponent } from "@app/viewer/page/help/view-shortcuts.component";

/** The studio's list of keyboard shortcuts. */
@Component({
  selector: "app-studio-shortcuts",
  imports: [ViewShortcutsComponent],
  template: `<app-view-shortcuts class="mt-0! text-xs" [shortcutGroups]="groups" />`,
  // It holds nothing else that takes the focus, and must scroll by keyboard.
  host: { class: "block outline-0", tabindex: "0" },
})
export class StudioShortcutsComponent {
  protected readonly groups = studioShortcutGroups;
}
