/*
 * Follows models through publishing, sharing, saving, managing and deleting, with one site shared
 * by the whole suite. The tests act in the browser and then compare the outcome with what left it:
 * the clipboard, a downloaded file, lines printed by the site, or records read straight from its
 * database. Failures of the service are played by answering a single request in the browser, after
 * which the same button is pressed again and gets through. Models are looked up by title, so the
 * tests give their copies titles that don't collide in the shared database.
 */
import assert from "node:assert/strict";
import { once } from "node:events";
import { readFileSync } from "node:fs";
import { createServer } from "node:http";
import type { AddressInfo } from "node:net";
import { after, before, describe, test } from "node:test";
import papa from "papaparse";
import type { Frame, Page } from "playwright-core";
import type { Collection } from "../../platform/routes/collections.ts";
import type { StoredBookmark } from "../../platform/saved-models.ts";
import { assertAccessible } from "./accessibility.ts";
import { button, chapterReady, control, until } from "./pages.ts";
import { type PageOptions, type TestSite, startSite } from "./platform.ts";

const QUIZ = "production/maleAdult/skull_quiz";
const FEMUR = "production/maleAdult/femur";
/**
 * An answer for route.fulfill. One test expects the message inside it to be shown, while others
 * expect the app's own wording.
 */
const FAILURE = { status: 500, json: { error: { error_id: "X", message: "The mail room is closed." } } };

/**
 * The expression is a string that runs in the page. Reading the clipboard needs the permissions
 * that openAs grants to the page's context.
 */
const readClipboard = (page: Page) => page.evaluate<string>("navigator.clipboard.readText()");
const told = (page: Page, text: string) => page.locator("mat-snack-bar-container").getByText(text).waitFor();

/**
 * Turns the id of an iframe element into its frame and returns once the model in it is ready. The
 * assertions on null hold as long as the id belongs to an iframe, since contentFrame gives null
 * for other elements.
 */
async function widgetIn(page: Page, frameId: string): Promise<Frame> {
  const frame = (await (await page.locator(`#${frameId}`).elementHandle())!.contentFrame())!;
  await chapterReady(frame);
  return frame;
}

describe("publishing, sharing and saving", () => {
  let site: TestSite;
  before(async () => (site = await startSite()));
  after(() => site.close());

  // The options come last in the spread, so a test can override reduced motion as well as add a
  // size or the native flag. Clipboard access is granted after the page has opened, which is early
  // enough because nothing reads the clipboard before a click.
  async function openAs(user: string, path: string, options?: PageOptions): Promise<Page> {
    const page = await site.openAs(user, path, { reducedMotion: true, ...options });
    await page.context().grantPermissions(["clipboard-read", "clipboard-write"]);
    return page;
  }
  // Reads the table anew at each call, so it sees what the browser has just saved. It gives the
  // first model with exactly this title, or undefined if there is none.
  const findSaved = (title: string) =>
    site.db
      .table<StoredBookmark>("bookmark")
      .all()
      .find((model) => model.title === title);

  test("an embed code shows the model to a stranger on another origin, as the preview did", async (context) => {
    const page = await openAs("creator", `/view?id=${QUIZ}`);
    await page.getByTestId("viewOtherButton").click();
    await page.getByTestId("viewPublishButton").click();
    const dialog = page.getByRole("dialog", { name: "Publish" });
    const preview = await widgetIn(page, "embed-viewer-frame");
    await button(dialog, "Expand all").click();
    await assertAccessible(page);

    for (const [device, option, marker] of [
      ["Tablet View", "Anatomy search", "viewSearchButton"],
      ["Desktop View", "Draw", "viewDrawButton"],
    ] as const) {
      await dialog.getByRole("radio", { name: device }).click();
      // The marker has to be visible before the option is unchecked. Otherwise the wait for
      // "hidden" would also pass in a preview that had never shown the button.
      await preview.getByTestId(marker).waitFor();
      await control(dialog, option).uncheck();
      await preview.getByTestId(marker).waitFor({ state: "hidden" });
    }
    await dialog.getByRole("radio", { name: "Phone View" }).click();
    await dialog.getByText("Phone (414x736 resolution)").waitFor();
    await control(dialog, "Fullscreen").uncheck();
    await control(dialog, "Assessment Mode").check();
    await dialog.getByLabel("Question Number").selectOption({ label: "2" });
    // The quiz is set to start at question 2, and this is the text the preview must then show. The
    // stranger's page is checked for the same text at the end.
    await preview.getByText("Select the bone that holds the inner ear.").first().waitFor();

    await button(dialog, "Save & Publish").click();
    await control(dialog, "Fixed").check();
    await control(dialog, "Width").fill("299");
    // A fixed width of 299 leaves the link button disabled, and 640 makes it usable again.
    await dialog.getByRole("button", { name: "Copy link", disabled: true }).waitFor();
    await control(dialog, "Width").fill("640");
    site.expectErrors(/500/);
    // The route answers one request and then steps aside, so the first click on the embed button
    // fails and the second reaches the service.
    await page.route("**/ws/user/analytics", (route) => route.fulfill(FAILURE), { times: 1 });
    await button(dialog, "Copy embed code").click();
    await told(page, "Unable to generate embed code.");
    await button(dialog, "Copy embed code").click();
    await told(page, "Successfully copied embed code to clipboard.");
    const code = await readClipboard(page);
    await button(dialog, "Copy link").click();
    await told(page, "Successfully copied link to clipboard.");
    // The pattern fixes the order of the parameters too: the id comes first, then the search
    // option, then the start question.
    assert.match(await readClipboard(page), /\/viewer\/\?id=\w+&.*&ui-search=false&.*&ui-quiz-start=2&/);

    await button(dialog, "Close").click();
    await page.getByTestId("viewOtherButton").click();
    await page.getByTestId("viewPublishButton").click();
    await button(dialog, "Reset to Default").waitFor();
    // The dialog was closed and opened again, so these are remembered values. Fullscreen was
    // unchecked and stays so, Help was not touched, and Assessment Mode comes back unchecked
    // although it had been checked.
    const kept = await Promise.all(
      ["Fullscreen", "Help", "Assessment Mode"].map((name) => control(dialog, name).isChecked()),
    );
    assert.deepEqual(kept, [false, true, false]);
    await page.close();

    // A minimal foreign page: a heading followed by the embed code exactly as it came from the
    // clipboard.
    const blog = createServer((_request, response) =>
      response.setHeader("content-type", "text/html").end(`<h1>Bones</h1>${code}`),
    );
    // Registered before the server listens, so it also runs when a later step fails. Ending the
    // open connections matters because close alone waits for those still in use.
    context.after(() => blog.close().closeAllConnections());
    await once(blog.listen(0, "127.0.0.1"), "listening");
    // The port is 0 above, so the system picks a free one and it is read back here. The host name
    // and the port both differ from the numeric address under which the site is used elsewhere,
    // which makes this another origin.
    const stranger = await site.open(`http://localhost:${(blog.address() as AddressInfo).port}/`);
    const widget = await widgetIn(stranger, "embedded-xandu");
    await widget.getByText("Select the bone that holds the inner ear.").first().waitFor();
    await widget.getByTestId("viewLogo").waitFor();
    // A count doesn't wait, so it follows the wait for the logo: by then the widget's controls are
    // drawn, and a missing button means it was left out.
    assert.equal(await widget.getByTestId("viewFullscreenButton").count(), 0);
    // The width is the 640 typed into the dialog; the height was not changed there.
    assert.deepEqual(await widget.evaluate("[innerWidth, innerHeight]"), [640, 550]);
  });

  test("a model is shared by link, on a network and by e-mail, on a phone and by keyboard", async () => {
    const page = await openAs("guest", `/view?id=${FEMUR}`, { width: 360, height: 640 });
    await page.getByTestId("viewShareButton").press("Enter");
    const dialog = page.getByRole("dialog", { name: "Share" });
    await dialog.getByRole("link", { name: "Copy Link" }).press("Enter");
    await told(page, "Link copied.");
    assert.equal(await readClipboard(page), `${site.address}/view?id=${FEMUR}&lang=en&ref=share`);
    const social = new URL((await dialog.getByRole("link", { name: "Share via Facebook" }).getAttribute("href"))!);
    // The address handed to the network differs from the copied link in its ref value, facebook
    // instead of share.
    assert.equal(social.searchParams.get("u"), `${site.address}/view?id=${FEMUR}&lang=en&ref=facebook`);

    const field = dialog.getByRole("textbox");
    await field.fill("ann@example.org, nobody");
    await dialog.getByText("Please enter a valid email address.").waitFor();
    await assertAccessible(page);
    // A line break after the comma is accepted between two addresses.
    await field.fill("ann@example.org,\n bo@example.org");
    site.expectErrors(/500/);
    await page.route("**/share/email", (route) => route.fulfill(FAILURE), { times: 1 });
    // Matches the button while it is enabled, so a press waits until the dialog is ready to send,
    // also after the failed attempt.
    const send = button(dialog, "Send Email").and(page.locator(":enabled"));
    await send.press("Enter");
    await dialog.getByText("The mail room is closed.").waitFor();
    await send.press("Enter");
    await dialog.getByText("Your email was successfully sent.").waitFor();
    // Two lines stand for the two recipients. The failed attempt adds none, because its request
    // was answered in the browser and didn't reach the site.
    assert.equal(site.printed.filter((line) => line.includes(`at /view?id=${FEMUR}&lang=en&ref=share`)).length, 2);
    await field.and(page.locator(":focus")).waitFor();
    assert.equal(await field.inputValue(), "");
  });

  test("the viewer saves a copy, opens it, and saves that with its changes for the team", async () => {
    const page = await openAs("creator", `/view?id=${FEMUR}`);
    await chapterReady(page);
    await page.getByTestId("viewSaveFromViewButton").click();
    const copying = page.getByRole("dialog", { name: "Save this Model" });
    await control(copying, "Title").fill("Thigh");
    // Enter does nothing until the team's collections are there.
    await button(copying, "Save").and(page.locator(":enabled")).waitFor();
    await page.keyboard.press("Enter");
    // The length of the history is taken before the copy is opened and compared afterwards:
    // opening it must replace the current entry, so that Back doesn't lead through the original
    // again.
    const visits = await page.evaluate("history.length");
    await button(page, "Open").click();
    // The id in the address is compared with the stored one. A missing parameter is null and a
    // missing model gives undefined, so the two can't match by both being absent.
    await page.waitForURL(({ searchParams }) => searchParams.get("id") === findSaved("Thigh")?.id);
    assert.equal(await page.evaluate("history.length"), visits);
    await page.locator("header").getByText("Thigh").waitFor();
    await chapterReady(page);

    await button(page, "Save As").click();
    const dialog = page.getByRole("dialog", { name: "Save As" });
    await dialog.getByRole("combobox", { name: "Add To" }).selectOption("team");
    await dialog.getByRole("combobox", { name: "Model Permissions" }).selectOption("viewEdit");
    await control(dialog, "Include changes to this 3D model").check();
    await assertAccessible(page);
    await button(dialog, "Save").click();
    await told(page, '"Copy of Thigh" saved to your library.');
    // One access entry is expected, for the team, with both flags set by the "viewEdit"
    // permission.
    assert.deepEqual(
      findSaved("Copy of Thigh")?.access.map(({ visible, member_edit }) => [visible, member_edit]),
      [[true, true]],
    );

    await page.getByTestId("viewOtherButton").click();
    await page.getByTestId("viewCopyURLButton").click();
    await told(page, "Successfully copied link to clipboard.");
    // The page still shows "Thigh" after "Save As", so the copied address carries the id of that
    // model and not of the new copy.
    assert.ok((await readClipboard(page)).includes(`/viewer/?id=${findSaved("Thigh")?.id}&`));
  });

  test("a model is added to the library, duplicated, moved to the team and back, exported and deleted", async () => {
    const page = await openAs("admin", "/results/modules?type=Category&categoryId=all&query=femur");
    const dialog = page.getByRole("dialog");
    // Finds a card by the button that bears its title. It is a locator and is resolved at each
    // use, so it keeps working after a reload.
    const card = (title: string) => page.locator("app-gallery-card").filter({ has: button(page, title) });
    async function choose(title: string, action: string) {
      await card(title).hover();
      await card(title).getByTestId("galleryCardActionMore").click();
      await page.getByTestId(`galleryCardAction${action}Button`).click();
    }
    // Waiting for the notice makes sure the change has been stored before the next step reads the
    // database or leaves the page.
    async function save(message: string) {
      await button(dialog, "Save").click();
      await told(page, message);
    }
    // Gives the names of the collections that hold a model. The model is looked up by its present
    // title, so after a renaming the new title has to be passed; with an unknown title the list
    // would be empty too.
    const getHolders = (title: string) =>
      site.db
        .table<Collection>("collection")
        .all()
        .filter(({ content }) => content.some(({ content_id }) => content_id === findSaved(title)?.id))
        .map(({ collection_name }) => collection_name);

    await choose("Femur", "Add");
    // The comma and the quotes are there for the export below: both have a meaning in CSV and must
    // come back unharmed when the file is parsed.
    await control(dialog, "Title").fill('Leg, "left"');
    await save("saved to your library.");
    await page.goto(`${site.address}/results/bookmarks?type=Private&query=Leg,`);
    await choose('Leg, "left"', "Duplicate");
    await save('"Copy of Leg, "left"" saved to your library.');

    await choose('Leg, "left"', "Manage");
    // Save stays disabled until something in the dialog has been changed.
    await dialog.getByRole("button", { name: "Save", disabled: true }).waitFor();
    await dialog.getByRole("combobox", { name: "Add To" }).selectOption("team");
    await dialog.getByRole("combobox", { name: "Collection (Optional)" }).click();
    for (const name of ["First term", "Cardiology"]) await page.getByRole("option", { name }).click();
    // The list of options stays open for several choices, so it has to be closed before Save can
    // be reached.
    await page.keyboard.press("Escape");
    await save("Your updates to");
    assert.deepEqual(getHolders('Leg, "left"').sort(), ["Cardiology", "First term"]);

    await page.reload();
    await card('Leg, "left"').waitFor();
    await page.getByTestId("galleryViewModeButton").click();
    await page.getByRole("menuitem", { name: "Select" }).click();
    await page.getByTestId("galleryBulkMenuButton").click();
    // The wait for the download starts before the click, because an event that fires earlier than
    // its listener would be missed.
    const [download] = await Promise.all([page.waitForEvent("download"), page.getByTestId("exportCSVButton").click()]);
    assert.match(download.suggestedFilename(), /^Kestrovane-Widgets-\d{4}-\d\d-\d\d-export\.csv$/);
    // With the header option, rows are objects keyed by column name, so the checks don't depend on
    // the order of the columns.
    const { data } = papa.parse<Record<string, string>>(readFileSync(await download.path(), "utf8"), { header: true });
    const row = data.find(({ Title }) => Title === 'Leg, "left"')!;
    assert.match(row["Collection"]!, /Cardiology|First term/);
    assert.ok(row["iFrame"]!.includes(`src="${site.address}/viewer/?id=${row["ID"]}&`));
    // The address comes out of the exported row, so this shows that it can be fetched without the
    // browser's session.
    const offline = await fetch(row["Offline Package URL"]!);
    assert.equal(((await offline.json()) as { displayName: string }).displayName, 'Leg, "left"');

    await page.reload();
    await choose('Leg, "left"', "Manage");
    await dialog.getByText("First term, Cardiology").waitFor();
    await control(dialog, "Title").fill("Leg, private");
    await dialog.getByRole("combobox", { name: "Add To" }).selectOption("private");
    await save('Your updates to "Leg, private"');
    // Moving the model back has to undo both parts of sharing: the access entries and the places
    // in collections. Both lookups use the new title, and the optional access would show as
    // undefined, not as an empty list, if the renaming had failed.
    assert.deepEqual([findSaved("Leg, private")?.access, getHolders("Leg, private")], [[], []]);

    await page.setViewportSize({ width: 360, height: 640 });
    await choose("Leg, private", "Delete");
    await dialog.getByRole("button", { name: "Delete", disabled: true }).waitFor();
    // Ticking the box by keyboard is what enables the Delete button, which was disabled a step
    // earlier.
    await control(dialog, "I confirm").press("Space");
    await assertAccessible(page);
    site.expectErrors(/500/);
    await page.route("**/v4/delete*", (route) => route.fulfill(FAILURE), { times: 1 });
    const confirm = button(dialog, "Delete").and(page.locator(":enabled"));
    await confirm.press("Enter");
    await told(page, "There was an error deleting the 1 requested model.");
    await confirm.press("Enter");
    // The record goes first and the card after it, so both are awaited: one in the database, the
    // other on the page.
    await until("the model is deleted", () => !findSaved("Leg, private"));
    await card("Leg, private").waitFor({ state: "detached" });
  });

  test("the phone app's shell is handed what would be shared or copied", async () => {
    // The app looks for each asset on the device first.
    site.expectErrors(/404.*\/assets\/body\//);
    const page = await openAs("creator", `/view?id=${FEMUR}`, { native: true });
    // The listener added next needs the API in the window, and a registered procedure shows that
    // it is up.
    await page.waitForFunction("window.XanduWindowAPI?.rpcService?.hasAPIProcedure('camera.info')");
    // Plays the shell: what the app hands over is collected in an array on the window. A reload
    // wipes both the array and the listener.
    await page.evaluate("window.shared = []; new XanduWindowAPI().on('native.share', (data) => shared.push(data))");
    const getShared = () => page.evaluate<{ type: string; value: string }[]>("shared");
    await page.getByTestId("viewShareButton").click();
    await until("the link is shared", async () => (await getShared()).length === 1);
    // On the web the same button opens the "Share" dialog; here the shell takes over and no dialog
    // may appear.
    assert.equal(await page.getByRole("dialog").count(), 0);

    await page.getByTestId("viewSaveFromViewButton").click();
    await button(page.getByRole("dialog"), "Save").click();
    await button(page, "Open").click();
    await page.getByTestId("viewCopyURLButton").click();
    await until("the URL is copied", async () => (await getShared()).length === 2);
    const [link, url] = await getShared();
    assert.deepEqual([link?.type, url?.type], ["shareLinkModel", "url"]);
    // The value is itself JSON, and its address is relative, unlike the full link the web dialog
    // copies.
    assert.equal(JSON.parse(link!.value).relativeUrl, `/view?id=${FEMUR}&lang=en&ref=share`);
    // With a shell listening, the URL goes to it alone, and the clipboard must not hold it as
    // well.
    assert.notEqual(await readClipboard(page), url?.value);

    // Without a shell that listens, the clipboard takes the URL.
    await page.reload();
    await page.getByTestId("viewCopyURLButton").click();
    const id = new URL(page.url()).searchParams.get("id");
    await until("the clipboard holds the URL", async () => (await readClipboard(page)).includes(`/viewer/?id=${id}&`));
  });
});
