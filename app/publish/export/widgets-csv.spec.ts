/*
 * Runs the widget export from the service call to the saved CSV text, with the HTTP answers played
 * by the testing controller. Creating an object URL is intercepted to catch the file, and the
 * link's click is silenced so that nothing is downloaded. Each test starts an export, answers the
 * requests still open, and then reads the rows or checks that there is no file.
 */
import { provideHttpClient } from "@angular/common/http";
import { HttpTestingController, provideHttpClientTesting } from "@angular/common/http/testing";
import { TestBed } from "@angular/core/testing";
import { WidgetOptions } from "@app/core/view/view-ui.records";
import { MessageService } from "@app/core/events/message.service";
import { Bookmark } from "@app/story/open/bookmark";
import papa from "papaparse";
import { firstValueFrom } from "rxjs";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { PublishService } from "../embed/publish.service";

describe("the export of widgets", () => {
  // Each model covers a case: quotes and a comma in a title with a date, a module with an
  // unreadable date, and an unavailable model that must still get a row.
  const models = [
    { id: "b1", title: 'The "heart", opened', author: "Ann", create_date_time: "2024-03-05T12:00:00" },
    { id: "production/femur", type: "module", module_name: "femur", title: "Femur", update_date_time: "never" },
    { id: "b2", title: "Gone", unavailable: true },
  ].map((fields): Bookmark => Object.assign(new Bookmark(), fields as Partial<Bookmark>));
  let files: Blob[];
  let http: HttpTestingController;

  beforeEach(() => {
    files = [];
    // push returns the new length, so the first file gets the address "blob:1".
    vi.spyOn(URL, "createObjectURL").mockImplementation((file) => `blob:${files.push(file as Blob)}`);
    vi.spyOn(HTMLAnchorElement.prototype, "click").mockImplementation(() => {});
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        { provide: MessageService, useValue: { show: vi.fn() } },
      ],
    });
    http = TestBed.inject(HttpTestingController);
  });
  afterEach(() => vi.restoreAllMocks());

  // Starts the export and answers the collection request, leaving the analytic id and the
  // reservation to the test.
  function start(isOffline: boolean, app?: { app_apikey: string }) {
    const collections = [{ group_id: 7, collection_id: 11, collection_name: "Term 1" }];
    const service = TestBed.inject(PublishService);
    // firstValueFrom subscribes at once, so the requests are already waiting when expectOne looks
    // for them.
    const done = firstValueFrom(
      service.exportBookmarks(models, 7, collections, "/viewer", new WidgetOptions(), undefined, "en", app, isOffline),
    );
    http.expectOne(({ url }) => url.includes("collection_id=11")).flush([{ collection_content: [{ id: "b1" }] }]);
    return done;
  }
  const readRows = async () => papa.parse<Record<string, string>>(await files[0].text(), { header: true }).data;

  it("gives each model its collection, URL, embed code, dates and download link", async () => {
    const done = start(true);
    http.expectOne("/ws/user/analytics").flush({ id: "ua-1" });
    const reservation = http.expectOne("/ws/download/reserve");
    // The unavailable model isn't reserved, and the module goes by its module name instead of its
    // id.
    expect(reservation.request.body.content).toEqual([
      { type: "bookmark", id: "b1" },
      { type: "module", id: "femur" },
    ]);
    // Only the second model gets a token, which shows that links are matched by id and not by
    // position.
    reservation.flush({ tokens: [{ type: "module", id: "femur", token: "t2" }] });
    await done;
    const rows = await readRows();
    // A time without a zone is read as local, so noon on March 5 stays "3/5/24" wherever the test
    // runs.
    expect(rows[0]).toMatchObject({ Title: models[0].title, Collection: "Term 1", "Created Date": "3/5/24" });
    expect(rows[0]["iFrame"]).toContain(
      `width="700" height="550" allowFullScreen="true" loading="lazy" src="${rows[0]["URL"]}"`,
    );
    expect(rows[1]).toMatchObject({ Collection: "", "Updated Date": "", "Thumbnail URL": "" });
    // The id stands last because English and an empty account id add nothing after it.
    expect(rows.every((row) => row["URL"].endsWith("&uaid=ua-1"))).toBe(true);
    // The first and third rows stay empty: one got no token, the other was never requested.
    expect(rows.map((row) => row["Offline Package URL"])).toEqual(["", `${location.origin}/download?t=t2`, ""]);
  });

  it("asks for no analytic id with a developer app, and survives a failed reservation", async () => {
    const done = start(true, { app_apikey: "key" });
    http.expectOne("/ws/download/reserve").flush("", { status: 500, statusText: "Error" });
    // The export could not finish here if it had also asked for an analytic id, as nobody answers
    // that request.
    await done;
    expect((await readRows())[0]).toMatchObject({ URL: expect.stringMatching(/&dk=key$/), "Offline Package URL": "" });
  });

  it("saves no file when the analytic id can't be had", async () => {
    const done = start(false);
    http.expectOne("/ws/user/analytics").flush("", { status: 500, statusText: "Error" });
    // Unlike a failed reservation, this error reaches the caller.
    await expect(done).rejects.toBeDefined();
    // Finds no request left open, so without offline packages no download was reserved.
    http.verify();
    expect(files).toEqual([]);
  });
});
