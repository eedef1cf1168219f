import {
  type PaintRecipe,
  type RecipeParameter,
  isFresnelParameter,
  isRecipeParameterSet,
  recipeParameterNames,
} from "@app/core/color/paint-recipe";
import { type RecipeInput, normalizeRecipe } from "@app/core/color/recipe-conversion";
import { idWithPrefix } from "@app/core/util/ids";
import { isRecord } from "@app/core/util/records";

/** A named list of recipes. A recipe's own label is its name within the palette. */
export interface Palette {
  id: string;
  label: string;
  recipes: PaintRecipe[];
}

function isColor(value: unknown): boolean {
  return isRecord(value) && [value["r"], value["g"], value["b"]].every(Number.isFinite);
}

function isDrawable(parameter: RecipeParameter, isValue: (value: unknown) => boolean): boolean {
  if (!isRecipeParameterSet(parameter)) return true;
  if (!Number.isFinite(parameter.priority)) return false;
  if (!isFresnelParameter(parameter)) return isValue(parameter.value);
  const { center, edge, centerBias, edgeBias, power } = parameter;
  return isValue(center) && isValue(edge) && [centerBias, edgeBias, power].every(Number.isFinite);
}

/** Completes a recipe from a file or from storage, without its label. Throws if it can't be applied. */
export function readRecipe(entry: unknown): PaintRecipe {
  if (!isRecord(entry)) throw new Error(`Palette: a recipe must be a record, but is ${JSON.stringify(entry)}`);
  const recipe = normalizeRecipe(entry);
  const broken = recipeParameterNames.find(
    (name) => !isDrawable(recipe[name], name === "tintColor" ? isColor : Number.isFinite),
  );
  if (broken) throw new Error(`Palette: "${broken}" has no usable value: ${JSON.stringify(entry[broken])}`);
  return recipe;
}

function readLabeledRecipe(entry: RecipeInput): PaintRecipe {
  const recipe = readRecipe(entry);
  return entry.label && typeof entry.label === "string" ? { ...recipe, label: entry.label } : recipe;
}

export function createPalette(label = "", recipes: readonly RecipeInput[] = [], id = idWithPrefix("palette")): Palette {
  return { id, label, recipes: recipes.map(readLabeledRecipe) };
}

/** The text of a palette file. It holds no id: an imported palette always gets a new one. */
export function serializePalette({ label, recipes }: Palette): string {
  return JSON.stringify({ label, recipes });
}

/** Reads a palette file; throws for anything else. */
export function parsePalette(text: string): Palette {
  const file: unknown = JSON.parse(text);
  if (!isRecord(file)) throw new Error("Palette: the file must hold a record with a label and recipes");
  const { label, recipes = [] } = file;
  if (!Array.isArray(recipes)) throw new Error('Palette: "recipes" must be a list');
  return createPalette(typeof label === "string" ? label : "", recipes);
}

/** Reads a stored list entry by entry: anything but a list counts as empty, and unreadable entries are skipped. */
export function readStoredList<Entry>(stored: unknown, read: (entry: never) => Entry): Entry[] {
  return (Array.isArray(stored) ? stored : []).flatMap((entry) => {
    try {
      return [read(entry as never)];
    } catch {
      return [];
    }
  });
}

/** Skips invalid recipes and keeps the rest of the palette. */
export function readStoredPalette(entry: unknown): Palette {
  if (!isRecord(entry)) throw new Error("Palette: a stored palette must be a record");
  const { label, recipes, id } = entry;
  return createPalette(
    typeof label === "string" ? label : "",
    readStoredList(recipes, readLabeledRecipe),
    typeof id === "string" ? id : undefined,
  );
}
