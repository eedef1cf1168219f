/*
 * Turns a shortcut whose parts are separated by spaces into HTML, escaping each part so that a key
 * such as "<" stays text.
 */
import { Pipe, type PipeTransform } from "@angular/core";

const escapes: Record<string, string> = { "&": "&amp;", "<": "&lt;", ">": "&gt;" };

/** "Shift + A" as markup of three key caps. */
@Pipe({ name: "kbd" })
export class KbdPipe implements PipeTransform {
  transform(shortcut: string): string {
    return shortcut
      .split(" ")
      .map((key) => `<kbd>${key.replace(/[&<>]/g, (character) => escapes[character])}</kbd>`)
      .join("");
  }
}
