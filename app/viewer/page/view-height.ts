import { environment } from "@app/core/environment/environment";
import { SiteHeaderType } from "@app/core/view/site-frame.records";
import { Application } from "@app/core/environment/application";

/** The bar above the viewer takes room from it; the viewer alone has only its logo bar. */
export function isSiteHeaderCounted(header: SiteHeaderType): boolean {
  return header === SiteHeaderType.Logo || environment.application !== Application.Viewer;
}

/** One hundredth of the height that a full-height panel may fill, in pixels; goes into its `--vh`. */
export function viewHeightUnit(header: SiteHeaderType, headerHeight: number, countsHeader = true): number {
  const taken = countsHeader && header !== SiteHeaderType.Hide ? headerHeight : 0;
  return (window.innerHeight - taken) / 100;
}
