import { ChangeDetectionStrategy, Component, booleanAttribute, inject, input } from "@angular/core";
import { toSignal } from "@angular/core/rxjs-interop";
import { Store } from "@ngxs/store";
import { selectSearchTitle } from "../state/search-title";

/** The heading over the library's results. */
@Component({
  selector: "app-gallery-title",
  template: `{{ title() }}`,
  changeDetection: ChangeDetectionStrategy.OnPush,
})
export class GalleryTitleComponent {
  /** The title alone, as the site header shows it. */
  readonly titleOnly = input(false, { transform: booleanAttribute });
  protected readonly title = toSignal(selectSearchTitle(inject(Store)));
}
