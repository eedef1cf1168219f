/*
 * Tests the request service and the worker registry. Cases about matching replies and about
 * crashes run a real worker built from the script text, while those about timeouts use a bare
 * event target with mocked methods and fake timers, so that the test itself decides when an answer
 * comes. Request ids count from 0 in each service, which the expected results rely on.
 */
import { afterEach, describe, expect, it, vi } from "vitest";
import { makeWorker, makeWorkerService, registerWorker } from "./worker-service";

/** A real worker that answers after `delay`, fails on demand, and dies on demand. */
const SCRIPT = `
  onmessage = ({ data: { requestId, options } }) => setTimeout(() => {
    if (options.die) throw new Error("gone");
    postMessage(options.fail
      ? { requestId, error: { message: options.fail, stack: "" } }
      : { requestId, resource: { requestId, value: options.value } });
  }, options.delay ?? 0);`;

function startWorker(): Worker {
  const url = URL.createObjectURL(new Blob([SCRIPT]));
  const worker = new Worker(url);
  URL.revokeObjectURL(url);
  return worker;
}

interface Options {
  value?: string;
  delay?: number;
  fail?: string;
  die?: boolean;
}

describe("worker service", () => {
  // Runs after failed tests too, so fake timers and silenced consoles do not leak into the next
  // one.
  afterEach(() => {
    vi.useRealTimers();
    vi.restoreAllMocks();
  });

  it("matches replies to requests in whatever order they come, and goes on after an error", async () => {
    // The service logs the error of a failed reply, which is expected here.
    vi.spyOn(console, "error").mockImplementation(() => undefined);
    const request = makeWorkerService<Options, unknown>(startWorker);
    const slow = request({ value: "slow", delay: 50 });
    const failing = request({ fail: "unreadable" });
    await expect(failing).rejects.toThrow("unreadable");
    // Ids follow the order of the calls, not of the answers: slow has 0, failing 1 and this one 2,
    // though slow is answered last.
    expect(await request({ value: "quick" })).toEqual({ requestId: 2, value: "quick" });
    expect(await slow).toEqual({ requestId: 0, value: "slow" });
  });

  it("fails what a dead worker leaves open and starts a new one", async () => {
    const start = vi.fn(startWorker);
    const request = makeWorkerService<Options, unknown>(start);
    // Keeps the worker's deliberate crash from being reported as an uncaught error of the page.
    const stopReport = (event: ErrorEvent): void => event.preventDefault();
    window.addEventListener("error", stopReport);
    await expect(request({ die: true })).rejects.toThrow(/ended without an answer.*gone/);
    window.removeEventListener("error", stopReport);
    // Numbering goes on across workers: the dead one used id 0, so its successor's first request
    // has 1.
    expect(await request({ value: "next" })).toEqual({ requestId: 1, value: "next" });
    expect(start).toHaveBeenCalledTimes(2);
  });

  it("ends an idle worker, never one with work", () => {
    vi.useFakeTimers();
    const worker = Object.assign(new EventTarget(), { postMessage: vi.fn(), terminate: vi.fn() });
    const request = makeWorkerService<Options, unknown>(() => worker as unknown as Worker);
    void request({});
    // The idle check comes at 8000 and 16000 ms, finds the open request both times and arms itself
    // again.
    vi.advanceTimersByTime(20000);
    expect(worker.terminate).not.toHaveBeenCalled();
    worker.dispatchEvent(new MessageEvent("message", { data: { requestId: 0, resource: 1 } }));
    // The answer came at 20000 ms, so the check at 24000 ms finds nothing open and ends the
    // worker.
    vi.advanceTimersByTime(8000);
    expect(worker.terminate).toHaveBeenCalledOnce();
  });

  it("gives up a worker that stays silent, but not one that is working through a long queue", async () => {
    vi.useFakeTimers();
    const worker = Object.assign(new EventTarget(), { postMessage: vi.fn(), terminate: vi.fn() });
    const request = makeWorkerService<Options, unknown>(() => worker as unknown as Worker, undefined, 1000);
    const results = Promise.allSettled([request({}), request({}), request({})]);
    // Answers at 900 and 1800 ms each restart the 1000 ms limit, so the last request fails at 2800
    // ms, far beyond the limit counted from its own start.
    for (const requestId of [0, 1]) {
      vi.advanceTimersByTime(900);
      worker.dispatchEvent(new MessageEvent("message", { data: { requestId, resource: requestId } }));
    }
    vi.advanceTimersByTime(1000);
    expect((await results).map(({ status }) => status)).toEqual(["fulfilled", "fulfilled", "rejected"]);
    expect(worker.terminate).toHaveBeenCalledOnce();
  });

  it("starts workers by their registered name", () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => undefined);
    expect(() => makeWorker("missing")).toThrow("Worker missing is not registered.");
    const worker = {} as Worker;
    // The two factories return different objects, so the identity check below proves that the
    // later registration wins.
    registerWorker("spec", () => ({}) as Worker);
    registerWorker("spec", () => worker);
    expect(makeWorker("spec")).toBe(worker);
    expect(warn).toHaveBeenCalledExactlyOnceWith("Worker 'spec' is already registered");
  });
});
