import { inject } from "@angular/core";
import { type RedirectFunction, Router, type Routes } from "@angular/router";

const toStudio: RedirectFunction = ({ queryParams: { id } }) =>
  id ? inject(Router).createUrlTree(["/studio/edit"], { queryParams: { id } }) : inject(Router).parseUrl("/");

/** Redirects URLs of the legacy editor to the studio, keeping only the model's id. */
export const editRoutes: Routes = [{ path: "**", redirectTo: toStudio }];
