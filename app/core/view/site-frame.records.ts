/** Kind of the bar above a screen. */
export enum SiteHeaderType {
  Application = "application",
  Search = "search",
  View = "view",
  Share = "share",
  Hide = "hide",
  Logo = "logo",
}

export enum SiteFooterType {
  None = "none",
  Mobile = "mobile",
}

/** Theme of the whole page; the value is the class on the document's body. */
export enum LayoutTheme {
  Dark = "theme-dark",
  Light = "theme-light",
}
