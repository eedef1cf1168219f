/** A sparse table that hands out numbers and never repeats one. */
export class HandleMap<Item = unknown> {
  readonly items: Record<number, Item | undefined>;
  private lastId: number;

  constructor(items?: Record<number, Item | undefined> | null, start = 0) {
    this.items = items ?? {};
    this.lastId = start;
  }

  /** Stores the item under the next free number, or under the given one, and returns that number. */
  addItem(...values: [item?: Item] | [id: number, item: Item]): number {
    if (values.length === 2) {
      const [id, item] = values;
      if (this.items[id] !== undefined) throw `ID clash: '${id}'`;
      this.items[id] = item;
      return id;
    }
    do this.lastId++;
    while (this.items[this.lastId] !== undefined);
    this.items[this.lastId] = values[0];
    return this.lastId;
  }

  removeItem(id: number): void {
    delete this.items[id];
  }
}
