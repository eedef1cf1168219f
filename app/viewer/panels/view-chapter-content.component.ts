/*
 * Shows the text of the selected chapter in a panel that is held open without a header, and puts
 * the source info above it in the drawer layout. The content blocks and the visibility flags are
 * store signals, so a change of chapter or of the UI state reaches the template without any call
 * from a parent.
 */
import { Component, computed, inject, input } from "@angular/core";
import { getContentBlocksText } from "@app/story/content-blocks";
import { StoryChaptersState } from "@app/story/story-chapters.state";
import { HtmlComponent } from "@app/ui/html.component";
import { ViewUIElement } from "@app/viewer/page/view-ui.elements";
import { ViewUIState } from "@app/viewer/page/view-ui.state";
import { Store } from "@ngxs/store";
import { ViewPanelComponent } from "./view-panel.component";
import { ViewSourceInfoComponent } from "./view-source-info.component";

/** What there is to read and hear about the chapter. */
@Component({
  selector: "app-view-chapter-content",
  imports: [HtmlComponent, ViewPanelComponent, ViewSourceInfoComponent],
  template: `
    @if (layout() === "drawer") {
      <app-view-source-info class="mb-4" toggleable />
    }
    @if (isDescriptionShown()) {
      <app-view-panel
        panelId="description"
        role="region"
        aria-labelledby="view-title"
        [showHeader]="false"
        [open]="true"
      >
        <app-html class="text-sm" [markdownText]="text()" />
      </app-view-panel>
    }
  `,
  host: { class: "block" },
})
export class ViewChapterContentComponent {
  private readonly store = inject(Store);

  /**
   * Left undefined by a parent that sets no layout, and then the source info is not rendered.
   */
  readonly layout = input<"drawer">();

  protected readonly blocks = this.store.selectSignal(StoryChaptersState.getSelectedChapterContentBlocks);
  protected readonly hasAudio = this.store.selectSignal(ViewUIState.getVisible(ViewUIElement.Audio));
  protected readonly hasLabelList = this.store.selectSignal(ViewUIState.getVisible(ViewUIElement.LabelList));
  private readonly isDescriptionOffered = this.store.selectSignal(ViewUIState.getVisible(ViewUIElement.Description));

  protected readonly text = computed(() => getContentBlocksText(this.blocks()));
  /**
   * Being offered is not enough: the label list or the audio must be visible too, or the chapter
   * must have a block. With no blocks but visible audio the panel still appears.
   */
  protected readonly isDescriptionShown = computed(
    () => !!this.isDescriptionOffered() && (!!this.hasLabelList() || !!this.hasAudio() || this.blocks().length > 0),
  );
}
