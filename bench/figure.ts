/** One row of the benchmark table. */
export interface Figure {
  what: string;
  value: number;
  unit: string;
  /** The least that the same work could cost, measured in the same run and in the same unit. */
  floor?: { what: string; value: number };
}

export type Bench = () => Promise<Figure[]>;

export function median(values: readonly number[]): number {
  return [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
}
