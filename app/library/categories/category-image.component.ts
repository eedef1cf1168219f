import { ChangeDetectionStrategy, Component, computed, input } from "@angular/core";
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
  gastroenterology: "utensils",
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
  urology: "toilet",
  "community-bookmarks": "users",
  tovrel: "display",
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
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class CategoryImageComponent {
  readonly category = input("");
  readonly color = input<"color" | "mono">("mono");

  protected readonly glyphs = glyphs;
  protected readonly icon = computed(() => {
    const name = this.category().toLowerCase();
    return getCategories().find(({ id, title }) => id === this.category() || title.toLowerCase() === name)?.icon;
  });
  protected readonly classes = computed(() => {
    const tone = this.color() === "color" ? "text-blue-600" : "text-gray-500";
    const image = this.icon() ? `category-image--${this.color()}-${this.icon()}` : "";
    return `flex size-full items-center justify-center ${tone} ${image}`;
  });
}
