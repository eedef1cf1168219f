export interface RenderListOptions<T, A extends unknown[]> {
  /** Orders the array in place. */
  sort?: (items: T[], ...args: A) => void;
  /** Compares two members where there is no `sort`. */
  sortCallback?: (a: T, b: T) => number;
  filter?: (item: T, ...args: A | []) => boolean;
  /** Whether `items` updates the list before it returns it (default: true). */
  autoUpdate?: boolean;
}

/** Bits of an item's state. One number holds them all, so that one map lookup reads them. */
const MEMBER = 1;
const DRAWN = 2;
/** The item is in the ordered array, even if it was deleted or filtered out since the last update. */
const ORDERED = 4;

/** A filtered and sorted list. It is filtered or sorted again only after that was marked dirty. */
export class RenderList<T, A extends unknown[] = []> {
  private readonly states = new Map<T, number>();
  private readonly ordered: T[] = [];
  private memberCount = 0;
  private drawnCount = 0;
  private sortStale = false;
  private filterStale = false;
  private filterArguments: A | [] = [];

  constructor(private readonly options: RenderListOptions<T, A> = {}) {}

  get size(): number {
    return this.memberCount;
  }

  get filteredSize(): number {
    this.refresh();
    return this.drawnCount;
  }

  get sortDirty(): boolean {
    return this.sortStale;
  }

  get filterDirty(): boolean {
    return this.filterStale;
  }

  get dirty(): boolean {
    return this.sortStale || this.filterStale;
  }

  add(item: T): void {
    const state = this.stateOf(item);
    if (state & MEMBER) return;
    this.memberCount++;
    if (this.options.filter?.(item) ?? true) this.append(item, state);
    else this.states.set(item, state | MEMBER);
  }

  delete(item: T): void {
    const state = this.stateOf(item);
    if (!(state & MEMBER)) return;
    this.memberCount--;
    if (state & DRAWN) this.drawnCount--;
    if (state & ORDERED) this.states.set(item, ORDERED);
    else this.states.delete(item);
  }

  has(item: T): boolean {
    return (this.stateOf(item) & MEMBER) !== 0;
  }

  /** Whether the item is drawn. */
  queued(item: T): boolean {
    this.refresh();
    return (this.stateOf(item) & DRAWN) !== 0;
  }

  dirtySort(): void {
    this.sortStale = true;
  }

  dirtyFilter(): void {
    this.filterStale = true;
  }

  clear(): void {
    this.states.clear();
    this.ordered.length = this.memberCount = this.drawnCount = 0;
    this.sortStale = this.filterStale = false;
  }

  update(...args: A): void {
    if (this.filterStale) this.applyFilter(args);
    if (this.ordered.length > this.drawnCount) this.compact();
    this.filterStale = false;
    if (!this.sortStale) return;
    if (this.options.sort) this.options.sort(this.ordered, ...args);
    else if (this.options.sortCallback) this.ordered.sort(this.options.sortCallback);
    this.sortStale = false;
  }

  /** The members to draw, in order. Valid until the list changes; not to be modified. */
  items(): readonly T[] {
    this.refresh();
    return this.ordered;
  }

  [Symbol.iterator](): ArrayIterator<T> {
    return this.items()[Symbol.iterator]() as ArrayIterator<T>;
  }

  private stateOf(item: T): number {
    return this.states.get(item) ?? 0;
  }

  private refresh(): void {
    const stale = this.dirty || this.ordered.length > this.drawnCount;
    if (stale && (this.options.autoUpdate ?? true)) this.update(...([] as unknown as A));
  }

  private append(item: T, state: number): void {
    if (!(state & ORDERED)) this.ordered.push(item);
    this.states.set(item, MEMBER | DRAWN | ORDERED);
    this.drawnCount++;
    this.sortStale = true;
  }

  private applyFilter(args: A): void {
    if (!this.options.filter) return;
    this.filterArguments = args;
    this.states.forEach(this.filterMember); // unlike an iterator, this makes no object for each member
  }

  private readonly filterMember = (state: number, item: T): void => {
    if (!(state & MEMBER)) return;
    const filter = this.options.filter!;
    const args = this.filterArguments;
    const accepted = args.length > 0 ? filter(item, ...args) : filter(item);
    if (accepted === ((state & DRAWN) !== 0)) return;
    if (accepted) {
      this.append(item, state);
    } else {
      this.states.set(item, state & ~DRAWN);
      this.drawnCount--;
    }
  };

  private compact(): void {
    const { ordered, states } = this;
    let kept = 0;
    for (let i = 0; i < ordered.length; i++) {
      const item = ordered[i];
      const state = states.get(item)!;
      if (state & DRAWN) ordered[kept++] = item;
      else if (state & MEMBER) states.set(item, MEMBER);
      else states.delete(item);
    }
    ordered.length = kept;
  }
}
