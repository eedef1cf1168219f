import { Pipe, type PipeTransform } from "@angular/core";

/** Any id as a value that is safe in an element's attribute and in a selector. */
export const elementID = (id: string | null | undefined): string => (id ?? "").replace(/[^A-Za-z0-9_]/g, "_");

@Pipe({ name: "elementID" })
export class ElementIDPipe implements PipeTransform {
  readonly transform = elementID;
}
