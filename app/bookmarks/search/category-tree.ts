/*
 * Looks up categories by group, by id or by an item's tags, and translates them on the way out.
 * The tables stay in English: each result is a deep copy made by `localize`, so callers may change
 * what they get. Lookups compare ids, which are the same in every language.
 */
import {
  anatomyCategories,
  communityCategories,
  expertCollections,
  mainCategories,
  partnerCategories,
  specialties,
} from "./category-data";
import type { GalleryCategory } from "./category.records";

export type { GalleryCategory } from "./category.records";

export interface GroupedCategories {
  all: GalleryCategory[];
  anatomy: GalleryCategory[];
  specialties: GalleryCategory[];
  community: GalleryCategory[];
  "expert collections": GalleryCategory[];
}

interface TaggedItem {
  tags?: readonly string[];
}

/**
 * Keys for `getCategoryGroup`. They differ from the fields of `GroupedCategories`: anatomy is
 * "categories" here, and partners have no key.
 */
const groups: Record<string, GalleryCategory[]> = {
  main: mainCategories,
  categories: anatomyCategories,
  specialties,
  community: communityCategories,
  "expert collections": expertCollections,
};

/**
 * Unlike the menus' tree, this includes partner entries for everyone, so `getCategory("tovrel")`
 * finds one without any partner id.
 */
const all = [
  ...mainCategories,
  ...anatomyCategories,
  ...partnerCategories,
  ...specialties,
  ...communityCategories,
  ...expertCollections,
];

/** A copy in the language; whatever has no translation stays English. */
function localize(category: GalleryCategory, language?: string): GalleryCategory {
  // Copies nested tags and translations too. It throws on functions, so categories must stay plain
  // data.
  const copy = structuredClone(category);
  const translation = language ? copy.translations[language] : undefined;
  if (!translation) return copy;
  copy.title = translation.title || copy.title;
  // `||` also passes over an empty translation. A subtitle that the English entry lacks is not
  // added.
  if (copy.subtitle) copy.subtitle = translation.subtitle || copy.subtitle;
  if (copy.metadata) copy.metadata = translation.metadata || copy.metadata;
  return copy;
}

const localizeAll = (categories: readonly GalleryCategory[], language?: string) =>
  categories.map((category) => localize(category, language));

export const getCategories = (language?: string): GalleryCategory[] => localizeAll(all, language);

/** The tree for menus; the entries of the given partners stand before the anatomy categories. */
export function getGroupedCategories(language?: string, partnerIds: readonly string[] = []): GroupedCategories {
  // Follows the order of `partnerIds`; an unknown id adds nothing.
  const partners = partnerIds.flatMap((id) => partnerCategories.filter((category) => category.id === id));
  return {
    all: localizeAll(mainCategories, language),
    anatomy: localizeAll([...partners, ...anatomyCategories], language),
    specialties: localizeAll(specialties, language),
    community: localizeAll(communityCategories, language),
    "expert collections": localizeAll(expertCollections, language),
  };
}

/**
 * `hasOwn` keeps a key such as "constructor" from finding an inherited member; it gives an empty
 * list.
 */
export const getCategoryGroup = (key: string, language?: string): GalleryCategory[] =>
  localizeAll(Object.hasOwn(groups, key) ? groups[key]! : [], language);

export function getCategory(id: string | null | undefined, language?: string): GalleryCategory | undefined {
  const found = all.find((category) => category.id === id);
  return found && localize(found, language);
}

const firstTagged = (categories: readonly GalleryCategory[], { tags = [] }: TaggedItem) => {
  // Walks the categories, not the tags, so the tree's order decides. The copy stays English.
  const found = categories.find(({ id }) => tags.includes(id));
  return found && localize(found);
};

/** The first specialty, in the tree's order, that the item is tagged with. */
export const getBookmarkSpecialty = (item: TaggedItem): GalleryCategory | undefined => firstTagged(specialties, item);

export const getBookmarkAnatomyCategory = (item: TaggedItem): GalleryCategory | undefined =>
  firstTagged(anatomyCategories, item);
