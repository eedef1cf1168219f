import { formatDate } from "@angular/common";

/** A date of the web service in English, whatever the user's locale; empty when it is missing or unreadable. */
export function formatDay(date: string | null | undefined, pattern: string): string {
  try {
    return date ? formatDate(date, pattern, "en") : "";
  } catch {
    return "";
  }
}
