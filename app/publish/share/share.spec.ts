import { TestBed } from "@angular/core/testing";
import { FormControl } from "@angular/forms";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { ClipboardService } from "@app/ui/clipboard.service";
import { firstValueFrom } from "rxjs";
import { expect, it, vi } from "vitest";
import { APP_BASE_URL, PUBLIC_ORIGIN } from "../embed/base-urls";
import { emailListValidator } from "./email-list.validator";
import { ShareService } from "./share.service";

it("links to the viewer on this deployment, and from social networks to the public one", () => {
  TestBed.configureTestingModule({
    providers: [
      { provide: APP_BASE_URL, useValue: "https://test.example" },
      { provide: PUBLIC_ORIGIN, useValue: "https://public.example" },
    ],
  });
  const service = TestBed.inject(ShareService);
  const model = { id: "a/b.json", title: "Heart", quiz: true, thumbnail_url: "/small/x/small/y.jpg" };
  const link = service.generateShareLink(model, "de");
  expect(link).toMatchObject({
    type: "quiz",
    relativeUrl: "/view?id=a/b&lang=de&ref=share",
    fullUrl: "https://test.example/view?id=a/b&lang=de&ref=share",
    thumbUrl: "/large/x/small/y.jpg",
  });
  expect(link.social.map(({ type }) => type)).toEqual(["facebook", "linkedin", "twitter"]);
  expect(link.social[1].url).toMatch(
    /\/sharing\/share-offsite\/\?url=https%3A%2F%2Fpublic\.example%2Fview%3Fid%3Da%2Fb%26lang%3Dde%26ref%3Dlinkedin$/,
  );
  expect(service.createShareUrl({ id: "a&b#c" }, "share", "en")).toBe("/view?id=a%26b%23c&lang=en&ref=share");
});

it("copies a link itself where no shell of the phone app takes it", async () => {
  vi.spyOn(ClipboardService.prototype, "isInsideApp").mockReturnValue(true);
  const write = vi.spyOn(navigator.clipboard, "writeText").mockResolvedValue();
  const service = TestBed.inject(ClipboardService);
  await firstValueFrom(service.copyToClipboard("alone", "url"));
  await vi.waitFor(() => expect(write).toHaveBeenCalledWith("alone"));
  const taken = vi.fn();
  TestBed.inject(ApplicationEventService).getEvent(ApplicationEvent.NativeShare).subscribe(taken);
  await firstValueFrom(service.copyToClipboard("shared", "url"));
  expect(taken).toHaveBeenCalledWith({ type: "url", value: "shared" });
  await new Promise((resolve) => setTimeout(resolve));
  expect(write).toHaveBeenCalledOnce();
  vi.restoreAllMocks();
});

it.each([
  [" a@x.org ,\n\nb@x.org,", 2, null],
  ["a@x.org,b@x.org,c@x.org", 2, { maxEmailsExceeded: true, currentEmailCount: 3 }],
  ["no,a@x.org,nor", 2, { maxEmailsExceeded: true, currentEmailCount: 3, invalidEmails: ["no", "nor"] }],
  ["a@x.org,b@x.org,c@x.org", undefined, null],
])("validates the addresses %j against a maximum of %s", (text, max, errors) => {
  expect(new FormControl(text, null, emailListValidator(max)).errors).toEqual(errors);
});
