import type { Routes } from "@angular/router";

/** Old addresses of the editor lead into the studio. */
export const editRoutes: Routes = [{ path: "**", redirectTo: "/studio/edit" }];
