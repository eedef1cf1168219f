import { createFlexibleConnectedPositionStrategy, createOverlayRef } from "@angular/cdk/overlay";
import { ComponentPortal } from "@angular/cdk/portal";
import { Injectable, Injector, inject } from "@angular/core";
import { type PopupConfig, type PopupContent, toConnectedPositions } from "./popup-config";
import { PopupRef } from "./popup-ref";
import { PopupComponent } from "./popup.component";

/** Pixels between a popup and the window's edges. */
const MARGIN = 8;

/** Opens small panels anchored to an element or a point; asked again for the same contents, returns the open one. */
@Injectable({ providedIn: "root" })
export class PopupService {
  private readonly injector = inject(Injector);
  private readonly popups = new Set<PopupRef>();

  open(config: PopupConfig, ...contents: [PopupContent, ...PopupContent[]]): PopupRef {
    const open = config.multiples ? undefined : this.findOpen(contents);
    if (open) {
      return open;
    }
    const popup = new PopupRef(this.createOverlay(config), contents, config);
    this.popups.add(popup);
    popup.afterClosed$.subscribe(() => this.popups.delete(popup));
    popup.overlay.detachments().subscribe(() => popup.close());
    if (!config.disableClose) {
      popup.overlay.keydownEvents().subscribe((event) => {
        if (event.key === "Escape") {
          event.preventDefault();
          popup.close();
        }
      });
    }
    const injector = Injector.create({ parent: this.injector, providers: [{ provide: PopupRef, useValue: popup }] });
    popup.overlay.attach(new ComponentPortal(PopupComponent, null, injector));
    return popup;
  }

  close(popup: PopupRef): void {
    if (this.popups.has(popup)) {
      popup.close();
    }
  }

  closeAll(): void {
    [...this.popups].forEach((popup) => popup.close());
  }

  /** Contents are the same when their components or templates are: names don't survive a production build. */
  private findOpen(contents: readonly PopupContent[]): PopupRef | undefined {
    return [...this.popups].find(
      ({ content, ui }) =>
        !ui.multiples &&
        content.length === contents.length &&
        content.every((one, index) => one.content === contents[index].content),
    );
  }

  private createOverlay(config: PopupConfig) {
    const { origin, positions, width, height, maxWidth, maxHeight = "100vh", panelClass } = config;
    const places = toConnectedPositions(positions);
    // An overlay is pushed into the window without regard to its offset, which would move it out again.
    const placesWithoutOffset = places.map((place) => ({ ...place, offsetX: 0, offsetY: 0 }));
    const highest = typeof maxHeight === "number" ? `${maxHeight}px` : maxHeight;
    return createOverlayRef(this.injector, {
      positionStrategy: createFlexibleConnectedPositionStrategy(this.injector, origin)
        .withPositions([...places, ...placesWithoutOffset])
        .withFlexibleDimensions(false)
        .withViewportMargin(MARGIN)
        .withPush(true),
      width,
      height,
      maxWidth,
      // A popup higher than the window would be cut off: it scrolls instead.
      maxHeight: `min(${highest}, 100vh - ${2 * MARGIN}px)`,
      panelClass,
      hasBackdrop: config.hasBackdrop ?? true,
      backdropClass: config.backdropClass ?? "popup-scrim",
    });
  }
}
