import { MultiKeyMap } from "./multi-key-map";

interface SharedOptions<A extends unknown[], R> {
  create: (...args: A) => R;
  /** Milliseconds that a resource outlives its last client. */
  timeout?: number;
}

interface KeyedOptions<A extends unknown[], R, K> extends SharedOptions<A, R> {
  /** Clients whose arguments give the same key share one resource. */
  key: (...args: A) => K;
  release?: (resource: R, key: K) => void;
}

interface PlainOptions<A extends unknown[], R> extends SharedOptions<A, R> {
  key?: undefined;
  release?: (resource: R, ...args: A) => void;
}

export type ResourceCacheOptions<A extends unknown[], R, K = unknown> = KeyedOptions<A, R, K> | PlainOptions<A, R>;

interface Entry<R> {
  key: unknown;
  resource: R;
  clients: Set<Client<R>>;
  /** The arguments that made the resource; only kept without a key, when they name it. */
  args: unknown[];
}

interface Client<R> {
  args: unknown[];
  entry: Entry<R> | undefined;
}

/**
 * Shares resources among clients and frees them a while after the last client let go. A client is known by the
 * arguments of its `get`; `release` takes the same ones. The key that `get` computed is kept with the client, so
 * a key that changes in between does no harm.
 */
export class ResourceCache<A extends unknown[], R, K = unknown> {
  private readonly clients = new MultiKeyMap<Client<R>, A>();
  private readonly entries = new Map<unknown, Entry<R>>();
  private readonly pending = new Set<Entry<R>>();
  private readonly leaving = new Set<Client<R>>();
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly options: ResourceCacheOptions<A, R, K>) {}

  get(...args: A): R {
    const known = this.clients.get(...args);
    const client: Client<R> = known ?? { args, entry: undefined };
    const key = this.options.key ? this.options.key(...args) : client;
    let entry = this.entries.get(key);
    if (!entry) {
      entry = { key, resource: this.options.create(...args), clients: new Set(), args: this.options.key ? [] : args };
      this.entries.set(key, entry);
    }
    if (!known) this.clients.set(...args, client);
    if (client.entry && client.entry !== entry) this.leave(client, client.entry);
    client.entry = entry;
    entry.clients.add(client);
    this.leaving.delete(client);
    this.pending.delete(entry);
    if (this.pending.size === 0) this.stopTimer();
    return entry.resource;
  }

  release(...args: A): void {
    const client = this.clients.get(...args);
    if (!client) return;
    // A client of a keyed cache is forgotten at once: its arguments may hold a whole story.
    if (this.options.key) this.clients.delete(...args);
    else this.leaving.add(client);
    if (client.entry) this.leave(client, client.entry);
  }

  /** Removes an unusable resource, so that the next `get` creates a new one. */
  discard(resource: R): void {
    for (const [key, entry] of this.entries) {
      if (entry.resource !== resource) continue;
      this.entries.delete(key);
      this.pending.delete(entry);
    }
  }

  destroy(): void {
    for (const [args] of [...this.clients]) this.release(...args);
    this.purge();
  }

  private leave(client: Client<R>, entry: Entry<R>): void {
    entry.clients.delete(client);
    if (entry.clients.size > 0 || this.entries.get(entry.key) !== entry) return;
    this.pending.add(entry);
    this.timer ??= setTimeout(() => this.purge(), this.options.timeout ?? 5000);
  }

  /** Frees resources without clients at once. */
  purge(): void {
    this.stopTimer();
    const released = [...this.pending];
    this.pending.clear();
    for (const entry of released) this.entries.delete(entry.key);
    for (const entry of released) this.free(entry);
    for (const client of this.leaving) {
      const args = client.args as A;
      if (this.clients.get(...args) === client) this.clients.delete(...args);
    }
    this.leaving.clear();
  }

  private free({ resource, key, args }: Entry<R>): void {
    if (this.options.key) this.options.release?.(resource, key as K);
    else this.options.release?.(resource, ...(args as A));
  }

  private stopTimer(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }
}
