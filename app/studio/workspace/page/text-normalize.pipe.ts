import { Pipe, type PipeTransform } from "@angular/core";
import { TextUtils } from "@app/core/util/text-utils";

/** Turns the character references of a stored title into characters. */
@Pipe({ name: "textNormalize" })
export class TextNormalizePipe implements PipeTransform {
  transform(value: string | null | undefined): string {
    return TextUtils.normalize(value ?? "");
  }
}
