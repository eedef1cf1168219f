import { Pipe, type PipeTransform } from "@angular/core";

/** A run of capitals before a capitalised word, a word, a run of capitals, or a number. */
const WORD = /\p{Lu}+(?=\p{Lu}\p{Ll})|\p{Lu}?[\p{Ll}\p{Lo}]+|\p{Lu}+|\p{N}+/gu;
const SMALL_WORDS = ["and", "or"];

/** Turns a name such as "acme_health2" into display words: "Acme Health 2". */
@Pipe({ name: "humanize" })
export class HumanizePipe implements PipeTransform {
  transform(text: string): string {
    const plain = text.normalize("NFD").replace(/['’\u0300-\u036f]/g, "");
    return (plain.match(WORD) ?? [])
      .map((word) => word.toLowerCase())
      .map((word) => (SMALL_WORDS.includes(word) ? word : word.charAt(0).toUpperCase() + word.slice(1)))
      .join(" ");
  }
}
