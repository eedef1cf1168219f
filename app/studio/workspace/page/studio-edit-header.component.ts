import { Component, inject, input } from "@angular/core";
import { MatTooltip } from "@angular/material/tooltip";
import { RouterLink } from "@angular/router";
import { BookmarksSelectors } from "@app/bookmarks/bookmarks.selectors";
import { Application } from "@app/core/environment/application";
import { environment } from "@app/core/environment/environment";
import { ButtonComponent } from "@app/ui/buttons/button.component";
import { IconComponent } from "@app/ui/icon.component";
import { Store } from "@ngxs/store";
import { EditSplitLayout } from "./edit-split-layout";
import { TextNormalizePipe } from "./text-normalize.pipe";

/** The edit page's top bar: the model's title and the file actions. */
@Component({
  selector: "app-studio-edit-header",
  imports: [ButtonComponent, IconComponent, MatTooltip, RouterLink, TextNormalizePipe],
  templateUrl: "./studio-edit-header.component.html",
  host: { class: "flex items-center gap-3 border-b border-line px-3", role: "banner" },
})
export class StudioEditHeaderComponent {
  private readonly store = inject(Store);
  protected readonly layout = inject(EditSplitLayout);

  /** The 3D view, in whose corner the statistics open. */
  readonly statsOrigin = input.required<HTMLElement>();

  protected readonly isVond = environment.application === Application.Vond;
  protected readonly logo = `./assets/shared/images/${this.isVond ? "vond" : "studio"}-logo.svg`;
  protected readonly bookmark = this.store.selectSignal(BookmarksSelectors.getSelectedBookmark);
}
