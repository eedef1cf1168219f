/*
 * Sorts the window's width and height into classes and holds them in the store. At start each axis
 * gets its own subscription, which turns the first matching media query into its index and
 * dispatches that as an action; the handlers write it and the selectors read it. Both fields are
 * null until then. The enum numbers double as positions in the query lists, so enum and list must
 * keep the same order.
 */
import { BreakpointObserver } from "@angular/cdk/layout";
import { Injectable, inject } from "@angular/core";
import { ViewActions } from "./view.actions";
import { Action, type NgxsOnInit, Selector, State, type StateContext } from "@ngxs/store";
import { type Observable, distinctUntilChanged, filter, map } from "rxjs";
import {
  type HorizontalBreakpoint,
  type VerticalBreakpoint,
  horizontalQueries,
  verticalQueries,
} from "./breakpoint.records";

export interface BreakpointStateModel {
  horizontalBreakpoint: HorizontalBreakpoint | null;
  verticalBreakpoint: VerticalBreakpoint | null;
}

type Context = StateContext<BreakpointStateModel>;

/** The window's size in coarse classes, kept current while the page is open. */
@State<BreakpointStateModel>({
  name: "breakpoint",
  defaults: { horizontalBreakpoint: null, verticalBreakpoint: null },
})
@Injectable()
export class BreakpointState implements NgxsOnInit {
  private readonly observer = inject(BreakpointObserver);

  @Selector()
  static getHorizontalBreakpoint({ horizontalBreakpoint }: BreakpointStateModel): HorizontalBreakpoint | null {
    return horizontalBreakpoint;
  }

  /**
   * The label is the media query itself: class 2 gives "(max-width: 959px)". The test is against
   * null, since class 0 is falsy too.
   */
  @Selector()
  static getHorizontalBreakpointLabel({ horizontalBreakpoint }: BreakpointStateModel): string | undefined {
    return horizontalBreakpoint === null ? undefined : horizontalQueries[horizontalBreakpoint];
  }

  @Selector()
  static getVerticalBreakpoint({ verticalBreakpoint }: BreakpointStateModel): VerticalBreakpoint | null {
    return verticalBreakpoint;
  }

  @Selector()
  static getVerticalBreakpointLabel({ verticalBreakpoint }: BreakpointStateModel): string | undefined {
    return verticalBreakpoint === null ? undefined : verticalQueries[verticalBreakpoint];
  }

  ngxsOnInit({ dispatch }: Context): void {
    this.observe(horizontalQueries).subscribe((value) => dispatch(new ViewActions.SetHorizontalBreakpoint(value)));
    this.observe(verticalQueries).subscribe((value) => dispatch(new ViewActions.SetVerticalBreakpoint(value)));
  }

  @Action(ViewActions.SetHorizontalBreakpoint)
  setHorizontalBreakpoint({ patchState }: Context, { breakpoint }: ViewActions.SetHorizontalBreakpoint) {
    patchState({ horizontalBreakpoint: breakpoint });
  }

  @Action(ViewActions.SetVerticalBreakpoint)
  setVerticalBreakpoint({ patchState }: Context, { breakpoint }: ViewActions.SetVerticalBreakpoint) {
    patchState({ verticalBreakpoint: breakpoint });
  }

  /** Emits the index of the first matching query. At a fractional zoom none may match, and the last class stays. */
  private observe(queries: string[]): Observable<number> {
    // The queries overlap, so their order decides: a width of 500px matches those at 1, 2 and 3,
    // and findIndex takes 1, Small. A resize within one class dispatches nothing.
    return this.observer.observe(queries).pipe(
      map(({ breakpoints }) => queries.findIndex((query) => breakpoints[query])),
      filter((index) => index >= 0),
      distinctUntilChanged(),
    );
  }
}
