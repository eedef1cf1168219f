import assert from "node:assert/strict";
import { test } from "node:test";
import { systems } from "./content/anatomy/body.ts";
import { partsOf } from "./content/anatomy/parts.ts";
import { describe } from "./descriptions.ts";

test("every structure of the samples has a description", () => {
  const missing = systems()
    .flatMap(partsOf)
    .filter(({ name }) => !describe(name));
  assert.deepEqual(
    missing.map(({ name }) => name),
    [],
  );
});

test("a name that holds another one gets its own description", () => {
  for (const [name, latin] of [
    ["Left coracobrachialis", "musculus coracobrachialis"],
    ["Right extensor digitorum brevis", "musculus extensor digitorum brevis"],
    ["Left biceps femoris", "musculus biceps femoris"],
    ["Left trapezium", "os trapezium"],
  ]) {
    assert.equal(describe(name)?.latin_term, latin);
  }
});
