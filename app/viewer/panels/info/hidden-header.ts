/*
 * Remembers the header type found at the call and dispatches it again on destroy; it needs an
 * injection context, such as a constructor.
 */
import { DestroyRef, inject } from "@angular/core";
import { SiteHeaderType } from "@app/core/view/site-frame.records";
import { LayoutActions } from "@app/viewer/page/state/layout.actions";
import { LayoutState } from "@app/viewer/page/state/layout.state";
import { Store } from "@ngxs/store";

/** Hides the site header until the calling component is destroyed. */
export function hideSiteHeader(): void {
  const store = inject(Store);
  // Has to be read before the dispatch, or Hide itself would be restored.
  const before = store.selectSnapshot(LayoutState.getSiteHeader);
  store.dispatch(new LayoutActions.SetHeader(SiteHeaderType.Hide));
  inject(DestroyRef).onDestroy(() => store.dispatch(new LayoutActions.SetHeader(before)));
}
