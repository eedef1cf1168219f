/*
 * Puts the selected chapter's audio bar, content blocks and label list into one panel, each part
 * shown or left out according to the store. The visibility of audio and labels is used twice: for
 * the part itself and for deciding whether the panel around it appears at all. That panel has no
 * header and takes its accessible name from the element with the id view-title, which this
 * template doesn't render itself.
 */
import { Component, computed, inject, input } from "@angular/core";
import { ContentBlocksComponent } from "@app/story/blocks/content-blocks.component";
import { StoryChaptersState } from "@app/story/chapters/story-chapters.state";
import { ViewUIElement } from "@app/core/view/view-ui.elements";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { Store } from "@ngxs/store";
import { ViewAudioBarComponent } from "../playback/view-audio-bar.component";
import { ViewLabelsComponent } from "./view-labels.component";
import { ViewPanelComponent } from "./view-panel.component";
import { ViewSourceInfoComponent } from "./view-source-info.component";

/** The chapter's text, narration and labels. */
@Component({
  selector: "app-view-chapter-content",
  imports: [
    ContentBlocksComponent,
    ViewAudioBarComponent,
    ViewLabelsComponent,
    ViewPanelComponent,
    ViewSourceInfoComponent,
  ],
  template: `
    @if (layout() === "drawer") {
      <app-view-source-info class="mb-4" toggleable />
    }
    @if (isDescriptionShown()) {
      <app-view-panel
        panelId="description"
        role="group"
        aria-labelledby="view-title"
        [showHeader]="false"
        [open]="true"
      >
        @if (hasAudio()) {
          <app-view-audio-bar class="mb-5" />
        }
        <app-content-blocks
          class="text-sm"
          layout="loose"
          [class.mb-5]="hasLabelList() && blocks().length"
          [contentBlocks]="blocks()"
        />
        @if (hasLabelList()) {
          <app-view-panel panelId="labels" label="Labels" i18n-label [open]="true">
            <app-view-labels />
          </app-view-panel>
        }
      </app-view-panel>
    }
  `,
  host: { class: "block" },
})
export class ViewChapterContentComponent {
  private readonly store = inject(Store);

  /**
   * With "drawer" the source info is rendered here, above the text. Left unset, it is not, and the
   * surrounding view has to offer it, as the info column does in its header.
   */
  readonly layout = input<"drawer">();

  protected readonly blocks = this.store.selectSignal(StoryChaptersState.getSelectedChapterContentBlocks);
  protected readonly hasAudio = this.store.selectSignal(ViewUIState.getVisible(ViewUIElement.Audio));
  protected readonly hasLabelList = this.store.selectSignal(ViewUIState.getVisible(ViewUIElement.LabelList));
  private readonly isDescriptionOffered = this.store.selectSignal(ViewUIState.getVisible(ViewUIElement.Description));

  /**
   * Being offered is not enough, since without labels, audio and blocks the panel would be an
   * empty box. With no blocks but a visible audio bar it is still shown, because the bar sits
   * inside it.
   */
  protected readonly isDescriptionShown = computed(
    () => !!this.isDescriptionOffered() && (!!this.hasLabelList() || !!this.hasAudio() || this.blocks().length > 0),
  );
}
