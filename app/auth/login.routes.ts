import type { Routes } from "@angular/router";
import { ComingPageComponent } from "@app/shell/coming-page.component";

export const loginRoutes: Routes = [{ path: "**", component: ComingPageComponent }];
