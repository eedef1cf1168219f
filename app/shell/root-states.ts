import type { provideStore } from "@ngxs/store";

type StateClasses = Exclude<Parameters<typeof provideStore>[0], undefined>;

/** States that exist from the first screen on; every other state comes with the area that uses it. */
export const rootStates = [] as StateClasses & unknown[];
