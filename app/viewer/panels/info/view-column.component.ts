/*
 * Builds the frame of the info column from an optional aside, a header and a scrolling body, which
 * its host fills. The body's scroll offset comes back through a two-way binding and draws the line
 * under the header. Width and start side reach the stylesheet as custom properties.
 */
import { Component, LOCALE_ID, booleanAttribute, inject, input, signal } from "@angular/core";
import { findLocaleById } from "@app/core/text/locales";
import { ViewState } from "@app/viewer/page/state/view.state";
import { ContentMode } from "@app/core/view/view.records";
import { Store } from "@ngxs/store";
import { InfoScrollDirective } from "./info-scroll.directive";
import { ScrollListenerDirective } from "./scroll-listener.directive";

/**
 * A panel at the start edge of the viewer. Its content is marked with the attributes `header`, `body` and `aside`;
 * the body scrolls.
 */
@Component({
  selector: "app-view-column",
  imports: [InfoScrollDirective, ScrollListenerDirective],
  template: `
    @if (showAside()) {
      <div class="aside"><ng-content select="[aside]" /></div>
    }
    <div class="main">
      <header class="header" [class.lined]="floating() || scrollOffset() > 0"><ng-content select="[header]" /></header>
      <div class="body" [(appScrollListener)]="scrollOffset" [appInfoScroll]="scrollsByItself()">
        <ng-content select="[body]" />
      </div>
    </div>
  `,
  styleUrl: "./view-column.component.css",
  host: {
    class: "theme-light",
    "[class.padded]": "padded()",
    "[class.floating]": "floating()",
    "[style.--column-width]": "wide() ? '424px' : '320px'",
    "[style.--column-start]": "start",
    "animate.leave": "view-column-leave",
  },
})
export class ViewColumnComponent {
  private readonly store = inject(Store);

  readonly padded = input(true, { transform: booleanAttribute });
  readonly wide = input(false, { transform: booleanAttribute });
  /** Lies over the viewer instead of beside it. */
  readonly floating = input(false, { transform: booleanAttribute });
  /**
   * Doesn't affect the width: a host that shows the aside sets wide as well to go from 320px to
   * 424px.
   */
  readonly showAside = input(false, { transform: booleanAttribute });

  /**
   * Written by the scroll listener of the body. Above 0 the header gets its line, which a floating
   * column has at any offset.
   */
  protected readonly scrollOffset = signal(0);
  /** The side that the column slides from. */
  protected readonly start = findLocaleById(inject(LOCALE_ID))?.direction === "rtl" ? "100%" : "-100%";

  private readonly contentMode = this.store.selectSignal(ViewState.getContentMode);

  /**
   * Tells the body whether to jump for a new chapter or question. Only the modes that show chapter
   * text or a quiz do so; in the others the reader's scroll position is left alone.
   */
  protected scrollsByItself(): boolean {
    return [ContentMode.ChapterInfo, ContentMode.Quiz].includes(this.contentMode());
  }
}
