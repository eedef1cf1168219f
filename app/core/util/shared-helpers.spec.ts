/*
 * Checks the pure helpers for texts, ids, links, CSV, records and numbers, together with
 * backgrounds, library items and the group sign-in from neighbouring folders. Many tables hold
 * finished results: their helper calls run while the tests are collected, so one that throws there
 * stops the whole file instead of failing a single case. The tests share no changing state and can
 * run in any order. They need a DOM, because the text helpers parse markup and the URL checks
 * compare with the page's own location.
 */
import { firstValueFrom } from "rxjs";
import { describe, expect, it } from "vitest";
import { moveArrayItem, replaceChangedItem, toIndexMap } from "./arrays";
import {
  type BackgroundGradient,
  allBackgroundPresets,
  backgroundPresets,
  defaultBackground,
  getBackgroundCss,
  isBackgroundLight,
  isBackgroundTransparent,
  normalizeBackground,
  transparentBackground,
} from "../color/background-gradient";
import { normalizeContentItem } from "../records/content-item";
import { exportCsv } from "./csv";
import { buildHashUrl, getArLinks, toSafeUrl } from "./links";
import { getModelIdFromParams, getModelKind } from "./model-id";
import { NumberService } from "./number.service";
import { OrganizationLoginRequest, getGroupSettings } from "../http/product-request";
import { mergeObjects, splitObject } from "./records";
import { isServiceUrl } from "./service-url";
import { TextUtils } from "./text-utils";

describe("TextUtils", () => {
  // "&#38;amp;" ends as "&amp;" because decoding makes one pass and doesn't read its own output
  // again. In "abcdefgh ij" with limit 5, no space lies in the first five characters, so the cut
  // is hard; the rest "fgh ij" is then cut at its space, which is dropped. The emoji takes two
  // UTF-16 units: with limit 1 it has to be split, since stepping back before it would give empty
  // pieces without end.
  it.each([
    [TextUtils.normalize("Valves &amp; Se&#241;al &#38;amp;"), "Valves & Señal &amp;"],
    [TextUtils.normalize(null), ""],
    [TextUtils.prettyPrint(" studioLight "), "Studio Light"],
    [TextUtils.prettyPrint(undefined), ""],
    [TextUtils.toTitleCase("dARK left-ventricle"), "Dark Left-ventricle"],
    [TextUtils.parseEmails("a@x.org, ,\r\nb@x.org\n"), ["a@x.org", "b@x.org"]],
    [TextUtils.splitTextByCharacterCount("aaa bbb ccc", 5), ["aaa", "bbb", "ccc"]],
    [TextUtils.splitTextByCharacterCount("abcdefgh ij", 5), ["abcde", "fgh", "ij"]],
    [TextUtils.splitTextByCharacterCount("😀", 1).length, 2],
    [TextUtils.getPlainTextFromHTML(null, "<p>One</p><p>two</p>"), "Onetwo"],
    [TextUtils.getPlainTextFromHTML(null, "<p>One</p><p>two</p>", true), "One two"],
  ])("gives %j", (result, expected) => expect(result).toEqual(expected));

  // A domain needs no dot, but each dot must be followed by a label, which rules out
  // "example..org".
  it.each([
    ["ann@example", true],
    ["ann.o'neil+x@mail.example.org", true],
    ["ann@", false],
    ["ann@example..org", false],
    ["ann lee@example.org", false],
  ])("validates %s as %s", (address, isValid) => expect(TextUtils.validateEmail(address)).toBe(isValid));
});

describe("model ids", () => {
  // 12345 leaves 7, then 199 leaves 13 ("D"), then 3, read backwards as "3D7". A `b` that is no
  // number gives an empty id and still wins over `m`. 309 nines parse to Infinity, which is turned
  // away before the division loop. Only the exact text "female" picks the female path.
  it.each([
    [{ b: "12345" }, "3D7", "bookmark"],
    [{ b: "abc", m: "heart" }, "", "bookmark"],
    [{ b: "9".repeat(309) }, "", "bookmark"],
    [{ m: "heart", s: "female" }, "production/femaleAdult/heart", "module"],
    [{ m: "heart", s: "Female" }, "production/maleAdult/heart", "module"],
    [{ m: "a/b.json" }, "a/b", "module"],
    [{ id: "abc.json", be: "x" }, "abc", "bookmark"],
    [{}, "", "bookmark"],
  ])("reads %j", (params, id, kind) => {
    expect([getModelIdFromParams(params), getModelKind(params)]).toEqual([id, kind]);
  });

  it("normalizes items of the library", () => {
    const id = "Condition.content.production.maleAdult.heart.json";
    const item = normalizeContentItem({ id, type: "module", tags: ["mode-content", "mode-quiz", "tour"] });
    expect(item).toMatchObject({
      id: "production/maleAdult/heart",
      viewMode: "mode-quiz",
      tour: true,
      animated: false,
    });
    // Unlike the module's id above, a bookmark's id is expected to keep its ".json".
    expect(normalizeContentItem({ id: "a.json", type: "bookmark", tags: [] }).id).toBe("a.json");
    // Converting this object to text throws, because its `toString` can't be called, so the test
    // fails if a field is passed through `String` unchecked.
    const noText = { toString: 1 } as never;
    const crafted = { id: "a", title: noText, description: noText, thumbnail_url: noText, tags: [noText, "quiz"] };
    expect(normalizeContentItem(crafted)).toMatchObject({ title: "", description: "", thumbnail_url: "", quiz: true });
    // The caller's own tag list is expected to change: the entry that is no text is gone from the
    // input, not just from the result.
    expect(crafted.tags).toEqual(["quiz"]);
  });
});

describe("links and exports", () => {
  it("keeps reserved characters inside their parameter", () => {
    // Values are dropped by truthiness, so the number 0 vanishes like the empty text.
    const url = buildHashUrl("/heart.usdz", { checkoutTitle: "Heart & Lungs", empty: "", zero: 0, callToAction: "Go" });
    expect(url).toBe("/heart.usdz#checkoutTitle=Heart%20%26%20Lungs&callToAction=Go");
  });

  it("takes AR models from web addresses alone", () => {
    const block = { type: "cta", action: "ar-link" };
    // The second address ends in ".usdz" and so passes the suffix test; only the scheme check
    // drops it. The third fails on its suffix.
    const urls = ["/a.usdz", "javascript:alert(1)//.usdz", "/b.png"];
    expect(getArLinks(urls.map((url) => ({ ...block, url })))).toEqual(["/a.usdz"]);
  });

  // Ignored characters are removed before the scheme is read, so a tab or space inside
  // "javascript:" doesn't hide it. In an accepted URL the outer spaces go and the inner one
  // becomes "%20".
  it.each([
    [" https://example.org/heart valves.pdf ", "https://example.org/heart%20valves.pdf"],
    ["\u0001 java\tscript:alert(1)", ""],
    ["java script:alert(1)", ""],
  ])("makes the URL %j safe without changing its target", (url, safe) => {
    expect(toSafeUrl(url)).toBe(safe);
  });

  it("writes quoted CSV in column order", async () => {
    const csv = exportCsv(
      [{ title: 'The "big" heart', views: 3 }],
      [
        { label: "Views", field: "views" },
        { label: "Title", field: "title" },
      ],
    );
    // The export is lazy: nothing is written until `firstValueFrom` subscribes. Numbers are quoted
    // too, and a quote inside a field is doubled.
    expect((await firstValueFrom(csv)).split(/\r?\n/)).toEqual(['"Views","Title"', '"3","The ""big"" heart"']);
  });
});

describe("URLs that would call the web service", () => {
  const { hostname, origin } = location;
  // "search/b" is resolved against the document's base. "%77" decodes to "w", which gives "/ws/a".
  // "%ff" is no valid UTF-8, so `decodeURIComponent` would throw where decoding byte by byte goes
  // on. "..%2F" and "..%5C" survive URL parsing as part of a name and show their ".." only once
  // decoded. An address that can't be parsed counts as no service URL.
  it.each([
    ["/ws/user/sign/out", true],
    ["search/b", true],
    ["/zendesk/x", true],
    ["/tr/es/a.json", true],
    [`${origin}/x/../ws/a`, true],
    [`http://${hostname}:8080/ws/user/sign/out`, true],
    [`https://${hostname}/ws/user/sign/out`, true],
    [`//${hostname}/ws/user/sign/out`, true],
    ["/%77s/a", true],
    ["/%ff/..%2Fws/a", true],
    ["/umedia/..%2Fws/user/sign/out", true],
    ["/.%2Fws/user/sign/out", true],
    ["/umedia/..%5Cws/user/sign/out", true],
    ["/umedia/a.jpg", false],
    [`https://${hostname}:8080/umedia/a b.jpg`, false],
    ["/umedia/100%.jpg", false],
    ["/wsx/a", false],
    ["https://other.example/ws/a", false],
    ["data:image/png;base64,AA", false],
    ["http://[/ws/a", false],
  ])("%s: %s", (url, isService) => expect(isServiceUrl(url)).toBe(isService));
});

describe("lists and records", () => {
  // Position 2 counts after "a" is taken out, so it means the end of ["b", "c"]. In the second row
  // the first entry became "b", so the older "b" gives way to the replacement.
  it.each([
    [moveArrayItem(["a", "b", "c"], 0, 2), ["b", "c", "a"]],
    [replaceChangedItem(["a", "b", "c"], ["b", "b", "c"], ""), ["b", "", "c"]],
    [toIndexMap(["a", "b", "a"]), { a: 2, b: 1 }],
    [mergeObjects([{ a: 1, b: 1 }, { a: 2 }]), { a: 2, b: 1 }],
    [splitObject({ role: { value: "x", seen: 1 } }, true), [{ role: { value: "x" } }]],
  ])("gives %j", (result, expected) => expect(result).toEqual(expected));

  it("rounds halves up and leaves texts", () => {
    const numberService = new NumberService();
    // 1.005 * 100 is slightly below 100.5 in floating point, so it rounds down to 1.
    expect([numberService.roundNumber(1.005, 2), numberService.roundNumber(-2.5, 0)]).toEqual([1, -2]);
    expect(numberService.roundModel({ x: 1.26, name: "a" }, 1)).toEqual({ x: 1.3, name: "a" });
  });

  it("writes the group sign-in from a record or its copy", () => {
    const request = new OrganizationLoginRequest("web", "key", 1, "token");
    const body = OrganizationLoginRequest.toJSON(request);
    const keys = ["version", "app_producttype", "app_productkey", "group_quen_mode", "group_quen_osptok"];
    expect(Object.keys(body)).toEqual(keys);
    // A spread copy keeps the fields but loses the class, so `toJSON` may rely on own fields
    // alone.
    expect(OrganizationLoginRequest.toJSON({ ...request })).toEqual(body);
    expect(getGroupSettings({ code: "c" })).toMatchObject({ groupCodeMode: 1, groupInviteMode: 0, groupInviteKey: "" });
  });
});

describe("backgrounds", () => {
  // The first colour has alpha 0 and the last alpha 1: a single opaque end is enough to count as
  // not transparent.
  const opposite: BackgroundGradient = { ...transparentBackground, colors: [0, 0, 0, 0, 0, 0, 0, 1] };

  it("brings saved backgrounds into full form", () => {
    // The scale is expected to be judged for each colour: the first has no part above 1, so 0.5
    // becomes 128 (127.5 rounded) while its alpha stays 0.5. The second holds a 2 and is kept as
    // it is.
    expect(normalizeBackground({ colors: [0.5, 0.5, 1, 0.5, 1, 2, 1, 1] })).toEqual({
      colors: [128, 128, 255, 0.5, 1, 2, 1, 1],
      gradientType: "radial",
      colorStops: [0, 100],
    });
    expect(normalizeBackground({})).toBeUndefined();
  });

  // The text is compared exactly, uneven spaces included. A single colour fills both stops.
  it.each([
    [defaultBackground, "radial-gradient(circle, rgba(245,245, 245, 1) 0%, rgba(245,245, 245, 1) 100%)"],
    [
      { colors: [10, 20, 30, 1], gradientType: "linear", colorStops: [0, 100] } as BackgroundGradient,
      "linear-gradient(180deg, rgba(10,20, 30, 1) 0%, rgba(10,20, 30, 1) 100%)",
    ],
  ])("writes CSS", (background, css) => expect(getBackgroundCss(background)).toBe(css));

  it("tells transparent and light ones", () => {
    expect([transparentBackground, opposite, undefined].map(isBackgroundTransparent)).toEqual([true, false, false]);
    expect([defaultBackground, backgroundPresets[1], null].map(isBackgroundLight)).toEqual([true, false, false]);
    // Adding or removing a preset means changing these counts.
    expect([backgroundPresets.length, allBackgroundPresets.length]).toEqual([33, 35]);
  });
});
