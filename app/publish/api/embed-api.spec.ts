/*
 * Runs the embed API with real engine and story stores and replaces its outer edges, such as
 * posting, HTTP and fetch. Messages enter through WindowClient, or calls go straight to
 * RpcService, and the outcome is read from posted messages, the next callback, the NGXS store or
 * an analytics request. WidgetAPIHandler contributes the built-in procedures and events, so tests
 * that use them call listen() first. Each test has its own injector, so stores, hotspot numbers
 * and the API log start afresh. The last group needs none of this, as it checks plain functions
 * that read outside input.
 */
import { HttpErrorResponse, provideHttpClient } from "@angular/common/http";
import { HttpTestingController, provideHttpClientTesting } from "@angular/common/http/testing";
import { TestBed } from "@angular/core/testing";
import { provideRouter } from "@angular/router";
import { environment } from "@app/core/environment/environment";
import { ApplicationEvent } from "@app/core/events/application-event";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { StorageService } from "@app/core/storage/storage.service";
import { EngineCameraState } from "@app/engine/camera/engine-camera.state";
import { SetEngineChapter } from "@app/engine/engine.actions";
import { EngineEvent } from "@app/engine/engine-event";
import { EngineEventService } from "@app/engine/engine-event.service";
import { engineStates } from "@app/engine/engine-states";
import type { UpdateNodesShown } from "@app/engine/nodes/engine-nodes.actions";
import { buildGraph, defaultGraphAccessors } from "@app/engine/nodes/graph";
import { SceneService } from "@app/engine/scene/scene.service";
import { storyStates } from "@app/story/story-states";
import { Store, provideStore } from "@ngxs/store";
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { readWidgetSettings } from "../widget-page/widget-settings";
import { Label } from "@app/story/labels/label";
import { SetLabels } from "@app/story/labels/labels.actions";
import { SelectChapterByChapterId, SetChapters } from "@app/story/chapters/story-chapters.actions";
import { readLabelFields } from "./label-input";
import { isSafeBaseDirectory, readRecipe } from "./outside-input";
import { RpcService } from "./rpc.service";
import { AppActivity, type WidgetAnalyticsContext } from "./widget-analytics.records";
import { WidgetAnalyticsService } from "./widget-analytics.service";
import { WidgetAPIHandler } from "./widget-api-handler";
import { WindowClient } from "./window-client";

/**
 * The dk value shows up twice in a call report, at the end of its URL and as app_apikey, but must
 * stay out of the activity data.
 */
const context: WidgetAnalyticsContext = {
  widgetUrlConfig: { dk: "key", uaid: "ua-1", lang: "es" },
  parentUrl: { domain: "school.example", full: "https://school.example/heart" },
  embedded: true,
  engineVersion: "1",
  engineAPIVersion: "2",
};

beforeEach(() => {
  // provideHttpClientTesting has to follow provideHttpClient, whose backend it replaces. The empty
  // view/error route lets a navigation there succeed, since the router rejects a path that matches
  // no route.
  const providers = [
    provideStore([...engineStates, ...storyStates]),
    provideRouter([{ path: "view/error", children: [] }]),
    provideHttpClient(),
    provideHttpClientTesting(),
  ];
  TestBed.configureTestingModule({ providers });
});

afterEach(() => {
  // The environment is a module object that outlives the injector, so a test that goes offline
  // would otherwise affect those after it.
  environment.offline = false;
  // Fake timers left in place would stall later tests that wait for a real timeout.
  vi.useRealTimers();
  vi.restoreAllMocks();
});

describe("the window endpoint", () => {
  let posted: unknown[];
  let rpc: RpcService;

  // Calls receive directly, because a test must choose origin and source itself. The data is JSON
  // text, as getClientRequest ignores anything but strings.
  const receive = (message: unknown, origin = "https://school.example", source: Window = window.parent) =>
    TestBed.inject(WindowClient).receive({ data: JSON.stringify(message), origin, source } as MessageEvent);

  beforeEach(() => {
    posted = [];
    rpc = TestBed.inject(RpcService);
    rpc.defineAPIProcedure("echo", (call, params) => call.setResult(params));
    // Nothing is really posted; each message is parsed back and collected, so tests compare what
    // survives JSON. The spy sits on the same singleton that receive uses.
    vi.spyOn(TestBed.inject(WindowClient), "postClientMessage").mockImplementation((text) =>
      posted.push(JSON.parse(text)),
    );
  });

  it("answers the parent's first connect, then what waited, and calls from that origin alone", () => {
    const ready = { message: "status", status: "ready" };
    // Fired before anyone has connected, so its status message has to wait and must follow
    // "connected".
    TestBed.inject(EngineEventService).fireEvent(EngineEvent.Started, null);
    receive({ call: "echo", id: 1 });
    // The undefined argument keeps the default origin, so the foreign source alone is what makes
    // this connect fail.
    receive({ action: "connect" }, undefined, {} as Window);
    expect(posted).toEqual([]);
    // Only the first connect is answered. The second carries a call as well, which must not run,
    // and null and 5 are valid JSON but no records.
    for (const message of [{ action: "connect" }, { action: "connect", call: "echo", id: 2 }, null, 5])
      receive(message);
    // The right window with another origin gets no answer, since the first connect fixed the
    // origin.
    receive({ call: "echo", id: 3 }, "https://other.example");
    receive({ call: "echo", id: 4 });
    // Ids 1, 2 and 3 are absent: one came before the connection, one with a repeated connect, one
    // from another origin. The echo without params returns an empty record.
    expect(posted).toEqual([{ message: "connected" }, ready, { results: { 4: {} } }]);
  });

  it("logs calls that aren't found, but not those that throw, and keeps the log bounded", () => {
    const [warn, error] = [vi.spyOn(console, "warn"), vi.spyOn(console, "error")].map((spy) =>
      spy.mockImplementation(() => {}),
    );
    // Parsing an unfinished record throws a SyntaxError inside the procedure, after it has been
    // found.
    rpc.defineAPIProcedure("broken", () => JSON.parse("{") as void);
    for (const message of [{ action: "connect" }, { call: "scene.none" }, { call: "broken", id: 9 }]) receive(message);
    expect(warn).toHaveBeenCalledWith("API:", "Target procedure not found: scene.none");
    expect(error).toHaveBeenCalledWith("API:", expect.stringContaining("[callId: 9, procedure: broken]"));
    // The array must match in length too, so the broken call left no entry. The category is the
    // part of the name before the dot.
    expect(rpc.getAPILog()).toMatchObject([{ identifier: "scene.none", category: "scene", api_version: "2.0.1" }]);
    // With scene.none already logged, 10,001 more calls would make 10,002 entries. A length of
    // 10,001 with echo in front shows that the oldest entry was dropped.
    for (let call = 0; call < 10001; call++) rpc.logAPIProcedure("echo");
    expect([rpc.getAPILog().length, rpc.getAPILog()[0].identifier]).toEqual([10001, "echo"]);
  });

  it("maps an event only for a subscriber, drops null and sends other empty values as a record", () => {
    const values = [null, false, "text"];
    // Each call takes the next value off the list, so a mapping done without a subscriber would
    // also use one up.
    const map = vi.fn(() => values.shift());
    const fire = () => TestBed.inject(ApplicationEventService).fireEvent(ApplicationEvent.LabelsEnabled);
    rpc.defineAPIEvent("mapped", { events: [ApplicationEvent.LabelsEnabled], map });
    fire();
    expect(map).not.toHaveBeenCalled();
    receive({ action: "connect" });
    receive({ call: "apiEvents.on", params: "mapped", id: 1 });
    // Iterates over a copy, because map shortens values during the loop and a live array would end
    // it early.
    [...values].forEach(fire);
    // Three firings give two messages: null is dropped, false arrives as {}, and "text" arrives
    // unchanged. Both carry the subscription's id 1; slice skips "connected".
    expect(posted.slice(1)).toEqual([{ results: { 1: {} } }, { results: { 1: "text" } }]);
  });

  it("passes on the engine's error with its message, and what the phone app is to share", () => {
    TestBed.inject(WidgetAPIHandler).listen();
    receive({ action: "connect" });
    // Using the event's name as the call id makes each result identify its event.
    for (const name of ["error", "native.share"]) receive({ call: "apiEvents.once", params: name, id: name });
    const share = { type: "url", value: "https://school.example/" };
    TestBed.inject(EngineEventService).fireEvent(EngineEvent.XanduError, new Error("No WebGL"));
    TestBed.inject(ApplicationEventService).fireEvent(ApplicationEvent.NativeShare, share);
    // An Error turns into {} in JSON because its message isn't enumerable, so name and message
    // have to be copied into a plain record.
    const error = { name: "Error", message: "No WebGL" };
    expect(posted.slice(1)).toEqual([{ results: { error } }, { results: { "native.share": share } }]);
  });
});

describe("the camera's setters", () => {
  // A field that can't be used leaves the state's value alone instead of failing the call: pan
  // "fast" keeps 1.75, and a friction of 1e300 keeps 0.85, while the usable field beside it is
  // applied.
  it.each([
    ["camera.setMouseVelocity", { orbit: 12, pan: "fast" }, { mouseVelocity: { orbit: 12, pan: 1.75 } }],
    ["camera.setTouchVelocity", { zoom: 3 }, { touchVelocity: { zoom: 3, orbit: 1.5 } }],
    ["camera.setKeyboardVelocity", { orbit: 7 }, { keyboardVelocity: { orbit: 7 } }],
    ["camera.setMomentum", { enabled: false, friction: 1e300 }, { momentum: { enabled: false, friction: 0.85 } }],
    ["camera.lockPitch", true, { lockPitch: true, lockYaw: false }],
    // The client script sends false as an empty record.
    ["camera.lockYaw", {}, { lockYaw: false }],
  ])("%s takes the usable fields of %j", (name, params, state) => {
    const handler = TestBed.inject(WidgetAPIHandler);
    handler.listen();
    handler.rpcService.callAPIProcedure(1, name, params, { next: vi.fn() });
    // toMatchObject compares just the listed fields, so the rows name an untouched neighbour where
    // it matters.
    expect(TestBed.inject(Store).selectSnapshot(EngineCameraState.getState)).toMatchObject(state);
  });
});

it("numbers labels of two chapters apart, even if they have the same id", () => {
  const handler = TestBed.inject(WidgetAPIHandler);
  handler.listen();
  // Returns the value of the last answer; this works without waiting because these procedures
  // answer synchronously.
  const call = (name: string, params: unknown) => {
    const next = vi.fn();
    handler.rpcService.callAPIProcedure(1, name, params, { next });
    return next.mock.lastCall?.[0].value;
  };
  // The chapter id doubles as the title, which tells the two labels apart although both ids are
  // "same".
  const labels = ["one", "two"].map((chapterId) => Object.assign(new Label(chapterId), { id: "same", chapterId }));
  TestBed.inject(Store).dispatch(new SetLabels(labels));
  expect(call("hotspots.info", {})).toMatchObject([{ id: 1 }, { id: 2 }]);
  call("hotspots.update", { id: 2, title: "Second", data: 5 });
  // An object that doesn't exist refuses the whole update: the answer is null, and the next check
  // still finds the title "Second".
  expect(call("hotspots.update", { id: 2, objectId: "none", title: "Third" })).toBeNull();
  expect(call("hotspots.info", {})).toMatchObject([
    { title: "one", data: undefined },
    { title: "Second", data: 5 },
  ]);

  // A label's last event comes when another chapter, or another story, is open.
  const next = vi.fn();
  handler.rpcService.callAPIProcedure(1, "apiEvents.on", "hotspots.displayUpdated", { next });
  // Takes the label of chapter "one" out of the state, so its number can only come from what
  // HotspotIdMap remembers.
  TestBed.inject(Store).dispatch(new SetLabels([labels[1]]));
  const report = { inView: false, shown: false };
  const events = TestBed.inject(ApplicationEventService);
  events.fireEvent(ApplicationEvent.HotspotsDisplayUpdated, { ...report, id: "same", chapterId: "one" });
  // Still number 1, since numbers aren't removed with their labels; the report's "same" is
  // replaced by it.
  expect(next.mock.lastCall?.[0].value).toEqual({ ...report, id: 1 });
});

it("answers with a chapter's layers as soon as they are worked out", async () => {
  const store = TestBed.inject(Store);
  const layers = [{ name: "Skin", objectIds: ["skin"] }];
  // With sliderLayers still empty, the layers aren't worked out yet and the call has to wait.
  const chapter = { id: "one", visibilityLayers: { layers }, sliderLayers: {} };
  const open = (changes: object) => store.dispatch(new SetChapters([{ ...chapter, ...changes } as never]));
  open({});
  // The chapter is selected in the story and set in the engine, so that both agree on which one is
  // open.
  store.dispatch([new SelectChapterByChapterId("one"), new SetEngineChapter("one")]);
  const handler = TestBed.inject(WidgetAPIHandler);
  handler.listen();
  const next = vi.fn();
  handler.rpcService.callAPIProcedure(1, "scene.getLayers", {}, { next });
  // Real time passes here, so an early answer would have a chance to arrive and fail the next
  // check.
  await new Promise((resolve) => setTimeout(resolve, 10));
  expect(next).not.toHaveBeenCalled();
  // Replaces the chapter with one whose slider layers are complete. The answer must follow at
  // once, as nothing is awaited before the check.
  open({ sliderLayers: { src: { layers }, currentLayers: { layers } } });
  expect(next.mock.lastCall?.[0].value).toEqual([layers]);
});

// The graph has four leaves: valve, absent, skin and stem. Every patch names all four, so
// isolating an object also hides what lies outside it.
it("isolates a group without the members that the chapter leaves out, unless they are named", () => {
  const leaf = (objectId: string) => ({ objectId, children: [] });
  const heart = { objectId: "heart", children: [leaf("valve"), leaf("absent")] };
  const brain = { objectId: "brain", children: [leaf("stem")] };
  // Makes brain unavailable along with its only leaf, so the test covers a group that is left out
  // as a whole.
  const available = (id: string) => !["absent", "brain", "stem"].includes(id);
  const viewGraph = buildGraph([heart, leaf("skin"), brain], { ...defaultGraphAccessors(), available });
  const store = TestBed.inject(Store);
  const { engine, ...others } = store.snapshot();
  // Swaps in the small graph and keeps the remaining state, which the handler's selectors still
  // read.
  store.reset({ ...others, engine: { ...engine, viewGraph } });
  const objects = new Map(["heart", "absent", "brain"].map((id) => [id, {}]));
  // This root exists among the scene's objects but not in the view graph, so its members have to
  // be found through its children.
  objects.set("body-root", { children: [heart, brain] });
  vi.spyOn(TestBed.inject(SceneService), "getObjects").mockReturnValue(objects as never);
  const handler = TestBed.inject(WidgetAPIHandler);
  handler.listen();
  const dispatch = vi.spyOn(store, "dispatch");
  const isolate = (id: string) => {
    handler.rpcService.callAPIProcedure(1, "scene.isolateObject", id, { next: vi.fn() });
    return (dispatch.mock.lastCall?.[0] as UpdateNodesShown).patch;
  };
  expect(isolate("heart")).toEqual({ valve: true, absent: false, skin: false, stem: false });
  // Naming a left-out leaf shows it, although isolating its parent heart did not.
  expect(isolate("absent")).toEqual({ valve: false, absent: true, skin: false, stem: false });
  // Naming the left-out group counts for its members as well, so stem shows.
  expect(isolate("brain")).toEqual({ valve: false, absent: false, skin: false, stem: true });
  // Here brain is reached only through the root and not named, so stem stays hidden; valve alone
  // remains.
  expect(isolate("body-root")).toEqual({ valve: true, absent: false, skin: false, stem: false });
});

describe("widget analytics", () => {
  it("reports each called procedure once a period, and nothing for a period without calls", () => {
    const handler = TestBed.inject(WidgetAPIHandler);
    // The clock must be faked before listen, or the reporting timer would run on real time and
    // never fire here.
    vi.useFakeTimers();
    handler.listen(true, context);
    for (const name of ["camera.info", "camera.info", "scene.pick"]) handler.rpcService.logAPIProcedure(name);
    vi.advanceTimersByTime(25000);
    handler.close();
    // expectOne fails on no request and on several, so neither a later period nor close() may send
    // an empty report.
    const { body } = TestBed.inject(HttpTestingController).expectOne("/ws/developer/apps/access/key").request;
    expect(body).toMatchObject({
      platform: "widgetapi",
      app_activity: "call",
      app_apikey: "key",
      widget_is_fullscreen: false,
    });
    // The activity data is JSON text inside the body. Three logged calls give two entries, because
    // camera.info is reported once.
    expect(JSON.parse(body.app_activity_data)).toMatchObject([
      { identifier: "camera.info" },
      { identifier: "scene.pick" },
    ]);
  });

  it("keeps the developer key out of the activity data, and counts server faults as success", () => {
    const service = TestBed.inject(WidgetAnalyticsService);
    const message = "Client id invalid";
    const parse = (status: number, error?: object) => service.parseError(new HttpErrorResponse({ status, error }));
    // Skips the two leading keys; the URL parameters follow with a prefix, and dk isn't among
    // them.
    expect(Object.keys(service.buildAppActivityData(context)).slice(2)).toEqual(["url_param_uaid", "url_param_lang"]);
    // A 503 says nothing about the key, so it counts as success with no error code; a 400 fails,
    // and its message serves as the code too.
    expect(parse(503)).toEqual({ success: true, message: "", errorCode: null });
    expect(parse(400, { error: { message } })).toEqual({ success: false, message, errorCode: message });
  });

  it("stores a report while offline, and again when sending it later fails", async () => {
    environment.offline = true;
    const [service, storage] = [TestBed.inject(WidgetAnalyticsService), TestBed.inject(StorageService)];
    // Both the environment flag and the browser's own online state are controlled, and the second
    // is flipped below before sending.
    const online = vi.spyOn(navigator, "onLine", "get").mockReturnValue(false);
    const post = vi.spyOn(window, "fetch").mockRejectedValue(new TypeError("No connection"));
    // The storage answers through a callback; the promise lets expect.poll ask repeatedly until
    // the write has landed.
    const count = () => new Promise((resolve) => storage.getDatabaseOfflineAnalyticsCount(resolve));
    service.sendAnalytic(service.buildDeveloperAnalytic(context, AppActivity.View));
    online.mockReturnValue(true);
    service.sendSavedOfflineMessages("/unused");
    await vi.waitFor(() => expect(post).toHaveBeenCalledTimes(2), 5000);
    // A stored report is marked as an offline event and carries its own time, 19 characters
    // without fraction or zone.
    expect(post.mock.lastCall?.[1]?.body).toMatch(/^offline_event=1&event_timestamp=[\dT:-]{19}&platform=widget&/);
    // The failed report is back in the store once, neither lost nor doubled.
    await expect.poll(count).toBe(1);
    post.mockResolvedValue(new Response());
    service.sendSavedOfflineMessages("/unused");
    await expect.poll(count).toBe(0);
  });
});

describe("input from outside", () => {
  // Refused rows include a host that merely begins like the loopback address, a backslash that URL
  // parsing reads as a slash, a path that climbs out with "..", and a "?" that would turn an
  // appended file name into a query.
  it.each([
    ["models/", true],
    ["app-files://models/", true],
    ["http://127.0.0.1:8100/models/", true],
    ["https://127.0.0.1.evil.example/", false],
    ["/\\evil.example/", false],
    ["/media/../ws/user/", false],
    ["/media/file?", false],
    ["data:text/plain,", false],
  ])("takes %s as a base directory: %s", (directory, isSafe) => expect(isSafeBaseDirectory(directory)).toBe(isSafe));

  // The words "Search" and "ws" in a caption do no harm, as only URLs are judged. The images block
  // goes entirely, because its one URL points at the web service.
  it("takes any caption of a label's content, but no URL of the web service", () => {
    const legend = { type: "legend", items: [{ label: "Search", color: "#fff", description: "ws" }] };
    const images = { type: "images", images: [{ urls: { default: "/ws/user/sign/out" }, alt: "", caption: "" }] };
    expect(readLabelFields({ contentBlocks: [legend, images] }).contentBlocks).toMatchObject([legend]);
  });

  it("keeps the readable parameters of a paint", () => {
    const recipe = readRecipe({
      tintColor: 0.5,
      opacity: [0, 100, 1, 0, 1],
      saturation: Infinity,
      contrast: false,
      brightness: [1, 1, 1],
    });
    // Unreadable entries are left out instead of failing the recipe: a bare number as tint, an
    // infinite saturation, a brightness of three numbers. The value false is kept, as it differs
    // from a missing one.
    expect(recipe).toEqual({
      opacity: { priority: 1, center: 0, edge: 1, centerBias: 1, edgeBias: 0, power: 1 },
      contrast: false,
    });
  });

  // Malformed values give undefined, not a partial result: "1,x,0" has a part that is no number,
  // 1e999 overflows to Infinity, and an empty fadeout isn't read as 0. A single ui-tour=true is
  // kept beside ui-all=false.
  it.each([
    ["initial.hand=true&disable-scroll=true", { loadingExperience: "hand", scrollMode: "do_not_capture" }],
    ["disable-scroll.alert=true&ui-tutorial=true", { scrollMode: "do_not_capture_show_message", tutorial: true }],
    [
      "ui-layers=false&ui-media-controls=small&ui-quiz=false",
      { display: { visibilityLayers: false, media: "small" }, quiz: { enabled: false } },
    ],
    ["ui-all=false&ui-tour=true&ui-layout=drawer", { display: { all: false, tour: true }, layout: "drawer" }],
    ["background.colors=10,20,30,0.5&load-rotate=-5", { background: [10, 20, 30, 0.5], rotation: -5 }],
    [
      "background.colors=1,x,0&camera=1,2,3&load-rotate=1e999&ui-fadeout=",
      { background: undefined, camera: undefined, rotation: undefined, fadeout: undefined },
    ],
  ])("reads the widget URL %s", (query, settings) =>
    expect(readWidgetSettings(new URLSearchParams(query))).toMatchObject(settings),
  );
});
