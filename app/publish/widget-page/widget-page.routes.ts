import type { Routes } from "@angular/router";
import { viewRoutes } from "@app/viewer/page/view.routes";
import { WidgetPageComponent } from "./widget-page.component";

export const widgetPageRoutes: Routes = [{ path: "", component: WidgetPageComponent, children: viewRoutes }];
