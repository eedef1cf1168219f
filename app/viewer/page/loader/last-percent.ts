import { type Signal, linkedSignal } from "@angular/core";

/** The latest percent that was given; a missing one leaves it as it is. */
export const lastPercent = (source: Signal<number | null | undefined>): Signal<number> =>
  linkedSignal<number | null | undefined, number>({
    source,
    computation: (percent, previous) => percent ?? previous?.value ?? 0,
  });
