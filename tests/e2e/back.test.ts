import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import { button, chapterReady, control, enter, pathOf, until } from "./pages.ts";
import { PASSWORD, type TestSite, startSite } from "./platform.ts";

const PHONE = { width: 390, height: 844, touch: true, reducedMotion: true };
const QUIZZES = "/results/modules?categoryId=quiz&type=Category";

let site: TestSite;
before(async () => {
  site = await startSite();
});
after(() => site.close());

test("going back after signing in keeps the session", async () => {
  const page = await site.open("/login/create", PHONE);
  await page.getByRole("link", { name: "Sign in", exact: true }).tap();
  await enter(control(page, "Email"), "viewer@example.org");
  await enter(control(page, "Password"), PASSWORD);
  await page.waitForURL("**/explore");
  const visits = await page.evaluate("history.length");
  // Below lies the page for signing up.
  await page.goBack();
  await page.waitForURL("**/explore");
  await page.reload();
  await page.getByTestId("userProfilePinButton").waitFor();
  assert.deepEqual([pathOf(page), await page.evaluate("history.length")], ["/explore", visits]);
});

test("on a phone, Back closes what is on top, and asks before a quiz's answers are lost", async () => {
  const page = await site.openAs("viewer", "/explore", PHONE);
  await page.goto(site.address + QUIZZES);
  const dialog = page.getByRole("dialog");
  const expectClosed = async () => {
    await dialog.waitFor({ state: "detached" });
    assert.equal(pathOf(page), QUIZZES);
  };
  for (const close of [() => page.goBack(), () => button(dialog, "Close").tap()]) {
    await page.getByTestId("galleryCardActionMore").first().tap();
    await page.getByRole("menuitem", { name: "Share" }).tap();
    // The entry follows the dialog.
    await page.waitForFunction("history.state.isCover");
    await close();
    await expectClosed();
    await page.waitForFunction("!history.state.isCover");
  }

  await page.locator("a[href*=skull_quiz]").first().tap();
  await chapterReady(page);
  const quiz = page.locator("app-view-quiz");
  for (let pin = 1; pin <= 3; pin++)
    await quiz.getByRole("combobox", { name: `Select Option ${pin}` }).selectOption({ index: pin });
  await button(quiz, "Submit").tap();
  const goBack = () => page.goBack();
  for (const [leave, answer] of [
    [() => button(page, "Back").tap(), "Cancel"],
    [goBack, "Cancel"],
    [goBack, "Exit Quiz"],
  ] as const) {
    await button(quiz, "Next Question").waitFor();
    await leave();
    // A second tap at the same place would count as a double click, which dialogs ignore.
    await button(dialog, answer).press("Enter");
    await dialog.waitFor({ state: "detached" });
  }
  await quiz.waitFor({ state: "detached" });
  await page.waitForFunction("!history.state.isCover");

  await button(page, "Anatomy Search").tap();
  await page.waitForFunction("history.state.isCover");
  await page.goBack();
  await page.locator("app-view-search").waitFor({ state: "detached" });
  // Nothing is left on top of either page.
  await page.goBack();
  await until("the library is back", () => pathOf(page) === QUIZZES);
  await page.goBack();
  await until("the first page is back", () => pathOf(page) === "/explore");
});
