/*
 * Exercises the client through XanduAPI as an embedding page would, from the first ping to reloads
 * and a change of client. The tests play the viewer themselves: receive dispatches its messages on
 * the window, and posted collects what the client sends into the iframe. Fake timers drive the
 * pings, and the order of connected and ready messages decides which calls may leave.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import type { CallRequest } from "./window-rpc-client";
import { XanduAPI } from "./xandu-api";

const CONNECTED = { message: "connected" };
const READY = { message: "status", status: "ready" };

describe("the client script", () => {
  let frame: HTMLIFrameElement;
  let posted: (CallRequest & { action?: string })[];
  let xandu: XanduAPI;

  // The default source is looked up at each call, so it is still right after the iframe has been
  // put back with a new window.
  const receive = (message: object | string, source: Window | null = frame.contentWindow) => {
    const data = typeof message === "string" ? message : JSON.stringify(message);
    window.dispatchEvent(new MessageEvent("message", { data, source }));
  };
  // Empties the list, so each check sees what was posted since the last one. Pings have an action
  // in place of a call.
  const takeCalls = () => posted.splice(0).map(({ call, action }) => call ?? action);

  beforeEach(() => {
    // Has to come before the client, whose constructor starts the ping interval.
    vi.useFakeTimers();
    frame = document.body.appendChild(Object.assign(document.createElement("iframe"), { id: "viewer" }));
    posted = [];
    frame.contentWindow!.postMessage = (text: string) => posted.push(JSON.parse(text));
    xandu = new XanduAPI("viewer");
  });

  afterEach(() => {
    xandu.destroy();
    // The client's listener stays on the window, but without a contentWindow it no longer matches
    // any message.
    frame.remove();
    vi.useRealTimers();
  });

  it("names what is wrong with its iframe", () => {
    // Gives the third case an element that exists but has no contentWindow.
    document.body.id = "body";
    const errors = ["", "none", "body"].map((iframeId) => {
      try {
        return new XanduAPI({ iframeId });
      } catch (error) {
        return error;
      }
    });
    document.body.removeAttribute("id");
    expect(errors).toEqual([
      "config expected: iframeId",
      "iframe not found: 'none'",
      "element is not an iframe: 'body'",
    ]);
  });

  it("pings until its own viewer is ready, then sends what waited, oldest first", () => {
    const order: number[] = [];
    xandu.send("first", 0).send("early", { connected: true }, vi.fn()).send("second");
    for (const place of [1, 2]) xandu.on("xandu.ready", () => order.push(place));
    // A ready message from another window and a text that isn't JSON must both leave the client
    // waiting.
    receive(READY, window);
    receive("no JSON");
    // At 100ms apart, pings fall at 100 and 200, hence two.
    vi.advanceTimersByTime(250);
    expect(takeCalls()).toEqual(["connect", "connect"]);
    receive(CONNECTED);
    expect(takeCalls()).toEqual(["early"]);
    receive(READY);
    receive(READY);
    vi.advanceTimersByTime(250);
    // Subscribed after the viewer became ready, and still called without another message.
    xandu.once("xandu.ready", () => order.push(3));
    expect(posted).toEqual([
      { call: "first", params: {} },
      { call: "second", params: {} },
    ]);
    expect(order).toEqual([1, 2, 3]);
  });

  it("gives a call its first result and a subscription every one", () => {
    const [answered, heard] = [vi.fn(), vi.fn()];
    receive(READY);
    xandu.send("xandu.info", answered).on("scene.picked", heard);
    const results = Object.fromEntries(posted.map(({ id }) => [id, 1]));
    receive({ results });
    // Delivers the same ids again under the other key. The name "constructor" must find no
    // callback, though plain objects inherit one.
    receive({ response: { ...results, constructor: 1 } });
    expect([answered.mock.calls.length, heard.mock.calls.length]).toEqual([1, 2]);
    expect(answered.mock.contexts[0]).toBe(xandu);
  });

  it("repeats subscriptions and unanswered calls for a reloaded viewer, but not for a second ready status", () => {
    const answer = vi.fn();
    xandu.on("kept", vi.fn()).once("spent", vi.fn()).send("asked", answer).send("told");
    [CONNECTED, READY, READY].forEach((message) => receive(message));
    // The gap skips "told", which has no callback and is therefore not repeated after the reload.
    const [kept, spent, asked, , ...others] = posted.splice(0);
    expect(others).toEqual([]);
    receive({ results: { [spent.id!]: {} } });
    receive(CONNECTED);
    xandu.send("meanwhile");
    expect(posted).toEqual([]);
    receive(READY);
    // Repeated requests keep their ids and go out before those that waited, so the late answer
    // below still finds its callback.
    expect(posted).toEqual([kept, asked, { call: "meanwhile", params: {} }]);
    receive({ results: { [asked.id!]: "late" } });
    expect(answer.mock.calls).toEqual([["late"]]);
  });

  it("takes over a viewer that an earlier client of the page has connected", () => {
    [CONNECTED, READY].forEach((message) => receive(message));
    xandu.destroy();
    const [isReady, answer] = [vi.fn(), vi.fn()];
    xandu = new XanduAPI("viewer").on("xandu.ready", isReady).send("camera.info", answer);
    // Two pings bring two probes under one shared id, while "camera.info" still waits.
    vi.advanceTimersByTime(250);
    const probes = posted.splice(0).filter(({ call }) => call);
    expect(isReady).not.toHaveBeenCalled();
    receive({ results: { [probes[0].id!]: {} } });
    // The second answer to the probe must not announce readiness again.
    receive({ results: { [probes[0].id!]: {} } });
    expect(isReady).toHaveBeenCalledOnce();
    expect(takeCalls()).toEqual(["camera.info"]);
  });

  it("counts as connected when an earlier client was told so, but not yet that the viewer is ready", () => {
    xandu.destroy();
    const onConnected = vi.fn();
    xandu = new XanduAPI({ iframeId: "viewer", onConnected });
    receive(READY);
    expect(onConnected).toHaveBeenCalledOnce();
  });

  it("keeps no window once it has ended, and takes no new one", () => {
    // Looks through the client's own fields for the iframe's window, which would keep the whole
    // page in memory.
    const getKept = () => Object.values(xandu._rpc).filter((value) => value === frame.contentWindow).length;
    receive(CONNECTED);
    expect(getKept()).toBe(1);
    xandu.destroy();
    receive(CONNECTED);
    expect(getKept()).toBe(0);
  });

  it("repeats only the last load of a model", () => {
    [CONNECTED, READY].forEach((message) => receive(message));
    // Both loads have callbacks, so both would be repeated if the second didn't drop the first.
    for (const id of ["first", "second"]) xandu.send("scene.load", { id }, vi.fn());
    takeCalls();
    [CONNECTED, READY].forEach((message) => receive(message));
    expect(posted).toMatchObject([{ call: "scene.load", params: { id: "second" } }]);
  });

  it("holds calls for the next viewer from the moment the iframe gets another URL or place", () => {
    // Overrides the property without touching the attribute, so the mutation observer sees nothing
    // and the client has to compare URLs.
    const point = (src: string) => Object.defineProperty(frame, "src", { value: src, configurable: true });
    [CONNECTED, READY].forEach((message) => receive(message));
    point("#fragment");
    xandu.send("same page");
    point("/viewer/?m=other");
    xandu.send("next page");
    expect(takeCalls()).toEqual(["same page"]);
    [CONNECTED, READY].forEach((message) => receive(message));
    xandu.send("later");
    expect(takeCalls()).toEqual(["next page", "later"]);
    // The reverse case: the overridden property still gives the old URL, so only the observer's
    // pending record reveals the reload.
    frame.setAttribute("src", "about:blank");
    xandu.send("same URL again");
    expect(takeCalls()).toEqual([]);
    [CONNECTED, READY].forEach((message) => receive(message));
    expect(takeCalls()).toEqual(["same URL again"]);
    frame.remove();
    xandu.send("removed");
    document.body.append(frame);
    // The iframe has a new window once it is back, which needs its own fake.
    frame.contentWindow!.postMessage = (text: string) => posted.push(JSON.parse(text));
    xandu.send("back");
    [CONNECTED, READY].forEach((message) => receive(message));
    expect(takeCalls()).toEqual(["removed", "back"]);
  });

  it("never hands out a number that is taken", () => {
    const map = new XanduAPI.Map(null, 5);
    // Counting starts after 5, so the first free number is 6; 7 was taken explicitly and is
    // skipped, which gives 8.
    expect([map.addItem(7, "a"), map.addItem("b"), map.addItem("c")]).toEqual([7, 6, 8]);
    expect(() => map.addItem(7, "d")).toThrow("ID clash: '7'");
  });
});
