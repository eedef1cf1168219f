/*
 * Plays a quiz in the browser from start to end and begins it again. First the model is changed in
 * another chapter, so that the quiz can be seen to start from an untouched heart with no undo or
 * redo left over. The loop then answers whatever kind of question appears until "Take Again"
 * shows, and the kinds it met are checked afterwards.
 */
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import { assertAccessible } from "./accessibility.ts";
import { HEART_ID, button, chapterReady, until } from "./pages.ts";
import { type TestSite, startSite } from "./platform.ts";

let site: TestSite;
before(async () => {
  site = await startSite();
});
after(() => site.close());

test("a learner takes the quiz of an untouched heart, keeps the focus in it, and starts again with nothing to redo", async () => {
  const page = await site.open(`/view?id=${HEART_ID}`, { width: 1100, height: 700, reducedMotion: true });
  await chapterReady(page);
  // All questions are in the last chapter.
  const chapters = page.locator("app-chapter-list-item button.entry");
  await chapters.last().click();
  await chapterReady(page);
  await page.locator("#container canvas").click({ position: { x: 288, y: 300 } });
  await page.keyboard.press("Delete");
  const undo = page.getByTestId("undo-btn");
  await undo.waitFor();
  await chapters.first().click();
  await undo.waitFor({ state: "detached" });
  await chapterReady(page);
  await page.getByRole("button", { name: /Quiz/ }).first().click();
  const quiz = page.locator("app-view-quiz");
  // The button that leads on is either a direct child of the quiz or the submit button of a form
  // in it.
  const next = quiz.locator(":scope > button, form > button[type=submit]");
  await next.waitFor();
  await chapterReady(page);
  assert.equal(await undo.count(), 0, "The quiz shows what the learner has left of the chapter.");
  const kinds = new Set<string>();
  // The limit keeps a quiz that doesn't advance from looping forever.
  for (let step = 0; step < 20; step++) {
    await next.or(button(quiz, "Take Again")).waitFor();
    if (await button(quiz, "Take Again").isVisible()) break;
    if (await quiz.getByRole("radio").count()) {
      kinds.add("choice");
      await quiz.getByRole("radio").first().check();
    }
    for (let pin = 1; pin <= (await quiz.getByRole("combobox").count()); pin++) {
      kinds.add("pins");
      // Pin 1 takes the option at index 1, pin 2 the one at index 2, so no two pins share an
      // answer.
      await quiz.getByRole("combobox", { name: `Select Option ${pin}` }).selectOption({ index: pin });
    }
    // Each step of this quiz has a button of its own.
    const pressed = await next.elementHandle();
    // Whatever comes in the button's place must not take the second click, least of all "Take Again".
    await next.dblclick();
    // The handle stays with the pressed button, whereas the locator would already match its
    // successor.
    await pressed!.waitForElementState("hidden");
    await until("the quiz has the focus", () => page.evaluate(`!!document.activeElement.closest("app-view-quiz")`));
    // The next clicks would still belong to the double click.
    await page.waitForTimeout(500);
  }
  assert.deepEqual([...kinds].sort(), ["choice", "pins"]);
  await assertAccessible(page);
  await button(quiz, "Take Again").click();
  await next.waitFor();
  assert.equal(await page.getByTestId("redo-btn").and(page.locator(":enabled")).count(), 0);
});
