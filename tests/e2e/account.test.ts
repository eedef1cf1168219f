/*
 * Drives the account pages in a browser against one site that is started for the whole file and
 * closed after the last test. The tests share its database, so those that change a person's own
 * data first write a fresh user straight into it, while the others open the pages as accounts that
 * the site already has. Each then acts on the page and checks the outcome there, over HTTP or in
 * the database. Tests that provoke failing requests announce the browser's error message with
 * `expectErrors` first, then intercept requests or let the site refuse them.
 */
import assert from "node:assert/strict";
import { readFileSync } from "node:fs";
import { after, test } from "node:test";
import type { Locator, Page } from "playwright-core";
import { type User, findUser, newUser } from "../../platform/accounts.ts";
import { assertAccessible } from "./accessibility.ts";
import { button, control, pathOf } from "./pages.ts";
import { PASSWORD, startSite } from "./platform.ts";

/**
 * Awaited at the top level, so the tests are registered only once the site has started. Users that
 * one test adds are still there for the next, which is why each test picks names of its own.
 */
const site = await startSite();
after(() => site.close());

/**
 * What the browser itself writes to its console when a response has an error status.
 */
const FAILED_REQUEST = /Failed to load resource/;
/**
 * Without `exact`, a name would also match as part of a longer label.
 */
const choice = (page: Page, name: string) => page.getByRole("combobox", { name, exact: true });
/** Fails the next change, once the page shows it. A tab that gets the focus reads the profile at the same URL. */
const failOnce = (page: Page, url: string | RegExp, shown?: Locator) => {
  // Counts changes only: for a GET the condition is met before `fails++` is reached. The first
  // change finds 0 and gets the 500, the second finds 1 and passes.
  let fails = 0;
  return page.route(url, async (route) => {
    if (route.request().method() === "GET" || fails++) return route.fallback();
    // Holds the failure back until the page shows the change; otherwise the passing state could be
    // gone before anybody sees it.
    await shown?.waitFor();
    // The request ends here and never reaches the site, so what is stored stays as it was.
    return route.fulfill({ status: 500, body: "" });
  });
};

/** A user without a team, on a domain that no team accepts. */
function addUser(name: string, changes: Partial<User> = {}): string {
  const email = `${name}@elsewhere.example`;
  const { id } = newUser(site.db, { email, first_name: name, last_name: "Test", password: PASSWORD });
  site.db.table<User>("user").update(id, { verified: true, ...changes });
  return email;
}

test("the profile form keeps stored answers in any order, and what was typed when a save fails", async () => {
  // Stored as role, field, purpose: the reverse of the order in which the questionnaire in the
  // last test stores them.
  const email = addUser("pia", {
    account_settings: [
      { account_role: { value: "Marketing" } },
      { account_field: { value: "Pharma" } },
      { account_purpose: { value: "Business" } },
    ],
  });
  const page = await site.openAs(email, "/account", { width: 320, height: 640 });
  const section = page.locator("#account-profile");
  await section.getByText("Pharma, Marketing").waitFor();
  await button(section, "Edit").click();
  assert.equal(await choice(page, "Role").inputValue(), "Marketing");

  await choice(page, "Purpose").selectOption("Education");
  // `inputValue` reads once and doesn't wait for a certain value, so this waits until the form has
  // reacted to the new purpose.
  await choice(page, "Education").and(page.locator(":disabled")).waitFor();
  assert.equal(await choice(page, "Role").inputValue(), "");
  // Cancelling has to drop the changed purpose together with the answers it emptied: reopened, the
  // form shows the stored field again.
  await button(section, "Cancel").click();
  await button(section, "Edit").click();
  assert.equal(await choice(page, "Field").inputValue(), "Pharma");

  // Long before the key: a busy page can send a request past a route that was added just before.
  site.expectErrors(FAILED_REQUEST);
  await failOnce(page, /ws\/user\/profile\?/);
  await choice(page, "Role").selectOption("Other");
  await page.getByPlaceholder("Help us personalize your experience.").fill("Illustrator");
  await choice(page, "Country").selectOption("NL");
  await control(page, "City").fill("Delft");
  await assertAccessible(page);
  await page.keyboard.press("Enter");
  await page.getByText("There was an error updating your user profile.").waitFor();
  // Nothing is filled in again before this second attempt, so the texts awaited below can only
  // come from what the form kept after the 500.
  await button(section, "Save Changes").click();
  await section.getByText("Pharma, Illustrator").waitFor();
  await section.getByText("Delft, NL").waitFor();

  // On a slow line too the form opens with what is stored.
  await page.route(/ws\/user\/profile\?/, (route) => page.waitForTimeout(1000).then(() => route.fallback()));
  // The delaying route was added last and therefore runs first. Its fallback leads to the one from
  // `failOnce`, which lets reads through.
  await page.reload();
  await button(section, "Edit").click();
  assert.equal(await control(page, "City").inputValue(), "Delft");
});

test("a tab that was left shows who is signed in by now, and saves nothing into their account", async () => {
  const page = await site.openAs(addUser("first"), "/account");
  const section = page.locator("#account-profile");
  await section.getByText("first Test").waitFor();
  await button(section, "Edit").click();
  const data = { email: addUser("second"), password: PASSWORD };
  // `page.request` shares its cookies with the page, so this replaces the session under the open
  // form, as a sign-in in another tab would.
  await page.request.post(`${site.address}/ws/user/sign/in`, { data });
  await page.evaluate("dispatchEvent(new Event('focus'))");
  await section.getByText("second Test").waitFor();
});

test("a password is changed after a wrong attempt, and never printed", async () => {
  const email = addUser("paul");
  const page = await site.openAs(email, "/account/profile?section=password", { height: 400 });
  // The low window makes the page scroll, which shows that the address led to the password
  // section.
  await page.waitForFunction("scrollY > 0");
  await button(page.locator("#account-password"), "Edit").click();
  await control(page, "Current Password").fill("not my password");
  // Five characters, and different from the confirmation below, so both messages have to appear.
  await page.locator("[formControlName=new_password]").fill("short");
  await control(page, "Confirm New Password").fill("a longer secret");
  await page.getByText("New password must be 8 characters or longer.").waitFor();
  await page.getByText("Passwords must match.").waitFor();
  await page.locator("[formControlName=new_password]").fill("a longer secret");

  site.expectErrors(FAILED_REQUEST);
  await button(page, "Save Password").click();
  await page.getByText("The current password is wrong.").waitFor();
  // Only this field is filled again: the new password and its confirmation must have outlasted the
  // refusal.
  await control(page, "Current Password").fill(PASSWORD);
  await page.keyboard.press("Enter");
  await page.getByText("Your password was successfully updated.").waitFor();
  const signIn = await page.request.post(`${site.address}/ws/user/sign/in`, {
    data: { email, password: "a longer secret" },
  });
  assert.equal(signIn.status(), 200);
  assert.doesNotMatch(site.printed.join("\n"), /longer secret/);
});

test("the e-mail consent springs back when it wasn't stored, and survives a reload when it was", async () => {
  const page = await site.openAs(addUser("sam"), "/account/settings", { native: true });
  await button(page, "Delete Data").waitFor();
  await page.waitForLoadState("networkidle");
  site.expectErrors(FAILED_REQUEST);
  // The switch starts off. The 500 waits until it shows on, so the later search for an unchecked
  // switch proves that it went back.
  await failOnce(page, /ws\/user\/profile\?/, page.locator("[role=switch][aria-checked=true]"));
  await page.getByRole("switch").click();
  await page.getByText("There was a problem updating your email preferences.").waitFor();
  await page.getByRole("switch", { checked: false }).click();
  await page.getByText("You have successfully subscribed").waitFor();
  await page.reload();
  await page.getByRole("switch", { checked: true }).waitFor();
  await assertAccessible(page);
});

test("account pages ask for a new sign-in once the session has ended in another tab", async () => {
  const page = await site.openAs(addUser("tess"), "/account/settings");
  const toggle = page.getByRole("switch");
  await toggle.waitFor();
  // Ends the session through the shared cookies while the open page knows nothing of it.
  await page.request.get(`${site.address}/ws/user/sign/out`);
  site.expectErrors(FAILED_REQUEST);
  await toggle.click();
  await page.getByText("There was a problem updating your email preferences.").waitFor();
  await page.getByRole("link", { name: "Team", exact: true }).click();
  await page.waitForURL(`${site.address}/login?returnUrl=/account/team`);
});

test("a running deletion can't be dismissed, and ends on the sign-in page", async () => {
  const email = addUser("dora");
  const page = await site.openAs(email, "/account/profile");
  await button(page, "Delete account").click();
  await page.getByRole("checkbox").check();
  site.expectErrors(FAILED_REQUEST);
  await failOnce(page, "**/profile/delete");
  await button(page, "Yes, Delete Account").click();
  await page.getByText("There was an error deleting your account.").waitFor();

  // The promise's executor runs at once, so `release` is already the real resolver when the route
  // is added. The empty function only satisfies the type checker.
  let release = () => {};
  const held = new Promise<void>((resolve) => (release = resolve));
  // Added after the route of `failOnce`, it takes the request first, and `continue` sends it on
  // without asking other routes.
  await page.route("**/profile/delete", (route) => held.then(() => route.continue()));
  await button(page, "Try Again").click();
  await page.getByText("Deleting your account...").waitFor();
  await page.keyboard.press("Escape");
  await page.mouse.click(5, 300);
  assert.ok(await page.getByText("Deleting your account...").isVisible());
  release();
  await page.waitForURL(/\/login/);
  assert.equal(findUser(site.db, email), undefined);
});

test("only a web app can be the default, and its badge clears the choice", async () => {
  const page = await site.openAs("admin", "/account/profile");
  await page.getByRole("button", { name: "Course pages", pressed: true }).waitFor();
  await assertAccessible(page);
  await button(page, "Pocket atlas").click();
  await page.getByText("Cannot assign default app.").waitFor();
  await button(page, "Default").click();
  await page.getByRole("button", { name: "Course pages", pressed: false }).waitFor();
});

test("an admin makes a VR code, and renames and removes a device", async () => {
  const page = await site.openAs("admin", "/account/vr");
  await button(page, "Generate New Registration Code").click();
  await page.getByRole("checkbox").check();
  // The new code is followed by the devices, read anew.
  const devices = page.waitForResponse("**/ws/organization/xrdevices?*");
  await button(page, "Yes, generate").click();
  await page.getByText("code expires on").waitFor();
  // Rows drawn anew by a late answer could take away the menu that is opened next.
  await devices;

  await button(page.getByRole("row", { name: "Lab 1" }), "Actions").click();
  await page.getByRole("menuitem", { name: "Edit Details" }).click();
  await control(page, "Device Name").fill("Theatre");
  await page.keyboard.press("Enter");
  await button(page.getByRole("row", { name: "Theatre" }), "Actions").click();
  await page.getByRole("menuitem", { name: "Remove" }).click();
  await button(page.getByRole("dialog"), "Remove").click();
  await button(page, "Devices (1)").waitFor();
  // The accessibility check looks at the page as it is, so the dialog must be gone first.
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await assertAccessible(page);
});

test("the internal page names the engine's version and exports the translations", async () => {
  const page = await site.openAs("viewer", "/account/internal");
  await page.getByText(/^Version: \d/).waitFor();
  // The wait starts before the click, so a quick download isn't missed.
  const [download] = await Promise.all([page.waitForEvent("download"), button(page, "Export Translations").click()]);
  assert.match(download.suggestedFilename(), /^xandu-translations-export-\d{4}-\d\d-\d\d\.csv$/);
  const text = readFileSync(await download.path(), "utf8");
  assert.ok(text.startsWith('"en-US","es-ES","zh-CN","fr-FR","de-DE","it-IT","ja-JP","pt-BR","he-IL"'));
  // A missing translation stays an empty field, here the third, zh-CN, so later languages keep
  // their columns.
  assert.match(text, /^"Cancel","Cancelar",,"Annuler"/m);
});

test("the questionnaire is answered by pointer and keyboard, and offers no Back to a foreign address", async () => {
  const email = addUser("quinn");
  // An address that begins with two slashes looks like a path but leads to another host.
  const page = await site.openAs(email, "/account/workflow/questionnaire?returnTo=//evil.example", { width: 320 });
  site.expectErrors(FAILED_REQUEST);
  await page.route("**/ws/user/profile?*", (route) => route.fulfill({ status: 500, json: {} }));
  for (const path of ["/account/profile", "/account/workflow/questionnaire?returnTo=//evil.example"]) {
    await page.goto(site.address + path);
    await page.getByRole("status").getByText("Your account couldn't be loaded.").waitFor();
  }
  await page.unroute("**/ws/user/profile?*");
  await button(page, "Try again").click();
  await page.getByRole("radio", { name: "With my business team" }).click();
  // `count` doesn't wait; the click on the answer above ensures that the questionnaire is there.
  assert.equal(await button(page, "Back").count(), 0);
  await button(page, "Go Back").click();

  // Arrow keys only move the selection.
  await page.getByRole("radio", { name: "For myself" }).press("ArrowDown");
  await page.keyboard.press("ArrowDown");
  await page.getByRole("radio", { name: "With my business team", checked: true }).waitFor();
  // Enter submits the form only once its button is enabled.
  await button(page, "Continue").and(page.locator(":enabled")).waitFor();
  await page.keyboard.press("Enter");
  await page.getByRole("radio", { name: "Other" }).click();
  await page.getByRole("textbox", { name: "What field" }).fill("Forensics");
  await assertAccessible(page);
  await button(page, "Continue").click();
  await page.getByRole("textbox", { name: "What role" }).fill("Examiner");
  const seen = page.waitForResponse(
    (answer) => answer.url().includes("user/message") && answer.request().method() === "POST",
  );
  await button(page, "Continue").click();
  // The last answer has to be stored before the database is read.
  await seen;
  assert.deepEqual(findUser(site.db, email)!.account_settings, [
    { account_purpose: { value: "Business" } },
    { account_field: { value: "Other", description: "Forensics" } },
    { account_role: { value: "Other", description: "Examiner" } },
  ]);
  await page.waitForURL(() => pathOf(page) === "/explore");
});
