/*
 * Turns a category's id or title into an icon with matching colours. The name leads to the
 * category's icon name, and that name, not the id, is the key to both the glyphs and the tones.
 * The host is hidden from screen readers, so the category has to be named in text beside it.
 */
import { Component, computed, input } from "@angular/core";
import { IconComponent } from "@app/ui/icon.component";
import { getCategories } from "@app/bookmarks/search/category-tree";

/** Glyphs by the category's icon name. */
const glyphs: Record<string, string> = {
  "all-models": "cubes",
  "complete-anatomy": "person",
  "anatomy-by-systems": "layer-group",
  "anatomy-by-regions": "street-view",
  "allergy-and-immunology": "shield-virus",
  cardiology: "heart-pulse",
  "cross-sections-and-micro-anatomy": "microscope",
  "bony-landmarks": "location-dot",
  "origins-and-insertions": "link",
  dentistry: "tooth",
  dermatology: "hand-dots",
  endocrinology: "vial",
  gastroenterology: "apple-whole",
  hematology: "droplet",
  "infectious-disease": "virus",
  obstetrics: "person-pregnant",
  nephrology: "filter",
  "neurology-and-psychiatry": "brain",
  gynecology: "venus",
  "guided-anatomy": "route",
  oncology: "ribbon",
  ophtalmology: "eye",
  orthopedics: "bone",
  otolarygngology: "ear-listen",
  pediatrics: "child",
  "physical-therapy": "person-walking",
  "primary-care": "stethoscope",
  pulmonology: "lungs",
  "quizzes-and-assessments": "circle-question",
  rheumatology: "hand",
  urology: "flask",
  "community-bookmarks": "users",
  tovrel: "display",
};

/**
 * Read once when the module loads and shared by the instances.
 */
const categories = getCategories();

/** Colours of the "color" variant, where it isn't blue. */
const tones: Record<string, string> = {
  cardiology: "text-red-600",
  hematology: "text-red-700",
  pulmonology: "text-red-500",
  "neurology-and-psychiatry": "text-red-500",
  obstetrics: "text-red-500",
  gynecology: "text-red-500",
  oncology: "text-yellow-600",
  dermatology: "text-yellow-600",
  orthopedics: "text-yellow-600",
  "bony-landmarks": "text-yellow-600",
  "allergy-and-immunology": "text-green-600",
  "infectious-disease": "text-green-600",
  gastroenterology: "text-green-600",
  "physical-therapy": "text-green-600",
};

/** The small picture of a category, found by id or title. */
@Component({
  selector: "app-category-image",
  imports: [IconComponent],
  template: `
    @if (icon(); as name) {
      <app-icon [icon]="glyphs[name] ?? 'cubes'" />
    }
  `,
  host: {
    role: "img",
    "[class]": "classes()",
    "[attr.aria-hidden]": "true",
  },
})
export class CategoryImageComponent {
  readonly category = input("");
  readonly color = input<"color" | "mono">("mono");

  protected readonly glyphs = glyphs;
  protected readonly icon = computed(() => {
    const name = this.category().toLowerCase();
    // The id has to match exactly, the title in any case, so "CARDIOLOGY" finds a category titled
    // "Cardiology". The first match in the list wins. With no match the icon is undefined and the
    // template renders nothing.
    return categories.find(({ id, title }) => id === this.category() || title.toLowerCase() === name)?.icon;
  });
  protected readonly classes = computed(() => {
    // In "color", the icon "cardiology" gives "text-red-600", while "dentistry" isn't in the table
    // and turns blue, as does an unknown category. "mono" ignores the table. Class names are
    // written out in full because Tailwind finds only complete names in the source.
    const tone =
      this.color() === "color"
        ? (tones[this.icon() ?? ""] ?? "text-blue-600")
        : "text-[light-dark(var(--color-gray-500),var(--color-gray-300))]";
    // For the icon "cardiology" in "color" this is "category-image--color-cardiology". Without an
    // icon it is left out, so no class ends in "undefined".
    const image = this.icon() ? `category-image--${this.color()}-${this.icon()}` : "";
    return `flex size-full items-center justify-center ${tone} ${image}`;
  });
}
