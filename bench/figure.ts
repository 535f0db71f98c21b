/** One row of the benchmark table. */
export interface Figure {
  what: string;
  value: number;
  unit: string;
  /** The least that the same work could cost, measured in the same run and in the same unit. */
  floor: { what: string; value: number };
}

/** One part of the table. */
export interface Bench {
  /** Says what its figures count. */
  title: string;
  measure(): Promise<Figure[]>;
}

type Task = () => unknown;

const WARM_UP_ROUNDS = 100;
const ROUNDS = 300;

export function median(values: readonly number[]): number {
  return [...values].sort((a, b) => a - b)[Math.floor(values.length / 2)] ?? Number.NaN;
}

/** Gives the median of any one figure that each round took. */
export const medians =
  <Name extends string>(rounds: readonly Record<Name, unknown>[]) =>
  (figure: Name): number =>
    median(rounds.map((round) => Number(round[figure])));

async function microseconds(task: Task): Promise<number> {
  const start = performance.now();
  await task();
  return (performance.now() - start) * 1000;
}

/** The work and its floor take turns, a call each: a busy machine interrupts few of them, and slows both alike. */
export async function compare(what: string, work: Task, floorName: string, floor: Task): Promise<Figure> {
  const rounds = [];
  for (let round = 0; round < WARM_UP_ROUNDS + ROUNDS; round++) {
    rounds.push({ work: await microseconds(work), floor: await microseconds(floor) });
  }
  const warm = rounds.slice(WARM_UP_ROUNDS);
  return {
    what,
    value: median(warm.map((round) => round.work)),
    unit: 'µs',
    floor: { what: floorName, value: median(warm.map((round) => round.floor)) },
  };
}
