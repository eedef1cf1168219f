/*
 * Maps the studio's addresses to two pages loaded on demand: a home inside the master component's
 * frame, and an editor at "edit" that stands outside it. Each route brings the ngxs states its
 * page needs. The editor has guards for entering and for leaving. While it stays open, a changed
 * query string runs them again only if "id" differs and the navigation isn't marked SAME_MODEL.
 */
import { importProvidersFrom, inject } from "@angular/core";
import { type CanActivateFn, Router, type Routes, type RunGuardsAndResolvers } from "@angular/router";
import { AuthGuard } from "@app/auth/auth.guard";
import { UserSessionGuard } from "@app/auth/user-session.guard";
import { SiteHeaderType } from "@app/core/view/site-frame.records";
import { GalleryState } from "@app/library/state/gallery.state";
import { MasterComponent } from "@app/shell/frame/master.component";
import { ModulesState } from "@app/story/modules/modules.state";
import { TreeFeatureModule } from "@app/viewer/panels/tree/tree-feature.module";
import { provideStates } from "@ngxs/store";
import { StudioPaintState } from "../editors/paint/studio-paint.state";
import { StudioTimelineState } from "../editors/timeline/studio-timeline.state";
import { fetchSavingCode } from "./save/saving-code";
import { SAME_MODEL } from "./state/edit.records";
import { EditState } from "./state/edit.state";
import { StudioEditGuard, StudioEditLeaveGuard } from "./state/studio-edit.guard";

/** Without a model there is nothing to edit; the studio's home offers some. */
const namesModel: CanActivateFn = ({ queryParamMap }) =>
  !!queryParamMap.get("id") || inject(Router).parseUrl("/studio");

/** The edit page shows one model for as long as it lives. A save only gives that model a new id. */
const opensAnotherModel: RunGuardsAndResolvers = (from, to) =>
  from.queryParamMap.get("id") !== to.queryParamMap.get("id") &&
  inject(Router).currentNavigation()?.extras.info !== SAME_MODEL;

/**
 * Order and matching work together. The first route's empty path consumes nothing, so "edit"
 * reaches its child, whose full match fails on the remaining segment; the router then falls back
 * to the second route.
 */
export const studioRoutes: Routes = [
  {
    path: "",
    component: MasterComponent,
    canActivate: [AuthGuard],
    providers: [provideStates([GalleryState, ModulesState])],
    data: { showHeader: true, siteHeaderType: SiteHeaderType.Application, overlayHeader: false, fixedHeight: false },
    children: [
      {
        path: "",
        pathMatch: "full",
        loadComponent: () => import("./home/studio.component").then((file) => file.StudioComponent),
        data: { title: $localize`Studio` },
      },
    ],
  },
  {
    path: "edit",
    canActivate: [AuthGuard, UserSessionGuard, StudioEditGuard, namesModel],
    canDeactivate: [StudioEditLeaveGuard],
    runGuardsAndResolvers: opensAnotherModel,
    providers: [
      provideStates([EditState, StudioPaintState, StudioTimelineState, GalleryState, ModulesState]),
      importProvidersFrom(TreeFeatureModule),
    ],
    // Nobody writes what can't be saved.
    loadComponent: async () => {
      // Both downloads start at once, and only the page is taken from the result. If either fails,
      // the whole load rejects and the editor doesn't open.
      const [{ StudioEditPageComponent }] = await Promise.all([
        import("./page/studio-edit-page.component"),
        fetchSavingCode(),
      ]);
      return StudioEditPageComponent;
    },
  },
];
