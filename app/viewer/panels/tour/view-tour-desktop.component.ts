/*
 * Shows the four steps of the tour, rotate, zoom, pan and explore, in the order of the template.
 * Each page holds two slides: the first carries a trigger and waits for the user's action, the
 * second has none and stays as a tip. When the first slide reports that the action was performed,
 * its page moves on to the second. The surrounding box counts the projected pages itself, so
 * adding, removing or reordering a page here needs no number changed elsewhere. The only text that
 * depends on state is the zoom instruction, which follows the engine's scroll mode.
 */
import { Component, computed, inject } from "@angular/core";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { ScrollCaptureMode } from "@app/core/view/view.records";
import { Store } from "@ngxs/store";
import { ViewTourPageComponent } from "./view-tour-page.component";
import { ViewTourPagesComponent } from "./view-tour-pages.component";
import { ViewTourSuccessComponent, ViewTourTipButtonComponent } from "./view-tour-parts.component";
import { ViewTourSlideComponent } from "./view-tour-slide.component";

/** The tour's steps for mouse, trackpad and keyboard. */
@Component({
  selector: "app-view-tour-desktop",
  imports: [
    ViewTourPageComponent,
    ViewTourPagesComponent,
    ViewTourSlideComponent,
    ViewTourSuccessComponent,
    ViewTourTipButtonComponent,
  ],
  template: `
    <app-view-tour-pages>
      <app-view-tour-page>
        <app-view-tour-slide title="Rotate" i18n-title trigger="camera-rotate">
          <ng-container i18n>Click and drag the model to change the viewing angle.</ng-container>
        </app-view-tour-slide>
        <app-view-tour-slide>
          <app-view-tour-success inline /><strong i18n>Tip:</strong>&ngsp;
          <ng-container i18n>You can also use the arrow keys</ng-container>&ngsp;
          <span class="whitespace-nowrap">
            <app-view-tour-tip-button icon="caret-up" label="up" i18n-label />
            <app-view-tour-tip-button icon="caret-down" label="down" i18n-label />
            <app-view-tour-tip-button icon="caret-left" label="left" i18n-label />
            <app-view-tour-tip-button icon="caret-right" label="right" i18n-label /> </span
          >&ngsp;
          <ng-container i18n>to rotate.</ng-container>
        </app-view-tour-slide>
      </app-view-tour-page>
      <app-view-tour-page>
        <app-view-tour-slide title="Zoom" i18n-title trigger="camera-zoom">
          @if (capturesWheel()) {
            <ng-container i18n>Scroll up and down to zoom in or out.</ng-container>
          } @else {
            <ng-container i18n>Hold the control key and scroll up and down to zoom in or out.</ng-container>
          }
        </app-view-tour-slide>
        <app-view-tour-slide>
          <app-view-tour-success inline /><strong i18n>Tip:</strong>&ngsp;
          <ng-container i18n>You can also use</ng-container>&ngsp; <app-view-tour-tip-button label="+" /> to zoom in and
          <app-view-tour-tip-button label="-" />&ngsp;
          <ng-container i18n>to zoom out.</ng-container>
        </app-view-tour-slide>
      </app-view-tour-page>
      <app-view-tour-page>
        <app-view-tour-slide title="Pan" i18n-title trigger="camera-pan">
          <ng-container i18n>Hold the shift key and drag to move the model's position.</ng-container>
        </app-view-tour-slide>
        <app-view-tour-slide>
          <app-view-tour-success inline /><strong i18n>Tip:</strong>&ngsp;
          <ng-container i18n>You can also use the</ng-container>&ngsp;
          <app-view-tour-tip-button label="W" />
          <app-view-tour-tip-button label="A" />
          <app-view-tour-tip-button label="S" />
          <app-view-tour-tip-button label="D" />&ngsp;
          <ng-container i18n>keys to pan.</ng-container>
        </app-view-tour-slide>
      </app-view-tour-page>
      <app-view-tour-page>
        <app-view-tour-slide title="Explore the Anatomy" i18n-title trigger="node-selection">
          <ng-container i18n>Click on an individual part of the model to highlight anatomy.</ng-container>
        </app-view-tour-slide>
        <app-view-tour-slide>
          <app-view-tour-success inline /><strong i18n>Tip:</strong>&ngsp;
          <ng-container i18n>Double-click to zoom in on specific structures.</ng-container>
        </app-view-tour-slide>
      </app-view-tour-page>
    </app-view-tour-pages>
  `,
})
export class ViewTourDesktopComponent {
  /**
   * A live signal, not a snapshot: if the scroll mode changes while the zoom step is open, the
   * instruction changes with it. It may hold no value, which is why the computation below supplies
   * a default.
   */
  private readonly scrollMode = inject(Store).selectSignal(EngineSelectors.getScrollMode);
  /**
   * A missing mode counts as Capture, so undefined leads to true and the text about plain
   * scrolling; any mode other than Capture leads to the text that mentions the control key. The
   * inner parentheses matter, because ?? binds more loosely than ===: without them a mode that is
   * set would be returned as it stands, not compared.
   */
  protected readonly capturesWheel = computed(
    () => (this.scrollMode() ?? ScrollCaptureMode.Capture) === ScrollCaptureMode.Capture,
  );
}
