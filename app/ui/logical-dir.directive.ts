import { Directive, LOCALE_ID, inject } from "@angular/core";
import { findLocaleById } from "@app/core/text/locales";

/** Mirrors direction-sensitive icons, such as arrows and undo, where the language runs from right to left. */
@Directive({ selector: "[appLogicalDir]", host: { "[style.scale]": "scale" } })
export class LogicalDirDirective {
  protected readonly scale = findLocaleById(inject(LOCALE_ID))?.direction === "rtl" ? "-1 1" : null;
}
