/**
 * Turns messages to a worker into promises and keeps a registry of named worker factories. A
 * request gets a number, is posted and waits in a map until a reply with the same number settles
 * it. The worker is started lazily; an idle timer ends it when nothing is open, and a failure or
 * too long a silence rejects all that is open and drops it. Numbers continue across restarts, so
 * they stay unique within a service.
 */
export interface WorkerRequest<O = unknown> {
  requestId: number;
  options: O;
}

export interface WorkerFailure {
  message: string;
  stack?: string;
}

export type WorkerResponse<R = unknown> =
  { requestId: number; resource: R; error?: undefined } | { requestId: number; error: WorkerFailure };

/**
 * The intersection with {} admits any string while editors still suggest the listed names.
 */
export type WorkerName = "geometry" | "texture" | "simulation" | (string & {});

export type WorkerFactory = () => Worker;

/**
 * Milliseconds between a request and the check whether the worker is idle.
 */
const IDLE_END = 8000;

const factories = new Map<string, WorkerFactory>();

/** Tells the engine how to start a kind of worker. */
export function registerWorker(name: WorkerName, factory: WorkerFactory): void {
  if (factories.has(name)) console.warn(`Worker '${name}' is already registered`);
  // A repeated name replaces the earlier factory after the warning; workers already running are
  // not affected.
  factories.set(name, factory);
}

export function makeWorker(name: WorkerName): Worker {
  const factory = factories.get(name);
  if (!factory) throw new Error(`Worker ${name} is not registered.`);
  return factory();
}

interface Pending<R> {
  resolve: (resource: R) => void;
  reject: (error: Error) => void;
}

/** The options themselves move when they are a binary buffer; buffers inside a record are copied. */
const defaultTransfers = (options: unknown): Transferable[] => (options instanceof ArrayBuffer ? [options] : []);

/**
 * A function that sends requests to one worker, which starts with the first request and ends when idle. A worker that
 * owes answers and gives none for `patience` milliseconds counts as dead.
 */
export function makeWorkerService<O, R>(
  start: () => Worker,
  findTransfers: (options: O) => Iterable<Transferable> = defaultTransfers,
  patience?: number,
): (options: O) => Promise<R> {
  const service = new WorkerService<O, R>(start, findTransfers, patience);
  return (options) => service.request(options);
}

class WorkerService<O, R> {
  private worker: Worker | undefined;
  private nextId = 0;
  private idleTimer: ReturnType<typeof setTimeout> | undefined;
  private silenceTimer: ReturnType<typeof setTimeout> | undefined;
  private readonly pending = new Map<number, Pending<R>>();

  constructor(
    private readonly start: () => Worker,
    private readonly findTransfers: (options: O) => Iterable<Transferable>,
    private readonly patience: number | undefined,
  ) {}

  request(options: O): Promise<R> {
    const worker = (this.worker ??= this.startWorker());
    const requestId = this.nextId;
    // Posting comes before the bookkeeping: if it throws, as for options that cannot be cloned, no
    // number is used up and no request stays open.
    worker.postMessage({ requestId, options }, [...this.findTransfers(options)]);
    this.nextId++;
    this.armIdleTimer();
    // Tested before this request is added, so only the first open request starts the silence
    // clock; later ones do not extend it.
    if (this.pending.size === 0) this.awaitAnswer();
    // The executor runs at once, so the entry is in place before a reply can be delivered.
    return new Promise((resolve, reject) => this.pending.set(requestId, { resolve, reject }));
  }

  private startWorker(): Worker {
    const worker = this.start();
    worker.addEventListener("message", this.receive);
    worker.addEventListener("error", this.fail);
    worker.addEventListener("messageerror", this.fail);
    return worker;
  }

  /**
   * An arrow function in a field keeps `this` and gives `endWorker` the same reference to remove.
   */
  private readonly receive = ({ data }: MessageEvent<WorkerResponse<R> | undefined>): void => {
    const request = data && this.pending.get(data.requestId);
    // Replies without a known number are ignored and do not count as a sign of life.
    if (!request) return;
    this.pending.delete(data.requestId);
    clearTimeout(this.silenceTimer);
    // An answer restarts the clock while others wait, so patience limits the gap between answers,
    // not the time of a single request.
    if (this.pending.size > 0) this.awaitAnswer();
    if (data.error) {
      console.error("Web Worker error", data.error.stack);
      request.reject(new Error(data.error.message));
    } else {
      request.resolve(data.resource);
    }
  };

  private readonly fail = (event: Event): void => {
    // A "messageerror" event carries no message text, hence the fallback.
    this.giveUp((event as ErrorEvent).message || "its script or its message could not be read");
  };

  private awaitAnswer(): void {
    const { patience } = this;
    // Without patience, or with 0, the worker may stay silent for as long as it likes.
    if (patience) this.silenceTimer = setTimeout(() => this.giveUp(`it was silent for ${patience} ms`), patience);
  }

  /** Rejects all pending requests and drops the worker; the next request starts a new one. */
  private giveUp(reason: string): void {
    // Copied before the map is cleared, as the rejections below still need the entries.
    const requests = [...this.pending.values()];
    this.pending.clear();
    this.endWorker();
    for (const request of requests) request.reject(new Error(`The worker ended without an answer: ${reason}`));
  }

  private armIdleTimer(): void {
    clearTimeout(this.idleTimer);
    // Answers do not move this timer: with a request at 0 ms answered at 7000, the worker ends at
    // 8000, one second after its last work.
    this.idleTimer = setTimeout(() => {
      if (this.pending.size > 0) this.armIdleTimer();
      else this.endWorker();
    }, IDLE_END);
  }

  private endWorker(): void {
    clearTimeout(this.idleTimer);
    clearTimeout(this.silenceTimer);
    const { worker } = this;
    this.worker = undefined;
    // Without its listeners, a late event from the old worker cannot fail requests that wait for
    // its successor.
    worker?.removeEventListener("message", this.receive);
    worker?.removeEventListener("error", this.fail);
    worker?.removeEventListener("messageerror", this.fail);
    worker?.terminate();
  }
}
