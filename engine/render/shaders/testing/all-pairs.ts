/** The choices that exclude each other. */
export type Dimension<T> = readonly T[];

/**
 * Picks combinations, one choice of each dimension, so that every two choices of different dimensions
 * occur together at least once. Greedy and always the same for the same dimensions.
 */
export function allPairs<T>(dimensions: readonly Dimension<T>[]): T[][] {
  const open = new Set<string>();
  dimensions.forEach((choices, a) =>
    dimensions.forEach((others, b) => {
      if (a < b) choices.forEach((_, i) => others.forEach((__, j) => open.add(pairKey(a, i, b, j))));
    }),
  );
  const rows: T[][] = [];
  while (open.size > 0) {
    const row = nextRow(dimensions, open);
    row.forEach((i, a) => row.forEach((j, b) => a < b && open.delete(pairKey(a, i, b, j))));
    rows.push(row.map((choice, dimension) => dimensions[dimension][choice]));
  }
  return rows;
}

function pairKey(a: number, i: number, b: number, j: number): string {
  return a < b ? `${a}.${i}-${b}.${j}` : `${b}.${j}-${a}.${i}`;
}

/** Starts at an open pair, so that each row covers something, and fills in what covers most. */
function nextRow(dimensions: readonly Dimension<unknown>[], open: ReadonlySet<string>): number[] {
  const [first] = open;
  const row: number[] = [];
  for (const end of first.split("-")) {
    const [dimension, choice] = end.split(".").map(Number);
    row[dimension] = choice;
  }
  dimensions.forEach((choices, a) => {
    if (row[a] !== undefined) return;
    const gains = choices.map((_, i) => {
      let gain = 0;
      row.forEach((j, b) => (gain += Number(open.has(pairKey(a, i, b, j)))));
      return gain;
    });
    row[a] = gains.indexOf(Math.max(...gains));
  });
  return row;
}

/** Every combination. */
export function allCombinations<T>(dimensions: readonly Dimension<T>[]): T[][] {
  return dimensions.reduce<T[][]>((rows, choices) => rows.flatMap((row) => choices.map((c) => [...row, c])), [[]]);
}
