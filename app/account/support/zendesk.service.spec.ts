/*
 * Tests the help desk service against a fake widget on the window. Until load() is called, `zE`
 * merely queues commands; load() swaps in a widget that runs callbacks, replays the queue and
 * records the rest in `ready` for the assertions. The article search is tested separately, through
 * Angular's HTTP testing controller.
 */
import { provideHttpClient } from "@angular/common/http";
import { HttpTestingController, provideHttpClientTesting } from "@angular/common/http/testing";
import { TestBed } from "@angular/core/testing";
import { afterEach, beforeEach, describe, expect, it } from "vitest";
import { ZENDESK_CONFIG, ZendeskService } from "./zendesk.service";

type Command = [string | (() => void), ...unknown[]];

describe("ZendeskService", () => {
  const page = window as unknown as Record<string, unknown>;
  let queue: Command[];
  let ready: unknown[][];

  beforeEach(() => {
    queue = [];
    ready = [];
    // Any truthy value makes the service's constructor skip loading the vendor script, so this has
    // to be set before the service is injected.
    page["zEmbed"] = true;
    page["zE"] = (...command: Command) => void queue.push(command);
    TestBed.configureTestingModule({
      providers: [
        provideHttpClient(),
        provideHttpClientTesting(),
        {
          provide: ZENDESK_CONFIG,
          useValue: { accountUrl: "help.example.org", scriptUrl: "", beforePageLoad: () => ready.push(["loaded"]) },
        },
      ],
    });
  });
  // The window outlives a test, so these globals would leak into the next one.
  afterEach(() => {
    delete page["zEmbed"];
    delete page["zE"];
  });

  /** Stands in for the loaded vendor script, which runs the queued callbacks and accepts commands. */
  function load() {
    const tell =
      (name: string) =>
      (...options: unknown[]) =>
        ready.push([name, ...options]);
    const widget = (...command: Command) => {
      if (typeof command[0] === "function") command[0]();
      else ready.push(command);
    };
    // Replaced before the replay, because queued tasks look up `zE` when they run and would
    // otherwise find the queueing function, which has no identify or hide.
    page["zE"] = Object.assign(widget, { hide: tell("hide"), activate: tell("activate"), identify: tell("identify") });
    for (const command of queue) widget(...command);
  }

  // "loaded" comes first because the constructor queues beforePageLoad ahead of any caller.
  it("runs calls made before the widget has loaded, in order", () => {
    const service = TestBed.inject(ZendeskService);
    service.identify({ email: "ann@example.org", first_name: "Ann", last_name: "Lee" });
    service.showWidget("contact");
    expect(ready).toEqual([]);
    load();
    expect(ready).toEqual([
      ["loaded"],
      ["identify", { name: "Ann Lee", email: "ann@example.org" }],
      ["hide"],
      ["webWidget", "updateSettings", { webWidget: { helpCenter: { suppress: true } } }],
      ["activate", { hideOnClose: true }],
    ]);
  });

  // In the second case the missing last name leaves "Ann ", which is trimmed to "Ann".
  it.each([
    [undefined, { suppress: true, tags: [], fields: [{ id: "name", prefill: { "*": "" } }] }],
    [
      { email: "a@b.org", first_name: "Ann", premium_account: false, developer_account: true },
      {
        suppress: false,
        tags: ["free_account", "developer_account"],
        fields: [{ id: "name", prefill: { "*": "Ann" } }],
      },
    ],
  ])("fits the contact form to %j", (profile, contactForm) => {
    TestBed.inject(ZendeskService).updateFromProfile(profile);
    load();
    // Index 2 of the last command is the settings object, after "webWidget" and "updateSettings".
    expect(ready.at(-1)?.[2]).toMatchObject({ webWidget: { contactForm } });
  });

  // Sections 7 and 3 take places 0 and 1. Section 9 was not requested, so indexOf gives -1 and its
  // article sorts first.
  it("lists articles section by section", async () => {
    const articles = TestBed.inject(ZendeskService).searchArticles(["7-labels", "3-paint"]);
    const url = "/zendesk/api/v2/help_center/articles/search?section=7-labels,3-paint&per_page=100";
    const article = (section_id: number, position: number) => ({
      title: `${section_id}.${position}`,
      section_id,
      position,
    });
    // The request is already pending here; the promise is awaited after the flush, as it cannot
    // settle earlier.
    TestBed.inject(HttpTestingController)
      .expectOne(url)
      .flush({ results: [article(3, 1), article(7, 2), article(7, 1), article(9, 5)] });
    expect((await articles).map(({ title }) => title)).toEqual(["9.5", "7.1", "7.2", "3.1"]);
  });
});
