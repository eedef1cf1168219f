/** One line of the benchmark's table. */
export interface Figure {
  name: string;
  value: number;
  unit: string;
}

export function figure(name: string, value: number, unit: string): Figure {
  return { name, value, unit };
}

export function median(values: number[]): number {
  return values.toSorted((a, b) => a - b)[values.length >> 1];
}

/** Median milliseconds of one call, over several runs of many calls each. */
export function timePerCall(calls: number, run: (call: number) => void, runs = 5): number {
  const times = Array.from({ length: runs }, () => {
    const start = performance.now();
    for (let call = 0; call < calls; call++) run(call);
    return (performance.now() - start) / calls;
  });
  return median(times);
}
