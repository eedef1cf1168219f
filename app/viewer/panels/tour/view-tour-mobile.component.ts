import { Component } from "@angular/core";
import { ViewTourPageComponent } from "./view-tour-page.component";
import { ViewTourPagesComponent } from "./view-tour-pages.component";
import { ViewTourSuccessComponent } from "./view-tour-parts.component";
import { ViewTourSlideComponent } from "./view-tour-slide.component";

/** The tour's steps for touch screens. */
@Component({
  selector: "app-view-tour-mobile",
  imports: [ViewTourPageComponent, ViewTourPagesComponent, ViewTourSlideComponent, ViewTourSuccessComponent],
  template: `
    <app-view-tour-pages>
      <app-view-tour-page>
        <app-view-tour-slide title="Rotate" i18n-title trigger="camera-rotate">
          <ng-container i18n>Tap and drag with one finger to change the viewing angle.</ng-container>
        </app-view-tour-slide>
        <app-view-tour-slide><app-view-tour-success /></app-view-tour-slide>
      </app-view-tour-page>
      <app-view-tour-page>
        <app-view-tour-slide title="Zoom" i18n-title trigger="camera-zoom">
          <ng-container i18n>Pinch with two fingers to zoom in or out.</ng-container>
        </app-view-tour-slide>
        <app-view-tour-slide><app-view-tour-success /></app-view-tour-slide>
      </app-view-tour-page>
      <app-view-tour-page>
        <app-view-tour-slide title="Pan" i18n-title trigger="camera-pan">
          <ng-container i18n>Use two fingers to adjust the model's position.</ng-container>
        </app-view-tour-slide>
        <app-view-tour-slide><app-view-tour-success /></app-view-tour-slide>
      </app-view-tour-page>
      <app-view-tour-page>
        <app-view-tour-slide title="Explore the Anatomy" i18n-title trigger="node-selection">
          <ng-container i18n>Tap on an individual part of the model to highlight anatomy.</ng-container>
        </app-view-tour-slide>
        <app-view-tour-slide>
          <app-view-tour-success inline /><strong i18n>Tip:</strong>&ngsp;
          <ng-container i18n>Double-tap to zoom in on specific structures.</ng-container>
        </app-view-tour-slide>
      </app-view-tour-page>
    </app-view-tour-pages>
  `,
})
export class ViewTourMobileComponent {}
