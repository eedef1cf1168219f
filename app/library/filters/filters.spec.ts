/*
 * Pins how folder names become display text and how a typed path splits into its parts.
 */
import { expect, it } from "vitest";
import { HumanizePipe } from "./humanize.pipe";
import { parseModulePath } from "./module-path";

it.each([
  ["Head and Neck", "Head and Neck"],
  ["or_acme-health", "or Acme Health"],
  ["myHTMLParser2go", "My Html Parser 2 Go"],
  ["l'hôpital", "Lhopital"],
])("humanizes %s", (text, words) => expect(new HumanizePipe().transform(text)).toBe(words));

it.each([
  ["production/maleAdult/heart", ["production", "maleAdult", "heart"]],
  ["production%2Fheart", ["production", "", "heart"]],
  ["a//b", ["a", "", "b"]],
  ["a/b/", ["a", "b", ""]],
  ["heart", undefined],
  ["a/%E0", undefined],
])("reads the path %s", (path, expected) => {
  const config = parseModulePath(path);
  // The `&&` lets undefined through, so a rejected path is compared as undefined instead of
  // failing on a property read.
  expect(config && [config.primary, config.secondary, config.query]).toEqual(expected);
});
