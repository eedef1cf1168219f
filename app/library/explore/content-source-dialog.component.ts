/*
 * Presents the content injected as dialog data, which is read once when the dialog is created.
 * Only the chosen image group changes afterwards, and the visible image list follows from it.
 */
import { DIALOG_DATA } from "@angular/cdk/dialog";
import { Component, computed, inject, signal } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { DialogHeaderComponent } from "@app/ui/dialog/dialog-header.component";
import { HtmlComponent } from "@app/ui/html.component";
import { type ContentSourceDialogData, getGradientCSS } from "./content-source";
import { ImageStackComponent } from "./image-stack.component";

/** The details of a promotional tile: its texts and links beside an image, an image stack or a video. */
@Component({
  selector: "app-content-source-dialog",
  imports: [ButtonComponent, DialogHeaderComponent, HtmlComponent, ImageStackComponent, MatTooltip],
  templateUrl: "./content-source-dialog.component.html",
  host: { class: "flex max-h-full flex-col min-[600px]:max-h-[calc(90vh-3rem)]" },
})
export class ContentSourceDialogComponent {
  protected readonly config = inject<ContentSourceDialogData>(DIALOG_DATA);
  /**
   * Copied before reversing, because reverse works in place and the array belongs to the tile
   * behind the dialog. With two colours, the second starts at the left and the first ends at the
   * right.
   */
  protected readonly accent = getGradientCSS([...this.config.colors].reverse(), 90);
  protected readonly links = [...(this.config.links ?? [])].reverse();
  protected readonly imageGroups = this.config.ui?.type === "images" ? (this.config.ui.groups ?? []) : [];
  protected readonly selectedGroupIndex = signal(0);
  /**
   * An index without a group gives an empty list, which also covers content that shows a single
   * image or a video.
   */
  protected readonly selectedImageGroups = computed(
    () => this.imageGroups.at(this.selectedGroupIndex())?.imageUrls ?? [],
  );

  handleSelectGroup(index: number): void {
    this.selectedGroupIndex.set(index);
  }
}
