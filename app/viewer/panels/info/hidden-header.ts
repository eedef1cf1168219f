import { DestroyRef, inject } from "@angular/core";
import { SiteHeaderType } from "@app/core/view/site-frame.records";
import { LayoutActions } from "@app/viewer/page/state/layout.actions";
import { LayoutState } from "@app/viewer/page/state/layout.state";
import { Store } from "@ngxs/store";

/** Takes the site's header away for as long as the component lives that calls it. */
export function hideSiteHeader(): void {
  const store = inject(Store);
  const before = store.selectSnapshot(LayoutState.getSiteHeader);
  store.dispatch(new LayoutActions.SetHeader(SiteHeaderType.Hide));
  inject(DestroyRef).onDestroy(() => store.dispatch(new LayoutActions.SetHeader(before)));
}
