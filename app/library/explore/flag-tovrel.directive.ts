/*
 * Shows or removes the host's template as the account flag in the store changes.
 */
import { Directive, TemplateRef, ViewContainerRef, inject } from "@angular/core";
import { takeUntilDestroyed } from "@angular/core/rxjs-interop";
import { OrganizationsState } from "@app/teams/organizations.state";
import { Store } from "@ngxs/store";

/** Renders its template only for teams with an account of the display partner. */
@Directive({ selector: "[appFlagTovrel]" })
export class FlagTovrelDirective {
  private readonly template = inject<TemplateRef<unknown>>(TemplateRef);
  private readonly container = inject(ViewContainerRef);
  private readonly isTovrelAccount$ = inject(Store).select(OrganizationsState.isTovrelAccount);

  constructor() {
    this.isTovrelAccount$.pipe(takeUntilDestroyed()).subscribe((shown) => this.update(!!shown));
  }

  update(shown: boolean): void {
    // Emptying the container first keeps a repeated true from adding a second copy. The view is
    // built anew each time, so state inside it is lost.
    this.container.clear();
    if (shown) this.container.createEmbeddedView(this.template);
  }
}
