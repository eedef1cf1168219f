import type { DialogService } from "@app/ui/dialog/dialog.service";
import { ChapterSettingsComponent } from "./chapter-settings.component";

/** Opens the settings of the selected chapter, once if they were asked for again while their code was loading. */
export function openChapterSettings(dialogService: DialogService): void {
  if (!dialogService.openDialogs.length) dialogService.openCustom(ChapterSettingsComponent, { width: "480px" });
}
