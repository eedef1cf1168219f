/*
 * Plays the life of a team in a real browser: founding it, joining by mail, code or request,
 * changing roles, removing members, closing it, and what the page says when a request fails. The
 * tests share one site and its database, so users, members and teams left by one are there for the
 * next, and the order matters: a count of teams comes before another team is added, and the
 * creator's part of the page is checked before that member leaves. Pages do what is being tested,
 * while the tables are written directly to set a scene or to change something behind a page's
 * back. Codes and links are taken from the mails the site prints.
 */
import assert from "node:assert/strict";
import { readFileSync } from "node:fs";
import { after, test } from "node:test";
import type { Page } from "playwright-core";
import { type Organization, type User, addMember, findUser, newUser } from "../../platform/accounts.ts";
import type { StoredBookmark } from "../../platform/saved-models.ts";
import { assertAccessible } from "./accessibility.ts";
import { button, control, enter, pathOf, until } from "./pages.ts";
import { PASSWORD, startSite } from "./platform.ts";

/**
 * Started once, before the first test runs. Each test opens its own pages, but signs in to this
 * same site.
 */
const site = await startSite();
after(() => site.close());

/** Too narrow for the prompts that would come up over the page. */
const TABLET = { width: 900, height: 800 };
/**
 * What the browser's console says of a request that fails. A test that breaks requests on purpose
 * hands this to expectErrors first.
 */
const FAILED_REQUEST = /Failed to load resource/;
/**
 * Has an HTML tag and link syntax in it. The tests look for the name exactly as typed, so a page
 * that turned either into markup would no longer contain the text.
 */
const TEAM = "<b>Bones</b> [& co](//evil.example)";
const PIXEL = "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==";

const users = site.db.table<User>("user");
/**
 * The exclamation mark only quiets the type checker. A name that no team has gives undefined, and
 * the caller fails on the first property it reads.
 */
const teamNamed = (name: string) => site.db.table<Organization>("organization").find((team) => team.name === name)!;
/**
 * Exact, because a name otherwise matches any part of a label: "Role" would also find "Default
 * Member Role".
 */
const choice = (page: Page, name: string) => page.getByRole("combobox", { name, exact: true });
const heading = (page: Page, name: string) => page.getByRole("heading", { name }).waitFor();
const menuItem = (page: Page, name: string | RegExp) => page.getByRole("menuitem", { name });

/**
 * Gives the first group of the pattern from the latest matching mail, so a second code or link to
 * the same address wins over the first. Address and match must stand in the same printed entry. It
 * doesn't wait, so the mail has to be out before the call.
 */
function findInMail(to: string, pattern: RegExp): string {
  // An entry without a match, or a pattern without a group, adds nothing to the list, and the
  // assertion below then names the address and the pattern.
  const found = site.printed.filter((line) => line.includes(to)).flatMap((line) => pattern.exec(line)?.[1] ?? []);
  assert.ok(found.length, `A mail to ${to} with ${pattern}`);
  return found.at(-1)!;
}

function addUser(first_name: string): string {
  const email = `${first_name.toLowerCase()}@example.org`;
  users.update(newUser(site.db, { email, first_name, last_name: "Test", password: PASSWORD }).id, { verified: true });
  return email;
}

/**
 * Fills in the form as a newcomer would and types the mailed code. It returns right after the last
 * character, without waiting for what follows, so callers begin by waiting for something on the
 * next step.
 */
async function signUp(path: string, name: string, email: string): Promise<Page> {
  const page = await site.open(path, TABLET);
  // Once the invitation is used, it no longer says whose it was.
  if (path.includes("group_invite")) await heading(page, `Join the ${TEAM} team`);
  await control(page, "First Name").fill(name);
  await control(page, "Last Name").fill("Test");
  await control(page, "Email").fill(email);
  await control(page, "Password").fill(PASSWORD);
  // Listening starts before the key is pressed, or a quick answer could be missed. The answer has
  // to be there before the next line, since findInMail looks only once.
  await Promise.all([page.waitForResponse(/verification\/request/), page.keyboard.press("Enter")]);
  await control(page, "Enter code").pressSequentially(findInMail(email, /your code is (\w{6})/));
  return page;
}

/**
 * The button is sought within the member's row, as other rows can have one too, but the menu item
 * on the whole page. Part of the row's text is enough for the member, as long as no other row
 * contains it.
 */
async function chooseFor(page: Page, member: string, command: string) {
  await button(page.getByRole("row", { name: member }), "Actions").click();
  await menuItem(page, command).click();
}

// Four browsers take part: Fay founds the team, Ivy comes by mail, Cody by code and Dana by
// request. The counts of members follow from this order.
test("a team is founded, joined in three ways, looked after and closed", async () => {
  const founder = await signUp("/login/create", "Fay", "fay@example.org");
  await button(founder, "No thanks").click();
  await button(founder, "Back").click();
  await heading(founder, "We found your team");
  await button(founder, "No thanks").click();
  // The answer decides the next step: "For myself" leads to the question about the role, "With my
  // students" to the form for a team. Going back and choosing differently must lead down the other
  // path.
  await founder.getByRole("radio", { name: "For myself" }).click();
  await button(founder, "Continue").click();
  await heading(founder, "What role best describes you?");
  await button(founder, "Back").click();
  await founder.getByRole("radio", { name: "With my students" }).click();
  await button(founder, "Continue").click();
  await heading(founder, "Create your team");
  await button(founder, "Back").click();
  // The earlier choice must still be marked after going back, as the next click continues without
  // choosing again.
  await founder.getByRole("radio", { name: "With my students", checked: true }).waitFor();
  await button(founder, "Continue").click();

  // The file is made in memory and given to the input itself, so no file chooser opens and nothing
  // has to lie on the disk.
  await founder
    .locator("input[type=file]")
    .setInputFiles({ name: "logo.png", mimeType: "image/png", buffer: Buffer.from(PIXEL, "base64") });
  await button(founder, "Remove logo").waitFor();
  await control(founder, "School Name").fill(TEAM);
  await choice(founder, "# of Students").selectOption("<100");
  await control(founder, "School Website").fill("bones.example");
  await choice(founder, "Education Level").selectOption("Nursing School");
  await assertAccessible(founder);
  // On a slow line the answers given here are still being stored when the next question is answered.
  let store = () => {};
  // The function given to a Promise runs at once, so from here on "store" is the one that resolves
  // it, no longer the empty one.
  const stored = new Promise<void>((resolve) => (store = resolve));
  await founder.route("**/ws/user/profile?*", async (route) => {
    // Only the sending of answers is held up. Reading the profile goes on as usual, so the page
    // can move to its next steps.
    if (route.request().method() === "POST") await stored;
    await route.fallback();
  });
  await button(founder, "Create Team").dblclick();
  // Two rounds while the first answers are still held up: the first goes back from the invitations
  // and answers the question again, the second stays there.
  for (const step of ["Back", undefined]) {
    await founder.getByRole("radio", { name: "Faculty" }).click();
    await button(founder, "Continue").click();
    await heading(founder, "Invite members to join your team");
    if (step) await button(founder, step).click();
  }
  store();
  // Comma and line break together part the two addresses. Nobody signs up with the second one, so
  // that invitation stays open and must not count as a member later.
  await founder.getByRole("textbox").fill("ivy@example.org,\nnever@example.org");
  await choice(founder, "Role").selectOption("Creator");
  await button(founder, "Send invites").click();
  // Sending the invitations ends on this page. Waiting for it makes sure that the team is in the
  // table before it is looked up.
  await founder.waitForURL(`${site.address}/explore`);
  const team = teamNamed(TEAM);
  // Two are the team that was there from the start and the new one. A third would come from the
  // second click.
  assert.equal(site.db.table<Organization>("organization").all().length, 2, "a double click makes one team");
  // Searched as text, so it doesn't matter where in the details the logo's address is kept.
  assert.match(JSON.stringify(team.details), /logo_url/);

  await founder.goto(`${site.address}/account/team`);
  await founder.getByText(`You are in the ${TEAM} team.`).waitFor();
  await button(founder, "Manage").click();
  await founder.getByRole("tab", { name: "Team Access" }).click();
  // The domain of a public mail provider is refused. The same field must then accept another one,
  // without the refusal getting in the way.
  await control(founder, "Email domain").fill("gmail.com");
  await founder.getByText("You cannot use this domain.").waitFor();
  await control(founder, "Email domain").fill("example.org");
  await button(founder, "Add Domain").click();
  await button(founder, "Remove example.org").waitFor();
  await assertAccessible(founder);

  // Takes the link's path from the mail, up to the next space. With an invitation in it, signUp
  // first checks that the page names the team.
  const invited = await signUp(findInMail("ivy@example.org", /(\/login\S+)/), "Ivy", "ivy@example.org");
  await heading(invited, "What role best describes you?");

  const withCode = await site.openAs(addUser("Cody"), "/account/team", TABLET);
  await withCode.getByText("Have a team invite code").click();
  // The code is read from the founder's page, which is still open on the tab that shows it.
  await control(withCode, "Team Invite Code").fill(await control(founder, "Team Invite Code").inputValue());
  await button(withCode, "Join Team").click();
  // Fay, Ivy and Cody. The invitation that nobody used isn't counted.
  await button(withCode, "Members (3)").waitFor();

  const asking = await site.openAs(addUser("Dana"), "/account/team", TABLET);
  // Locators look anew at each use, so this one and the next serve for the failed attempt as well
  // as for the second.
  const request = button(asking.getByRole("listitem").filter({ hasText: TEAM }), "Request to Join");
  const failure = asking.getByText("There was an error with making this request.");
  site.expectErrors(FAILED_REQUEST);
  // Breaks off the first request only. The second attempt reaches the site without the route
  // having to be removed.
  await asking.route("**/ws/user/join/requests", (route) => route.abort(), { times: 1 });
  await request.click();
  await failure.waitFor();
  // A second click at once would be a double click.
  await request.press("Enter");
  await asking.getByText(`Your request to join the ${TEAM} team is pending`).waitFor();
  // The message of the failed attempt has to go once the second one succeeds. Two seconds keep a
  // message that lingers much longer from passing.
  await failure.waitFor({ state: "detached", timeout: 2000 });
  // The mailed link only opens the page with the request. The founder still has to approve it
  // there.
  await founder.goto(site.address + findInMail("fay@example.org", /(\/account\S+accept)/));
  await button(founder, "approve").click();
  await founder.getByText("Dana Test's request to join your team has been accepted.").waitFor();

  await chooseFor(founder, "Dana", "Change Role");
  // By key: on its way into a submenu that is still opening, the pointer can pass another item, which closes it.
  await menuItem(founder, /^Admin/).press("Enter");
  await button(founder, "Confirm Role Change").click();
  // Name and role have to stand in the same row, so another admin's row doesn't satisfy the wait.
  await founder.getByRole("row", { name: /Dana.*Admin/i }).waitFor();

  const models = site.db.table<StoredBookmark>("bookmark");
  const shared = models.find(({ access }) => access.length > 0)!;
  const [ivy, cody] = ["ivy", "cody"].map((name) => findUser(site.db, `${name}@example.org`)!.id);
  // Gives Ivy a model to hand over: a copy of one that is already shared, under its own id, with
  // her as the owner and its access pointing to the new team.
  models.set("ivys", { ...shared, id: "ivys", owner: ivy, access: [{ ...shared.access[0], group_id: team.id }] });
  await chooseFor(founder, "Ivy", "Remove From Team");
  await button(founder, "Remove").click();
  // The options are chosen by value, which is the user's id as text.
  await founder.getByRole("combobox", { name: "To User" }).selectOption(String(cody));
  await button(founder, "Transfer Content").click();
  await founder
    .getByText("1 user has been removed from the team and their content transferred to Cody Test.")
    .waitFor();
  // Dana had made it four, and without Ivy it is three again.
  await button(founder, "Members (3)").waitFor();
  // The message alone wouldn't show that the model really changed hands.
  assert.equal(models.get("ivys")?.owner, cody);

  await founder.goto(`${site.address}/account/profile`);
  await button(founder, "Close Team").click();
  await founder.getByRole("checkbox").check();
  // The dialog's button has the same name as the one that opened it, so it is sought within the
  // dialog.
  await button(founder.getByRole("dialog"), "Close Team").click();
  // Shown once the founder has no team left. Only then does Cody's page load again, or it could
  // still find the team open.
  await heading(founder, "Delete Account");
  await withCode.reload();
  await withCode.getByText("Your team was closed").waitFor();
  await button(withCode, "Dismiss").click();
  await withCode.getByText("Your team was closed").waitFor({ state: "detached" });
});

test("each role sees only its own part of the team page, also when the URL asks for more", async () => {
  const viewer = await site.openAs("viewer", "/account/team?section=pending-invites");
  await viewer.getByText("You are in the Anatomy Lab team.").waitFor();
  // The line before waits for the team's name, since a page that is still empty would also contain
  // none of these words.
  assert.doesNotMatch(await viewer.locator("app-team-manage").innerText(), /limit|Members|@/);

  const creator = await site.openAs("creator", "/account/team?section=join-requests");
  await creator.getByRole("row", { name: "Ada Marlow" }).waitFor();
  // The section in the URL isn't open to a creator, so the page puts the one it really shows in
  // its place.
  assert.equal(pathOf(creator), "/account/team?section=members");
  assert.doesNotMatch(await creator.locator("app-team-manage").innerText(), /Manage|Join Requests|Select All/);

  const admin = await site.openAs("admin", "/account/team?section=join-requests", { native: true });
  await admin.getByRole("row", { name: "Mina Sorensen" }).waitFor();
  await assertAccessible(admin);
  await admin.getByRole("button", { name: /^Members/ }).click();
  await button(admin, "Select All").click();
  await admin.getByRole("button", { name: /selected$/ }).click();
  // Waits for an item that must be there before counting the one that mustn't. Counting doesn't
  // wait, and a menu not yet open would give 0 as well.
  await menuItem(admin, "Remove From Team").waitFor();
  assert.equal(await menuItem(admin, "Export to CSV").count(), 0, "the phone app saves no files");

  const wholeClass = await site.open("/login/group?osptok=demo-classroom");
  // The sign-in has to be finished before the next page is opened. From the team page this shared
  // login is then sent back here.
  await wholeClass.waitForURL(`${site.address}/explore`);
  await wholeClass.goto(`${site.address}/account/team`);
  await wholeClass.waitForURL(`${site.address}/explore`);
});

// Needs the request from Mina Sorensen that the test before has only looked at. It is the single
// one, as the number on the button says.
test("an admin renews an expired invitation and denies a join request", async () => {
  const page = await site.openAs("admin", "/account/team?section=pending-invites");
  await chooseFor(page, "lucia", "Resend Invite");
  await page.getByRole("row", { name: /lucia.*pending/i }).waitFor();
  await button(page, "Join Requests (1)").click();
  await chooseFor(page, "Mina", "Deny Request");
  await button(page, "deny").click();
  await page.getByText("Mina Sorensen's request to join your team has been denied.").waitFor();
  // With the last request answered, that section has nothing left to show, and the page changes to
  // the members.
  await page.waitForURL(/section=members/);
});

test("somebody who was removed comes back by an admin's invitation only", async () => {
  const email = addUser("Remo");
  // Made a member in the table, so that the removal through the page is the first thing being
  // tested.
  addMember(site.db, teamNamed("Anatomy Lab").id, findUser(site.db, email)!.id, 2);
  const admin = await site.openAs("admin", "/account/team");
  await chooseFor(admin, "Remo", "Remove From Team");
  await admin.getByRole("combobox").selectOption("remove");
  await button(admin, "Remove").click();
  await admin.getByText("1 user has been removed").waitFor();

  site.expectErrors(FAILED_REQUEST);
  const refusal = "An administrator has to invite you to this team.";
  const pupil = await site.openAs(email, "/account/team", TABLET);
  await pupil.getByText("Have a team invite code").click();
  // The code itself is valid, as it lets another user into this team in the next test. What is
  // refused here is the person.
  await control(pupil, "Team Invite Code").fill("HEART42");
  await button(pupil, "Join Team").click();
  await pupil.getByText(refusal).waitFor();
  // The same code by another way, in the address of the sign-in page. It must not get round the
  // refusal.
  await pupil.goto(`${site.address}/login?code=HEART42`);
  await enter(control(pupil, "Email"), email);
  await enter(control(pupil, "Password"), PASSWORD);
  await pupil.getByText(refusal).waitFor();
  // They may ask, as newcomers do.
  await heading(pupil, "We found your team");

  // A second page for the same user, opened before the invitation exists. It learns of it only
  // when it is loaded again below.
  const invited = await site.openAs(email, "/account/team");
  await invited.getByText("Have a team invite code").waitFor();
  await button(admin, "Invite Members").last().click();
  await admin.getByRole("textbox", { name: "Invite via email" }).fill(email);
  await choice(admin, "Role").selectOption("Viewer");
  await button(admin, "Send invites").click();
  // The text can appear in more than one place, and waiting on several matches at once would be an
  // error.
  await admin
    .getByText(/have been sent/)
    .first()
    .waitFor();
  await invited.reload();
  await button(invited, "Join Group").click();
  await button(invited, "Reload").click();
  await invited.getByText("You are in the Anatomy Lab team.").waitFor();
});

test("failed requests don't keep a user from joining a team with its invite code", async () => {
  const page = await site.openAs(addUser("Gus"), "/account/settings", TABLET);
  site.expectErrors(FAILED_REQUEST);
  // Fails for the whole test, as no number of times is given. The list of teams never loads, and
  // joining by code has to work without it.
  await page.route("**/ws/user/join/requests?*", (route) => route.fulfill({ status: 500, body: "" }));
  await page.goto(`${site.address}/account/team`);
  await control(page, "Team Invite Code").fill("WRONG");
  await button(page, "Join Team").click();
  await page.getByText("This invite code is invalid or has expired.").waitFor();
  // The refused code stays in the field, to be corrected rather than typed again.
  assert.equal(await control(page, "Team Invite Code").inputValue(), "WRONG");

  await control(page, "Team Invite Code").fill("HEART42");
  // Meant for the moment after the code is accepted: the user has joined, but loading the profile
  // fails once. Trying again must show the team without asking for the code a second time.
  await page.route("**/ws/user/profile?*", (route) => route.fulfill({ status: 500, body: "" }), { times: 1 });
  await button(page, "Join Team").click();
  // Until the code is accepted, the list of teams has a button of the same name.
  await button(page.locator("app-profile-missing"), "Try again").click();
  await page.getByText("You are in the Anatomy Lab team.").waitFor();
});

test("a failed save of the team's settings isn't reported as done by a later change", async () => {
  const page = await site.openAs("admin", "/account/team");
  await button(page, "Manage").click();
  await control(page, "School Name").fill("Unsaved name");
  site.expectErrors(FAILED_REQUEST);
  // The three updates in this test end differently: this one fails with 500, the next is refused
  // with 409, and the last goes through to the site.
  await page.route("**/organization/update", (route) => route.fulfill({ status: 500, body: "" }), { times: 1 });
  await button(page, "Save Changes").click();
  await page.getByText("There was an error updating your team.").waitFor();
  await page.getByRole("tab", { name: "Team Access" }).click();
  const role = choice(page, "Default Member Role");
  const chosen = await role.inputValue();
  await page.route("**/organization/update", (route) => route.fulfill({ status: 409, json: {} }), { times: 1 });
  await role.selectOption("Viewer");
  // The list shows the new role at first and returns to the old one when the refusal arrives, so
  // this has to be asked repeatedly.
  await until("the refused role is taken back", async () => (await role.inputValue()) === chosen);
  await role.selectOption("Viewer");
  await page.getByText("Your team has been successfully updated.").waitFor();
  // The check of the domain fails, yet the button must become usable: not knowing isn't the same
  // as a refusal.
  await page.route("**/join/domain/check", (route) => route.fulfill({ status: 500, body: "" }));
  await control(page, "Email domain").fill("bones.org");
  await page.getByRole("button", { name: "Add Domain", disabled: false }).waitFor();
  await page.getByRole("tab", { name: "Profile" }).click();
  // The success just reported was about the role alone. The name that couldn't be saved is still
  // in its field, neither lost nor replaced by the stored one.
  assert.equal(await control(page, "School Name").inputValue(), "Unsaved name");
});

test("a list that couldn't be loaded isn't shown as an empty one", async () => {
  site.expectErrors(FAILED_REQUEST);
  // An empty page, so that the routes are in place before anything is loaded.
  const page = await site.newPage(TABLET);
  for (const list of ["invite?*", "xrdevices?*", "join/domains?*"])
    await page.route(`**/ws/organization/${list}`, (route) => route.fulfill({ status: 500, body: "" }), { times: 1 });
  // Signs in without the form. Requests made through the page share its cookies, so the next page
  // opens signed in.
  await page.request.post(`${site.address}/ws/user/sign/in`, {
    data: { email: "admin@example.org", password: PASSWORD },
  });
  await page.goto(`${site.address}/account/team`);
  await page.getByText("Couldn't be loaded: Pending Invites.").waitFor();
  await button(page, "Try again").click();
  await page.getByRole("button", { name: /^Pending Invites/ }).waitFor();
  await button(page, "Manage").click();
  await page.getByRole("tab", { name: "Team Access" }).click();
  await button(page, "Try again").click();
  // Exact, because every address at this domain contains the same text.
  await page.getByText("example.org", { exact: true }).waitFor();
  await page.goto(`${site.address}/account/vr`);
  await button(page, "Try again").click();
  await page.getByRole("row").first().waitFor();
});

test("a removal that fails after the member's models were handed over says both", async () => {
  addMember(site.db, teamNamed("Anatomy Lab").id, findUser(site.db, addUser("Tove"))!.id, 2);
  const page = await site.openAs("admin", "/account/team");
  site.expectErrors(FAILED_REQUEST);
  // Only the removal fails. Handing over the models is another request and goes through, so Tove
  // keeps the membership but not the content.
  await page.route("**/ws/organization/users", (route) => route.fulfill({ status: 500, body: "" }));
  await chooseFor(page, "Tove", "Remove From Team");
  await button(page, "Remove").click();
  await choice(page, "To User (Creator OR Admin)").selectOption({ label: "Ada Marlow(admin@example.org)" });
  await button(page, "Transfer Content").click();
  await page.getByText("1 user has not been removed. The content of 1 user has been transferred to Ada").waitFor();
});

test("an admin's dialogs know what another admin has changed meanwhile", async () => {
  const [first, second] = [addUser("Olga"), addUser("Pavel")].map((email) => findUser(site.db, email)!);
  const teams = site.db.table<Organization>("organization");
  // A copy of a complete team with its own id, name and code, so these changes don't touch the
  // team the other tests use.
  const team = teams.set(99, {
    ...teamNamed("Anatomy Lab"),
    id: 99,
    eid: "o99",
    name: "Joints",
    group_code: "JOINT11",
  });
  for (const { id } of [first, second]) addMember(site.db, team.id, id, 3);
  const page = await site.openAs(first.email, "/account/team", TABLET);
  await page.getByText("You are in the Joints team.").waitFor();
  // Changed in the table after the page has loaded the old name. The form must open with the new
  // one.
  teams.update(team.id, { name: "Joints and Ligaments" });
  await button(page, "Manage").click();
  await control(page, "School Name").waitFor();
  assert.equal(await control(page, "School Name").inputValue(), "Joints and Ligaments");

  await page.goto(`${site.address}/account/profile`);
  await button(page, "Close Team").click();
  await page.getByRole("checkbox").check();
  // Members are stored under team and user, here "99:" and Olga's id. She loses her place while
  // the dialog is already confirmed, so the request must fail, be explained, and leave no dialog
  // open.
  site.db.table("member").delete(`${team.id}:${first.id}`);
  site.expectErrors(FAILED_REQUEST);
  await button(page.getByRole("dialog"), "Close Team").click();
  await page.getByText("You are no longer in this team.").waitFor();
  await page.getByRole("dialog").waitFor({ state: "detached" });
});

// Comes after the tests that need the creator in the team, as the membership ends here.
test("a member who leaves hands their models to an admin, who finds a notice", async () => {
  const page = await site.openAs("creator", "/account/profile", TABLET);
  await button(page, "Need to leave the team?").click();
  await button(page, "Leave Team").click();
  await page.getByRole("checkbox").check();
  await button(page.getByRole("dialog"), "Leave Team").click();
  await heading(page, "Delete Account");
  const admin = await site.openAs("admin", "/account/team");
  // Month, day and year are matched by their form only, since the day is that of the run.
  await admin.getByText(/Chidi Okafor left the team on \w+ \d+, \d{4}/).waitFor();
});

test("formulas in names are exported as text, and a removal that fails halfway shows who is left", async () => {
  const template = findUser(site.db, "guest@example.org")!;
  // Sixty members, ids 1000 to 1059, more than one request removes at a time. Copied from an
  // existing user, so every other field is filled.
  for (let id = 1000; id < 1060; id++) {
    users.set(id, { ...template, id, email: `bulk${id}@example.org`, first_name: "=1+1", last_name: "<img src=x>" });
    addMember(site.db, teamNamed("Anatomy Lab").id, id, 1);
  }
  const page = await site.openAs("admin", "/account/team");
  // Capitals, though the addresses are in small letters: the search must ignore case. It also
  // limits "Select All" to these sixty.
  await page.getByPlaceholder("Search...").fill("BULK");
  // The grid states its full number of rows in an attribute, which holds even if only some of them
  // are drawn.
  await page.locator("[role=grid][aria-rowcount='60']").getByText("=1+1 <img src=x>").first().waitFor();
  await button(page, "Select All").click();
  await button(page, "60 selected").click();
  const [download] = await Promise.all([page.waitForEvent("download"), menuItem(page, "Export to CSV").click()]);
  assert.match(download.suggestedFilename(), /^kestrovane-members-\d{4}-\d\d-\d\d\.csv$/);
  const lines = readFileSync(await download.path(), "utf8").split("\r\n");
  // A spreadsheet takes a cell that begins with "=" as a formula. The apostrophe in front makes it
  // text, and the tag in the last name stays as it is.
  assert.deepEqual(lines.slice(0, 2), ['"Name","Email","Role"', `"'=1+1 <img src=x>","bulk1000@example.org","Viewer"`]);

  let batches = 0;
  site.expectErrors(FAILED_REQUEST);
  await page.route("**/ws/organization/users", (route) =>
    batches++ ? route.fulfill({ status: 500, body: "" }) : route.continue(),
  );
  await button(page, "60 selected").click();
  await menuItem(page, "Remove From Team").click();
  await page.getByRole("combobox").selectOption("remove");
  await button(page, "Remove").click();
  await page.getByText("Only a part of the changes was made.").waitFor();
  // The first batch removed 50 of the 60, so the grid must show the ten that are left, not the
  // list from before.
  await page.locator("[role=grid][aria-rowcount='10']").waitFor();

  await page.route("**/ws/organization/users?*", (route) => route.fulfill({ status: 500, body: "" }));
  await page.reload();
  await page.getByText("Couldn't be loaded: Members.").waitFor();
});
