/** Stands in for the browser's storage where that is switched off; lives as long as the page. */
export class MemoryStorage implements Storage {
  private readonly items = new Map<string, string>();

  get length(): number {
    return this.items.size;
  }

  keys(): string[] {
    return [...this.items.keys()];
  }

  key(index: number): string | null {
    return this.keys()[index] ?? null;
  }

  getItem(key: string): string | null {
    return this.items.get(String(key)) ?? null;
  }

  setItem(key: string, value: string): void {
    this.items.set(String(key), String(value));
  }

  removeItem(key: string): void {
    this.items.delete(String(key));
  }

  clear(): void {
    this.items.clear();
  }
}

/** The window's own store, or one in memory when there is none or touching it raises an error. */
export function resolveStorage(kind: "localStorage" | "sessionStorage", host: Partial<Window> = window): Storage {
  try {
    const storage = host[kind];
    // Some privacy modes hand out the object and refuse its first use.
    if (storage && storage.length >= 0) {
      return storage;
    }
  } catch {
    // Storage is blocked for this page: go on without persistence.
  }
  return new MemoryStorage();
}
