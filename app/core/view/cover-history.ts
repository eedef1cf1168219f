import { type LocationChangeListener, PathLocationStrategy } from "@angular/common";
import { Injectable, Injector, effect, inject } from "@angular/core";
import { NavigationEnd, Router } from "@angular/router";
import { filter } from "rxjs";

/** The router's state of a history entry; an entry that stands for covers has the number of the page below it. */
interface EntryState {
  isCover?: boolean;
  ɵrouterPageId?: number;
}

/**
 * Gives whatever covers the page, such as a dialog or a running quiz, an entry of the browser's history, so that Back
 * closes it. All open covers share one entry, above the page's own. The router never hears of it.
 */
@Injectable({ providedIn: "root" })
export class CoverHistory extends PathLocationStrategy {
  private readonly injector = inject(Injector);
  /** Back in a frame belongs to the page around it. */
  private readonly isFramed = window.parent !== window;
  private readonly covers: { close: () => void }[] = [];
  private router?: Router;

  /** The page below while the current entry is that of the covers; a reload keeps the entry, but not the covers. */
  private pageBelow = this.readPageBelow();
  /** The covers' entry is being left because the last one was closed. */
  private isLeaving = false;
  private leavesPage = false;
  /** What has to be written again once the entry of the page is back. */
  private pageWrites: (() => void)[] = [];

  /**
   * `close` is called when the user goes back. Call the returned function as soon as the cover is gone, with true to go
   * on to the page before this one.
   */
  open(close: () => void): (leavesPage?: boolean) => void {
    const cover = { close };
    this.covers.push(cover);
    if (!this.router) {
      this.router = this.injector.get(Router);
      this.router.events.pipe(filter((event) => event instanceof NavigationEnd)).subscribe(() => this.addEntry());
    }
    this.addEntry();
    return (leavesPage = false) => {
      const index = this.covers.indexOf(cover);
      if (index < 0) return;
      this.covers.splice(index, 1);
      if (this.covers.length || this.pageBelow === undefined || this.isLeaving) return;
      this.isLeaving = true;
      this.leavesPage = leavesPage;
      this.back();
    };
  }

  /** The next page takes the place of the covers' entry. */
  override pushState(state: unknown, title: string, url: string, query: string): void {
    if (this.pageBelow === undefined) return super.pushState(state, title, url, query);
    if (this.isLeaving) {
      this.pageWrites.push(() => super.pushState(state, title, url, query));
    } else {
      this.pageBelow = undefined;
      this.pageWrites = [];
    }
    super.replaceState(state, title, url, query);
  }

  override replaceState(state: unknown, title: string, url: string, query: string): void {
    const isCover = this.pageBelow !== undefined;
    if (isCover) this.pageWrites.push(() => super.replaceState(state, title, url, query));
    super.replaceState(isCover ? { ...(state as EntryState), isCover } : state, title, url, query);
  }

  override onPopState(listener: LocationChangeListener): void {
    super.onPopState((event) => {
      if (!this.returnToPage()) listener(event);
    });
  }

  /** Whether the move led from the covers to the page below them. */
  private returnToPage(): boolean {
    const { pageBelow, isLeaving, leavesPage, pageWrites } = this;
    this.pageBelow = this.readPageBelow();
    this.isLeaving = false;
    this.leavesPage = false;
    this.pageWrites = [];
    const hasReturned = pageBelow !== undefined && this.pageBelow === undefined && pageBelow === this.readPage();
    if (!hasReturned) return false;
    pageWrites.forEach((write) => write());
    const cover = isLeaving ? undefined : this.covers.at(-1);
    cover?.close();
    if (leavesPage || (!cover && !isLeaving)) this.back();
    else this.addEntry();
    return true;
  }

  /** In a later task: a navigation may be just ending, or a cover giving way. */
  private addEntry(): void {
    setTimeout(() => {
      if (this.isFramed || !this.covers.length || this.pageBelow !== undefined) return;
      // A question before leaving may stand on the entry of the page that Back leads to.
      if (this.router?.currentNavigation()) return;
      this.pageBelow = this.readPage();
      history.pushState({ ...(this.getState() as EntryState), isCover: true }, "");
    });
  }

  private readPage(): number {
    return (this.getState() as EntryState | null)?.ɵrouterPageId ?? 0;
  }

  private readPageBelow(): number | undefined {
    return (this.getState() as EntryState | null)?.isCover ? this.readPage() : undefined;
  }
}

/** Lets Back close what the calling component lays over the page, for as long as that is open. */
export function closeOnBack(close: () => void, isOpen = () => true): void {
  const history = inject(CoverHistory);
  effect((onCleanup) => {
    if (!isOpen()) return;
    const uncover = history.open(close);
    onCleanup(() => uncover());
  });
}
