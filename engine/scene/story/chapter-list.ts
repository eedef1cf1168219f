import type { KestrovaneChapter } from "./chapter";

export interface ChapterListOwner {
  /** Whether the story made the chapter. */
  owns(chapter: KestrovaneChapter): boolean;
  /** The chapter is in no slot any more. */
  removed(chapter: KestrovaneChapter): void;
}

export interface ChapterList {
  /** An ordinary list to its users; writes keep each chapter's `index` right. */
  chapters: KestrovaneChapter[];
  /** Empties the list without telling its owner. */
  forget(): void;
}

/**
 * List operations move elements by writing them into new slots before the old ones are overwritten. Counting
 * the slots that hold a chapter tells a move from a removal.
 */
class ChapterSlots implements ProxyHandler<KestrovaneChapter[]> {
  private readonly slotCounts = new Map<KestrovaneChapter, number>();

  constructor(private readonly owner: ChapterListOwner) {}

  set(chapters: KestrovaneChapter[], key: string | symbol, value: unknown): boolean {
    if (key === "length") return this.setLength(chapters, value as number);
    const index = slotIndex(key);
    if (index === undefined) return Reflect.set(chapters, key, value);
    const previous = chapters[index] as KestrovaneChapter | undefined;
    const chapter = value as KestrovaneChapter | undefined;
    if (chapter && chapter === previous) return true;
    if (!chapter || index > chapters.length) throw new Error("Missing elements in chapters array is not allowed");
    if (!this.owner.owns(chapter)) throw new Error("Attempt to insert invalid chapter into array");
    chapters[index] = chapter;
    chapter.index = index;
    this.slotCounts.set(chapter, (this.slotCounts.get(chapter) ?? 0) + 1);
    if (previous) this.release(previous);
    return true;
  }

  deleteProperty(chapters: KestrovaneChapter[], key: string | symbol): boolean {
    const index = slotIndex(key);
    if (index === undefined) return Reflect.deleteProperty(chapters, key);
    const chapter = chapters[index] as KestrovaneChapter | undefined;
    delete chapters[index];
    if (chapter) this.release(chapter);
    return true;
  }

  private setLength(chapters: KestrovaneChapter[], length: number): boolean {
    if (length > chapters.length) throw new Error("Missing elements in chapters array is not allowed");
    for (let index = chapters.length - 1; index >= length; index--) this.deleteProperty(chapters, String(index));
    chapters.length = length;
    return true;
  }

  private release(chapter: KestrovaneChapter): void {
    const count = (this.slotCounts.get(chapter) ?? 0) - 1;
    if (count < 0) throw new Error("Count is below zero");
    this.slotCounts.set(chapter, count);
    if (count > 0) return;
    this.slotCounts.delete(chapter);
    this.owner.removed(chapter);
    chapter.index = -1;
  }
}

function slotIndex(key: string | symbol): number | undefined {
  return typeof key === "string" && /^\d+$/.test(key) ? Number(key) : undefined;
}

export function makeChapterList(owner: ChapterListOwner): ChapterList {
  const slots: KestrovaneChapter[] = [];
  return { chapters: new Proxy(slots, new ChapterSlots(owner)), forget: () => void (slots.length = 0) };
}
