import { inject } from "@angular/core";
import { type RedirectFunction, Router, type Routes } from "@angular/router";

const toStudio: RedirectFunction = ({ queryParams: { id } }) =>
  id ? inject(Router).createUrlTree(["/studio/edit"], { queryParams: { id } }) : inject(Router).parseUrl("/");

/** Old addresses of the editor lead into the studio, with nothing but the model's id. */
export const editRoutes: Routes = [{ path: "**", redirectTo: toStudio }];
