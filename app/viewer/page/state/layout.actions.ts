/*
 * The messages that change the layout state, each a class with its new value as payload. NGXS
 * finds the handler by the static type text, so each text has to stay unique.
 */
import type { LayoutTheme, SiteFooterType, SiteHeaderType } from "@app/core/view/site-frame.records";
import type { Sidenav } from "./layout.records";

export namespace LayoutActions {
  export class SetTheme {
    static readonly type = "[Layout] Set Theme";
    constructor(readonly theme: LayoutTheme) {}
  }

  export class SetSidenav {
    /**
     * Replaces both flags of the side navigation at once, while ToggleSidenav touches only the
     * open one.
     */
    static readonly type = "[Layout] Set Sidenav";
    constructor(readonly sidenav: Sidenav) {}
  }

  export class ToggleSidenav {
    static readonly type = "[Layout] Toggle Sidenav";
    /**
     * The state that is wanted: sending true twice leaves it open.
     */
    constructor(readonly open: boolean) {}
  }

  export class SetHeader {
    static readonly type = "[Layout] Set Header";
    constructor(readonly siteHeaderType: SiteHeaderType) {}
  }

  export class SetFooter {
    static readonly type = "[Layout] Set Footer";
    constructor(readonly siteFooterType: SiteFooterType) {}
  }

  export class SetHeaderHeight {
    static readonly type = "[Layout] Set Header Height";
    constructor(readonly height: number) {}
  }

  export class SetFooterHeight {
    static readonly type = "[Layout] Set Footer Height";
    constructor(readonly height: number) {}
  }

  export class ResetLayout {
    /**
     * Carries nothing, as the state knows its own defaults.
     */
    static readonly type = "[Layout] Reset";
  }
}
