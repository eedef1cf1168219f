/*
 * Checks the text of widget addresses and embed codes, and how options are read back from named
 * values. Most tests call the synchronous builders of PublishService, so no request has to be
 * answered. The viewer's base URL is replaced by a fixed one, and the expected addresses follow
 * the local form, in which the page path doesn't appear. The last test needs no service and calls
 * the option helpers directly.
 */
import { provideHttpClient } from "@angular/common/http";
import { TestBed } from "@angular/core/testing";
import { WidgetOptions } from "@app/core/view/view-ui.records";
import { beforeEach, describe, expect, it } from "vitest";
import { VIEWER_BASE_URL } from "./base-urls";
import { UIQuizMode, ViewerSizeType } from "@app/core/view/publish.records";
import { PublishService } from "./publish.service";
import { extendWidgetOptions, getConfigName } from "@app/core/view/widget-options";

describe("a widget's address", () => {
  // The quotes in the title matter only to the image embed, where they must come out as entities.
  const model = { id: "abc", type: "bookmark", title: 'The "heart"', module_name: "" };
  const service = () => TestBed.inject(PublishService);
  beforeEach(() => {
    TestBed.configureTestingModule({
      providers: [provideHttpClient(), { provide: VIEWER_BASE_URL, useValue: "https://x.test/view" }],
    });
  });

  it("names the model, then every switch, and nothing that is as usual", () => {
    const url = service().getWidgetURL(model, "/viewer");
    expect(url).toMatch(/^https:\/\/x\.test\/view\/\?id=abc&ui-anatomy-descriptions=true&.*&ui-whiteboard=true&/);
    expect(url).toMatch(/&initial\.none=true&disable-scroll=false$/);
    // Splitting at "&" gives the model's id, 20 interface switches, "initial.none" and
    // "disable-scroll": 1 + 20 + 2 = 23. A new switch raises this number.
    expect(url.split("&")).toHaveLength(23);
    expect(service().getWidgetURL({ ...model, type: "module", module_name: "a/b" }, "/viewer")).toContain("/?m=a/b&");
    // The "s" parameter comes from the id's prefix, though the address itself carries only the
    // module name.
    const female = { ...model, id: "production/femaleAdult/heart", type: "module", module_name: "heart" };
    expect(service().getWidgetURL(female, "/viewer")).toContain("/?m=heart&s=female&");
  });

  it("writes what was chosen, in a fixed order", () => {
    // Several values here compete or sit on an edge: button and play are both on and button wins,
    // alert hides overlay, a rotation of 0 is still written, and the fifth color number is
    // dropped.
    const options = Object.assign(new WidgetOptions(), {
      uiQuiz: { mode: UIQuizMode.Locked, number: 3 },
      initial: { button: true, handHint: false, play: true, summary: false },
      disableScroll: { alert: true, overlay: true },
      autoLoad: false,
      loadRotate: 0,
      background: { colors: [0.12345, 0.5, 1, 0.25, 0.9] },
    });
    // The eye tests the rounding: 1234.56 rounds to 1235 and gives 1.235, while -62.5 rounds
    // upward to -62 and gives -0.062.
    const camera = { eye: { x: 1.23456, y: 0, z: -0.0625 }, look: { x: 0, y: 0, z: 0 }, up: { x: 0, y: 1, z: 0 } };
    const publisher = { language: "de", app: { app_apikey: "key" }, productAccountId: "pa1" };
    const url = service().getWidgetURL(model, "/viewer", options, camera, "u1", publisher);
    // The switches before the quiz are cut off, as the first test covers them.
    expect(url.slice(url.indexOf("&ui-quiz"))).toBe(
      "&ui-quiz-locked=true&ui-quiz-start=3&ui-quiz-end=3&auto-load=false&initial.button=true" +
        "&disable-scroll.alert=true&load-rotate=0&background.colors=0.123,0.5,1,0.25" +
        "&camera=1.235,0,-0.062,0,0,0,0,1,0&dk=key&lang=de&paid=pa1",
    );
  });

  it("lets no id, language or title break out of the query or of an attribute", () => {
    // Unescaped, "&" would add a second "ui-info", "#" would end the query, and the quote with ">"
    // would close the attribute and its tag.
    const hostile = 'a&ui-info=false#"><script>';
    const url = new URL(
      service().getWidgetURL({ ...model, id: hostile }, "/viewer", null, null, null, { language: hostile }),
    );
    // getAll would reveal a repeated key, so a single "true" shows that the switch alone set
    // "ui-info".
    expect(["id", "lang", "ui-info"].map((key) => url.searchParams.getAll(key))).toEqual([
      [hostile],
      [hostile],
      ["true"],
    ]);
    const code = service().getWidgetEmbed(hostile) + service().getImageEmbed(hostile, hostile, hostile);
    const { body } = new DOMParser().parseFromString(code, "text/html");
    // A script element in this list would mean that some text had left its attribute.
    expect([...body.querySelectorAll("*")].map(({ localName }) => localName)).toEqual(["iframe", "a", "img"]);
    expect(body.querySelector("iframe")?.getAttribute("src")).toBe(hostile);
    expect(body.querySelector("iframe")?.allow).toBe("clipboard-write");
  });

  it("stands in an embed code of the wanted size", () => {
    const embed = service().getWidgetEmbed("u", { width: 4, height: 3, type: ViewerSizeType.Responsive });
    expect(embed).toContain('style="aspect-ratio: 4 / 3; width: 100%" allowFullScreen="true"');
    expect(service().getWidgetEmbed("u")).toContain('frameBorder="0" width="700" height="550"');
    expect(service().getImageEmbed(model.title, "u", "i")).toContain('alt="Kestrovane Xandu: The &quot;heart&quot;"');
    expect(["widgets/lab/", "widgets//", "widgets/lab"].map((path) => service().isCustomWidget(path))).toEqual([
      true,
      false,
      false,
    ]);
  });
});

// "info" beats "ui-info", so uiInfo ends up true. The text "no" is no boolean and leaves uiNav at
// its default, and a dotted name reaches into a nested option.
it("reads options by their names in any form, the short one winning", () => {
  const source = {
    "ui-info": false,
    "initial.button": true,
    "auto-load": false,
    uiNav: "no",
    loadRotate: 5,
    info: true,
  };
  const options = extendWidgetOptions(new WidgetOptions(), source);
  expect(options).toMatchObject({
    uiInfo: true,
    initial: { button: true },
    autoLoad: false,
    uiNav: true,
    loadRotate: 5,
  });
  expect(["uiAnatomyLabels", "loadRotate"].map(getConfigName)).toEqual(["anatomyLabels", "loadRotate"]);
});
