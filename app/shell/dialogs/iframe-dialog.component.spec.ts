import { DIALOG_DATA, DialogRef } from "@angular/cdk/dialog";
import { TestBed } from "@angular/core/testing";
import { describe, expect, it, vi } from "vitest";
import { IframeDialogComponent } from "./iframe-dialog.component";
import { VendorAnalyticsService } from "@app/core/analytics/vendor-analytics.service";

describe("IframeDialogComponent", () => {
  it("listens to its own frame alone", () => {
    const results: unknown[] = [];
    const events: unknown[] = [];
    TestBed.configureTestingModule({
      providers: [
        { provide: DIALOG_DATA, useValue: { theme: "light" } },
        { provide: DialogRef, useValue: { close: (result: unknown) => results.push(result) } },
      ],
    });
    vi.spyOn(TestBed.inject(VendorAnalyticsService), "track").mockImplementation((...event) => events.push(event));
    const fixture = TestBed.createComponent(IframeDialogComponent);
    // A frame has a contentWindow only while it is in the document, and the source check compares
    // against it.
    document.body.append(fixture.nativeElement);
    fixture.detectChanges();
    const frame = (fixture.nativeElement as HTMLElement).querySelector("iframe")!.contentWindow;
    const post = (data: unknown, source: Window | null = frame) =>
      window.dispatchEvent(new MessageEvent("message", { data, source }));

    const close = { action: "close", metadata: { a: 1 } };
    // The right message from the wrong window must be ignored.
    post(close, window);
    post({ action: "open" });
    post(null);
    expect(results).toEqual([]);
    post({ action: "track", label: "Sent", metadata: { step: 2, platform: "x" } });
    // The platform sent by the page, "x", gives way to the application's own value.
    expect(events).toEqual([["Sent", { step: 2, platform: "web" }]]);
    post(close);
    expect(results).toEqual([close]);
  });
});
