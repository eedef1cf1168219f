import { Component } from "@angular/core";
import { ViewTitleComponent } from "@app/viewer/page/controls/view-title.component";

/** The chapter's title above the info column. */
@Component({
  selector: "app-view-column-chapter-header",
  imports: [ViewTitleComponent],
  template: `<app-view-title
    class="min-w-0 flex-1"
    size="lg"
    dynamicTitle="chapter"
    [showMetaTitle]="false"
    [showSubTitle]="false"
  />`,
  host: { class: "flex min-h-8 items-center" },
})
export class ViewColumnChapterHeaderComponent {}
