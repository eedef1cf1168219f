import { TestBed } from "@angular/core/testing";
import { expect, it } from "vitest";
import { SavesUnderWay } from "./saves-under-way.service";

it("keeps a model busy while one of its dialogs saves, and names a save that may have been stored the same again", async () => {
  const saves = TestBed.inject(SavesUnderWay);
  const track = async (succeeded: boolean) => {
    const attempt = saves.getAttempt("heart");
    const saving = saves.track("heart", Promise.resolve({ succeeded }));
    expect([saves.has("heart"), saves.has("lung")]).toEqual([true, false]);
    await saving;
    expect(saves.has("heart")).toBe(false);
    return attempt;
  };
  const lost = await track(false);
  expect(saves.getAttempt("lung")).not.toBe(lost);
  expect(await track(true)).toBe(lost);
  expect(saves.getAttempt("heart")).not.toBe(lost);
});
