/*
 * Wraps the expanded filters in a modal dialog at the bottom edge of the screen. The focus trap
 * takes the focus when the dialog appears and returns it when the dialog is destroyed. The drawer
 * has no open flag of its own: the close button and the callback given to `closeOnBack` both end
 * in one store action.
 */
import { CdkTrapFocus } from "@angular/cdk/a11y";
import { Component, inject } from "@angular/core";
import { closeOnBack } from "@app/core/view/cover-history";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { EventFenceDirective } from "@app/ui/event-fence.directive";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";
import { GalleryActions } from "../state/gallery.actions";
import { GalleryFiltersComponent } from "./gallery-filters.component";

/** The filters of small screens, sliding up from the bottom. */
@Component({
  selector: "app-gallery-drawer",
  imports: [ButtonComponent, CdkTrapFocus, EventFenceDirective, GalleryFiltersComponent, IconComponent],
  template: `
    <div
      class="drawer fixed inset-x-0 bottom-0 max-h-[85svh] overflow-y-auto rounded-t-2xl bg-white px-5 pt-3 pb-8"
      role="dialog"
      aria-modal="true"
      aria-labelledby="gallery-drawer-title"
      appEventFence
      cdkTrapFocus
      cdkTrapFocusAutoCapture
    >
      <div class="mb-3 flex items-center justify-between">
        <h1 id="gallery-drawer-title" class="text-lg font-semibold" i18n>Filters</h1>
        <button
          type="button"
          class="-me-2"
          app-button
          buttonType="ghost"
          buttonSize="lg"
          square
          title="Close"
          i18n-title
          aria-label="Close"
          i18n-aria-label
          (click)="close()"
        >
          <app-icon icon="times" />
        </button>
      </div>
      <app-gallery-filters viewMode="expanded" />
    </div>
  `,
  styles: `
    .drawer {
      animation: drawer-enter 250ms var(--ease-out);
    }

    @keyframes drawer-enter {
      from {
        translate: 0 100%;
      }
    }
  `,
})
export class GalleryDrawerComponent {
  private readonly store = inject(Store);

  constructor() {
    // Registered at construction, so it is in place as soon as the drawer exists.
    closeOnBack(() => this.close());
  }

  close(): void {
    // Only asks the store to hide the filters. The drawer stays on screen until whatever renders
    // it reacts to the new state.
    this.store.dispatch(new GalleryActions.ShowFilters(false, true));
  }
}
