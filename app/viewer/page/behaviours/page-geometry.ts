import { Injectable, inject } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { SetEnginePosition, ToggleLabels } from "@app/engine/engine.actions";
import { type EnginePosition, EngineVisibility } from "@app/engine/engine.records";
import { EngineSelectors } from "@app/engine/engine.selectors";
import { EnableContextLabel } from "@app/story/labels/labels.actions";
import { Store } from "@ngxs/store";
import { BehaviorSubject, Observable, debounceTime, finalize, fromEvent, startWith } from "rxjs";
import { LayoutState } from "../state/layout.state";
import { viewHeightUnit } from "../view-height";
import { ViewUIElement } from "@app/core/view/view-ui.elements";
import { InfoLayout, ViewUIService } from "../state/view-ui.service";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ViewWindow } from "@app/core/view/view.records";
import { ViewState } from "../state/view.state";
import { injectFollow } from "@app/core/events/follow";

/** Time without a further change of size before it counts, in milliseconds. */
const RESIZE_QUIET = 10;

/** Emits once at the start and whenever the element's size changes. */
export function watchSize(element: Element): Observable<void> {
  return new Observable((subscriber) => {
    const observer = new ResizeObserver(() => subscriber.next());
    observer.observe(element);
    return () => observer.disconnect();
  });
}

/** Fits the page into the window and the 3D view into the page. */
@Injectable()
export class PageGeometry {
  private readonly store = inject(Store);
  private readonly viewUIService = inject(ViewUIService);
  private readonly follow = injectFollow();

  readonly viewLayout$ = new BehaviorSubject(InfoLayout.Column);
  readonly viewLayout = toSignal(this.viewLayout$, { requireSync: true });
  private page?: HTMLElement;
  private canvasArea?: HTMLElement;

  initSizeObservers(page: HTMLElement, canvasArea: HTMLElement): void {
    this.page = page;
    this.canvasArea = canvasArea;
    this.follow(fromEvent(window, "resize").pipe(debounceTime(RESIZE_QUIET)), () => this.refreshLayout());
    this.follow(watchSize(canvasArea).pipe(debounceTime(RESIZE_QUIET)), () => this.resizeEngineContainer());
  }

  initHeaderObserver(): void {
    this.follow(this.store.select(LayoutState.getSiteHeader), () => this.updateViewHeight());
  }

  /** Prints what the window shows: the edge of upright paper would cut the model off. */
  initPaperSize(): void {
    const style = document.head.appendChild(document.createElement("style"));
    const sizes = fromEvent(window, "resize").pipe(
      startWith(null),
      finalize(() => style.remove()),
    );
    this.follow(sizes, () => {
      // A panel longer than the window would make a second sheet, and so would the body's own height in Firefox.
      const body = "@media print { body { contain: size; min-height: 0 } }";
      style.textContent = `@page { size: ${innerWidth}px ${innerHeight}px; margin: 0 } ${body}`;
    });
  }

  refreshLayout(): void {
    const ui = this.store.selectSnapshot(ViewUIState.getUI);
    const isEnabled = (element: ViewUIElement) => ui[element]?.enable ?? true;
    this.viewLayout$.next(this.viewUIService.getViewLayout(this.store.selectSnapshot(ViewState.getLayout)));
    this.updateViewHeight();
    this.resizeEngineContainer();
    const context = [ViewUIElement.AnatomyLabels, ViewUIElement.NodeInfo, ViewUIElement.NodeAudio].map(isEnabled);
    this.store.dispatch(new EnableContextLabel(context[0], context[1], true, context[2]));
    this.showLabels();
  }

  /** Shows the labels unless the chapter or the user has them off, or the tour or a start overlay is open. */
  showLabels(): void {
    const labels = this.store.selectSnapshot(ViewUIState.getUI)[ViewUIElement.Labels];
    const openWindow = this.store.selectSnapshot(ViewState.getOpenWindow);
    const isCovered = openWindow === ViewWindow.Tutorial || openWindow === ViewWindow.Interact;
    const show = !isCovered && (labels?.enable ?? true) && (labels?.shown ?? true);
    if (show !== this.store.selectSnapshot(EngineSelectors.getShowLabels)) this.store.dispatch(new ToggleLabels(show));
  }

  updateViewHeight(): void {
    const header = this.store.selectSnapshot(LayoutState.getSiteHeader);
    const height = this.store.selectSnapshot(LayoutState.getSiteHeaderHeight);
    // The frame shows its header in every edition; uncounted, it would push the bottom controls out of the window.
    this.page?.style.setProperty("--vh", `${viewHeightUnit(header, height)}px`);
  }

  resizeEngineContainer(): void {
    if (!this.canvasArea) return;
    const { left, top, width, height } = this.canvasArea.getBoundingClientRect();
    const size = { width, height, viewportWidth: width, viewportHeight: height };
    const position = { position: "fixed", left, top, ...size, visibility: EngineVisibility.Shown, scale: 1 };
    const current: EnginePosition = this.store.selectSnapshot(EngineSelectors.getEnginePosition);
    // The same place again would only make the engine draw.
    const isSame = Object.entries(position).every(([field, value]) => current[field as keyof EnginePosition] === value);
    if (!isSame) this.store.dispatch(new SetEnginePosition(position));
  }
}
