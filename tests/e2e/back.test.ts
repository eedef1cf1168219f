/*
 * Drives the site in Chromium and checks where Back leads: after signing in, from dialogs and
 * views laid over a page, and from an answered quiz. One site is started for the whole run and
 * shared by the tests, which open pages of their own on it. The first two tests step back through
 * Playwright or the page, while the last launches a separate browser with a small extension, so
 * that the step comes from the browser itself. Much of the waiting is on history.state.isCover,
 * which is true while the current entry stands for something on top.
 */
import assert from "node:assert/strict";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { after, before, test } from "node:test";
import { chromium } from "playwright-core";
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
  // In the first round the sign-up page is one step down; in the second a full load of the quizzes
  // lies above /explore, so it takes two steps to reach it.
  for (const isEarlierLoad of [false, true]) {
    const page = await site.open("/login/create", PHONE);
    await page.getByRole("link", { name: "Sign in", exact: true }).tap();
    await enter(control(page, "Email"), "viewer@example.org");
    await enter(control(page, "Password"), PASSWORD);
    await page.waitForURL("**/explore");
    if (isEarlierLoad) await page.goto(site.address + QUIZZES);
    // With three entries in the second round, a push from the lowest would cut off the two above
    // and leave two, while a replacement keeps three. The comparison at the end tells them apart.
    const visits = await page.evaluate("history.length");
    // Below lies the page for signing up.
    if (isEarlierLoad) await page.evaluate("history.go(-2)");
    else await page.goBack();
    await page.waitForURL("**/explore");
    // Reloading drops what the page held in memory, so the button that is awaited next has to come
    // from the stored session.
    await page.reload();
    await page.getByTestId("userProfilePinButton").waitFor();
    assert.deepEqual([pathOf(page), await page.evaluate("history.length")], ["/explore", visits]);
  }
});

test("on a phone, Back closes what is on top, and asks before a quiz's answers are lost", async () => {
  const page = await site.openAs("viewer", "/explore", PHONE);
  await page.goto(site.address + QUIZZES);
  const dialog = page.getByRole("dialog");
  const expectClosed = async () => {
    await dialog.waitFor({ state: "detached" });
    assert.equal(pathOf(page), QUIZZES);
  };
  // Both ways must end alike: Back uses up the dialog's entry itself, while after Close that entry
  // has to be taken away, which the last wait of the round checks.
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
  // The order counts: two cancelled attempts must leave the quiz as it was for the next round, and
  // only the last answer closes it.
  for (const [leave, answer] of [
    [() => button(page, "Back").tap(), "Cancel"],
    [goBack, "Cancel"],
    [goBack, "Exit Quiz"],
  ] as const) {
    await button(quiz, "Next Question").waitFor();
    // After a cancelled question the page first steps forward again.
    await page.waitForFunction("history.state.isCover");
    await leave();
    // A second tap at the same place would count as a double click, which dialogs ignore.
    await button(dialog, answer).press("Enter");
    await dialog.waitFor({ state: "detached" });
  }
  await quiz.waitFor({ state: "detached" });
  await page.waitForFunction("!history.state.isCover");

  // The search view holds nothing to lose, so a single step back closes it without a question.
  await button(page, "Anatomy Search").tap();
  await page.waitForFunction("history.state.isCover");
  await page.goBack();
  await page.locator("app-view-search").waitFor({ state: "detached" });
  // Nothing is left on top of either page.
  await page.goBack();
  await until("the library is back", () => pathOf(page) === QUIZZES);
  await page.goBack();
  await until("the first page is back", () => pathOf(page) === "/explore");
  // While Chromium restores a page, closing it can hang for ever.
  await page.getByTestId("userProfilePinButton").waitFor();
});

// Playwright's `goBack` doesn't skip entries as the button does, and its `evaluate` and `waitFor` count as touches.
test("the browser's own button never leaves a quiz with its answers", async () => {
  const folder = mkdtempSync(join(tmpdir(), "back-"));
  const background = { service_worker: "worker.js" };
  writeFileSync(
    join(folder, "manifest.json"),
    JSON.stringify({ manifest_version: 3, name: "Back", version: "1", background }),
  );
  // An empty script is enough: the worker only has to exist, so that chrome.tabs can be called
  // inside it.
  writeFileSync(join(folder, "worker.js"), "");
  const context = await chromium.launchPersistentContext(join(folder, "profile"), {
    executablePath: process.env["CHROME_BIN"] ?? "/usr/bin/chromium",
    ignoreDefaultArgs: ["--disable-extensions"],
    args: [
      "--use-angle=swiftshader",
      "--enable-unsafe-swiftshader",
      "--disable-features=DisableLoadExtensionCommandLineSwitch",
      `--load-extension=${folder}`,
    ],
    viewport: { width: PHONE.width, height: PHONE.height },
    hasTouch: true,
    reducedMotion: "reduce",
  });
  try {
    // The worker may be running already or still be starting, so a running one is taken first and
    // the event is awaited otherwise.
    const worker = context.serviceWorkers()[0] ?? (await context.waitForEvent("serviceworker"));
    const [page] = context.pages();
    assert.ok(page);
    context.setDefaultTimeout(90_000);
    const school = "data:text/html,School";
    await page.goto(school);
    await page.goto(`${site.address}/view?id=production/maleAdult/skull_quiz&quiz=true`);
    const quiz = page.locator("app-view-quiz");
    for (let pin = 1; pin <= 3; pin++)
      await quiz.getByRole("combobox", { name: `Select Option ${pin}` }).selectOption({ index: pin });
    await button(quiz, "Submit").tap();
    await button(quiz, "Next Question").waitFor();

    const devTools = await context.newCDPSession(page);
    // A second press can cancel the step that the page takes after the first one.
    await devTools.send("Runtime.evaluate", { expression: "history.go = () => delete history.go" });
    for (const isAsked of [true, false, true]) {
      await worker.evaluate("chrome.tabs.goBack()");
      await until(`the quiz is back ${isAsked ? "with" : "without"} the question`, async () => {
        // Undefined until the step is done: the next press would cancel it.
        const expression = `history.state?.isCover ? !!document.querySelector("app-confirm-dialog") : undefined`;
        return (await devTools.send("Runtime.evaluate", { expression })).result.value === isAsked;
      });
    }
    await button(page.getByRole("dialog"), "Exit Quiz").press("Enter");
    await quiz.waitFor({ state: "detached" });
    await page.waitForFunction("!history.state.isCover");
    await worker.evaluate("chrome.tabs.goBack()");
    await until("the page before the quiz is back", () => page.url() === school);
  } finally {
    // The browser goes first, because its profile lies in the folder that is removed next.
    await context.close();
    rmSync(folder, { recursive: true, force: true });
  }
});
