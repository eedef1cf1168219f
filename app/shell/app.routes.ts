import type { Routes } from "@angular/router";

export const routes: Routes = [
  { path: "**", loadComponent: () => import("./start-page.component").then((file) => file.StartPageComponent) },
];
