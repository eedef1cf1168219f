import { environment } from "./environment";
import { outsideAddresses } from "./outside-addresses";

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

function createLogo(file: string): LogoEntry {
  const source = environment.native ? "xandu_mobile" : "xandu_web";
  const query = `utm_source=${source}&utm_medium=PLG&utm_campaign=poweredby&ref=poweredby`;
  return { logo_url: `./assets/shared/images/${file}`, logo_linkout_url: `${outsideAddresses.webSite}?${query}` };
}

const fullColor = createLogo("powered-by-kestrovane-pelistrax-color.svg");

/** The platform's own logos, for everybody without a set of their own. */
export const poweredByLogoConfig: LogoConfig = {
  default: fullColor.logo_url,
  xandu_app: { default: fullColor },
  viewer: {
    viewer_logo_setting: null,
    full_dark: fullColor,
    full_light: createLogo("powered-by-kestrovane-pelistrax-white.svg"),
    square_dark: createLogo("logo-color.svg"),
    square_light: createLogo("logo-white.svg"),
    viewer_kv_logo_setting: "logo_default",
  },
};

/** Picks a logo from the set. The coloured logos, for light backgrounds, are stored under the names with "dark". */
export function getViewerLogo({ viewer }: LogoConfig, size: "full" | "small", color: string): LogoEntry;
export function getViewerLogo({ viewer }: LogoConfig, size: string, color: string): LogoEntry | undefined;
export function getViewerLogo({ viewer }: LogoConfig, size: string, color: string): LogoEntry | undefined {
  const isColored = color === "color";
  if (size === "full") return isColored ? viewer.full_dark : viewer.full_light;
  if (size === "small") return isColored ? viewer.square_dark : viewer.square_light;
  return undefined;
}
