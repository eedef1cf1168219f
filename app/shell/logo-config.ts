export interface LogoEntry {
  logo_url: string;
  logo_linkout_url: string;
}

/** A set of logos, in the shape in which the web service keeps an organization's own. */
export interface LogoConfig {
  default: string;
  xandu_app: { default: LogoEntry };
  viewer: {
    /** "logo_swap": the organization's logos replace the platform's */
    viewer_logo_setting: string | null;
    full_dark: LogoEntry;
    full_light: LogoEntry;
    square_dark: LogoEntry;
    square_light: LogoEntry;
    viewer_kv_logo_setting: string;
  };
}
