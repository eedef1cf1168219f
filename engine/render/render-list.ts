export interface RenderListOptions<T, A extends unknown[]> {
  /** Orders the array in place. */
  sort?: (items: T[], ...args: A) => void;
  /** Compares two members where there is no `sort`. */
  sortCallback?: (a: T, b: T) => number;
  filter?: (item: T, ...args: A | []) => boolean;
  /** Reading the list brings it up to date first (default). */
  autoUpdate?: boolean;
}

/** Members that pass a filter, in an order; both are renewed only after they were marked dirty. */
export class RenderList<T, A extends unknown[] = []> {
  private readonly members = new Set<T>();
  private readonly filtered = new Set<T>();
  private readonly ordered: T[] = [];
  private sortStale = false;
  private filterStale = false;
  /** Deleted or filtered-out members that are still in the ordered array. */
  private readonly leftovers = new Set<T>();
  private filterArguments: A | [] = [];

  constructor(private readonly options: RenderListOptions<T, A> = {}) {}

  get size(): number {
    return this.members.size;
  }

  get filteredSize(): number {
    this.refresh();
    return this.filtered.size;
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
    if (this.members.has(item)) return;
    this.members.add(item);
    if (this.options.filter?.(item) ?? true) this.append(item);
  }

  delete(item: T): void {
    if (!this.members.delete(item)) return;
    if (this.filtered.delete(item)) this.leftovers.add(item);
  }

  has(item: T): boolean {
    return this.members.has(item);
  }

  /** Whether the item is drawn. */
  queued(item: T): boolean {
    this.refresh();
    return this.filtered.has(item);
  }

  dirtySort(): void {
    this.sortStale = true;
  }

  dirtyFilter(): void {
    this.filterStale = true;
  }

  clear(): void {
    this.members.clear();
    this.filtered.clear();
    this.ordered.length = 0;
    this.leftovers.clear();
    this.sortStale = this.filterStale = false;
  }

  update(...args: A): void {
    if (this.filterStale) this.applyFilter(args);
    if (this.leftovers.size > 0) this.compact();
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

  private get stale(): boolean {
    return this.dirty || this.leftovers.size > 0;
  }

  private refresh(): void {
    if (this.stale && (this.options.autoUpdate ?? true)) this.update(...([] as unknown as A));
  }

  private append(item: T): void {
    if (!this.leftovers.delete(item)) this.ordered.push(item);
    this.filtered.add(item);
    this.sortStale = true;
  }

  private applyFilter(args: A): void {
    if (!this.options.filter) return;
    this.filterArguments = args;
    this.members.forEach(this.filterMember); // unlike an iterator, this makes no object for each member
  }

  private readonly filterMember = (item: T): void => {
    const filter = this.options.filter!;
    const args = this.filterArguments;
    const accepted = args.length > 0 ? filter(item, ...args) : filter(item);
    if (accepted === this.filtered.has(item)) return;
    if (accepted) {
      this.append(item);
    } else {
      this.filtered.delete(item);
      this.leftovers.add(item);
    }
  };

  private compact(): void {
    const { ordered, leftovers } = this;
    let kept = 0;
    for (let i = 0; i < ordered.length; i++) if (!leftovers.has(ordered[i])) ordered[kept++] = ordered[i];
    ordered.length = kept;
    this.leftovers.clear();
  }
}
