/*
 * Holds the layout slice of the store. Components dispatch layout actions, the handlers write the
 * matching field, and the selectors pass single fields on, so a reader is told only about the
 * field it uses. Kind and height of each bar are stored independently, and changing one leaves the
 * other alone.
 */
import { Injectable } from "@angular/core";
import { LayoutTheme, SiteFooterType, SiteHeaderType } from "@app/core/view/site-frame.records";
import { Action, Selector, State, type StateContext } from "@ngxs/store";
import { LayoutActions } from "./layout.actions";
import type { LayoutStateModel, Sidenav } from "./layout.records";

/**
 * Also the state after a reset. The footer has a height of 56 although its kind is None, so a
 * reader must look at the kind before it makes room for a bar.
 */
const defaults: LayoutStateModel = {
  theme: LayoutTheme.Light,
  sidenav: { enabled: true, open: false },
  siteHeader: SiteHeaderType.Application,
  siteFooter: SiteFooterType.None,
  siteHeaderHeight: 56,
  siteFooterHeight: 56,
};

type Context = StateContext<LayoutStateModel>;

/** What the site frame and the viewer agree on: the page's theme, its bars and the side navigation. */
@State<LayoutStateModel>({ name: "layout", defaults })
@Injectable()
export class LayoutState {
  @Selector()
  static getTheme({ theme }: LayoutStateModel): LayoutTheme {
    return theme;
  }

  @Selector()
  static getSidenav({ sidenav }: LayoutStateModel): Sidenav {
    return sidenav;
  }

  @Selector()
  static getSiteHeader({ siteHeader }: LayoutStateModel): SiteHeaderType {
    return siteHeader;
  }

  @Selector()
  static getSiteHeaderHeight({ siteHeaderHeight }: LayoutStateModel): number {
    return siteHeaderHeight;
  }

  @Selector()
  static getSiteFooter({ siteFooter }: LayoutStateModel): SiteFooterType {
    return siteFooter;
  }

  @Selector()
  static getSiteFooterHeight({ siteFooterHeight }: LayoutStateModel): number {
    return siteFooterHeight;
  }

  @Action(LayoutActions.SetTheme)
  setTheme({ patchState }: Context, { theme }: LayoutActions.SetTheme) {
    patchState({ theme });
  }

  @Action(LayoutActions.SetSidenav)
  setSidenav({ patchState }: Context, { sidenav }: LayoutActions.SetSidenav) {
    // Stores a copy, so that the state doesn't share its object with whoever sent the action.
    patchState({ sidenav: { ...sidenav } });
  }

  @Action(LayoutActions.ToggleSidenav)
  toggleSidenav({ getState, patchState }: Context, { open }: LayoutActions.ToggleSidenav) {
    // The current value is needed because patchState merges only the top level: a patch with just
    // the open flag would lose enabled.
    const { sidenav } = getState();
    // From enabled true and open false, a request for true gives enabled true and open true. An
    // equal request writes nothing, which spares readers of the side navigation a new object with
    // the same content.
    if (sidenav.open !== open) patchState({ sidenav: { ...sidenav, open } });
  }

  @Action(LayoutActions.SetHeader)
  setHeader({ patchState }: Context, { siteHeaderType }: LayoutActions.SetHeader) {
    patchState({ siteHeader: siteHeaderType });
  }

  @Action(LayoutActions.SetFooter)
  setFooter({ patchState }: Context, { siteFooterType }: LayoutActions.SetFooter) {
    patchState({ siteFooter: siteFooterType });
  }

  @Action(LayoutActions.SetHeaderHeight)
  setHeaderHeight({ patchState }: Context, { height }: LayoutActions.SetHeaderHeight) {
    // Taken as it comes, in pixels, without a check of its range.
    patchState({ siteHeaderHeight: height });
  }

  @Action(LayoutActions.SetFooterHeight)
  setFooterHeight({ patchState }: Context, { height }: LayoutActions.SetFooterHeight) {
    patchState({ siteFooterHeight: height });
  }

  @Action(LayoutActions.ResetLayout)
  reset({ setState }: Context) {
    // Replaces every field at once. The shared defaults object can be used again and again,
    // because the handlers put new objects in the state and never write into it.
    setState(defaults);
  }
}
