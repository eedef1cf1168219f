import { type AriaLivePoliteness, LiveAnnouncer } from "@angular/cdk/a11y";
import { Injectable } from "@angular/core";

/**
 * An announcement waits a moment before it is spoken, and the next one would take its place: a new chapter's name would
 * be lost to the camera's arrival. Here those of one moment are spoken together.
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
