/*
 * Puts the viewer into frames on pages of another origin and checks what passes between the two:
 * commands going in, answers and events coming out. Most tests build their page with embed or the
 * markup helpers and talk to it through Embedded, where call waits for an answer, post goes
 * without one, and record and getHeard collect events. The first test takes the names of the
 * procedures from their source and holds them against its cases and the documentation. The others
 * cover readers' actions, loading order, who may connect, odd parameters, URL keys and the phone
 * app. The site and the second server start once and serve all the tests.
 */
import assert from "node:assert/strict";
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { after, before, test } from "node:test";
import { pathToFileURL } from "node:url";
import { NO_ANSWER, getCases } from "./embed-procedure-cases.ts";
import { type Answer, Embedded, embeddingMarkup, frameMarkup, scriptMarkup, startOtherSite } from "./embedding-page.ts";
import { HEART_ID, button, chapterReady, until } from "./pages.ts";
import { type PageOptions, type TestSite, startSite } from "./platform.ts";

/**
 * Paths count from two folders above this one, so the tests don't depend on the directory they are
 * started from.
 */
const read = (path: string) => readFileSync(join(import.meta.dirname, "..", "..", path), "utf8");

/** Every command but the five that only the phone app's shell sends. */
const PROCEDURES = [...new Set(read("app/publish/api/embed-api-command.ts").match(/(?<= = ")[^"]+/g))].filter(
  (name) => !name.startsWith("native.") || name === "native.setSdkOffline",
);

let site: TestSite;
let otherSite: Awaited<ReturnType<typeof startOtherSite>>;
// Neither server needs the other, so they start together; void keeps the assigned pair from
// becoming the hook's result.
before(async () => void ([site, otherSite] = await Promise.all([startSite(), startOtherSite()])));
after(async () => {
  otherSite.close();
  await site.close();
});

/**
 * Serves a page with the frame and its script from the other origin. The options are spread last,
 * so a caller can override the reduced motion.
 */
async function embed(query: string, options?: PageOptions, path?: string): Promise<Embedded> {
  const url = otherSite.urlOf(embeddingMarkup(site.address, query, path));
  return new Embedded(await site.open(url, { reducedMotion: true, ...options }));
}

/**
 * Tells the tests which model is loaded, since the title changes with it.
 */
const getTitle = async (viewer: Embedded) => (await viewer.call("scene.metadata")).title as string;

test("every procedure answers and acts for a page on another origin, and the documentation names it", async () => {
  const viewer = await embed("m=heart&ui-fadeout=0&ui-info=false");
  // The samples that have layers are whole bodies, which are slow to draw without a graphics card.
  await viewer.page.route(/test\/layered\.json/, async (route) => {
    // The femur's story stands in for the layered sample: its first chapter gets three layers of
    // one bone each, all with the same name, and empty ui settings.
    const url = `${site.address}/content/modules/production/maleAdult/femur.json`;
    const story = await (await route.fetch({ url })).json();
    const layers = ["patella", "tibia", "femur"].map((bone) => ({ name: "Bones", objectIds: [`body-left_${bone}`] }));
    await route.fulfill({
      json: { ...story, chapters: [{ ...story.chapters[0], ui: {}, visibilityLayers: { layers } }] },
    });
  });
  // The viewer itself lists its events, and recording starts before the cases run, so that what
  // they set off is caught.
  const { apiEvents } = await viewer.call("xandu.info");
  await viewer.record(apiEvents);
  const cases = getCases(viewer);
  // The names come from a pattern run over source text, so a change in how that source is written
  // could drop some without an error. The fixed count notices this, and has to be adapted when a
  // command is added.
  assert.equal(PROCEDURES.length, 117);
  // Sets, because a procedure may have several cases; what fails here is a procedure without a
  // case or a case for an unknown name.
  assert.deepEqual(new Set(cases.map(([name]) => name)), new Set(PROCEDURES));
  const documentation = read("docs/embed-api.md");
  // Comparing with an empty list makes a failure print the names that the documentation lacks.
  assert.deepEqual(
    [...PROCEDURES, ...apiEvents].filter((name) => !documentation.includes(`\`${name}\``)),
    [],
  );

  // Until the last chapter is there the loader may open again.
  await viewer.call("timeline.getPlaybackSpeed");
  // Failures are gathered so that one run shows them all. The cases share one viewer and run in
  // their listed order, so each meets the state that the earlier ones left.
  const failures: string[] = [];
  for (const [name, given, expected, effect] of cases) {
    try {
      // Parameters given as a function are made only at this point, so they can depend on what
      // earlier cases did.
      const params: unknown = typeof given === "function" ? given() : given;
      if (expected === NO_ANSWER) await viewer.post(name, params);
      else if (typeof expected === "function") expected(await viewer.call(name, params));
      else assert.deepEqual(await viewer.call(name, params), expected);
      await effect?.();
    } catch (error) {
      failures.push(`${name} ${JSON.stringify(given)}: ${(error as Error).message.slice(0, 400)}`);
    }
  }
  assert.equal(failures.length, 0, failures.join("\n"));

  const heard = await viewer.getHeard();
  // The position can be read as a pair or by name, so the keys 0 and 1 stand beside x and y.
  assert.deepEqual(Object.keys(heard["hotspots.positionUpdated"][0].canvasPosition), ["0", "1", "x", "y"]);
  const shares: number[] = heard["xandu.progress"].map(({ progress }) => progress);
  // Progress has to rise strictly, except that a 0 may start it afresh: 0, 0.4, 1, 0, 0.5 passes,
  // while 0.4 followed by 0.4 or 0.3 fails.
  assert.ok(shares.every((share, index) => !share || share > (shares[index - 1] ?? 0)));
  // Events that need a reader's hand are left to the next test. Beyond those, exactly the three
  // names below may stay unheard, so one that falls silent fails the test, and so does one of the
  // three when it is heard.
  const unheard = apiEvents.filter((name: string) => !heard[name] && !READER_EVENTS.includes(name));
  assert.deepEqual(unheard, ["error", "native.debugMessage", "native.share"]);
});

/**
 * A name in this list is excused in the test above and required in the one below, so a new entry
 * needs a step there that sets it off.
 */
const READER_EVENTS = [
  ...["hotspots.entered", "hotspots.left", "hotspots.picked", "labels.entered", "labels.left", "labels.picked"],
  ...["whiteboard.drawingStarted", "whiteboard.drawingFinished", "whiteboard.modeUpdated"],
  ...["quiz.answerSelected", "quiz.completed", "xandu.canvasResized"],
];

test("what the reader does reaches the embedding page", async () => {
  const viewer = await embed("m=skull_quiz&ui-fadeout=0");
  const { page } = viewer;
  await viewer.record(READER_EVENTS);
  await viewer.call("labels.create", { labelId: "jaw", objectId: "body-mandible", title: "Jaw", flyTo: false });
  await viewer.frame.locator("app-story-label .tag").click();
  // Leaving the label with the pointer and making the frame taller are steps for two of the listed
  // events, labels.left and xandu.canvasResized.
  await page.mouse.move(5, 5);
  await page.evaluate("document.querySelector('iframe').height = 700");

  const { questions } = await viewer.call("quiz.set", { startNumber: 3 });
  // The question brings the id of its right answer, from which the text to click is looked up, so
  // the test doesn't depend on the wording.
  const [{ questionId, answerId, answers }] = questions;
  await viewer.call("quiz.enter");
  const right = answers.find((answer: Answer) => answer.answerId === answerId).displayText;
  await viewer.frame.locator("app-view-quiz").getByText(right, { exact: true }).click();
  await viewer.call("quiz.submit", { questionId, answerIds: [answerId] });
  await viewer.call("quiz.next");
  await viewer.call("quiz.exit");

  await viewer.record(["scene.picked"]);
  // A pick by hovering and one by a click arrive as the same event and differ in its click field,
  // which may be absent.
  const isPicked = async (byClick: boolean) =>
    !!(await viewer.getHeard())["scene.picked"]?.some(({ click }) => !!click === byClick);
  // The model shows again a moment after the quiz has closed.
  await until("the model is picked by hovering", async () => {
    // A hover needs movement, so each try visits two points; a pointer resting at one place would
    // send nothing new.
    for (const x of [395, 400]) await page.mouse.move(x, 250);
    return isPicked(false);
  });
  // Once: a second click nearby would be a double click, which moves the camera.
  await page.mouse.click(400, 250);
  await until("the model is picked by a click", () => isPicked(true));
  await button(viewer.frame, "Draw").click();
  // The stroke closes the menu and counts.
  await button(viewer.frame, "Brush").click();
  await viewer.frame.getByRole("menu").waitFor();
  await page.mouse.move(500, 300);
  await page.mouse.down();
  await page.mouse.move(540, 340, { steps: 3 });
  await page.mouse.up();
  await button(viewer.frame, "Eraser").click();
  // Answers and events travel in order.
  await viewer.call("camera.info");

  const heard = await viewer.getHeard();
  assert.deepEqual(
    READER_EVENTS.filter((name) => !heard[name]),
    [],
  );
  // Whole lists are compared, so a pick that was reported twice would fail as well.
  assert.deepEqual([heard["labels.picked"], heard["hotspots.picked"]], [[{ labelId: "jaw" }], [{ id: 1 }]]);
  // The answer was clicked in the frame and then submitted by a call, and still just one event may
  // report it.
  assert.deepEqual(heard["quiz.answerSelected"], [{ questionId, answerId, correctAnswerIds: [answerId] }]);
  assert.partialDeepStrictEqual(heard["quiz.completed"], [
    { score: 100, questionAnswers: { [questionId]: [answerId] } },
  ]);
});

test("with disable-scroll a finger scrolls past the model and turns it sideways", async () => {
  // The tall paragraph gives the embedding page room to scroll; without it scrollY could stay at 0
  // whatever the frame lets through.
  const markup = `${embeddingMarkup(site.address, "m=femur&disable-scroll=true")}<p style="height: 2000px">`;
  const viewer = new Embedded(await site.open(otherSite.urlOf(markup), { touch: true, reducedMotion: true }));
  const { page } = viewer;
  // Playwright's touchscreen can only tap, so the swipes are sent as raw touch events over the
  // DevTools protocol.
  const finger = await page.context().newCDPSession(page);
  // Moves one finger from a fixed start in five steps: swipe(-200, 0) passes x at 560, 520, 480,
  // 440 and 400. The end carries no points, as no finger is left on the screen.
  const swipe = async (wayX: number, wayY: number) => {
    const touch = (type: "touchStart" | "touchMove" | "touchEnd", ...touchPoints: { x: number; y: number }[]) =>
      finger.send("Input.dispatchTouchEvent", { type, touchPoints });
    await touch("touchStart", { x: 600, y: 400 });
    for (const part of [0.2, 0.4, 0.6, 0.8, 1])
      await touch("touchMove", { x: 600 + part * wayX, y: 400 + part * wayY });
    await touch("touchEnd");
  };
  const { position } = await viewer.call("camera.info");
  await swipe(-200, 0);
  await until("the model has turned", async () => (await viewer.call("camera.info")).position.x !== position.x);
  // Checked before the second swipe, because that one is meant to scroll the page.
  assert.equal(await page.evaluate("scrollY"), 0);
  await swipe(0, -200);
  await page.waitForFunction("scrollY > 0");
});

test("two frames don't hear each other, whether frame or script loads first, and a reloaded one works again", async () => {
  const frames = ["femur", "skull_lateral"].map((name) =>
    frameMarkup(`${site.address}/viewer/?m=${name}`, name, [300, 300]),
  );
  // This runs straight after the frames in the markup, so the client can send before its viewer is
  // ready. The request must be kept until the two connect, and its answer lands in window.early.
  const early = `<script>var femur = new XanduAPI("femur"); femur.send("scene.info", (info) => (window.early = info))</script>`;
  const page = await site.open(otherSite.urlOf(scriptMarkup(site.address) + frames.join("") + early));
  const [femur, skull] = [new Embedded(page, "femur"), new Embedded(page, "skull_lateral")];
  // The second frame takes the opposite order: its client is made only after its chapter has
  // appeared.
  await chapterReady(skull.frame);
  await page.evaluate("void (window.skull_lateral = new XanduAPI('skull_lateral'))");
  await Promise.all([femur.record(["scene.xrayEnabled"]), skull.record(["scene.xrayEnabled"])]);
  assert.match(await getTitle(skull), /Skull/);
  await femur.call("scene.enableXray");
  assert.match(await page.evaluate("early.name"), /Femur/);
  // Both clients listened for the same event, but only the femur was switched to x-ray, so the
  // other's record has to be empty.
  assert.deepEqual([await femur.getHeard(), await skull.getHeard()], [{ "scene.xrayEnabled": [true] }, {}]);

  await page.evaluate("{ skull_lateral.destroy(); window.skull_lateral = new XanduAPI('skull_lateral') }");
  assert.match(await getTitle(skull), /Skull/, "a component that mounts again makes a client of its own");

  await page.evaluate(`document.getElementById("femur").src += "&again"`);
  // The reload replaced the viewer but not the client in the page, so the earlier subscription
  // must be made again for a second true to join the first.
  await femur.call("scene.enableXray");
  assert.deepEqual(await femur.getHeard(), { "scene.xrayEnabled": [true, true] });

  // Both loads wait for the URL's own model, and the second overtakes the first.
  await page.evaluate(`document.getElementById("femur").src += "&again"`);
  await femur.post("scene.load", "production/maleAdult/humerus");
  // The humerus was asked for first and posted without waiting. The later request must win, which
  // the skull's title at the end confirms.
  assert.equal(await femur.call("scene.load", "production/maleAdult/skull_lateral"), null);
  // Acts at once, so it would do nothing while the new model still loads.
  await femur.call("scene.isolateObject", "body-mandible");
  const { objects } = await femur.call("scene.info");
  assert.deepEqual([objects["body-mandible"].shown, objects["body-frontal_bone"].shown], [true, false]);
  assert.match(await getTitle(femur), /Skull/);
});

test("a page opened from a file connects, and keeps its focus", async () => {
  const folder = mkdtempSync(join(tmpdir(), "embed-"));
  const file = join(folder, "page.html");
  // Browsers give a page from a file the origin null, so connecting can't depend on the embedding
  // page having a host.
  writeFileSync(file, embeddingMarkup(site.address, "m=femur", "/widgets/acme/"));
  const viewer = new Embedded(await site.open(pathToFileURL(file).href));
  assert.match(await getTitle(viewer), /Femur/);

  // A window that the embedding page opens in the viewer leaves the keyboard with that page.
  await viewer.call("ui.setTutorial", { enabled: true });
  await button(viewer.frame, "Start Tutorial").waitFor();
  // One more answered call after the window has appeared leaves time for a late change of focus to
  // show.
  await viewer.call("camera.info");
  // BODY means that nothing on the embedding page has the focus; had the viewer taken it, the
  // active element would be the IFRAME.
  assert.equal(await viewer.page.evaluate("document.activeElement.tagName"), "BODY");
  rmSync(folder, { recursive: true });
});

test("only the parent connects, and the procedures aren't fetched before it does", async () => {
  // A sibling frame that posts a connect and a command to the viewer every 20 milliseconds and
  // sets top.answered when it hears any message. It reaches the viewer as top[0], so the viewer's
  // frame has to come first in the markup.
  const stranger = `<iframe id="stranger" srcdoc="<script>
    onmessage = () => (top.answered = true);
    setInterval(() => ['{&quot;action&quot;:&quot;connect&quot;}', '{&quot;call&quot;:&quot;input.disable&quot;}'].forEach((text) => top[0].postMessage(text, '*')), 20)
  </script>"></iframe>`;
  const markup = frameMarkup(`${site.address}/viewer/?m=femur`) + stranger + scriptMarkup(site.address);
  const page = await site.newPage();
  const scripts: Promise<string>[] = [];
  // Listening starts before the page is opened, so no script is missed. A body that can't be read
  // counts as empty text.
  page.on("response", (response) => response.url().endsWith(".js") && scripts.push(response.text().catch(() => "")));
  // The script with the procedures is recognised by one of their names in its text, whatever its
  // file is called.
  const hasProcedures = async () => (await Promise.all(scripts)).some((text) => text.includes("scene.colorObjects"));
  await page.goto(otherSite.urlOf(markup));
  const viewer = new Embedded(page);
  await chapterReady(viewer.frame);
  assert.equal(await hasProcedures(), false);
  await page.evaluate("void (window.viewer = new XanduAPI('viewer'))");
  await viewer.call("camera.info");
  // The check before connecting would also pass if the search never matched; finding the script
  // now shows that it works.
  assert.equal(await hasProcedures(), true);
  assert.equal(await page.evaluate("window.answered"), undefined);
  // The sibling frame's command was input.disable, so this element's absence shows that it had no
  // effect.
  assert.equal(await viewer.frame.locator(".view-page__blocker").count(), 0);
});

for (const native of [false, true])
  test(`the API starts ${native ? "in the phone app " : ""}although its code couldn't be fetched at first`, async () => {
    site.expectErrors(/Failed to load resource/);
    const page = await site.newPage({ native });
    let failures = 0;
    await page.route(/chunk-.*\.js/, async (route) => {
      const response = await route.fetch();
      const isNeeded = (await response.text()).includes("scene.colorObjects");
      // Only the script with the procedures is held back, and only twice: the counter reads 0 and
      // 1 for the aborted requests and 2 for the one let through, which leaves it at 3. More than
      // 2 at the end therefore means that the viewer asked again after both failures.
      return isNeeded && failures++ < 2 ? route.abort() : route.fulfill({ response });
    });
    await page.goto(native ? site.address : otherSite.urlOf(embeddingMarkup(site.address, "m=femur")));
    if (native) await page.waitForFunction("window.XanduWindowAPI");
    else assert.match(await getTitle(new Embedded(page)), /Femur/);
    assert.ok(failures > 2);
  });

test("the viewer goes on after any parameters, runs no markup and calls no URL from outside", async () => {
  site.expectErrors(/could not be opened/, /Failed to load resource.*bookmarks\/data/);
  const viewer = await embed("m=skull_quiz");
  const requests: string[] = [];
  // Listening begins before any markup is handed over; the addresses are searched for the word
  // bait at the end.
  viewer.page.on("request", (request) => requests.push(request.url()));
  const objectId = "body-mandible";
  const start = await viewer.call("camera.info");
  // Each address in the bait contains that word and each handler would set window.ran, so two
  // checks at the end cover them all. In the images below, %77 is an encoded w, which spells the
  // same path in another way.
  const markup = `Bait ![](/ws/bait) <img src="/ws/bait" onerror="window.ran = 1"><svg onload="window.ran = 1">`;
  const images = [{ type: "images", images: [{ urls: { default: "/ws/bait", large: "/%77s/bait" } }] }];
  await viewer.call("labels.create", { labelId: "bait", objectId, title: markup, description: markup });
  await viewer.call("annotations.update", { annotationId: "bait", contentBlocks: images });
  await viewer.post("labels.select", "bait");
  // The label must have been drawn before the absence of requests and scripts means anything.
  await viewer.frame.locator("app-story-label").getByText("Bait").first().waitFor({ state: "attached" });

  // Each value comes as the parameters, as every field that a procedure reads, and as all but the ids.
  await viewer.page.evaluate(`{
    const fields = "x y z pitch yaw position target up animationDuration time index scale title description tintColor opacity saturation translate rotate colors colorStops width quality worldPos offset labelOffset canvasPosition direction flyToCamera contentBlocks states theme startNumber settings answerIds orbit friction loader camera labels objects background chapterScope ${objectId}".split(" ");
    const ids = { objectId: "${objectId}", labelId: "bait", annotationId: "bait", id: 1 };
    const infinite = JSON.rawJSON("1e999");
    const polluting = JSON.parse('{"__proto__": {"polluted": true}, "constructor": {"prototype": {"polluted": true}}}');
    const values = [null, "__proto__", "x".repeat(20000), infinite, -1e300, [infinite, null, {}], { x: infinite }, polluting];
    const named = (value, names) => Object.fromEntries(names.map((name) => [name, value]));
    for (const name of ${JSON.stringify(PROCEDURES.filter((name) => !/snapshot|setOndemand|setTutorial|destroy/.test(name)))}) {
      for (const value of values) {
        const all = named(value, [...fields, ...Object.keys(ids), "chapterId", "questionId"]);
        for (const params of [value, all, { ...named(value, fields), ...ids }]) viewer._rpc.call(name, params);
      }
    }
  }`);
  // A word, a negative and a huge width must all be answered, with an image as a data URL or with
  // null, which String turns into text for the pattern.
  for (const width of ["wide", -1, 1e12])
    assert.match(String(await viewer.call("ui.snapshot", { width })), /^(data:|null)/);
  // In a plain object the key __proto__ finds something even if nothing was stored under it, so
  // the answer must be null as for an id that doesn't exist.
  for (const name of ["labels.destroy", "hotspots.destroy"]) assert.equal(await viewer.call(name, "__proto__"), null);

  // The calls above may have left the camera anywhere. The pick below aims at a fixed point, so
  // the scene and the first camera are restored before it.
  await viewer.call("scene.reset");
  await viewer.call("camera.set", start);
  await until("the model can be picked again", async () => !!(await viewer.call("scene.pick", { x: 300, y: 250 })));
  assert.match(await getTitle(viewer), /Skull/);
  // Asked inside the viewer's frame, where the markup would have run; a property added to
  // Object.prototype would show up in the empty object.
  assert.deepEqual(await viewer.frame.evaluate(() => ["ran" in globalThis, "polluted" in {}]), [false, false]);
  assert.deepEqual(
    requests.filter((url) => url.includes("bait")),
    [],
  );
});

test("a viewer that another site frames leads out in a new tab, where its reader stays signed in", async () => {
  const ways = [
    // Another port of the same host gets the session's cookie; another host doesn't, and offers an account.
    { host: "127.0.0.1", name: "Back", path: "/results/modules" },
    { host: "localhost", name: "Sign Up For Free", path: "/view" },
  ];
  for (const { host, name, path } of ways) {
    const url = otherSite.urlOf(frameMarkup(`${site.address}/view?id=${HEART_ID}`)).replace("localhost", host);
    const page = await site.openAs("creator", url);
    // The first entry is the page's main frame, so the viewer is the second.
    const frame = page.frames()[1]!;
    await chapterReady(frame);
    // Waiting for the new tab begins before the click, so a tab that opens at once isn't missed.
    const [tab] = await Promise.all([page.waitForEvent("popup"), button(frame, name).click()]);
    await tab.waitForURL((address) => address.pathname === path);
    // The frame has to stay on the viewer while the new tab goes to the other page.
    assert.equal(new URL(frame.url()).pathname, "/view");
    await page.context().close();
  }
});

test("a framed short link asks for no sign-in that the frame can't show", async () => {
  site.expectErrors(/Failed to load resource/);
  const page = await site.open(otherSite.urlOf(frameMarkup(`${site.address}/view?b=61`)));
  await page.frameLocator("iframe").getByText("Your Kestrovane Xandu embed requires proper authentication.").waitFor();
  // A sign-in opened in a tab of its own would count as a second page here.
  assert.equal(page.context().pages().length, 1);
});

test("the widget page applies its URL's keys, and /view reads none", async () => {
  const keys = "ui-nav=false&ui-menu=false&ui-fadeout=0&background.colors=1,0.5,0&camera=0,160,90,0,160,0,0,1,0";
  const quiz = "ui-quiz-locked=true&ui-quiz-start=3&ui-quiz-end=3";
  const viewer = await embed(`m=skull_quiz&${keys}&auto-load=false&initial.button=true&lang=es`, {}, "/tiny-viewer/");
  // With auto-load=false and the button asked for, nothing is loaded yet, so the window is
  // OnDemand and the chapters are empty until the click below.
  assert.equal(await viewer.call("ui.getWindow"), "OnDemand");
  assert.deepEqual(await viewer.call("timeline.query"), { chapters: [] });
  await viewer.frame.locator("app-button-loader button").click();
  assert.equal(Math.round((await viewer.call("camera.info")).position.z), 90);
  // The key counts from 0 to 1 and the answer from 0 to 255: 1, 0.5, 0 becomes 255, 128, 0, with
  // 127.5 rounded up, and an opacity of 1 is added.
  assert.deepEqual((await viewer.call("ui.getBackground")).colors[0], [255, 128, 0, 1]);
  // The key turns nav off, while help, which no key names, stays on.
  assert.partialDeepStrictEqual(await viewer.call("ui.getDisplay"), { nav: false, help: true });
  await viewer.frame.locator("app-view-fullscreen").waitFor();
  assert.equal(await viewer.frame.locator("app-site-header, app-view-toolbar, app-engine-camera-bar").count(), 0);
  assert.equal(await viewer.frame.getAttribute("lang"), "es");

  await viewer.page.goto(otherSite.urlOf(embeddingMarkup(site.address, `m=skull_quiz&${quiz}`)));
  await viewer.frame.locator("app-view-quiz-question").waitFor();
  // Start and end are both 3, so the question's id shows that the range was applied, and the
  // missing exit button below that the lock was.
  assert.equal((await viewer.call("quiz.info")).questionId, "question-moves");
  assert.equal(await button(viewer.frame, "Exit Quiz").count(), 0);

  await viewer.page.goto(otherSite.urlOf(embeddingMarkup(site.address, `m=skull_quiz&${keys}&${quiz}`, "/view")));
  // The same keys would have hidden the navigation and started the quiz on a widget page; here
  // neither may happen.
  assert.equal((await viewer.call("ui.getDisplay")).nav, true);
  assert.equal((await viewer.call("quiz.info")).active, false);
});

test("a widget turns until it is touched, and a playthrough switched on from outside runs to the end", async () => {
  const page = await site.newPage();
  // Two chapters without words or narration, and timers that count fifty times as fast.
  await page.route(/\/skeletal_system_tour\.json/, async (route) => {
    const story = await (await route.fetch()).json();
    const chapters = story.chapters
      .slice(0, 2)
      .map((chapter: object) => ({ ...chapter, contentBlocks: [], hotspots: [] }));
    await route.fulfill({ json: { ...story, chapters } });
  });
  // Installed before the page's own scripts run, and in the viewer's frame too. A delay of 5000
  // becomes 100; the braces keep the saved function out of the global scope, and further arguments
  // for the callback aren't passed on.
  await page.addInitScript("{ const start = setInterval; setInterval = (run, delay) => start(run, delay / 50) }");
  await page.goto(
    otherSite.urlOf(embeddingMarkup(site.address, "m=skeletal_system_tour&load-rotate=40&ui-info=false")),
  );
  const viewer = new Embedded(page);
  // As text, two readings can be compared with === where two objects would always differ.
  const getPosition = async () => JSON.stringify((await viewer.call("camera.info")).position);
  const start = await getPosition();
  await until("the model has turned", async () => (await getPosition()) !== start);
  await page.mouse.click(650, 250);
  // Each side makes a call of its own, so equal texts mean that the camera didn't move between two
  // readings.
  await until("the model stands", async () => (await getPosition()) === (await getPosition()));

  await viewer.call("ui.setDisplay", { playthrough: true });
  await viewer.frame.getByRole("dialog", { name: "End of the tour" }).waitFor();
  // The tour has to step on once and end there, for which two chapters are enough.
  assert.equal((await viewer.call("scene.capture")).activeChapterId, "chapter-2");
});

test("the phone app's shell calls procedures, and can't aim the assets at another host", async () => {
  // The phone app looks for a file of its own before it asks the asset service.
  site.expectErrors(/404.*\/assets\//);
  const page = await site.open("/view?m=femur", { native: true, width: 400, height: 600 });
  await page.waitForFunction("window.XanduWindowAPI");
  // Resolves with what the callback receives. The parameters are written into the script as JSON,
  // so they must be values that JSON can carry.
  const send = (name: string, params: unknown) =>
    page.evaluate<Answer>(
      `new Promise((resolve) => new XanduWindowAPI().send("${name}", ${JSON.stringify(params)}, resolve))`,
    );
  assert.match((await send("scene.info", {})).name, /Femur/);
  await chapterReady(page);
  // The order matters: the first directory is the one that must remain after the other three, a
  // full URL, one without a scheme and a path on the site. All four are answered with true, so the
  // answer doesn't tell whether a directory was taken.
  for (const directory of ["file:///models/", "https://elsewhere.example/", "//elsewhere.example/", "/ws/user/"]) {
    assert.equal(await send("scene.setBaseDirectory", directory), true);
    assert.equal(await page.evaluate("localBaseDirectory"), "file:///models/");
  }

  // The page posts to itself, and its handler hears those messages too; they have no results, so
  // ??= stays open until the first answer that does. The subscription has the id 7, and the event
  // set off by the unknown command comes back under that number.
  await page.evaluate(`{
    onmessage = ({ data }) => (window.results ??= JSON.parse(data).results);
    postMessage('{"action":"connect"}');
    postMessage('{"call":"apiEvents.on","params":"native.debugMessage","id":7}');
    setTimeout(() => new XanduWindowAPI().send("foo"), 50);
  }`);
  const results = await (await page.waitForFunction("window.results")).jsonValue();
  assert.deepEqual(results, { 7: "unprocessed XanduWindowAPI send foo" });
});
