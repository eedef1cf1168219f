/*
 * Keeps a single overlay for the filters drawer, created at the first opening and only detached on
 * closing. The backdrop and Escape don't close it directly: they dispatch ShowFilters, whose
 * handler in GalleryState calls `closeDrawer`, so that flag and drawer change together.
 */
import { Overlay, type OverlayRef } from "@angular/cdk/overlay";
import { ComponentPortal } from "@angular/cdk/portal";
import { Injectable, inject } from "@angular/core";
import { Store } from "@ngxs/store";
import { filter, merge } from "rxjs";
import { GalleryDrawerComponent } from "../filters/gallery-drawer.component";
import { GalleryActions } from "./gallery.actions";

/** Opens and closes the filters drawer of small screens. */
@Injectable({ providedIn: "root" })
export class GalleryService {
  private readonly overlay = inject(Overlay);
  private readonly store = inject(Store);
  private ref?: OverlayRef;

  openDrawer(): void {
    this.ref ??= this.createOverlay();
    if (!this.ref.hasAttached()) this.ref.attach(new ComponentPortal(GalleryDrawerComponent));
  }

  closeDrawer(): void {
    this.ref?.detach();
  }

  private createOverlay(): OverlayRef {
    const ref = this.overlay.create({ hasBackdrop: true, scrollStrategy: this.overlay.scrollStrategies.block() });
    const escape = ref.keydownEvents().pipe(filter(({ key }) => key === "Escape"));
    // Subscribed once per overlay, not per opening, which would dispatch the action several times.
    merge(ref.backdropClick(), escape).subscribe(() =>
      this.store.dispatch(new GalleryActions.ShowFilters(false, true)),
    );
    return ref;
  }
}
