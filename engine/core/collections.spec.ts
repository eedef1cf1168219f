/*
 * Pins down the contracts of the core collections and memoizers, above all where order or timing
 * matters: what listeners see during a change, when results are computed again and when shared
 * resources are freed. Most tests record calls or events in a list and compare it whole, so an
 * extra or reordered event fails them too. The cache tests run on fake timers and move the clock
 * by hand.
 */
import { afterEach, beforeEach, describe, expect, it, vi } from "vitest";
import { EmitterMap } from "./emitter-map";
import { EventEmitter } from "./event-emitter";
import { memoize, memoizeLoads } from "./functions";
import { MultiKeyMap } from "./multi-key-map";
import { ObservableArray } from "./observable-array";
import { ResourceCache } from "./resource-cache";

describe("EventEmitter", () => {
  it("goes through a list of listeners that changes meanwhile", () => {
    const emitter = new EventEmitter();
    const calls: string[] = [];
    const first = (): void => {
      calls.push("first");
      emitter.off("event", first);
      emitter.on("event", () => calls.push("late"));
    };
    emitter.on("event", first);
    emitter.on("event", () => calls.push("second"));
    emitter.emit("event");
    // The first round still reaches "second" after first removed itself, and doesn't yet reach the
    // listener added during it.
    expect(calls).toEqual(["first", "second"]);
    emitter.emit("event");
    expect(calls).toEqual(["first", "second", "second", "late"]);
  });
});

describe("ObservableArray", () => {
  it("tells of writes, new slots and deletions", () => {
    const list = new ObservableArray(["a", "b", "c"]);
    const log: unknown[] = [];
    for (const event of ["change", "add", "delete"]) {
      list.on<{ index: number; value?: string; previous?: string }>(event, ({ index, value, previous }) =>
        log.push(`${event} ${index} ${previous}>${value}`),
      );
    }
    // Writes the value that is already there, which must leave no trace in the log.
    list[0] = "a";
    list.push("d");
    // Takes out "b" and "c": "d" moves from slot 3 to slot 1, then the slots 3 and 2 are deleted
    // from the end. That is why "d" appears as deleted although it stays in the list.
    list.splice(1, 2);
    expect([...list]).toEqual(["a", "d"]);
    expect(list.map((item) => item.toUpperCase())).toEqual(["A", "D"]);
    expect(log).toEqual([
      "change 3 undefined>d",
      "add 3 undefined>d",
      "change 1 b>d",
      "change 3 d>undefined",
      "delete 3 d>undefined",
      "change 2 c>undefined",
      "delete 2 c>undefined",
    ]);
  });
});

describe("EmitterMap", () => {
  it("keeps frozen copies and empties itself before it tells", () => {
    const map = new EmitterMap<string, { list: number[] }>();
    const value = { list: [1] };
    map.set("a", value).set("b", value);
    // Changes the original after it was stored; the map's copy must still hold one number.
    value.list.push(2);
    expect(map.get("a")).toEqual({ list: [1] });
    expect(() => map.get("a")!.list.push(3)).toThrow(TypeError);
    const log: unknown[] = [];
    // Looks the key up while the event runs: undefined in the log shows that the entry was gone
    // before the listener was told.
    map.on("change", (key) => log.push("change", key, map.get(key as string)));
    map.on("delete", (key) => log.push("delete", key));
    map.clear();
    expect(log).toEqual(["change", "a", undefined, "delete", "a", "change", "b", undefined, "delete", "b"]);
  });
});

describe("MultiKeyMap", () => {
  it("tells apart sequences of which one begins the other", () => {
    const key = {};
    // The last item of each entry is the value, those before it are the key. Both keys begin with
    // "a", which has no value of its own yet.
    const map = new MultiKeyMap<number>([
      ["a", "b", 1],
      ["a", key, 2],
    ]);
    expect([map.size, map.get("a"), map.get("a", key), map.has("a", "b")]).toEqual([2, undefined, 2, true]);
    // Zero is a value like others here, and the shorter key comes out first although it was added
    // last.
    map.set("a", 0);
    expect([...map]).toEqual([
      [["a"], 0],
      [["a", "b"], 1],
      [["a", key], 2],
    ]);
    expect([map.delete("a", "b"), map.delete("a", "b"), map.size]).toEqual([true, false, 2]);
  });
});

describe("memoize", () => {
  it("computes empty results again", () => {
    const run = vi.fn((value: number) => value);
    const memoized = memoize(run);
    // 0 counts as empty and is computed twice, 1 only once: three runs for four calls.
    for (const value of [0, 0, 1, 1]) memoized(value);
    expect(run).toHaveBeenCalledTimes(3);
  });

  it("forgets failed loads when told to", async () => {
    // The first load fails and must not be remembered; the second succeeds and serves the third
    // call, so two loads are made.
    const load = vi.fn().mockRejectedValueOnce(new Error("offline")).mockResolvedValue("asset");
    const memoized = memoizeLoads(load);
    await expect(memoized("id")).rejects.toThrow("offline");
    expect([await memoized("id"), await memoized("id")]).toEqual(["asset", "asset"]);
    expect(load).toHaveBeenCalledTimes(2);
  });
});

describe("ResourceCache", () => {
  // Has to happen before a cache starts its timer, or advancing the clock would not fire it.
  beforeEach(() => void vi.useFakeTimers());
  afterEach(() => void vi.useRealTimers());

  const makeCache = () => {
    const create = vi.fn((client: string, url: string) => ({ client, url }));
    const release = vi.fn();
    // The key leaves out the client, so different clients asking for one url share a resource.
    return {
      create,
      release,
      cache: new ResourceCache({ create, release, key: (_client: string, url: string) => url }),
    };
  };

  it("shares a resource until a while after its last client let go", () => {
    const { cache, create, release } = makeCache();
    const resource = cache.get("one", "a");
    expect(cache.get("two", "a")).toBe(resource);
    cache.release("one", "a");
    // "two" still holds the resource, so even 6000 ms later nothing may be freed.
    vi.advanceTimersByTime(6000);
    expect(release).not.toHaveBeenCalled();
    cache.release("two", "a");
    vi.advanceTimersByTime(4000);
    // Taken again after 4000 ms, within the 5000 ms of grace, so the same object comes back and
    // the 6000 ms that follow don't free it.
    expect(cache.get("one", "a")).toBe(resource);
    vi.advanceTimersByTime(6000);
    expect([create.mock.calls.length, release.mock.calls.length]).toEqual([1, 0]);
    cache.release("one", "a");
    vi.advanceTimersByTime(5000);
    expect(release).toHaveBeenCalledExactlyOnceWith(resource, "a");
  });

  it("frees together whatever is unused when its one timer fires", () => {
    const { cache, release } = makeCache();
    for (const url of ["a", "b"]) cache.get("one", url);
    cache.release("one", "a");
    // The timer runs from the release of "a". It fires at 5000 ms and takes "b" along, which has
    // been unused for only 1000 ms.
    vi.advanceTimersByTime(4000);
    cache.release("one", "b");
    vi.advanceTimersByTime(1000);
    expect(release).toHaveBeenCalledTimes(2);
  });

  it("finds a client's resource though the key has changed since", () => {
    const client = { key: "first" };
    const release = vi.fn();
    // The key is read from a client that changes, so this client comes to hold two resources. Each
    // must be released under the key it was made with, not under the current one.
    const cache = new ResourceCache({ create: ({ key }: { key: string }) => key, key: ({ key }) => key, release });
    cache.get(client);
    client.key = "second";
    cache.get(client);
    cache.release(client);
    cache.destroy();
    expect(release.mock.calls).toEqual([
      ["first", "first"],
      ["second", "second"],
    ]);
  });
});
