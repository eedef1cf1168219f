// Studio editors as pages of a column layout.
import { Component } from "@angular/core";
import { PanelComponent } from "@app/ui/containers/panel.component";
import { EditChapterPropertiesComponent } from "../chapter/edit-chapter-properties.component";
import { EditClippingPlanesComponent } from "../chapter/edit-clipping-planes.component";
import { EditPostProcessingComponent } from "../chapter/edit-post-processing.component";
import { EditTransparencyModeComponent } from "../chapter/edit-transparency-mode.component";
import { PortalColumnComponent } from "./column.component";

/**
 * The page has no inputs and passes the embedded editor nothing but a theme, so that editor has to
 * find what it edits by itself. The panel's `open` isn't bound here, which leaves its initial
 * state to the panel's own default.
 */
@Component({
  selector: "app-edit-legacy-post-processing",
  imports: [EditPostProcessingComponent, PanelComponent, PortalColumnComponent],
  template: `
    <app-portal-column label="Post Processing" i18n-label>
      <app-panel><app-edit-post-processing theme="dark" /></app-panel>
    </app-portal-column>
  `,
})
export class EditLegacyPostProcessingComponent {}

/**
 * Binds the panel open, so the editor can be seen on the first render without a click.
 * legacy.spec.ts depends on this: it expects the editor to be visible without touching the page.
 */
@Component({
  selector: "app-edit-legacy-transparency-mode",
  imports: [EditTransparencyModeComponent, PanelComponent, PortalColumnComponent],
  template: `
    <app-portal-column label="Transparency Mode" i18n-label>
      <app-panel [open]="true"><app-edit-transparency-mode theme="dark" /></app-panel>
    </app-portal-column>
  `,
})
export class EditLegacyTransparencyModeComponent {}

/**
 * Bound open like the transparency page, unlike the post-processing and properties pages.
 */
@Component({
  selector: "app-edit-legacy-clipping-planes",
  imports: [EditClippingPlanesComponent, PanelComponent, PortalColumnComponent],
  template: `
    <app-portal-column label="Clipping Planes" i18n-label>
      <app-panel [open]="true"><app-edit-clipping-planes theme="dark" /></app-panel>
    </app-portal-column>
  `,
})
export class EditLegacyClippingPlanesComponent {}

/**
 * As with post processing, the panel's default decides whether the content starts expanded.
 */
@Component({
  selector: "app-edit-legacy-chapter-properties",
  imports: [EditChapterPropertiesComponent, PanelComponent, PortalColumnComponent],
  template: `
    <app-portal-column label="Properties" i18n-label>
      <app-panel><app-edit-chapter-properties theme="dark" /></app-panel>
    </app-portal-column>
  `,
})
export class EditLegacyChapterPropertiesComponent {}
