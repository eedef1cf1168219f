import { describe, expect, it } from "vitest";
import { AppUrlSerializer } from "./app-url-serializer";

describe("AppUrlSerializer", () => {
  const serializer = new AppUrlSerializer();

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

  it("leaves slashes readable, and reads them back", () => {
    const url = "/login?returnUrl=/view%3Fid%3Dproduction/heart";
    expect(serializer.serialize(serializer.parse(url))).toBe(url);
    expect(serializer.parse(url).queryParams["returnUrl"]).toBe("/view?id=production/heart");
  });
});
