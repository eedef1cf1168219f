import { Component, booleanAttribute, computed, input } from "@angular/core";

/** One glyph of the icon font; decoration only, so whatever holds it needs a text or a label of its own. */
@Component({
  selector: "app-icon",
  template: `<i [class]="iconClass()" aria-hidden="true"></i>`,
  host: { class: "inline-block" },
})
export class IconComponent {
  readonly icon = input.required<string>();
  readonly size = input<string>();
  /** The glyph comes from the application's own set. */
  readonly custom = input(false, { transform: booleanAttribute });

  protected readonly iconClass = computed(() => {
    const size = this.size();
    return `${this.custom() ? "fak" : "fas"} fa-${this.icon()}${size ? ` fa-${size}` : ""}`;
  });
}
