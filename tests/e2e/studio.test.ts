/*
 * Runs the studio in a browser against one site that all the tests share, so models saved by one
 * test are still there for the next. Each test puts its own page into the shared `page` variable,
 * which the helpers read; it must be set before they are called. Requests are failed, held back or
 * altered by routes, and the tests then compare what the page reports with its chapters, its
 * unsaved state and, in places, the database. Within a test the steps build on each other, above
 * all in the first one, where the number of chapters grows from one to five.
 */
import assert from "node:assert/strict";
import { readFileSync } from "node:fs";
import { after, before, describe, test } from "node:test";
import type { Page, Route } from "playwright-core";
import { findUser } from "../../platform/accounts.ts";
import { HEART_ID, button, chapterReady, pathOf, until } from "./pages.ts";
import { PASSWORD, type TestSite, startSite } from "./platform.ts";
import { BLUE, DARK, expectColor, measure } from "./studio-colors.ts";
import {
  chapters,
  chooseFromFileMenu,
  clickModel,
  countShown,
  dialog,
  duplicateChapter,
  expectChapters,
  expectShown,
  hasUnsavedChanges,
  message,
  number,
  openStudio,
  openedId,
  pickFromMenu,
  togglePanel,
  tools,
} from "./studio-page.ts";
import { addBlock, clickBone, content, upload } from "./studio-writing.ts";

/**
 * The slashes mark a model of the library: saveAsDuringUpload takes an id without them as proof
 * that a copy is open.
 */
const SKULL = "production/maleAdult/skull_lateral";
const UPDATE = "**/ws/user/bookmark/v4/update";
const UPLOAD = "**/ws/media/images/upload";

describe("the studio's edit page", () => {
  let site: TestSite;
  let page: Page;
  before(async () => {
    site = await startSite();
  });
  after(() => site.close());

  /** Ctrl+S on a model of the library makes it the user's own; an image that is on its way must not get lost. */
  async function saveAsDuringUpload(title: string): Promise<void> {
    // Lets the page fetch its scripts first, because further ones are blocked below.
    await page.waitForLoadState("networkidle");
    // Resolves with the first upload's route and leaves that request unanswered until `continue`
    // is called. With `times: 1`, later uploads pass untouched.
    const held = new Promise<Route>((resolve) => void page.route("**/ws/media/images/upload", resolve, { times: 1 }));
    const block = await addBlock(page, "Image");
    await upload(block, "image/png");
    // The upload has surely begun from here on, so Ctrl+S falls in the middle of it.
    const running = await held;
    // A newer version of the site may have replaced whatever code this page hasn't fetched.
    await page.route("**/*.js", (route) => route.abort());
    await page.keyboard.press("Control+s");
    await dialog(page).getByRole("textbox").fill(title);
    await button(dialog(page), "Save").click();
    await message(page, "a file is still on its way.");
    await until("the address names the copy", () => !openedId(page).includes("/"));
    await page.getByTestId("storyTitle").getByText(title).waitFor();
    assert.equal(await hasUnsavedChanges(page), true, "the image is still to be saved");
    // Nothing presses Save again after this: the second message must come from a save that the
    // page starts once the upload ends.
    await running.continue();
    await page.unroute("**/*.js");
    await message(page, `${title} saved to your library.`);
    assert.equal(await hasUnsavedChanges(page), false, "the image is saved by itself");
    await block.locator("img").waitFor();
    await button(block, "Done").click();
  }

  /** Leaves the chapter as it was. */
  async function useObjectKeys(): Promise<void> {
    // Counting before the model is loaded would give 0, and the expected numbers below would mean
    // nothing.
    await until("objects are counted", async () => (await countShown(page)) > 0);
    const all = await countShown(page);
    for (const [key, shown] of [
      ["Delete", all - 1],
      ["Shift+H", all - 1],
      ["Shift+I", 1],
    ] as const) {
      await clickBone(page, 0);
      await page.keyboard.press(key);
      await expectShown(page, shown);
      assert.equal(await hasUnsavedChanges(page), true, `${key} is a change`);
      // Brings every object back, so that the next key starts from the full count again.
      await page.keyboard.press("Shift+R");
      await expectShown(page, all);
    }
    await clickBone(page, 0);
    await page.keyboard.press("Shift+P");
    await expectColor(page, BLUE, true);
    await page.keyboard.press("Shift+R");
    await expectColor(page, BLUE, false);
    // Comes last because the focus moves into the search field, where further keys would be typed
    // as text.
    await page.keyboard.press("/");
    await page.getByPlaceholder("Search for a structure").and(page.locator(":focus")).waitFor();
  }

  test("keeps the work through saves that fail or answer late, and leaves only once it is saved", async () => {
    site.expectErrors(/bookmark\/v4\/update/);
    page = await openStudio(site, "creator", SKULL);
    await saveAsDuringUpload("Fragile");
    // Taken after the copy is made and compared after the failed saves, to show that none of them
    // led away.
    const address = pathOf(page);
    await duplicateChapter(page);

    // An error answer, no connection, and a save that succeeds unseen. After the last one the site
    // holds a newer state than the page knows of, and later saves must still go through without
    // asking.
    const failures = [
      (route: Route) => route.fulfill({ status: 500, json: {} }),
      (route: Route) => route.abort(),
      // Stored, but the answer is lost.
      (route: Route) => route.fetch().then(() => route.abort()),
    ];
    for (const fail of failures) {
      await page.route(UPDATE, fail);
      await page.getByTestId("studioLogo").click();
      // Must be set up before the click, or a quick request could be missed.
      const request = page.waitForRequest(UPDATE);
      await button(dialog(page), "Save").click();
      // The message of the former failure may still show.
      await (await request).response();
      await message(page, 'Unable to save "Fragile". Please try again.');
      await page.locator("[data-test=saveButton]:enabled").waitFor();
      await page.unroute(UPDATE);
    }
    await chooseFromFileMenu(page, "Publish");
    // Only the first failure gives the page an answer; `waitForResponse` would wait in vain for an
    // aborted request.
    await page.route(UPDATE, failures[0]!);
    await Promise.all([page.waitForResponse(UPDATE), button(dialog(page), "Save").click()]);
    await page.locator("[data-test=saveButton]:enabled").waitFor();
    await page.unroute(UPDATE);
    // `count()` doesn't wait. The save button being enabled again shows that the save is over, so
    // a dialog would be open by now.
    assert.equal(await dialog(page).count(), 0, "what wasn't saved isn't published");
    assert.equal(pathOf(page), address);

    // Holds the save back while a third chapter is added. The save then succeeds without that
    // chapter, so the work must still count as unsaved.
    const held = new Promise<Route>((resolve) => void page.route(UPDATE, resolve, { times: 1 }));
    await page.getByTestId("saveButton").click();
    const late = await held;
    await duplicateChapter(page);
    await late.continue();
    await message(page, "Fragile saved to your library.");
    assert.equal(await chapters(page).count(), 3);
    assert.equal(await hasUnsavedChanges(page), true, "the third chapter came after the save began");

    await page.getByTestId("studioLogo").click();
    // Cancel stays in the studio with the work unsaved, so the logo has to ask a second time.
    await button(dialog(page), "Cancel").click();
    await page.getByTestId("studioLogo").click();
    await button(dialog(page), "Save").click();
    await page.waitForURL("**/explore");
    // Loads the model anew, so the three chapters and the image now come from what was stored.
    await page.goBack();
    await chapterReady(page);
    await expectChapters(page, 3);
    await content(page).locator("img").waitFor();

    site.expectErrors(/images\/upload/);
    await chapters(page).first().getByRole("button").first().click();
    // The extension object is kept on `window` because the context must be restored through it
    // later. `getContext` returns the canvas's existing context, the one that draws the model.
    await page.evaluate(`window.loss = document.querySelector("#container canvas").getContext("webgl2")
      .getExtension("WEBGL_lose_context"); loss.loseContext()`);
    await button(chapters(page).first(), "Capture starting position and thumbnail").click();
    await message(page, "The image could not be made.");
    const loss = page.getByRole("alert").filter({ hasText: "stopped showing the 3D view" });
    await loss.waitFor();
    await page.evaluate("loss.restoreContext()");
    await loss.waitFor({ state: "detached" });
    await button(chapters(page).first(), "Capture starting position and thumbnail").click();
    // A `blob:` address exists only in this page: the thumbnail is made but not uploaded yet.
    await page.locator("app-chapter-image img[src^='blob:']").waitFor();
    // Only the first upload fails. The next save has to send the picture again, which the wait for
    // a second response proves.
    await page.route(UPLOAD, failures[0]!, { times: 1 });
    await page.getByTestId("saveButton").click();
    await message(page, "a chapter image could not be uploaded");
    assert.equal(await hasUnsavedChanges(page), true, "the new thumbnail is still to be saved");
    await Promise.all([page.waitForResponse(UPLOAD), page.getByTestId("saveButton").click()]);
    await message(page, "Fragile saved to your library.");
    await chapterReady(page);

    site.expectErrors(/401/);
    await duplicateChapter(page);
    const cookies = await page.context().cookies();
    const data = { email: "admin@example.org", password: PASSWORD };
    // First nobody is signed in, then somebody else is: `page.request` shares its cookies with the
    // page, so signing in there changes the page's session. Both must be refused with the same
    // message.
    for (const loseSession of [
      () => page.context().clearCookies(),
      () => page.request.post(`${site.address}/ws/user/sign/in`, { data }),
    ]) {
      await loseSession();
      await Promise.all([page.waitForResponse(UPDATE), page.getByTestId("saveButton").click()]);
      await message(page, 'Unable to save "Fragile". Sign in to your account in another tab, then save again.');
    }
    assert.equal(await chapters(page).count(), 4, "an ended session leaves the work in place");
    // Puts back the creator's session, taken before the loop, in place of the other one.
    await page.context().addCookies(cookies);
    await chooseFromFileMenu(page, "Publish");
    // Catches the body that the page sends, to check what would be stored and not just what is
    // shown.
    const update = page.waitForRequest(UPDATE);
    await button(dialog(page), "Save").click();
    const { index } = (await update).postDataJSON();
    assert.match(JSON.stringify(index), /createdFrom/);
    // A `blob:` address would not match, so the stored thumbnail is the uploaded one.
    assert.match(index.chapters[0].thumbnails.default, /^.umedia/, "a later save keeps a thumbnail whole");
    await message(page, "Fragile saved to your library.");
    await dialog(page).getByText("Publish").first().waitFor();
    await page.keyboard.press("Escape");
    await dialog(page).waitFor({ state: "detached" });

    // All is saved here, so the logo leaves without a dialog. Going back then leaves "explore"
    // ahead in the history, which the two `history.forward()` calls need.
    await page.getByTestId("studioLogo").click();
    await page.waitForURL("**/explore");
    await page.goBack();
    await chapterReady(page);
    await duplicateChapter(page);
    await page.evaluate("history.forward()");
    await button(dialog(page), "Cancel").click();
    // The way back to the studio's entry takes a moment, in which another step would cancel it.
    await page.waitForURL(/studio\/edit/);
    await page.evaluate("history.forward()");
    // Leaves although the fifth chapter is unsaved.
    await button(dialog(page), "Don't Save").click();
    await page.waitForURL("**/explore");
  });

  test("asks before a save replaces what another tab has saved", async () => {
    const title = "Brachial Plexus (draft)";
    const { id = "" } = site.db.table<{ id: string; title: string }>("bookmark").find((own) => own.title === title)!;
    page = await openStudio(site, "creator", id);
    // Saves as another tab would: it reads the stored model and the date of its last update, then
    // posts a change with that date. The page isn't told. Unless `isRenamedOnly` is set,
    // `revision` makes the content differ too, and this decides whether the next save asks.
    const saveElsewhere = async (name: string, isRenamedOnly = false) => {
      const answer = await page.request.get(`${site.address}/search/bookmarks/data?be=${id}`);
      const index = { ...(await answer.json()).bookmark, ...(!isRenamedOnly && { revision: name }) };
      const record = await page.request.get(`${site.address}/ws/search/bookmarks?eid=${id}`);
      const headers = { "x-version": (await record.json()).bookmark_info.update_date_time };
      await page.request.post(`${site.address}/ws/user/bookmark/v4/update`, {
        data: { eid: id, name, index },
        headers,
      });
    };
    const saveAndAnswer = async (answer: string) => {
      await page.getByTestId("saveButton").click();
      await dialog(page).getByText("This model has changed").waitFor();
      // Whoever types on presses no button.
      await dialog(page).and(page.locator(":focus")).waitFor();
      await button(dialog(page), answer).click();
    };

    await duplicateChapter(page);
    // Includes the chapter just added. "Replace" stores this number, and the end of the test
    // expects it again.
    const count = await chapters(page).count();
    await saveElsewhere("Renamed");
    await saveAndAnswer("Cancel");
    assert.equal(await hasUnsavedChanges(page), true);
    await saveAndAnswer("Replace");
    // This tab's chapters win, but the name given elsewhere is kept.
    await message(page, "Renamed saved to your library.");
    await page.getByTestId("storyTitle").getByText("Renamed").waitFor();

    await saveElsewhere("Renamed again", true);
    // Only the name differs from what this tab last saved, so the save goes through without the
    // question.
    await page.getByTestId("saveButton").click();
    await message(page, "Renamed again saved to your library.");

    await saveElsewhere(title);
    await duplicateChapter(page);
    await saveAndAnswer("Save As");
    await dialog(page).getByRole("textbox").fill("My version");
    await button(dialog(page), "Save").click();
    await message(page, /My version"? saved to your library./);
    // The copy must be open before the database is read, or the check could run ahead of the save.
    await until("the address names the copy", () => openedId(page) !== id);
    const stored = site.db.table<{ index: { chapters: object[] } }>("bookmark").get(id);
    // The chapter added before "Save As" went into the copy alone, so the original keeps its
    // former number.
    assert.equal(stored?.index.chapters.length, count);
  });

  test("keeps the work of a tab in which somebody else is signed in by now", async () => {
    page = await openStudio(site, "creator", SKULL);
    await duplicateChapter(page);
    const data = { email: "admin@example.org", password: PASSWORD };
    await page.request.post(`${site.address}/ws/user/sign/in`, { data });
    // Signing in by request raises no event in the page; the focus event stands for the user's
    // return to the tab.
    await page.evaluate("dispatchEvent(new Event('focus'))");
    await dialog(page).getByText("You are now signed in as admin@example.org.").waitFor();
    await button(dialog(page), "Save As").click();
    await dialog(page).getByRole("textbox").fill("Kept");
    await button(dialog(page), "Save").click();
    // The library's id has slashes, which `\w+$` doesn't allow, so this waits for the copy's
    // address.
    await page.waitForURL(/id=\w+$/);
    await chapterReady(page);
    await expectChapters(page, 2);
    const models = site.db.table<{ title: string; owner: number }>("bookmark").all();
    const admin = findUser(site.db, data.email);
    // The copy belongs to whoever is signed in when it is saved, not to the one who opened the
    // tab.
    assert.equal(models.find(({ title }) => title === "Kept")?.owner, admin?.id);
  });

  test("keys act on the selection; images have the size asked for, with labels, logo and transparency", async () => {
    page = await openStudio(site, "creator", SKULL);
    await useObjectKeys();
    const panel = page.locator("app-image-download-panel");
    const label = page.locator("#container").getByText("Parietal bone");
    async function download(name: string): Promise<Buffer> {
      // The listener has to be in place before the click that starts the download.
      const [file] = await Promise.all([page.waitForEvent("download"), page.getByTestId("editDownloadImage").click()]);
      assert.equal(file.suggestedFilename(), name);
      return readFileSync(await file.path());
    }
    await togglePanel(page, "Background Color");
    await button(tools(page), "Transparent").first().click();
    await togglePanel(page, "Background Color");
    await togglePanel(page, "Image Download");
    const plain = await download("skull_from_the_side.png");
    // The string is a condition on pixels, and `count` says how many meet it. Zero means that the
    // top edge is fully transparent.
    assert.deepEqual(await measure(page, plain, "y < 0.05 && a > 0"), { width: 700, height: 550, count: 0 });
    assert.ok((await measure(page, plain, `x < 0.3 && y > 0.9 && ${DARK}`)).count > 100, "the logo");

    await panel.getByRole("combobox", { name: "Image Size" }).selectOption("snapshot-custom");
    // 5121 is refused and disables the download; 1001 is accepted.
    await number(panel, "Width").fill("5121");
    await panel.locator("[data-test=editDownloadImage]:disabled").waitFor();
    await number(panel, "Width").fill("1001");
    await page.getByText("Image Preview").waitFor();
    await label.waitFor({ state: "hidden" });
    await panel.getByLabel("Hide labels").uncheck();
    await label.waitFor();
    // The three channels add up to 765 at most, so over 740 is almost pure white. The lower half
    // is left out.
    const WHITE = "a > 200 && r + g + b > 740 && y < 0.5";
    const labeled = await measure(page, await download("skull_from_the_side.png"), WHITE);
    // Only the width was changed; the height stays at 550.
    assert.deepEqual([labeled.width, labeled.height], [1001, 550]);
    assert.ok(labeled.count > (await measure(page, plain, WHITE)).count + 2000, "the labels' tags");

    await panel.getByLabel("Inches", { exact: true }).check();
    const inches = panel.getByRole("group", { name: "Image Dimensions Inches" });
    await number(inches, "Width").fill("4.1");
    await number(inches, "Height").fill("1");
    await panel.getByRole("combobox", { name: "Format" }).selectOption("image/jpeg");
    // The size follows from 300 pixels per inch: 4.1 × 300 = 1230 and 1 × 300 = 300. JPEG has no
    // transparency, so the empty corner must come out light, with no pixel whose red is below 235.
    assert.deepEqual(await measure(page, await download("skull_from_the_side.jpeg"), "x < 0.2 && y < 0.5 && r < 235"), {
      width: 1230,
      height: 300,
      count: 0,
    });

    await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
    await pickFromMenu(page, button(panel, "Image options"), "Copy embed");
    await message(page, "Successfully copied image embed code to clipboard.");
    const [, source] =
      /^<a href=.*<img src="([^"]+)"/.exec(await page.evaluate<string>("navigator.clipboard.readText()")) ?? [];
    // The condition "false" counts no pixel; only the size matters here, which must be the chosen
    // one.
    assert.equal((await measure(page, await (await page.request.get(source!)).body(), "false")).width, 1230);

    await panel.getByLabel("Hide labels").check();
    await label.waitFor({ state: "hidden" });
    await togglePanel(page, "Image Download");
    await page.getByText(/Displayed at/).waitFor({ state: "detached" });
    // Hiding labels applies to the image: once the panel is closed, the view shows them again.
    await label.waitFor();
  });

  test("clicks don't edit the previous chapter while the selected one loads", async () => {
    // Starts on a plain page because a WebSocket route affects only sockets opened after it is
    // set.
    page = await site.openAs("creator", "/unsupported.html", { width: 1100, height: 500, reducedMotion: true });
    const undo = page.getByTestId("undo-btn");
    const { promise: held, resolve: hold } = Promise.withResolvers<() => void>();
    await page.routeWebSocket(/assets/, (socket) => {
      const server = socket.connectToServer();
      // With this handler, messages to the server are no longer passed on by themselves, so each
      // is sent by hand. The one that asks for "conduction-system" is kept as a function to call
      // later; answers still flow back untouched.
      socket.onMessage((request) => {
        const send = () => server.send(request);
        if (String(request).includes("conduction-system")) hold(send);
        else send();
      });
    });
    await page.goto(`${site.address}/studio/edit?id=${HEART_ID}`);
    await chapterReady(page);
    await chapters(page).nth(4).click();
    await button(page.getByTestId("viewport"), "Hide").click();
    // Falls while the chapter's request is held, so it must change nothing.
    await clickModel(page);
    // `held` resolves to the function that sends the request, and calling it lets the chapter
    // load.
    (await held)();
    await page.locator(".engine__shield").waitFor({ state: "detached" });
    await clickModel(page);
    await until("an object is hidden", () => undo.isEnabled());
    await undo.click();
    // Had the early click hidden something as well, a second step would be left to undo.
    await until("that was the only edit", () => undo.isDisabled());
  });

  test("old addresses lead into the studio, past its guards", async () => {
    page = await site.open("/edit/old?id=a%2Fb&lang=de");
    await page.waitForURL(/\/login\?/);
    // The id is decoded and "lang" is dropped on the way to the login page.
    assert.equal(new URL(page.url()).searchParams.get("returnUrl"), "/studio/edit?id=a/b");

    page = await site.newPage();
    // The service may give a role fewer rights than it has by default.
    await page.route("**/ws/user/profile?*", async (route) => {
      // Fetches the real profile and narrows only its permissions, so that the rest of the answer
      // stays as the site gives it.
      const response = await route.fetch();
      const profile = await response.json();
      profile.organizations[0].user_role.permissions = ["viewBookmarks"];
      await route.fulfill({ response, json: profile });
    });
    const viewer = { email: "viewer@example.org", password: PASSWORD };
    await page.request.post(`${site.address}/ws/user/sign/in`, { data: viewer });
    await page.goto(`${site.address}/studio/edit?id=${SKULL}`);
    await message(page, "You do not have access to edit this bookmark.");
    await page.waitForURL("**/results/bookmarks*");

    site.expectErrors(/404/, /could not be opened/, /no record/);
    page = await site.openAs("creator", "/studio/edit?id=no/such_model");
    await page.getByText("This model could not be opened.").waitFor();
    // `isDisabled()` reports the current state, so the message has to be awaited first.
    assert.equal(await page.getByTestId("saveButton").isDisabled(), true);

    site.expectErrors(/ERR_FAILED/);
    // Fails only the first request. "Try again" reaches the site, and the message differs from the
    // one for a model that doesn't exist.
    await page.route(`**/modules/${SKULL}.json`, (route) => route.abort(), { times: 1 });
    await page.goto(`${site.address}/studio/edit?id=${SKULL}`);
    await page.getByText("We couldn't reach the server.").waitFor();
    await button(page, "Try again").click();
    await chapterReady(page);
  });
});
