import { Pipe, type PipeTransform } from "@angular/core";

/** Cuts a text after `maxLength` characters and marks the cut. */
@Pipe({ name: "ellipsis" })
export class EllipsisPipe implements PipeTransform {
  transform(text: string | undefined, maxLength?: number): string | undefined {
    if (text === undefined || maxLength === undefined || text.length <= maxLength) return text;
    return `${text.slice(0, maxLength)}...`;
  }
}
