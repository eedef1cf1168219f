/*
 * Fails where the browser running the tests offers no WebGL 2 context.
 */
import { expect, it } from "vitest";

it("runs in a browser that draws with WebGL 2", () => {
  expect(document.createElement("canvas").getContext("webgl2")).not.toBeNull();
});
