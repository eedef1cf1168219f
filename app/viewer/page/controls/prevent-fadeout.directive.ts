import { DestroyRef, Directive, inject } from "@angular/core";
import { Store } from "@ngxs/store";
import { ViewActions } from "@app/core/view/view.actions";
import type { PreventFadeoutEvent } from "@app/core/view/view.records";

/** The viewer's tools don't fade away while the pointer or the focus is in this element. */
@Directive({
  selector: "[appPreventFadeout]",
  host: {
    "(mouseenter)": "set('mouseenter', true)",
    "(mouseleave)": "set('mouseenter', false)",
    "(focusin)": "set('focusin', true)",
    "(focusout)": "set('focusin', false)",
  },
})
export class PreventFadeoutDirective {
  private readonly store = inject(Store);
  private readonly held = new Set<PreventFadeoutEvent>();

  constructor() {
    // An element that is removed under the pointer gets no mouseleave event.
    inject(DestroyRef).onDestroy(() => this.held.forEach((event) => this.set(event, false)));
  }

  protected set(event: PreventFadeoutEvent, value: boolean): void {
    if (value) this.held.add(event);
    else this.held.delete(event);
    this.store.dispatch(new ViewActions.SetPreventFadeoutEvent(event, value));
  }
}
