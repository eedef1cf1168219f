/*
 * Plain shapes of the layout state: the theme, the side navigation, and the kind and height of
 * both site bars.
 */
import type { SiteFooterType, SiteHeaderType } from "@app/shell/site-frame.records";
import type { Theme } from "./view.records";

export interface Sidenav {
  enabled: boolean;
  open: boolean;
}

/** State `layout`; heights in pixels. */
export interface LayoutStateModel {
  theme: Theme;
  sidenav: Sidenav;
  siteHeader: SiteHeaderType;
  siteFooter: SiteFooterType;
  siteHeaderHeight: number;
  siteFooterHeight: number;
}
