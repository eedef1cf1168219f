/*
 * Fills a dialog with a framed page and listens for messages on the whole window. A message counts
 * only when it comes from that frame: "close" ends the dialog with the message as its result, and
 * "track" is passed on to analytics. The button over the frame closes without a result, so the
 * dialog can be left even if the page never answers.
 */
import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { Component, type ElementRef, inject, viewChild } from "@angular/core";
import { DomSanitizer, type SafeResourceUrl } from "@angular/platform-browser";
import { ProductService } from "@app/auth/product.service";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import type { Theme } from "@app/ui/forms/control-size";
import { IconComponent } from "@app/ui/icon.component";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";

export interface IframeDialogData {
  /** Comes from the application's own configuration only: the frame trusts it. */
  url?: string;
  theme: Theme;
  /** Shows while the page loads. */
  backgroundColor?: string;
}

/** What the framed page may post. */
export interface IframeMessage {
  /**
   * This type is a declaration only; posted data is not checked against it, so the handler tests
   * action and label before using them.
   */
  action: "close" | "track";
  label?: string;
  metadata?: Record<string, unknown>;
}

/** Shows an outside page in a frame that fills the dialog; the page closes it and reports events by messages. */
@Component({
  selector: "app-iframe-dialog",
  imports: [ButtonComponent, IconComponent],
  template: `
    <div class="relative h-full w-full" [style.background-color]="data.backgroundColor ?? '#ffffff'">
      <iframe
        #frame
        class="h-full w-full border-0"
        title="Page"
        i18n-title
        cdkFocusInitial
        tabindex="0"
        [src]="source"
      ></iframe>
      <button
        type="button"
        app-button
        buttonType="tertiary"
        buttonSize="md"
        square
        class="absolute end-4 top-4"
        aria-label="Close"
        i18n-aria-label
        [buttonTheme]="data.theme"
        (click)="dialogRef.close()"
      >
        <app-icon icon="times" />
      </button>
    </div>
  `,
  host: { class: "block h-full w-full", "(window:message)": "handleMessage($event)" },
})
export class IframeDialogComponent {
  /**
   * Must stay above source, whose initializer reads it; fields are set in the order they are
   * written.
   */
  protected readonly data = inject<IframeDialogData>(DIALOG_DATA);
  protected readonly dialogRef = inject<DialogRef<IframeMessage>>(DialogRef);
  private readonly productService = inject(ProductService);
  private readonly vendorAnalyticsService = inject(VendorAnalyticsService);
  private readonly frame = viewChild.required<ElementRef<HTMLIFrameElement>>("frame");

  /**
   * Angular refuses a plain string as a frame's address, so the check is switched off for this
   * value. A missing or empty url gives a blank page.
   */
  protected readonly source: SafeResourceUrl = inject(DomSanitizer).bypassSecurityTrustResourceUrl(
    this.data.url || "about:blank",
  );

  protected handleMessage({ source, data }: MessageEvent<IframeMessage | null>): void {
    // The listener hears messages from every window and frame that posts to this one. The frame is
    // read here rather than at construction, since a required view query throws before the view
    // exists.
    if (source !== this.frame().nativeElement.contentWindow) {
      return;
    }
    if (data?.action === "close") {
      // The opener receives the whole message, metadata included.
      this.dialogRef.close(data);
    } else if (data?.action === "track" && data.label) {
      // The platform is written last so that metadata from the page can't replace it.
      this.vendorAnalyticsService.track(data.label, { ...data.metadata, platform: this.productService.productType });
    }
  }
}
