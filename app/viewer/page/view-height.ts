import { environment } from "@app/core/environment/environment";
import { SiteHeaderType } from "@app/core/view/site-frame.records";
import { Application } from "@app/core/environment/application";

/** Whether the site header counts towards the layout's height threshold; in the viewer edition only the logo bar does. */
export function isSiteHeaderCounted(header: SiteHeaderType): boolean {
  return header === SiteHeaderType.Logo || environment.application !== Application.Viewer;
}

/** One hundredth of the height that a full-height panel may fill, in pixels; goes into its `--vh`. */
export function viewHeightUnit(header: SiteHeaderType, headerHeight: number, countsHeader = true): number {
  const taken = countsHeader && header !== SiteHeaderType.Hide ? headerHeight : 0;
  return (window.innerHeight - taken) / 100;
}
