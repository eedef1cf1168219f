import { type Signal, computed } from "@angular/core";
import { HorizontalBreakpoint } from "@app/core/view/breakpoint.records";
import { BreakpointState } from "@app/core/view/breakpoint.state";
import { select } from "@ngxs/store";

/** Whether the window is narrower than the breakpoint; true until it has been measured. */
export function injectIsBelow(breakpoint: HorizontalBreakpoint): Signal<boolean> {
  const current = select(BreakpointState.getHorizontalBreakpoint);
  return computed(() => (current() ?? HorizontalBreakpoint.XSmall) < breakpoint);
}
