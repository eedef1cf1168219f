import { Overlay, type OverlayRef } from "@angular/cdk/overlay";
import { ComponentPortal, type ComponentType } from "@angular/cdk/portal";
import { Injectable, InjectionToken, Injector, inject } from "@angular/core";
import { Store } from "@ngxs/store";
import { GalleryActions } from "./gallery.actions";

/** Loads the filters screen; the library's screens provide it. */
export const GALLERY_DRAWER = new InjectionToken<() => Promise<ComponentType<unknown>>>("GALLERY_DRAWER");

/** Opens and closes the filters of small screens. */
@Injectable({ providedIn: "root" })
export class GalleryService {
  private readonly overlay = inject(Overlay);
  private readonly injector = inject(Injector);
  private readonly store = inject(Store);
  private ref?: OverlayRef;

  async openDrawer(): Promise<void> {
    const load = this.injector.get(GALLERY_DRAWER, null);
    const component = await load?.();
    this.ref ??= this.createOverlay();
    if (component && !this.ref.hasAttached()) this.ref.attach(new ComponentPortal(component));
  }

  closeDrawer(): void {
    this.ref?.detach();
  }

  private createOverlay(): OverlayRef {
    const ref = this.overlay.create({ hasBackdrop: true, scrollStrategy: this.overlay.scrollStrategies.block() });
    ref.backdropClick().subscribe(() => this.store.dispatch(new GalleryActions.ShowFilters(false, true)));
    return ref;
  }
}
