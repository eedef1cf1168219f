/*
 * Checks what surrounds the models: addresses, the header, the account menu, invitations, the
 * offline notice, messages between windows and the language. The tests share one site and its
 * database, but open pages of their own under the user whose rights they need. Where something
 * must not happen, they first wait for a sign that it could have, since a count taken too early
 * would prove nothing.
 */
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import { INVITES, type Invite } from "../../platform/teams.ts";
import { pathOf } from "./pages.ts";
import { type TestSite, startSite } from "./platform.ts";

let site: TestSite;
before(async () => {
  site = await startSite();
});
after(() => site.close());

test("addresses lead where they should", async () => {
  const visitor = await site.open("/?id=abc");
  await visitor.waitForURL(/login/);
  // The id is dropped on the way: the address to return to after signing in is the plain home
  // page.
  assert.equal(pathOf(visitor), "/login?returnUrl=/explore");

  const page = await site.openAs("creator", "/?id=abc");
  for (const [address, path, title] of [
    ["/?id=abc", "/explore", "Home | Kestrovane Xandu Platform"],
    ["/dashboard", "/results/bookmarks", "My Library | Kestrovane Xandu Platform"],
    ["/explore/search?type=Private", "/results/modules?type=Private", "Explore | Kestrovane Xandu Platform"],
    ["/nope", "/nope", "Human Anatomy and Disease in Interactive 3D | Kestrovane Xandu Platform"],
  ]) {
    await page.goto(site.address + address);
    // The title is awaited before the path is read, so that redirects have come to rest. An
    // unknown address keeps its path and gets the general title.
    await page.waitForFunction(`document.title === ${JSON.stringify(title)}`);
    // Comparing the beginning allows for parameters that are added on the way: "/dashboard" may
    // end at the library with a query behind it.
    assert.ok(pathOf(page).startsWith(path!), `${address} ended at ${pathOf(page)}`);
  }
  await page.getByText("404 Error. Page not found.").waitFor();
  await page.getByText("Go to our home page").click();
  await page.getByTestId("applicationHeader").waitFor();
});

test("the header offers what somebody may do, by the width of the window", async () => {
  const page = await site.openAs("viewer", "/explore");
  await page.getByRole("link", { name: "My Library" }).waitFor();
  await page.getByTestId("headerStudioButton").waitFor();

  await page.getByTestId("headerExploreButton").hover();
  await page.getByTestId("CardiologyGalleryCategory").click();
  await page.waitForURL(/results\/modules\?categoryId=Cardiology&type=Category/);
  // The menu has to close by itself once a category has been chosen; the same is asked of the side
  // navigation below.
  await page.getByTestId("exploreDropDownMenu").waitFor({ state: "detached" });

  await page.setViewportSize({ width: 600, height: 800 });
  await page.getByTestId("headerToggleSideNavButton").click();
  await page.getByRole("navigation", { name: "Site" }).getByText("My Library").click();
  await page.waitForURL(/results\/bookmarks/);
  await page.getByRole("navigation", { name: "Site" }).waitFor({ state: "detached" });
});

test("the account menu opens its dialogs and ends the session", async () => {
  const page = await site.openAs("admin", "/explore");
  const menu = page.getByTestId("userProfilePinButton");
  await menu.click();
  await page.getByRole("menuitem", { name: "About Kestrovane" }).click();
  await page.getByText("Version 4.0").waitFor();
  await page.keyboard.press("Escape");
  await menu.click();
  await page.getByTestId("LogoutButton").click();
  await page.waitForURL(/\/login/);
});

test("a team's invitation comes up once and lets somebody in", async () => {
  const invites = site.db.table<Invite>(INVITES);
  const invite = invites.find(({ email }) => email === "jonas@example.org")!;
  // An existing invitation is readdressed under its own id, so its other fields stay valid. This
  // must happen before the guest's page opens, as the heading is expected there without a reload.
  invites.set(invite.id, { ...invite, email: "guest@example.org" });
  const page = await site.openAs("guest", "/explore");
  await page.getByRole("heading", { name: "Join the Anatomy Lab Team!" }).waitFor();
  await page.getByRole("button", { name: "Join Group" }).click();
  await page.getByText("You have successfully joined a group.").waitFor();
  await page.getByRole("button", { name: "Reload" }).click();
  await page.getByTestId("userProfilePinButton").click();
  // The entry is looked for after the reload, which is when the new membership shows in the menu.
  await page.getByRole("menuitem", { name: "VR" }).waitFor();
});

test("losing the connection shows, each time anew", async () => {
  const page = await site.openAs("viewer", "/explore");
  await page.getByTestId("userProfilePinButton").waitFor();
  // Code that is still on its way would be lost too, and has a notice of its own.
  await page.waitForLoadState("networkidle");
  const notice = page.getByText("You are offline.");
  // The second round shows that dismissing the notice holds for that loss alone: going online and
  // offline again must bring it back.
  for (let loss = 1; loss <= 2; loss++) {
    await page.context().setOffline(true);
    await notice.waitFor();
    // Two clicks within 500 ms would be a double click, whose second one a new notice ignores.
    await page.getByRole("button", { name: "Dismiss" }).press("Enter");
    await notice.waitFor({ state: "detached" });
    await page.context().setOffline(false);
  }
  await page.context().setOffline(true);
  await notice.waitFor();
  // The banner leaves the header free.
  await page.getByRole("link", { name: "My Library" }).click();
  await page.getByRole("heading", { name: "We can't reach the service" }).waitFor();
  await page.context().setOffline(false);
  // The connection is restored first, and the button then has to finish the navigation that
  // failed, without a reload.
  await page.getByRole("button", { name: "Try again" }).click();
  await page.waitForURL(/\/results\/bookmarks/);
  await page.getByTestId("searchHeader").waitFor();
  site.expectErrors(/ERR_INTERNET_DISCONNECTED/);
});

test("another page of the platform is heard, a page from elsewhere isn't", async () => {
  const page = await site.openAs("viewer", "/explore");
  const openAbout = async () => {
    await page.getByTestId("userProfilePinButton").click();
    await page.getByRole("menuitem", { name: "About Kestrovane" }).click();
    await page.getByText("Version 4.0").waitFor();
  };
  const message = { type: "xandu.web.legacy", eventName: "sendUserClosesModalDialogBoxMessage" };
  // Sends the message from a window of the given origin. The page itself opens that window, which
  // is what gives it an opener to post to, and the target "*" lets the message arrive whatever the
  // two origins are.
  const post = async (origin: string) => {
    const [popup] = await Promise.all([
      page.waitForEvent("popup"),
      page.evaluate(`void open("${origin}/unsupported.html")`),
    ]);
    await popup.waitForLoadState();
    await popup.evaluate(`opener.postMessage(JSON.stringify(${JSON.stringify(message)}), "*")`);
    await popup.close();
  };
  await openAbout();
  // Records each message that reaches the window, whether or not the app acts on it.
  await page.evaluate("void addEventListener('message', ({ data }) => (window.lastMessage = data))");
  // The same server under another host name counts as another origin to the browser.
  await post(site.address.replace("127.0.0.1", "localhost"));
  // Without this wait, the dialog might be counted before the message had arrived, and the test
  // would pass even if the app obeyed it.
  await page.waitForFunction(`window.lastMessage?.includes("${message.eventName}")`);
  assert.equal(await page.getByText("Version 4.0").count(), 1);
  // The same message from the platform's own origin closes the dialog, so the origin alone made
  // the difference.
  await post(site.address);
  await page.getByText("Version 4.0").waitFor({ state: "detached" });
});

test("another language is chosen once and kept", async () => {
  const page = await site.openAs("viewer", "/account/settings");
  await page.getByRole("button", { name: "Select your locale" }).click();
  await page.getByTestId("spanishLocaleButton").click();
  await page.getByRole("link", { name: "Mi biblioteca" }).waitFor();
  assert.equal(await page.evaluate("document.documentElement.lang"), "es");
  // The choice has to survive a fresh load, not just the running app.
  await page.reload();
  await page.getByRole("link", { name: "Mi biblioteca" }).waitFor();

  await page.getByRole("button", { name: "Selecciona tu idioma" }).click();
  await page.getByTestId("germanLocaleButton").click();
  await page.getByRole("link", { name: "My Library" }).waitFor();
  assert.equal(await page.evaluate("document.documentElement.lang"), "en", "there are no German texts yet");
});
