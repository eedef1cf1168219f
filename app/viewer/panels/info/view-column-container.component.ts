/*
 * Fills the info column from two values of the store: the content mode and the visibility of the
 * pagination. Quiz mode gets the quiz title and the quiz, ChapterInfo the chapter header and its
 * text, while the other modes keep the chapter header above an empty body. Visible pagination both
 * adds the chapter list as the aside and widens the column to make room for it. When the host is
 * removed, a class slides it out to the left, or to the right in right-to-left pages.
 */
import { Component, inject } from "@angular/core";
import { ViewQuizComponent } from "@app/quiz/view/view-quiz.component";
import { ViewTitleComponent } from "@app/viewer/page/controls/view-title.component";
import { ViewUIElement } from "@app/core/view/view-ui.elements";
import { ViewUIState } from "@app/core/view/view-ui.state";
import { ContentMode } from "@app/core/view/view.records";
import { ViewState } from "@app/viewer/page/state/view.state";
import { Store } from "@ngxs/store";
import { ChapterContainerComponent } from "../chapters/chapter-container.component";
import { ViewChapterContentComponent } from "./view-chapter-content.component";
import { ViewColumnChapterHeaderComponent } from "./view-column-chapter-header.component";
import { ViewColumnComponent } from "./view-column.component";
import { ViewSourceInfoToggleComponent } from "./view-source-info-toggle.component";

/** The info column: the chapter's text or the quiz, beside the chapter list. */
@Component({
  selector: "app-view-column-container",
  imports: [
    ChapterContainerComponent,
    ViewChapterContentComponent,
    ViewColumnChapterHeaderComponent,
    ViewColumnComponent,
    ViewQuizComponent,
    ViewSourceInfoToggleComponent,
    ViewTitleComponent,
  ],
  template: `
    <app-view-column
      [padded]="mode() !== ContentMode.Search"
      [wide]="!!hasPagination()"
      [showAside]="!!hasPagination()"
    >
      <app-chapter-container aside />
      <div header>
        @if (mode() === ContentMode.Quiz) {
          <app-view-title dynamicTitle="quiz" [showMetaTitle]="false" [showSubTitle]="false" />
        } @else {
          <app-view-column-chapter-header />
          <app-view-source-info-toggle />
        }
      </div>
      <div body>
        @if (mode() === ContentMode.ChapterInfo) {
          <app-view-chapter-content />
        }
        @if (mode() === ContentMode.Quiz) {
          <app-view-quiz mode="column" />
        }
      </div>
    </app-view-column>
  `,
  host: { class: "block h-full", "animate.leave": "view-column-leave" },
  styles: `
    :host(.view-column-leave) {
      transition: translate 150ms ease-in-out;
      translate: -100%;
    }

    :host(.view-column-leave:dir(rtl)) {
      translate: 100%;
    }
  `,
})
export class ViewColumnContainerComponent {
  private readonly store = inject(Store);

  /**
   * A template reaches only members of its class, so the enum is exposed here for the comparisons.
   */
  protected readonly ContentMode = ContentMode;
  /**
   * Also decides the padding, which Search alone goes without.
   */
  protected readonly mode = this.store.selectSignal(ViewState.getContentMode);
  /**
   * The chapter list is projected content, so it is created even while the aside that would
   * display it is absent.
   */
  protected readonly hasPagination = this.store.selectSignal(ViewUIState.getVisible(ViewUIElement.Pagination));
}
