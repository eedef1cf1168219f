import { type AriaLivePoliteness, LiveAnnouncer } from "@angular/cdk/a11y";
import { Injectable } from "@angular/core";

/**
 * Joins screen-reader announcements that follow each other within 100 ms. The base class speaks only the last of them,
 * so a new chapter's name would be lost to the announcement of the camera's arrival.
 */
@Injectable()
export class JoiningAnnouncer extends LiveAnnouncer {
  private readonly waiting = new Set<string>();

  override async announce(message: string, politeness?: AriaLivePoliteness | number, duration?: number): Promise<void> {
    this.waiting.add(message);
    const text = [...this.waiting].join(". ");
    await (typeof politeness === "number"
      ? super.announce(text, politeness)
      : super.announce(text, politeness, duration));
    this.waiting.clear();
  }
}
