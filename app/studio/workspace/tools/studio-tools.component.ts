/*
 * Hosts the panels of the studio's right column and opens the fitting one when the user's work
 * calls for it. One effect follows the active tool and another the selected label; both lead to
 * the "paint" or "labels" accordion item. They open items and never close one, so going from Paint
 * to Label leaves both open. Panel toggles handed to the component are passed on to analytics.
 */
import { Component, effect, inject, untracked, viewChild } from "@angular/core";
import { Store } from "@ngxs/store";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { Tool } from "@app/core/records/tool";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { LabelsState } from "@app/story/labels/labels.state";
import { AccordionItemComponent } from "@app/ui/containers/accordion-item.component";
import { TabComponent } from "@app/ui/containers/tab.component";
import { TabsComponent } from "@app/ui/containers/tabs.component";
import { EditBackgroundCustomComponent } from "../../editors/chapter/edit-background-custom.component";
import { EditBackgroundPresetsComponent } from "../../editors/chapter/edit-background-presets.component";
import { EditChapterPropertiesComponent } from "../../editors/chapter/edit-chapter-properties.component";
import { EditClippingPlanesComponent } from "../../editors/chapter/edit-clipping-planes.component";
import { EditPostProcessingComponent } from "../../editors/chapter/edit-post-processing.component";
import { EditTransparencyModeComponent } from "../../editors/chapter/edit-transparency-mode.component";
import { PaintGlobalActionsComponent } from "../../editors/paint/paint-global-actions.component";
import { PaintPanelComponent } from "../../editors/paint/paint-panel.component";
import { ImageDownloadGlobalActionsComponent } from "../image/image-download-global-actions.component";
import { ImageDownloadPanelComponent } from "../image/image-download-panel.component";
import { LabelsGlobalActionsComponent } from "../labels/labels-global-actions.component";
import { LabelsPanelComponent } from "../labels/labels-panel.component";
import { TransitionsPanelComponent } from "../settings/transitions-panel.component";
import { StudioAnalyticsService } from "../state/studio-analytics.service";
import { CanvasSizePanelComponent } from "./canvas-size-panel.component";
import { ObjectCountPanelComponent } from "./object-count-panel.component";
import { TransitionsGlobalActionsComponent } from "./transitions-global-actions.component";

/** The studio's right column: tool panels that open and close independently. */
@Component({
  selector: "app-studio-tools",
  imports: [
    AccordionItemComponent,
    CanvasSizePanelComponent,
    EditBackgroundCustomComponent,
    EditBackgroundPresetsComponent,
    EditChapterPropertiesComponent,
    EditClippingPlanesComponent,
    EditPostProcessingComponent,
    EditTransparencyModeComponent,
    ImageDownloadGlobalActionsComponent,
    ImageDownloadPanelComponent,
    LabelsGlobalActionsComponent,
    LabelsPanelComponent,
    ObjectCountPanelComponent,
    PaintGlobalActionsComponent,
    PaintPanelComponent,
    TabComponent,
    TabsComponent,
    TransitionsGlobalActionsComponent,
    TransitionsPanelComponent,
  ],
  templateUrl: "./studio-tools.component.html",
  styles: `
    app-accordion-item {
      padding-inline: 4px;
    }

    .body {
      padding: 4px 8px 16px;
    }
  `,
  host: { class: "block" },
})
export class StudioToolsComponent {
  private readonly store = inject(Store);
  private readonly studioAnalyticsService = inject(StudioAnalyticsService);
  /**
   * A required query throws when it is read without a match. The template therefore has to keep
   * the "paint" and "labels" items present whenever the effects below read them, and not behind a
   * condition that can be false.
   */
  private readonly paint = viewChild.required<AccordionItemComponent>("paint");
  private readonly labels = viewChild.required<AccordionItemComponent>("labels");

  protected readonly isVond = environment.application === Application.Vond;
  protected readonly clippingPlanes = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterClippingPlanes);

  constructor() {
    const activeTool = this.store.selectSignal(EngineSelectors.getActiveTool);
    effect(() => {
      // Paint picks the paint item and Label the labels item; any other tool gives null, which
      // leaves the panels as they are. The effect depends on the tool, so a panel the user closes
      // stays closed while the same tool remains active.
      const item = activeTool() === Tool.Paint ? this.paint() : activeTool() === Tool.Label ? this.labels() : null;
      // Untracked, so that signals open() may read don't become dependencies of the effect.
      // Otherwise closing the panel by hand could run the effect again and reopen it at once.
      untracked(() => item?.open());
    });
    // The Label tool may be active already when a label is picked; its editor lives in the "Labels" item.
    const selectedLabelId = this.store.selectSignal(LabelsState.getSelectedLabelId);
    effect(() => {
      // Picking another label opens the item again if it was closed meanwhile. Clearing the
      // selection gives null and closes nothing.
      const item = selectedLabelId() ? this.labels() : null;
      untracked(() => item?.open());
    });
  }

  protected handleExpanded(expanded: boolean, panel: string): void {
    // Mind the order: the handler takes the state first and the panel second, while the service
    // takes them the other way round.
    this.studioAnalyticsService.panelToggled(panel, expanded);
  }
}
