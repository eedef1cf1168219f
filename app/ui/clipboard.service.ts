import { Injectable, inject } from "@angular/core";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { environment } from "@app/core/environment/environment";
import { Platform } from "@app/core/environment/environment.types";
import { type Observable, catchError, firstValueFrom, map, of, timer, switchMap } from "rxjs";
import { ApplicationEvent } from "@app/core/events/application-event";

/** What a copied text is; the phone app shares each kind in its own way. */
export type CopyType = "url" | "embed" | "text" | "image";

/** Copies texts, or hands them to the phone app around the page. */
@Injectable({ providedIn: "root" })
export class ClipboardService {
  private readonly applicationEvents = inject(ApplicationEventService);

  /** Yields whether it worked. */
  copyToClipboard(text: string, type: CopyType): Observable<boolean> {
    if (!this.isInsideApp()) return this.write(text);
    // The phone app's build can also be opened in a browser, where no shell takes the text.
    const hasShell = this.applicationEvents.hasSubscribers(ApplicationEvent.NativeShare);
    this.applicationEvents.fireEvent(ApplicationEvent.NativeShare, { type, value: text });
    if (!hasShell) this.write(text).subscribe();
    return of(true);
  }

  /**
   * Copies a text that is still on its way. Call it before the first `await` of a click's handler: Safari takes nothing
   * later. Resolves with whether it worked, and never before the text has come or failed.
   */
  async copyWhenReady(text: Promise<string>, type: CopyType): Promise<boolean> {
    try {
      if (this.isInsideApp()) return await firstValueFrom(this.copyToClipboard(await text, type));
      const blob = text.then((value) => new Blob([value], { type: "text/plain" }));
      // If the clipboard refuses first, a later failure of the text would be an unhandled rejection.
      blob.catch(() => undefined);
      await navigator.clipboard.write([new ClipboardItem({ "text/plain": blob })]);
      return true;
    } catch {
      await text.catch(() => undefined);
      return false;
    }
  }

  nativeShareLink(link: unknown): void {
    if (!this.isInsideApp()) return;
    const value = JSON.stringify(link);
    this.applicationEvents.fireEvent(ApplicationEvent.NativeShare, { type: "shareLinkModel", value });
  }

  copyInputFieldValue(field: HTMLInputElement | HTMLTextAreaElement): boolean {
    field.select();
    try {
      return document.execCommand("copy");
    } catch {
      return false;
    }
  }

  getClipboardAPISupport(): boolean {
    return !!this.getClipboardAPI();
  }

  getClipboardAPI(): Clipboard | undefined {
    return navigator.clipboard;
  }

  /** Whether a shell around the page does the sharing. */
  isInsideApp(): boolean {
    return environment.native || environment.platform === Platform.SDK;
  }

  private write(text: string): Observable<boolean> {
    const clipboard = this.getClipboardAPI();
    if (!clipboard) return of(false);
    // After the click that asked for it was handled.
    return timer(0).pipe(
      switchMap(() => clipboard.writeText(text)),
      map(() => true),
      catchError(() => of(false)),
    );
  }
}
