/*
 * Shows one projected page at a time, with buttons to step back, step on and leave. The current
 * step lives in the store, not here: the buttons only dispatch actions, and the new index comes
 * back through the tutorial signal, which switches the pages, the counter and the disabled
 * buttons. Before that works, the number of pages has to be reported to the store once, after the
 * first render. Focus is looked after last, when the buttons have taken on their new state.
 */
import {
  Component,
  ElementRef,
  afterNextRender,
  afterRenderEffect,
  contentChildren,
  effect,
  inject,
} from "@angular/core";
import { PillboxButtonComponent } from "@app/ui/buttons/pillbox-button.component";
import { mayTakeFocus } from "@app/core/util/may-take-focus";
import { ViewActions } from "@app/core/view/view.actions";
import { ViewWindow } from "@app/core/view/view.records";
import { ViewState } from "@app/viewer/page/state/view.state";
import { Store } from "@ngxs/store";
import { ViewTourPageComponent } from "./view-tour-page.component";

/** The box with the tour's current step and the buttons to the others. */
@Component({
  selector: "app-view-tour-pages",
  imports: [PillboxButtonComponent],
  template: `
    <button
      app-pillbox-button
      class="pointer-events-auto absolute! end-2 top-2"
      icon="times"
      tooltipPosition="above"
      label="Exit Tutorial"
      i18n-label
      buttonTheme="dark"
      buttonSize="md"
      rounded
      (click)="exit()"
    ></button>
    <div class="px-8 pt-5 pb-2 sm:px-12" aria-live="polite"><ng-content /></div>
    <footer class="pointer-events-auto flex items-center justify-center gap-3 pb-3">
      <button
        app-pillbox-button
        icon="angle-left"
        tooltipPosition="before"
        label="Previous Tutorial Step"
        i18n-label
        directional
        buttonTheme="dark"
        rounded
        [disabled]="isFirst()"
        (click)="previous()"
      ></button>
      <span dir="ltr" class="min-w-10 text-center text-sm tabular-nums"
        >{{ tutorial().pageIndex + 1 }} / {{ tutorial().pageSize }}</span
      >
      <button
        app-pillbox-button
        icon="angle-right"
        tooltipPosition="after"
        label="Next Tutorial Step"
        i18n-label
        directional
        buttonTheme="dark"
        rounded
        [disabled]="isLast()"
        (click)="next()"
      ></button>
    </footer>
  `,
  host: { class: "relative block" },
})
export class ViewTourPagesComponent {
  private readonly store = inject(Store);

  private readonly element = inject<ElementRef<HTMLElement>>(ElementRef).nativeElement;
  private readonly pages = contentChildren(ViewTourPageComponent);
  protected readonly tutorial = this.store.selectSignal(ViewState.getTutorial);
  protected readonly isFirst = () => this.tutorial().pageIndex < 1;
  /**
   * The index starts at 0, so of four pages the last has index 3, shown to the user as 4 / 4.
   */
  protected readonly isLast = () => this.tutorial().pageIndex === this.tutorial().pageSize - 1;

  constructor() {
    effect(() => {
      const { pageSize, pageIndex } = this.tutorial();
      // With a page size of 0 the pages are left as they are, which is hidden by default, so no
      // step appears before the count is reported.
      if (pageSize > 0) this.pages().forEach((page, index) => page.shown.set(index === pageIndex));
    });
    // By now the projected pages can be counted. Registering them also sets the tour to its first
    // step.
    afterNextRender(() => {
      this.store.dispatch(new ViewActions.SetTutorial({ pageSize: this.pages().length, pageIndex: 0 }));
    });
    // Reading the tutorial signal makes this run again after a step change. It has to follow the
    // render, since a button that is about to be disabled would still pass as enabled before it.
    afterRenderEffect(() => {
      if (this.tutorial().pageSize > 0) this.keepFocus();
    });
  }

  protected previous(): void {
    this.store.dispatch(new ViewActions.TutorialPrevious());
  }

  protected next(): void {
    this.store.dispatch(new ViewActions.TutorialNext());
  }

  protected exit(): void {
    this.store.dispatch(new ViewActions.ToggleWindow(ViewWindow.Tutorial, false));
  }

  /** If the pressed button is removed or disabled, focuses the next button, or the exit button on the last step. */
  private keepFocus(): void {
    if (!mayTakeFocus() || this.element.querySelector("button:focus:enabled")) return;
    // In document order the exit button comes first and the next button last, so 0 and -1 find
    // them even if a page contains buttons of its own. Moving the buttons in the template would
    // break this.
    const buttons = [...this.element.querySelectorAll("button")];
    buttons.at(this.isLast() ? 0 : -1)?.focus();
  }
}
