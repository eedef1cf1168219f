/** All sample stories, and what the library says of them. */
import { bodyStory } from "../stories/body.ts";
import { heartStory } from "../stories/heart.ts";
import type { Sample } from "../stories/pictures.ts";
import { skeletonStory } from "../stories/skeleton.ts";
import type { Surfaces } from "../stories/surfaces.ts";
import { LANGUAGES } from "../translations/names.ts";
import { say } from "../translations/story.ts";
import { BONES, JOINTS } from "./bones.ts";
import { CELLS } from "./cells.ts";
import { FEMALE } from "./female.ts";
import { modelStory, motionFiles, tagsOf } from "./model.ts";
import { MUSCLES } from "./muscles.ts";
import { ORGANS, PATHWAYS } from "./organs.ts";
import { type Listing, type Model, pathOf } from "./plan.ts";
import { BILAYER, bilayer, bilayerFiles, STAGED_HEART, stagedHeart } from "./showpieces.ts";
import {
  CARDIOLOGY,
  COMPLETE,
  FEATURED,
  FOR_MEDICS,
  FOUNDATIONS,
  GUIDED,
  LANDMARKS,
  NEW,
  ORTHOPEDICS,
  PHYSIO,
  PRIMARY_CARE,
  SYSTEM,
  THORAX,
  withImplied,
} from "./tags.ts";
import { QUIZZES, SYSTEMS, TOURS } from "./tours.ts";

/**
 * The order matters: the catalog keeps it when nothing is searched for, and the stories are built
 * in the same order. Names must be unique among the male and among the female models, since the
 * path made from them serves as the id.
 */
export const MODELS: readonly Model[] = [
  ...SYSTEMS,
  ...FEMALE,
  ...TOURS,
  ...ORGANS,
  ...JOINTS,
  ...MUSCLES,
  ...CELLS,
  ...BONES,
  ...PATHWAYS,
  ...QUIZZES,
];

/** The long stories, which are written out chapter by chapter. */
const STORIES: readonly Listing[] = [
  {
    name: "human-body",
    title: "Human Body",
    about: "The whole body from the skin to the bones, one organ system after the other.",
    tags: withImplied([COMPLETE, SYSTEM, GUIDED, PRIMARY_CARE, FOUNDATIONS, "Tour", FEATURED]),
  },
  {
    name: "heart",
    title: "Heart",
    about: "The beating heart: its chambers, valves, vessels and blood flow, with a quiz at the end.",
    tags: withImplied([THORAX, GUIDED, CARDIOLOGY, FOR_MEDICS, FOUNDATIONS, "Animated", "Tour", "Quiz", FEATURED, NEW]),
  },
  {
    name: "skeleton-tour",
    title: "Skeleton Tour",
    about: "Every bone of the skeleton, and how its joints move.",
    tags: withImplied([SYSTEM, GUIDED, ORTHOPEDICS, PHYSIO, LANDMARKS, "Animated", "Tour", NEW]),
  },
];

export function samples(surfaces: Surfaces): Sample[] {
  // Each long story is built by its own function, while the models below go through modelStory.
  // All receive the same surfaces; modelStory switches to the female ones by itself.
  const written = [bodyStory, heartStory, skeletonStory, stagedHeart, bilayer].map((make) => make(surfaces));
  return [...written, ...MODELS.map((model) => modelStory(model, surfaces))];
}

/** Transforms and animations of the library's models, by their paths in the content folder. */
export const libraryFiles = (): [string, object][] => [...MODELS.flatMap(motionFiles), ...bilayerFiles()];

export interface CatalogEntry {
  /**
   * Made by pathOf, as in modelStory, so that an entry leads to its story.
   */
  id: string;
  tags: readonly string[];
  /**
   * Search words in addition to the texts, empty if the listing has none. They are not translated.
   */
  words: string;
  /** Title and description by language. */
  texts: Record<string, { title: string; description: string }>;
}

/** In the order in which the library lists them when nothing is searched for. */
export function catalog(): CatalogEntry[] {
  // The tags of a model are replaced by the full set from tagsOf, which must come after the spread
  // to take effect. The listings of the long stories already carry their implied tags and kinds.
  // Because pathOf reads the female tag, it has to survive this step, or the id would no longer
  // match the story's.
  const listings = [...STORIES, ...MODELS.map((model) => ({ ...model, tags: tagsOf(model) })), STAGED_HEART, BILAYER];
  // English comes straight from the listing, and the other languages go through say, once for the
  // title and once for the description. The extra quiz words depend on the tag alone, so the long
  // heart story gets them too.
  return listings.map(({ name, title, about, tags, words = "" }) => ({
    id: pathOf({ name, title, about, tags }),
    tags,
    // Hebrew has two words for a quiz.
    words: tags.includes("Quiz") ? `${words} בוחן חידון` : words,
    texts: Object.fromEntries([
      ["en", { title, description: about }],
      ...LANGUAGES.map((language) => [language, { title: say(language, title), description: say(language, about) }]),
    ]),
  }));
}
