import { formatDate } from "@angular/common";

const formats = {
  long: { dateStyle: "long" },
  short: { year: "numeric", month: "2-digit", day: "2-digit" },
} satisfies Record<string, Intl.DateTimeFormatOptions>;

/** A date of the web service in the page's language; empty when it is missing or unreadable. */
export function formatDay(date: string | null | undefined, format: keyof typeof formats): string {
  try {
    // Unlike `new Date`, `formatDate` reads a date without a time as a day of the user's time zone.
    const day = date && new Date(formatDate(date, "yyyy-MM-dd'T00:00'", "en"));
    return day ? day.toLocaleDateString(document.documentElement.lang || "en", formats[format]) : "";
  } catch {
    return "";
  }
}
