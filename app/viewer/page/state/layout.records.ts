/*
 * The shapes that the layout state stores and its actions carry; types only, with nothing left at
 * run time.
 */
import type { LayoutTheme, SiteFooterType, SiteHeaderType } from "@app/core/view/site-frame.records";

export interface Sidenav {
  enabled: boolean;
  open: boolean;
}

/** State `layout`; heights in pixels. */
export interface LayoutStateModel {
  theme: LayoutTheme;
  sidenav: Sidenav;
  siteHeader: SiteHeaderType;
  siteFooter: SiteFooterType;
  siteHeaderHeight: number;
  siteFooterHeight: number;
}
