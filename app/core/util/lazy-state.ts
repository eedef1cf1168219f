import { createSelector } from "@ngxs/store";

export type RootSelector<T> = (root: object) => T;

/**
 * Returns a factory of memoised selectors for a state that is registered with a lazy route. Until then they select
 * from `defaults`, so other pages may read the state at any time.
 */
export function lazyStateReader<Model>(name: string, defaults: Model) {
  const getState = (root: Record<string, Model | undefined>) => root[name];
  return <T>(pick: (state: Model) => T): RootSelector<T> =>
    createSelector([getState], (state: Model | undefined) => pick(state ?? defaults)) as RootSelector<T>;
}
