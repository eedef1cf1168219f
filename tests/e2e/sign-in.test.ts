/*
 * Walks through signing in, signing up, invitations and password resets in a real browser, against
 * one site that the tests share. The helpers put text in by keyboard and return without checking
 * the outcome, so each test waits itself for the address or the sentence it expects. Codes and
 * links come from `site.printed`, where the newest line that names an address counts as its latest
 * mail. Accounts and teams changed by one test stay changed for the next, so order matters: the
 * test that replaces the viewer's password comes after those that sign in with the shared one.
 */
import assert from "node:assert/strict";
import { createRequire } from "node:module";
import { after, before, beforeEach, test } from "node:test";
import type { Page } from "playwright-core";
import { type Organization, findUser, organizationsOf } from "../../platform/accounts.ts";
import { INVITES, type Invite } from "../../platform/teams.ts";
import { button, control, inDocuments } from "./pages.ts";
import { type TestSite, startSite } from "./platform.ts";

/**
 * An ES module has no `require` of its own, so one is made here to find the script's path. The
 * script runs in the page, where `checkAccess` adds it.
 */
const axeFile = createRequire(import.meta.url).resolve("axe-core/axe.min.js");
/**
 * The width is also the limit that the last test holds the pages' contents to.
 */
const PHONE = { width: 360, height: 740 };
const PASSWORD = "anatomy-demo";

let site: TestSite;
before(async () => {
  site = await startSite();
});
after(() => site.close());
/** Refused requests are part of these tasks; everything else on the console is a fault. */
beforeEach(() => site.expectErrors(/status of 4\d\d/));

/** Types into whatever has the focus, as somebody without a mouse does. */
async function type(page: Page, label: string, text: string) {
  const field = control(page, label);
  await field.waitFor();
  // Asked in the page anew at each call, because the focus moves with each press of the tab key.
  const isFocused = () => field.evaluate((element) => element.matches(":focus"));
  // Fields take the focus when they appear; the others are reached with the tab key.
  for (let steps = 0; steps < 8 && !(await isFocused()); steps++) await page.keyboard.press("Tab");
  // The loop also ends after eight presses without success, so the focus has to be checked once
  // more before typing.
  assert.ok(await isFocused(), `The keyboard reaches "${label}"`);
  // What was typed before a failure is still there.
  await page.keyboard.press("ControlOrMeta+A");
  // The keys go to whatever has the focus, not to `field`. As the old text is selected, the first
  // character replaces it, which lets tests call this again on a filled field.
  await page.keyboard.type(text);
}

/**
 * The password is asked for after the address has been sent. `type` waits for its field, so no
 * other wait is needed between the two steps.
 */
async function signIn(page: Page, email: string, password = PASSWORD) {
  await type(page, "Email", email);
  await page.keyboard.press("Enter");
  await type(page, "Password", password);
  await page.keyboard.press("Enter");
}

/**
 * Stops at the last Enter, because callers expect different ends: the page for the code, or a
 * refusal.
 */
async function signUp(page: Page, email: string) {
  await type(page, "First Name", "Nele");
  await type(page, "Last Name", "Wolf");
  await type(page, "Email", email);
  await type(page, "Password", "a long password");
  await page.keyboard.press("Enter");
}

/** The newest code that the platform would have mailed to somebody. */
function mailedCode(email: string): string {
  // Looks once and doesn't wait, so callers first wait for a sign that the mail went out. Without
  // a mail the empty text matches nothing, and the assertion below reports it.
  const mail = site.printed.filter((line) => line.includes(email)).at(-1) ?? "";
  const code = /your code is (\w{6})/.exec(mail)?.[1];
  assert.ok(code, `A mail with a code to ${email}, not "${mail}"`);
  return code;
}

async function checkAccess(page: Page) {
  // The script lives in the current document and is gone after a navigation, so it is added at
  // each check.
  await page.addScriptTag({ path: axeFile });
  const found = await page.evaluate(async () => {
    const { axe } = globalThis as unknown as { axe: typeof import("axe-core") };
    // The page keeps its scale when a phone's keyboard opens.
    const rules = { "meta-viewport": { enabled: false } };
    const { violations } = await axe.run({ resultTypes: ["violations"], rules });
    // Results travel from the page to the test as plain data, so each violation becomes one line
    // with the first element it concerns.
    return violations.map(({ id, impact, nodes }) => `${impact}: ${id} at ${nodes[0]?.target.join(" ")}`);
  });
  assert.deepEqual(found, [], page.url());
}

for (const size of [{ width: 1280, height: 800 }, PHONE]) {
  test(`signing in leads to the page first asked for, ${size.width} pixels wide`, async () => {
    // The `&` matters: were the address put into `returnUrl` without encoding, `type` would become
    // a parameter of the login page and be missing at the end.
    const wanted = "/results/modules?categoryId=regional&type=Category";
    const page = await site.open(wanted, size);
    await page.waitForURL(/\/login\?returnUrl=/);
    await signIn(page, "creator@example.org");
    await page.waitForURL(site.address + wanted);

    await page.reload();
    // A redirect to the login page would come from requests made after loading. Comparing the
    // address before they are done could pass too early.
    await page.waitForLoadState("networkidle");
    assert.equal(page.url(), site.address + wanted, "a reload keeps the session");

    // Leaves a draft in the browser's storage, so that signing out has something to remove.
    await inDocuments(page, "readwrite", `put({ title: "Okafor's draft" }, "previewStory")`);
    await page.getByTestId("userProfilePinButton").press("Enter");
    // Listening starts before the key press, or a quick answer could be missed. It is awaited
    // before the next navigation, which could otherwise cut the request off.
    const signedOut = page.waitForResponse(/sign\/out/);
    await page.getByTestId("LogoutButton").press("Enter");
    await signedOut;
    await page.goto(`${site.address}/account/settings`);
    await page.waitForURL(`${site.address}/login?returnUrl=/account/settings`);
    const kept = await page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }]));
    const documents = await inDocuments(page, "readonly", "getAll()");
    // Looks for traces of the account, the draft and the team in both web storages and the stored
    // documents.
    assert.doesNotMatch(kept + JSON.stringify(documents), /creator|Okafor|Anatomy Lab/);
    await page.context().close();
  });
}

test("each failed sign-in has its own sentence", async () => {
  const page = await site.open("/login", PHONE);
  await type(page, "Email", "nobody@example.org");
  await page.keyboard.press("Enter");
  await page.getByText("Login failed, please try again.").waitFor();

  await type(page, "Email", "nobody");
  await page.keyboard.press("Enter");
  await page.getByText("Please enter a valid email.").waitFor();

  // The wrong password leaves the second step open, so the next attempt types the password alone
  // and not the address.
  await signIn(page, "viewer@example.org", "guessed");
  await page.getByText("The e-mail address or the password is wrong.").waitFor();
  await type(page, "Password", PASSWORD);
  await page.keyboard.press("Enter");
  await page.waitForURL(`${site.address}/explore`);
  await page.context().close();
});

test("members sign in through any team's link, and hear why another team doesn't take them", async () => {
  const teams = site.db.table<Organization>("organization");
  const own = teams.find(({ group_code }) => group_code === "HEART42")!;
  // A second team is made from the first, with its own id, `eid`, name and code so that the two
  // can be told apart. The viewer isn't a member of it.
  teams.set(99, { ...own, id: 99, eid: "o99", name: "Bones", group_code: "BONES11", partner_token: "" });
  for (const { group_code, name } of [own, teams.get(99)!]) {
    const page = await site.open(`/login?code=${group_code}`, PHONE);
    await page.getByRole("heading", { name: `Access the ${name} team` }).waitFor();
    await signIn(page, "viewer@example.org");
    await page.waitForURL(`${site.address}/explore`);
    await page.getByTestId("applicationHeader").waitFor();
    const reason = page.getByText("You are in a team already. Leave it before you join another one.");
    // `count()` looks once without waiting. The header awaited above shows that the application is
    // there, so a count of 0 means more than a page that is still empty.
    if (name === "Bones") await reason.waitFor();
    else assert.equal(await reason.count(), 0);
    await page.context().close();
  }
});

test("a sign-up with a team code ends in the team, once the address is verified", async () => {
  const email = "nele@example.org";
  const page = await site.open("/login", PHONE);
  // Loads the page again as if a link on another site had led here; the team code has to survive
  // that too.
  await page.goto(`${site.address}/login?code=HEART42`, { referer: "https://www.google.com/" });
  await button(page, "Sign Up").press("Enter");
  await page.getByRole("heading", { name: "Join the Anatomy Lab team" }).waitFor();
  await signUp(page, email);
  await page.waitForURL(/\/login\/verify-email/);

  await type(page, "Enter code", "abcdef");
  await page.getByText("The code wasn't valid. Please try again or request a new code.").waitFor();
  await page.getByRole("link", { name: "Resend code" }).press("Enter");
  await page.getByText(`We just sent a code to ${email}.`).waitFor();
  // Lower case shows that people needn't copy a code's capitals. The confirmation awaited above
  // makes sure that the new mail is there to be read.
  await type(page, "Enter code", mailedCode(email).toLowerCase());
  await page.waitForURL(/\/account\/workflow\/questionnaire\?question=role/);
  // `page.request` shares the cookies of the page, so this is the profile of the person who just
  // signed up.
  const profile = await (await page.request.get(`${site.address}/ws/user/profile`)).text();
  assert.match(profile, /Anatomy Lab/);
  await page.getByRole("radio").first().click();
  await button(page, "Continue").click();
  await page.waitForURL(`${site.address}/explore`);
  await page.context().close();
});

test("a code that has expired is refused, and a new one lets people in", async () => {
  const email = "late@example.org";
  const page = await site.open("/login/create", PHONE);
  const mailed = page.waitForResponse(/verification\/request/);
  await signUp(page, email);
  await mailed;
  assert.equal(site.printed.filter((line) => line.includes(email)).length, 1, "one mail, so no doubt about the code");
  // Moves the end of the code's life to a millisecond ago, which spares the test the real wait.
  // The row is found by the user's id, so the sign-up has to be complete by now.
  site.db.table<{ until: number }>("verification").update(findUser(site.db, email)!.id, { until: Date.now() - 1 });

  const refusal = page.getByText("The code wasn't valid. Please try again or request a new code.");
  await type(page, "Enter code", mailedCode(email));
  await refusal.waitFor();
  // One tab from the code's field reaches the control that sends a new code.
  await page.keyboard.press("Tab");
  await page.keyboard.press("Enter");
  await page.getByText(`We just sent a code to ${email}.`).waitFor();
  await refusal.waitFor({ state: "hidden" });
  await type(page, "Enter code", mailedCode(email));
  // Without a team code the way leads to joining a team, not to the questionnaire as in the test
  // before.
  await page.waitForURL(`${site.address}/account/workflow/team/join`);
  await page.context().close();
});

test("an invitation that has expired says so at once, and again when the sign-up leaves it out", async () => {
  // Key and address come from the same invitation, so a mismatch between them can't be the reason
  // for the refusal.
  const { key, email } = site.db.table<Invite>(INVITES).find((invite) => invite.email === "lucia@example.org")!;
  const page = await site.open(`/login/create?group_invite=${key}`, PHONE);
  const refusal = page.getByText("This invite code is invalid or has expired.");
  await refusal.waitFor();
  await signUp(page, email);
  await page.waitForURL(/\/login\/verify-email/);
  await refusal.waitFor();
  // The account exists although the invitation was refused, but it belongs to no team.
  assert.deepEqual(organizationsOf(site.db, findUser(site.db, email)!.id), []);
  await page.context().close();
});

test("an address that needs reCAPTCHA is told that this build has none", async () => {
  const page = await site.open("/login/create");
  await signUp(page, "nele@somewhere.example");
  await page.getByText("reCAPTCHA is missing in this build").waitFor();
  await page.context().close();
});

test("a forgotten password is replaced through the mail that it brings", async () => {
  const page = await site.open("/login/reset", PHONE);
  await type(page, "Email", "viewer@example.org");
  // The page first ends the session that there may be.
  await page.getByRole("button", { name: "Send reset instructions", disabled: false }).waitFor();
  // Enter submits nothing while a form's submit button is disabled, hence the wait above.
  await page.keyboard.press("Enter");
  await page.getByRole("heading", { name: "Check your email" }).waitFor();
  const mail = site.printed.findLast((line) => line.includes("viewer@example.org")) ?? "";
  const link = /http\S+/.exec(mail)?.[0];
  assert.ok(link, `A mail with a link, not "${mail}"`);
  await page.goto(link);
  await checkAccess(page);
  await type(page, "New password", "another password");
  await page.keyboard.press("Enter");
  await page.getByRole("link", { name: "Sign in" }).press("Enter");
  // Signing in again with the new password proves that it was stored, not just accepted by the
  // form.
  await signIn(page, "viewer@example.org", "another password");
  await page.waitForURL(`${site.address}/explore`);
  await page.context().close();
});

test("a whole class comes in with its partner's token, and a wrong one is explained", async () => {
  const page = await site.open("/login/group?osptok=wrong", PHONE);
  await page.getByText("invalid Quen token [Error Code: OSIH01.00111].").waitFor();
  await checkAccess(page);
  await page.goto(`${site.address}/login/group?osptok=demo-classroom`);
  await page.waitForURL(`${site.address}/explore`);
  await page.context().close();
});

test("addresses in the query never lead out of the application", async () => {
  // A full address, one that takes over the page's protocol, a script, and the login page itself,
  // which would lead in a circle. All four end at the usual start page instead.
  for (const address of ["https://evil.example/", "//evil.example", "javascript:alert(1)", "/login"]) {
    const page = await site.open(`/login?returnUrl=${encodeURIComponent(address)}`);
    await signIn(page, "admin@example.org");
    await page.waitForURL(`${site.address}/explore`);
    await page.context().close();
  }
});

test("everybody can use the sign-in pages", async () => {
  for (const path of ["", "/create?code=HEART42", "/reset", "/verify", "/verify-email?email=a@example.org&token=x"]) {
    const page = await site.open(`/login${path}`, PHONE);
    await page.getByRole("heading").first().waitFor();
    await page.waitForLoadState("networkidle");
    await checkAccess(page);
    // Content that sticks out widens the document: at 375 pixels, say, the page would scroll
    // sideways on a phone of 360.
    const width = await page.evaluate<number>("document.documentElement.scrollWidth");
    assert.ok(width <= PHONE.width, `${path} fits the phone`);
    await page.context().close();
  }
});
