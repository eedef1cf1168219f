/** How a library model is written down: a few words on what of the body it shows, from where, and what it names. */
import type { Point } from "../shapes/vectors.ts";
import type { QuestionPlan } from "../stories/questions.ts";

/**
 * Structures by their ids, with blanks between. A group stands for all that it holds, an id without its side for
 * both sides, `*` for any letters, and a leading `!` takes away from what stands before.
 */
export type Selection = string;

/** A part under its own name, or with a title and perhaps the place of the landmark that this names. */
export type Pin = string | readonly [part: string, title: string, near?: Point];

export interface View {
  /** A model's only view takes the model's title and description. */
  title?: string;
  text?: string;
  show: Selection;
  /** Shown see-through, for bearings. */
  faint?: Selection;
  /** Of paired structures only the left one shows. */
  oneSide?: boolean;
  /** What fills the view: by default all that is shown opaque; or x, y, z and half the height of a place. */
  focus?: Selection | readonly [number, number, number, number];
  /** Degrees round the body, 0 in front and 90 at its left, and upwards. */
  from: readonly [number, number];
  labels?: readonly Pin[];
  tints?: readonly (readonly [Selection, Point])[];
  questions?: readonly QuestionPlan[];
  /** Whether the model's motion plays. */
  moving?: boolean;
  more?: Record<string, unknown>;
}

/** Structures that turn together about a joint, there and back again. */
export interface Turn {
  /** Whole nodes of the tree, none of which holds another. */
  nodes: readonly string[];
  pivot: Point;
  axis: "x" | "y" | "z";
  /** Degrees, one after the other at even times. */
  angles: readonly number[];
}

export interface Motion {
  seconds: number;
  turn?: Turn;
  /** For a node, where it has moved to at each of these seconds. */
  paths?: Readonly<Record<string, readonly (readonly [second: number, x: number, y: number, z: number])[]>>;
}

/** What the library lists of a model. */
export interface Listing {
  /** The last piece of its path. */
  name: string;
  title: string;
  about: string;
  tags: readonly string[];
  /** Everyday words that a search should find it by. */
  words?: string;
}

export interface Model extends Listing {
  views: readonly View[];
  motion?: Motion;
  /** Further members of the story document. */
  more?: Record<string, unknown>;
}

export const isFemale = ({ tags }: Listing): boolean => tags.includes("female");

export const pathOf = (listing: Listing): string =>
  `production/${isFemale(listing) ? "femaleAdult" : "maleAdult"}/${listing.name}`;

/** A model of one view. */
export const single = (
  name: string,
  title: string,
  about: string,
  tags: readonly string[],
  view: View,
  words?: string,
): Model => ({
  name,
  title,
  about,
  tags,
  views: [view],
  words,
});
