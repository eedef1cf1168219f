/** Members of the application's environment record that the start page overrides. */
export type AppSettings = Record<string, unknown>;

export interface Edition {
  /** "Studio" (the default), "Viewer" or "Vond". */
  edition?: string | undefined;
  /** The application as it runs inside the phone app. */
  native?: boolean | undefined;
}

const EDITIONS: Record<string, AppSettings> = {
  Studio: {},
  Viewer: { application: "Viewer" },
  Vond: { application: "Vond", exportType: "module" },
};

export function getEditionSettings({ edition, native }: Edition): AppSettings {
  const name = edition || "Studio";
  if (!Object.hasOwn(EDITIONS, name)) {
    throw new Error(`EDITION should be one of ${Object.keys(EDITIONS).join(", ")}, not "${name}".`);
  }
  return { ...EDITIONS[name], ...(native ? { native: true } : {}) };
}

/** Defines `KV_SETTINGS` before the page's scripts run, so one local build serves every edition. */
export function withSettings(html: string, settings: AppSettings): string {
  if (!Object.keys(settings).length) return html;
  const json = JSON.stringify(settings).replaceAll("<", "\\u003c");
  return html.replace("<head>", () => `<head><script>window.KV_SETTINGS ??= ${json}</script>`);
}
