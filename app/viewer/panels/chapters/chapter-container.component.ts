import { CdkScrollable } from "@angular/cdk/scrolling";
import { Component, booleanAttribute, input } from "@angular/core";
import { PillboxComponent } from "@app/ui/buttons/pillbox.component";
import { ChapterListActionsComponent } from "./chapter-list-actions.component";
import { ChapterListComponent } from "./chapter-list.component";
import { ChapterPaginationComponent } from "./chapter-pagination.component";

/** The chapter list below the buttons for the previous and the next chapter. */
@Component({
  selector: "app-chapter-container",
  imports: [
    CdkScrollable,
    ChapterListActionsComponent,
    ChapterListComponent,
    ChapterPaginationComponent,
    PillboxComponent,
  ],
  template: `
    <div class="flex shrink-0 justify-center pt-4 pb-2" [class.ps-5]="viewMode() === 'edit'">
      <app-pillbox><app-chapter-pagination buttonSize="sm" iconSize="sm" [viewMode]="viewMode()" /></app-pillbox>
    </div>
    <div
      cdkScrollable
      class="min-h-0 flex-1 overflow-x-hidden overflow-y-auto overscroll-contain [scrollbar-width:thin]"
    >
      <app-chapter-list [viewMode]="viewMode()" [showLine]="showLine()" />
    </div>
    @if (viewMode() === "edit") {
      @defer (on immediate) {
        <app-chapter-list-actions class="shrink-0 ps-5" />
      }
    }
  `,
  host: { class: "flex h-full max-h-full flex-col" },
})
export class ChapterContainerComponent {
  readonly viewMode = input<"view" | "edit">("view");
  readonly showLine = input(true, { transform: booleanAttribute });
}
