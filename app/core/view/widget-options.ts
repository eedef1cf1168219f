import { isRecord } from "../util/records";
import type { WidgetOptions } from "./view-ui.records";

type Fields = Record<string, unknown>;

/** "uiAnatomyLabels" → "ui-anatomy-labels" */
const toDashForm = (name: string): string => name.replace(/([a-z])([A-Z])/g, "$1-$2").toLowerCase();

/** "uiAnatomyLabels" → "anatomyLabels" */
export const getConfigName = (name: string): string =>
  toDashForm(name)
    .replace(/^ui-/, "")
    .replace(/-([a-z])/g, (_, letter: string) => letter.toUpperCase());

/** Turns {"initial.button": true} into {initial: {button: true}}. */
function expand(source: Fields): Fields {
  const expanded: Fields = {};
  for (const [key, value] of Object.entries(source)) {
    const dot = key.indexOf(".");
    if (dot < 0) {
      expanded[key] = value;
      continue;
    }
    const outer = key.slice(0, dot);
    const inner = expanded[outer];
    expanded[outer] = { ...(isRecord(inner) ? inner : {}), [key.slice(dot + 1)]: value };
  }
  return expanded;
}

/**
 * Writes a map of settings into the options. Each field is looked up by its name, its dash form and its short name, a
 * later one winning; a value of another kind than the field's is ignored.
 */
export function extendWidgetOptions<T extends object = WidgetOptions>(target: T, source: Fields): T {
  const expanded = expand(source);
  const fields = target as unknown as Fields;
  for (const name of Object.keys(fields)) {
    for (const alias of [name, toDashForm(name), getConfigName(name)]) {
      const value = Object.hasOwn(expanded, alias) ? expanded[alias] : undefined;
      if (value === undefined || value === null) continue;
      const current = fields[name];
      if (isRecord(current) && isRecord(value)) extendWidgetOptions(current, value);
      else if (current === null || (typeof current === typeof value && !isRecord(current) && !isRecord(value)))
        fields[name] = value;
    }
  }
  return target;
}
