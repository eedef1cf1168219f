import type { DialogService } from "@app/ui/dialog/dialog.service";
import { ChapterSettingsComponent } from "./chapter-settings.component";

/** Opens the settings of the selected chapter. */
export function openChapterSettings(dialogService: DialogService): void {
  dialogService.openCustom(ChapterSettingsComponent, { width: "480px" });
}
