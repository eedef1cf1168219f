/*
 * Lists camera positions as buttons with a thumbnail and a title. A click passes the whole item to
 * `show`, which dispatches a SetCamera action to the store; this component holds no state about
 * which position is current.
 */
import { Component, inject } from "@angular/core";
import { Store } from "@ngxs/store";
import { CameraAction } from "@app/engine/camera/camera.records";
import { SetCamera } from "@app/engine/camera/engine-camera.actions";
import { ThumbnailViewComponent } from "@app/ui/images/thumbnail-view.component";
import type { PositionItem, PositionsBlock } from "./content-block";
import { ContentBlockViewBase } from "./content-block-view-base";

/** Shows a positions block: buttons that move the camera. */
@Component({
  selector: "app-positions-block-view",
  imports: [ThumbnailViewComponent],
  template: `
    <ul class="flex flex-col gap-1.5">
      @for (position of contentBlock().positions; track $index) {
        <li>
          <button
            type="button"
            class="flex w-full items-center gap-3 rounded border border-line p-1 pe-3 text-start transition-colors hover:bg-ink/5"
            (click)="show(position)"
          >
            <app-thumbnail-view class="h-10! w-15! shrink-0" [thumbnail]="position.thumbnail" />
            <span class="min-w-0 flex-1 wrap-break-word">
              <span class="sr-only" i18n>Change scene position to </span>{{ position.title }}
            </span>
          </button>
        </li>
      }
    </ul>
  `,
  host: { class: "block" },
})
export class PositionsBlockViewComponent extends ContentBlockViewBase<PositionsBlock> {
  private readonly store = inject(Store);

  protected show({ camera }: PositionItem): void {
    // The type requires a camera, but a document may lack one; the click then does nothing.
    if (!camera?.location) return;
    // Only FlyTo asks for an animated move; with another action, or none, this is false.
    const animate = camera.action === CameraAction.FlyTo;
    // The third argument is left undefined to reach the fourth, the rotation centre, which a
    // position may lack.
    this.store.dispatch(new SetCamera(camera.location, animate, undefined, camera.rotationCenter));
  }
}
