import { Component, effect, inject, untracked, viewChild } from "@angular/core";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { Tool } from "@app/core/records/tool";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { StoryChaptersSelectors } from "@app/story/chapters/story-chapters.selectors";
import { AccordionItemComponent } from "@app/ui/containers/accordion-item.component";
import { Store } from "@ngxs/store";
import { LabelsGlobalActionsComponent } from "../labels/labels-global-actions.component";
import { LabelsPanelComponent } from "../labels/labels-panel.component";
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
    LabelsGlobalActionsComponent,
    LabelsPanelComponent,
    ObjectCountPanelComponent,
    TransitionsGlobalActionsComponent,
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
  private readonly paint = viewChild.required<AccordionItemComponent>("paint");
  private readonly labels = viewChild.required<AccordionItemComponent>("labels");

  protected readonly isVond = environment.application === Application.Vond;
  protected readonly clippingPlanes = this.store.selectSignal(StoryChaptersSelectors.getSelectedChapterClippingPlanes);

  constructor() {
    const activeTool = this.store.selectSignal(EngineSelectors.getActiveTool);
    effect(() => {
      const item = activeTool() === Tool.Paint ? this.paint() : activeTool() === Tool.Label ? this.labels() : null;
      untracked(() => item?.open());
    });
  }

  protected handleExpanded(expanded: boolean, panel: string): void {
    this.studioAnalyticsService.panelToggled(panel, expanded);
  }
}
