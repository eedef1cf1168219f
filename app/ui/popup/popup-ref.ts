import type { FlexibleConnectedPositionStrategy, OverlayRef } from "@angular/cdk/overlay";
import { type Observable, Subject, filter } from "rxjs";
import type { PopupCloseEvent, PopupConfig, PopupContent, PopupOrigin } from "./popup-config";

export interface PopupEvent<Data = unknown> {
  name: string;
  data: Data;
}

/** Handle of an open popup, shared by its opener and its contents. */
export class PopupRef {
  private readonly closed = new Subject<PopupCloseEvent>();
  private readonly events = new Subject<PopupEvent>();
  private isClosed = false;

  /** Delivers one event when the popup closes, and ends. */
  readonly afterClosed$ = this.closed.asObservable();

  constructor(
    readonly overlay: OverlayRef,
    readonly content: readonly PopupContent[],
    readonly ui: PopupConfig,
  ) {
    overlay.backdropClick().subscribe(() => this.finish("backdropClick"));
  }

  close(): void {
    this.finish("close");
  }

  fireEvent(name: string, data?: unknown): void {
    this.events.next({ name, data });
  }

  /** Events of that name, until the popup closes. */
  onEvent<Data = unknown>(name: string): Observable<PopupEvent<Data>> {
    return this.events.pipe(filter((event): event is PopupEvent<Data> => event.name === name));
  }

  updateOrigin(origin: PopupOrigin): void {
    (this.overlay.getConfig().positionStrategy as FlexibleConnectedPositionStrategy).setOrigin(origin);
    this.overlay.updatePosition();
  }

  /** The first request closes the popup and names the cause; later ones do nothing. */
  private finish(type: PopupCloseEvent["type"]): void {
    if (this.isClosed) {
      return;
    }
    this.isClosed = true;
    this.overlay.dispose();
    this.events.complete();
    this.closed.next({ type });
    this.closed.complete();
  }
}
