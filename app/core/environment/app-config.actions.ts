/*
 * Actions for the app config state: two each replace one logo set, and the third restores both
 * defaults.
 */
import type { LogoConfig } from "./logo-config";

export class SetViewLogos {
  static readonly type = "[AppConfig] Set View Logos";
  constructor(readonly logoConfig: LogoConfig) {}
}

export class SetHeaderLogos {
  static readonly type = "[AppConfig] Set Header Logos";
  constructor(readonly logoConfig: LogoConfig) {}
}

export class AppConfigReset {
  static readonly type = "[AppConfig] Reset";
}
