/*
 * Holds two independent logo sets, which start out as the platform's own. Each set action replaces
 * one of them as a whole, and the selectors hand out the stored objects themselves.
 */
import { Injectable } from "@angular/core";
import { Action, Selector, State, type StateContext } from "@ngxs/store";
import { AppConfigReset, SetHeaderLogos, SetViewLogos } from "./app-config.actions";
import { type LogoConfig, poweredByLogoConfig } from "./logo-config";

export interface AppConfigStateModel {
  viewLogoConfig: LogoConfig;
  headerLogoConfig: LogoConfig;
}

type Context = StateContext<AppConfigStateModel>;

/**
 * Both sets refer to one shared object, and a reset puts this same record back, so a logo set must
 * be replaced and not changed in place.
 */
const defaults: AppConfigStateModel = { viewLogoConfig: poweredByLogoConfig, headerLogoConfig: poweredByLogoConfig };

/** The logo sets of the viewer and the site header. */
@State<AppConfigStateModel>({ name: "appConfig", defaults })
@Injectable()
export class AppConfigState {
  @Selector()
  static getViewLogoConfig({ viewLogoConfig }: AppConfigStateModel): LogoConfig {
    return viewLogoConfig;
  }

  @Selector()
  static getHeaderLogoConfig({ headerLogoConfig }: AppConfigStateModel): LogoConfig {
    return headerLogoConfig;
  }

  @Action(SetViewLogos)
  setViewLogos(ctx: Context, { logoConfig: viewLogoConfig }: SetViewLogos) {
    // Patching leaves the header's set as it is.
    ctx.patchState({ viewLogoConfig });
  }

  @Action(SetHeaderLogos)
  setHeaderLogos(ctx: Context, { logoConfig: headerLogoConfig }: SetHeaderLogos) {
    ctx.patchState({ headerLogoConfig });
  }

  @Action(AppConfigReset)
  reset(ctx: Context) {
    ctx.setState(defaults);
  }
}
