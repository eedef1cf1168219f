/*
 * Tests how AppUrlSerializer reads malformed addresses and writes them back. Reading needs only
 * the text passed in, while writing also depends on the page's own URL and the kind of
 * application, which one test changes.
 */
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { afterEach, describe, expect, it } from "vitest";
import { AppUrlSerializer } from "./app-url-serializer";

describe("AppUrlSerializer", () => {
  const serializer = new AppUrlSerializer();
  const { application } = environment;
  const { href } = location;
  // The environment and the browser's URL are shared, so without this the language test would leak
  // into later ones.
  afterEach(() => {
    environment.application = application;
    history.replaceState(null, "", href);
  });

  // A stray parameter is added while the value that swallowed it stays whole: id remains
  // "a?uaid=5" next to uaid "5". The last row shows that "muaid" doesn't count as "uaid".
  it.each([
    ["/view?id=a?uaid=5", { id: "a?uaid=5", uaid: "5" }],
    ["/view?id=a?dk=k1&x=1", { id: "a?dk=k1", dk: "k1", x: "1" }],
    ["/view#x?uaid=5", { uaid: "5" }],
    ["/view?q=1&amp;uaid=5", { q: "1", uaid: "5" }],
    ["/view?uaid", { uaid: "" }],
    ["/view#x?uaid=a+b%20c", { uaid: "a b c" }],
    ["/view?muaid=5", { muaid: "5" }],
  ])("reads the parameters of %s", (url, params) => {
    expect(serializer.parse(url).queryParams).toEqual(params);
  });

  it.each([
    [Application.Viewer, "/results?type=Category&lang=es"],
    [Application.Studio, "/results?type=Category"],
  ])("keeps the language that the page's URL names where the URL decides it: %s", (application, url) => {
    environment.application = application;
    history.replaceState(null, "", "?lang=es");
    expect(serializer.serialize(serializer.parse("/results?type=Category"))).toBe(url);
    // A language in the address itself wins over the page's: fr stays although the page says es.
    expect(serializer.serialize(serializer.parse("/view?lang=fr"))).toBe("/view?lang=fr");
  });

  it("leaves slashes readable, and reads them back", () => {
    // Only the slashes are written plainly; "?" and "=" inside the value stay %3F and %3D, or they
    // would split the outer query.
    const url = "/login?returnUrl=/view%3Fid%3Dproduction/heart";
    expect(serializer.serialize(serializer.parse(url))).toBe(url);
    expect(serializer.parse(url).queryParams["returnUrl"]).toBe("/view?id=production/heart");
  });
});
