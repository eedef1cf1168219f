import type { TagCategory } from "./search.records";

export interface CategoryTranslation {
  title: string;
  subtitle?: string;
  metadata?: string;
}

/** A category of the library. Its id is also the tag of the models that belong to it. */
export interface GalleryCategory {
  id: string;
  title: string;
  type: string;
  icon?: string;
  /** Tags offered as quick filters inside the category. */
  tabTags?: TagCategory;
  /** By language code. */
  translations: Record<string, CategoryTranslation>;
  // Only an expert's collection has the rest, for its card.
  featured?: boolean;
  subtitle?: string;
  metadata?: string;
  images?: { wide: string; square: string };
  featuredIcon?: string;
  innerColor?: string;
  outerColor?: string;
}
