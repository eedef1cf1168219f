import { type LocationChangeListener, PathLocationStrategy } from "@angular/common";
import { Injectable, effect, inject } from "@angular/core";

/** Added to the state of each history entry. The covers' entry has the number of the page below it. */
interface EntryState {
  page?: number;
  isCover?: boolean;
}

/**
 * Gives whatever covers the page, such as a dialog or a running quiz, an entry of the browser's history, so that Back
 * closes it. All open covers share one entry, above the page's own. The router never hears of it.
 */
@Injectable({ providedIn: "root" })
export class CoverHistory extends PathLocationStrategy {
  /** Back in a frame belongs to the page around it. */
  private readonly isFramed = window.parent !== window;
  private readonly covers: { close: () => void }[] = [];

  /** The page that the router shows. While a guard asks whether to go back, the current entry is another one's. */
  private page = this.readState().page ?? 0;
  /** Where the covers' entry is. */
  private entry: "none" | "current" | "next" = this.readState().isCover ? "current" : "none";
  /** The browser's Back skips entries that were added without a touch or key since the last Back or Forward. */
  private isTouched = false;
  /** A step to or from the covers' entry is under way. */
  private isMoving = false;
  /** Repeats on the page's entry what was written on that of its covers. */
  private writePage?: () => void;

  /** What opens above a cover is one too: Back closes the top first. */
  get hasCovers(): boolean {
    return this.covers.length > 0;
  }

  /** `close` is called when the user goes back. Call the returned function as soon as the cover is gone. */
  open(close: () => void): () => void {
    const cover = { close };
    this.covers.push(cover);
    this.settle();
    return () => {
      const index = this.covers.indexOf(cover);
      if (index < 0) return;
      this.covers.splice(index, 1);
      this.settle();
    };
  }

  /** The next page takes the place of the covers' entry. */
  override pushState(state: unknown, title: string, url: string, query: string): void {
    const isCovered = this.entry === "current";
    this.entry = "none";
    this.writePage = undefined;
    const next = { ...(state as EntryState), page: ++this.page, isCover: false };
    if (isCovered) super.replaceState(next, title, url, query);
    else super.pushState(next, title, url, query);
    this.settle();
  }

  override replaceState(state: unknown, title: string, url: string, query: string): void {
    this.page = this.readState().page ?? this.page;
    const write = () => {
      const isCover = this.entry === "current";
      super.replaceState({ ...(state as EntryState), page: this.page, isCover }, title, url, query);
    };
    write();
    if (this.entry === "current") this.writePage = write;
    this.settle();
  }

  override onPopState(listener: LocationChangeListener): void {
    super.onPopState((event) => {
      if (!this.staysOnPage()) listener(event);
    });
    const handleTouch = () => {
      this.isTouched = true;
      this.settle();
    };
    for (const type of ["pointerup", "keydown"]) window.addEventListener(type, handleTouch, true);
  }

  /** Whether the last step led from the page to its covers or back. */
  private staysOnPage(): boolean {
    const { page = 0, isCover = false } = this.readState();
    const { isMoving } = this;
    this.isMoving = false;
    this.isTouched &&= isMoving;
    if (page === this.page && isCover !== (this.entry === "current")) {
      this.entry = isCover ? "current" : "next";
      if (!isCover) this.returnToPage(isMoving);
      this.moveToTop();
      return true;
    }
    // Another page opened, or Back was pressed again, before the step was done.
    if (isMoving && page !== this.page) {
      this.move(1);
      return true;
    }
    this.entry = isCover ? "current" : "none";
    return false;
  }

  private returnToPage(isClosed: boolean): void {
    this.writePage?.();
    this.writePage = undefined;
    if (isClosed) return;
    const cover = this.covers.at(-1);
    if (cover) cover.close();
    else this.back();
  }

  /** In a later task, since a cover may be giving way to another one or to the next page. */
  private settle(): void {
    setTimeout(() => this.moveToTop());
  }

  /** Makes the covers' entry the current one if there are covers, and otherwise that of the page. */
  private moveToTop(): void {
    if (this.isFramed || this.isMoving || this.hasCovers === (this.entry === "current")) return;
    if (!this.hasCovers) this.move(-1);
    else if (this.entry === "next") this.moveToCovers();
    else if (this.isTouched && this.readState().page === this.page) {
      this.entry = "current";
      history.pushState({ ...this.readState(), isCover: true }, "");
    }
  }

  /** Back, pressed in the same moment, can cancel the step without any event. */
  private moveToCovers(): void {
    this.move(1);
    setTimeout(() => {
      if (this.isMoving && this.entry === "next") this.moveToCovers();
    }, 500);
  }

  private move(step: 1 | -1): void {
    this.isMoving = true;
    this.historyGo(step);
  }

  private readState(): EntryState {
    return (this.getState() as EntryState | null) ?? {};
  }
}

/** Lets Back close what the calling component lays over the page, for as long as that is open. */
export function closeOnBack(close: () => void, isOpen = () => true): void {
  const history = inject(CoverHistory);
  effect((onCleanup) => {
    if (!isOpen()) return;
    const uncover = history.open(() => {
      uncover();
      close();
    });
    onCleanup(uncover);
  });
}
