/*
 * Prepares the story's skin themes for the picker and reads the current choice back from the node
 * states. Titles are looked up in a table of localized texts, with the story's own title as the
 * fallback. No selection is stored here: a choice counts as selected when the objects' states
 * match it, so undo or a change made elsewhere is followed too.
 */
import { type RecipeParameter, isFresnelParameter, isRecipeParameterSet } from "@app/core/color/paint-recipe";
import type { ChapterNodeStates } from "@app/engine/nodes/node-state";

/** One look of the skin, as the story defines it. */
export interface SkinTheme {
  title: string;
  /** object id → index of the object's variant */
  objectVariants: Record<string, number>;
}

export interface SkinSchema {
  title: string;
  themes: SkinTheme[];
}

export interface SkinChoice extends SkinTheme {
  id: string;
  arialLabel: string;
  imageClass: string;
}

interface SkinText {
  id?: string;
  title: string;
  ariaLabel?: string;
  image?: string;
}

/** By the title in lower case. */
const skinUIConfig: Record<string, SkinText | undefined> = {
  "integumentary system": { title: $localize`Integumentary System` },
  off: { id: "off", title: $localize`Off`, ariaLabel: $localize`Off` },
  "dark skin": { id: "dark", title: $localize`Dark Skin`, image: "dark" },
  "medium skin": { id: "medium", title: $localize`Medium Skin`, image: "medium" },
  "light skin": { id: "light", title: $localize`Light Skin`, image: "light" },
  "fair skin": { id: "fair", title: $localize`Fair Skin`, image: "fair" },
  "transparent skin": { id: "transparent", title: $localize`Transparent Skin`, image: "transparent" },
};

/**
 * The lower-casing lets "Dark Skin" and "dark skin" find the same entry; an unknown title gives
 * undefined, and callers fall back.
 */
const findText = (title: string): SkinText | undefined => skinUIConfig[title.toLowerCase()];

export const getSchemaTitle = ({ title }: SkinSchema): string => findText(title)?.title ?? title;

export const offSkinTheme: SkinChoice = {
  id: "off",
  title: $localize`Off`,
  arialLabel: $localize`Turn off Skin`,
  objectVariants: {},
  imageClass: "",
};

function createChoice({ title, objectVariants }: SkinTheme): SkinChoice {
  const text = findText(title);
  // The test has to be for "female", since that word also contains "male".
  const figure = Object.keys(objectVariants).some((id) => id.includes("female")) ? "female" : "male";
  const shownTitle = text?.title ?? title;
  // An unknown title such as "Olive Skin" gets the id "oliveskin", keeps its title and has no
  // image class.
  return {
    id: text?.id ?? title.toLowerCase().replace(/\s/g, ""),
    title: shownTitle,
    arialLabel: text?.ariaLabel ?? $localize`Switch to ${shownTitle}:skin:`,
    objectVariants,
    imageClass: text?.image ? `view-skin__image--${figure}--${text.image}` : "",
  };
}

/** "Off", then the story's themes. */
export const createSkinChoices = ({ themes }: SkinSchema): SkinChoice[] => [offSkinTheme, ...themes.map(createChoice)];

/**
 * Themes often vary the same objects, so the set keeps each id once.
 */
export const getObjectIds = (choices: readonly SkinChoice[]): string[] => [
  ...new Set(choices.flatMap(({ objectVariants }) => Object.keys(objectVariants))),
];

/** The place of the choice that the objects' states agree with; −1 when none does. */
export function findSelectedChoice(choices: readonly SkinChoice[], nodes: ChapterNodeStates): number {
  const allIds = getObjectIds(choices);
  // "Off" comes first in the list and so wins when all objects are hidden, even if their variants
  // still match a theme. An object without a state fails either test.
  return choices.findIndex(({ id, objectVariants }) =>
    id === "off"
      ? allIds.every((objectId) => nodes[objectId]?.shown === false)
      : Object.entries(objectVariants).every(([objectId, variant]) => nodes[objectId]?.variant === variant),
  );
}

/** 0 to 1; unpainted objects are opaque. */
export function getObjectOpacity(parameter: RecipeParameter<number>): number {
  if (!isRecipeParameterSet(parameter)) return 1;
  // A Fresnel parameter has no single value, so its center stands for the opacity.
  return isFresnelParameter(parameter) ? parameter.center : parameter.value;
}
