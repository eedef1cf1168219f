/*
 * Has `speak` read one text in three languages at once and checks the MP3 bytes.
 */
import assert from "node:assert/strict";
import { test } from "node:test";
import { speak } from "./speech.ts";

test("texts are read aloud as MP3, each in its own language", async () => {
  const text = "Il cuore è un muscolo cavo. 12";
  const [italian, english, unknown] = await Promise.all(["it-IT", "en-GB", "xx"].map((lang) => speak(text, lang)));
  for (const sound of [italian, english, unknown]) {
    assert.equal(sound[0], 0xff, "the first byte of a frame's sync word");
    // The mask keeps the upper three bits, which complete the eleven set bits that open an MP3
    // frame.
    assert.equal(sound[1] & 0xe0, 0xe0, "the rest of the sync word");
    assert.ok(sound.length > 2000, `${sound.length} bytes`);
  }
  assert.notEqual(italian.length, english.length);
  assert.equal(unknown.length, english.length, "English stands in for a language without a voice");
});
