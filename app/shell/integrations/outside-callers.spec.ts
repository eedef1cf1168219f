/*
 * Tests the two entrances for outside callers: the commands of the native bridge, including
 * malformed and unknown ones, and the filter for legacy window messages. The bridge gets a fake
 * router and snack bar, while the legacy service listens to the real window.
 */
import { TestBed } from "@angular/core/testing";
import { type Router, provideRouter } from "@angular/router";
import { RpcService } from "@app/publish/api/rpc.service";
import { provideStore } from "@ngxs/store";
import { beforeEach, describe, expect, it, vi } from "vitest";
import { ApplicationEventService } from "@app/core/events/application-event.service";
import { type LegacyEvent, LegacyMessage, LegacyService } from "./legacy.service";
import { XanduWindowAPI } from "./xandu-window-api";

describe("XanduWindowAPI", () => {
  const bridge = new XanduWindowAPI();
  const router = { navigate: vi.fn() };
  const snackBar = { open: vi.fn() };

  // The bridge keeps its services and values in static members, which outlast a test, so each test
  // hands in fresh services. Clearing the mocks drops the calls of the test before.
  beforeEach(() => {
    TestBed.configureTestingModule({ providers: [provideStore([]), provideRouter([])] });
    XanduWindowAPI.setServices(TestBed.inject(RpcService), TestBed.inject(ApplicationEventService));
    XanduWindowAPI.setRouter(router as unknown as Router);
    XanduWindowAPI.setSnackBar(snackBar);
    vi.clearAllMocks();
  });

  it("obeys the phone app's commands", () => {
    // The query items come as JSON text inside the parameters and must reach the router as an
    // object.
    bridge.send("native.redirect", { url: "/explore", queryItems: '{"a":"1"}' });
    bridge.send("native.errorMessage", "No space left");
    bridge.send("native.setAppVersion", { appVersion: "7.1" });
    bridge.send("native.offlineModelIDs", { modelIds: ["a", "b"] });
    expect(router.navigate).toHaveBeenCalledWith(["/explore"], { queryParams: { a: "1" } });
    expect(snackBar.open).toHaveBeenCalledWith("No space left", "OK", { duration: 6000, verticalPosition: "top" });
    expect([XanduWindowAPI.appVersion, XanduWindowAPI.getOfflineModelIDList()]).toEqual(["7.1", ["a", "b"]]);
  });

  it("refuses parameters that it can't read, and runs no script as an address", () => {
    expect(() => bridge.send("native.redirect", { url: "/explore", queryItems: "{" })).toThrow(SyntaxError);
    expect(router.navigate).not.toHaveBeenCalled();
    // Keeps the list itself, not a copy: toBe then proves that the refused command didn't replace
    // it, not even with an equal one.
    const models = XanduWindowAPI.getOfflineModelIDList();
    expect(() => bridge.send("native.offlineModelIDs", {})).toThrow(TypeError);
    expect(XanduWindowAPI.getOfflineModelIDList()).toBe(models);
    const address = location.href;
    // URL parsing strips leading spaces and control characters, so this still counts as a
    // javascript address, although the text doesn't start with that word.
    bridge.send("native.reload", { url: " \u0001javascript:window.ran = true" });
    expect([location.href, "ran" in window]).toEqual([address, false]);
  });

  it("tells listeners of commands that it doesn't know", () => {
    const heard = vi.fn();
    bridge.on("native.debugMessage", heard);
    bridge.on("no.event", heard);
    // Every object inherits a toString method, so a careless lookup by name would find a function
    // here. The command must be reported as unknown instead, and only to the listener of debug
    // messages.
    bridge.send("toString", null);
    expect(heard.mock.calls).toEqual([["unprocessed XanduWindowAPI send toString"]]);
  });
});

describe("LegacyService", () => {
  // dispatchEvent runs the listeners before it returns, so the results can be checked without
  // waiting.
  const post = (data: unknown, origin = location.origin) =>
    window.dispatchEvent(new MessageEvent("message", { data, origin }));
  const message = (fields: object) => JSON.stringify({ type: "xandu.web.legacy", ...fields });

  it("hears the platform's own pages, and nobody else", () => {
    const heard: LegacyEvent[] = [];
    const eventName = LegacyMessage.DeveloperAppSelected;
    // Injecting the service adds its window listener, so this has to come before the first post.
    TestBed.inject(LegacyService)
      .onEvent(eventName)
      .subscribe((event) => heard.push(event));
    // Only the last of these six posts may get through. The others fail in turn by origin, by
    // being an object instead of text, by broken JSON, by a type that differs although the text
    // contains the marker, and by another event name.
    post(message({ eventName }), "https://elsewhere.example");
    post({ type: "xandu.web.legacy", eventName });
    post('{"type":"xandu.web.legacy",');
    post(JSON.stringify({ type: "other", eventName, note: "xandu.web.legacy" }));
    post(message({ eventName: LegacyMessage.ProfileUpdated }));
    post(message({ eventName, eventData: "42" }));
    expect(heard).toEqual([{ type: "xandu.web.legacy", eventName, eventData: "42" }]);
  });
});
