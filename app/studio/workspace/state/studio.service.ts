import { Injectable, inject } from "@angular/core";
import { PopupService } from "@app/ui/popup/popup.service";
import { StudioShortcutsComponent } from "../page/studio-shortcuts.component";

/** What the studio's page offers to menus outside of it. */
@Injectable({ providedIn: "root" })
export class StudioService {
  private readonly popupService = inject(PopupService);

  openKeyboardShortcuts(): void {
    this.popupService.open(
      { origin: { x: innerWidth - 12, y: 68 }, width: 480, height: 480, draggable: true, padded: true },
      { content: StudioShortcutsComponent, title: $localize`Keyboard Shortcuts` },
    );
  }
}
