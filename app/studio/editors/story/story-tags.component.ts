/*
 * Shows a story's tags as check boxes grouped by category and reports the chosen ones as a new
 * array. The set of checked tags drives the display: setFormValues fills it, and the categories
 * are computed from it, so that tags outside the known categories get a group of their own. A
 * click builds the next value from the displayed tags and this set.
 */
import { Component, computed, forwardRef, signal } from "@angular/core";
import { NG_VALUE_ACCESSOR } from "@angular/forms";
import type { TagCategory } from "@app/bookmarks/search/search.records";
import { storyTagCategories } from "@app/bookmarks/search/tag-categories";
import { AbstractInputControlComponent } from "@app/ui/forms/abstract-input-control.component";

/** The categories with their tags in display order, and a last one for tags without a category. */
function listTagCategories(tags: readonly string[]): TagCategory[] {
  const known = new Set(storyTagCategories.flatMap((category) => category.tags));
  // The set drops repeated tags. If "a" and "b" are known, the tags "b", "x", "x" leave only "x"
  // here; if nothing is left, the extra category is omitted.
  const others = [...new Set(tags)].filter((tag) => !known.has(tag));
  const categories = [
    ...storyTagCategories,
    ...(others.length ? [{ title: $localize`Uncategorized`, tags: others }] : []),
  ];
  // Sorts copies, so the shared storyTagCategories keep their order. The fixed locale gives the
  // same order in each interface language.
  return categories.map(({ title, tags }) => ({
    title,
    tags: tags.toSorted((a, b) => a.toLowerCase().localeCompare(b.toLowerCase(), "en")),
  }));
}

/** A form control for a story's tags, as check boxes by category. */
@Component({
  selector: "app-story-tags",
  template: `
    @for (category of tagCategories(); track category.title) {
      <div class="py-3 first:pt-0" role="group" [attr.aria-label]="category.title">
        <h2 class="mb-2 text-xs font-semibold">{{ category.title }}</h2>
        <div class="grid gap-x-4 gap-y-1.5" [class.grid-cols-2]="category.tags.length > 2">
          @for (tag of category.tags; track tag) {
            <label class="flex items-start gap-2 text-sm wrap-anywhere">
              <input
                #box
                type="checkbox"
                class="mt-0.5 size-4 shrink-0 accent-blue-600"
                [checked]="checked().has(tag)"
                (change)="toggle(tag, box.checked)"
              />
              {{ tag }}
            </label>
          }
        </div>
      </div>
    }
  `,
  host: { class: "block divide-y divide-line" },
  providers: [{ provide: NG_VALUE_ACCESSOR, useExisting: forwardRef(() => StoryTagsComponent), multi: true }],
})
export class StoryTagsComponent extends AbstractInputControlComponent<string[]> {
  protected readonly checked = signal(new Set<string>());
  protected readonly tagCategories = computed(() => listTagCategories([...this.checked()]));

  protected setFormValues(tags: string[] | null): void {
    // A null value gives an empty set, and so no checked boxes.
    this.checked.set(new Set(tags));
  }

  protected toggle(toggled: string, isChecked: boolean): void {
    // The set keeps a tag that is listed in two categories from entering the value twice.
    const tags = new Set(this.tagCategories().flatMap((category) => category.tags));
    // Only the toggled tag takes its state from the check box. With "a" and "c" checked, turning
    // on "b" gives "a", "b", "c" if they are shown in that order: the order of clicks has no
    // influence.
    this.value = [...tags].filter((tag) => (tag === toggled ? isChecked : this.checked().has(tag)));
  }
}
