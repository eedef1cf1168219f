/*
 * Fills the page with a blurred picture and one of several start faces, chosen by the interact
 * type in the view state. The picture follows the content id: a module has a thumbnail address of
 * its own, other content gets it from its bookmark. A click anywhere ends this stage through the
 * view service. If no picture is found, or it fails to load, the gray background remains and the
 * click works as before.
 */
import { Component, inject, input } from "@angular/core";
import { toObservable, toSignal } from "@angular/core/rxjs-interop";
import { ExportType } from "@app/core/environment/environment.types";
import { ImagesService } from "@app/core/http/images.service";
import { BookmarksService } from "@app/bookmarks/bookmarks.service";
import { Store } from "@ngxs/store";
import { catchError, map, of, switchMap } from "rxjs";
import { ButtonLoaderComponent, HandLoaderComponent, PlayLoaderComponent } from "./loader-faces.component";
import { SummaryLoaderComponent } from "./summary-loader.component";
import { InteractType } from "@app/core/view/view.records";
import { ViewService } from "../state/view.service";
import { ViewState } from "../state/view.state";

/** A picture of the model in place of the model, until somebody wants it. */
@Component({
  selector: "app-view-ondemand",
  imports: [ButtonLoaderComponent, HandLoaderComponent, PlayLoaderComponent, SummaryLoaderComponent],
  template: `
    @if (picture(); as url) {
      <img class="picture" loading="lazy" alt="" [src]="url" (error)="$any($event.target).hidden = true" />
    }
    @switch (interactType()) {
      @case (InteractType.Play) {
        <app-play-loader />
      }
      @case (InteractType.Button) {
        <app-button-loader />
      }
      @case (InteractType.Hand) {
        <app-hand-loader />
      }
      @case (InteractType.Summary) {
        <app-summary-loader />
      }
      @default {
        <button type="button" class="plain" aria-label="Interact in 3D" i18n-aria-label></button>
      }
    }
    <img class="logo" src="./assets/shared/images/logo-kestrovane-pelistrax-white.svg" alt="" width="160" height="32" />
  `,
  styles: `
    :host {
      position: fixed;
      inset: 0;
      z-index: 40;
      overflow: hidden;
      background: var(--color-gray-700);
    }

    .picture {
      position: absolute;
      inset: -12px;
      width: calc(100% + 24px);
      height: calc(100% + 24px);
      max-width: none;
      object-fit: cover;
      filter: blur(6px);
    }

    .plain {
      position: fixed;
      inset: 0;
      background: rgb(16 27 45 / 0.3);
    }

    .logo {
      position: absolute;
      bottom: 24px;
      left: 50%;
      transform: translateX(-50%);
      pointer-events: none;
    }
  `,
  host: { "(click)": "handleClick()" },
})
export class ViewOndemandComponent {
  readonly contentId = input.required<string>();
  /**
   * Read when a picture is looked up, but only a new contentId starts a lookup.
   */
  readonly contentType = input.required<ExportType>();

  private readonly viewService = inject(ViewService);
  private readonly bookmarksService = inject(BookmarksService);
  private readonly imagesService = inject(ImagesService);
  /**
   * Lets the template name the enum's cases in its switch; a template sees only members of the
   * class.
   */
  protected readonly InteractType = InteractType;
  /**
   * A type without a case of its own falls to the plain button, which covers the page without any
   * drawing.
   */
  protected readonly interactType = inject(Store).selectSignal(ViewState.getInteractType);
  /**
   * Undefined until the first lookup answers, so the template draws no image at first. When the id
   * changes during a request, switchMap drops the older one, and a late answer can't replace the
   * newer picture.
   */
  protected readonly picture = toSignal(toObservable(this.contentId).pipe(switchMap((id) => this.findPicture(id))));

  /**
   * Sits on the host, so the faces need no outputs: a click on a face bubbles up to here, and so
   * does one beside it.
   */
  protected handleClick(): void {
    this.viewService.toggleOnDemand(false);
    this.viewService.toggleInteract(false);
  }

  /**
   * Returns a stream in both cases, as switchMap needs one: the module's address is known at once
   * and wrapped with of, while the bookmark has to be requested. The error is caught in this inner
   * stream; further out it would end the outer one, and later ids would get no picture.
   */
  private findPicture(id: string) {
    if (this.contentType() === ExportType.Module) return of(this.imagesService.getIndexThumbnail(id));
    return this.bookmarksService.getBookmarkModel(id).pipe(
      map(({ thumbnail_url }) => thumbnail_url),
      catchError(() => of(undefined)),
    );
  }
}
