import { Directive, input } from "@angular/core";

/** Opens an outside page in a new tab. Where the installation has no such page, the text stays plain. */
@Directive({
  selector: "a[appOutsideLink]",
  host: {
    class: "[&[href]]:text-link [&[href]]:underline",
    target: "_blank",
    rel: "noopener",
    "[attr.href]": "appOutsideLink() || null",
  },
})
export class OutsideLinkDirective {
  readonly appOutsideLink = input.required<string>();
}
