import assert from "node:assert/strict";
import { test } from "node:test";
import { speak } from "./speech.ts";

test("a spoken sentence is an MPEG sound of some length", async () => {
  const sound = await speak("The heart is a hollow muscle.", "en");
  assert.equal(sound[0], 0xff, "the first byte of a frame's sync word");
  assert.equal(sound[1]! & 0xe0, 0xe0, "the rest of the sync word");
  assert.ok(sound.length > 2000, `${sound.length} bytes`);
});
