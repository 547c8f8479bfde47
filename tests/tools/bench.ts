import { test } from "vitest";

/** One line of the table that `npm run bench` prints. */
export type BenchRow =
  | { what: string; count: number; budget?: number; isOver: boolean }
  | { what: string; medianMs: number; worstMs: number; times: number; baseline: string };

declare module "vitest" {
  interface TaskMeta {
    bench?: BenchRow[];
  }
}

export interface Bench {
  /** A number that is the same on every machine. Above its budget it fails the run. */
  count: (what: string, count: number, budget?: number) => void;
  /**
   * How long one call takes, beside a baseline that runs in turn with it. Never fails. A step should take 0.01 ms or
   * more.
   */
  time: (what: string, step: () => unknown, baseline?: () => unknown) => void;
}

export function bench(name: string, measure: (bench: Bench) => void | Promise<void>): void {
  test(name, async ({ task }) => {
    const rows: BenchRow[] = (task.meta.bench = []);
    await measure({
      count: (what, count, budget) => {
        rows.push({ what, count, budget, isOver: count > (budget ?? Infinity) });
      },
      time: (what, step, baseline = reference) => {
        rows.push({ what, ...compare(step, baseline), baseline: baseline.name });
      },
    });
    if (rows.some((row) => "isOver" in row && row.isOver)) throw new OverBudget();
  });
}

/** Fails the run without a word: the table already says why. */
class OverBudget extends Error {
  override name = "OverBudget";
}

const numbers = new Float64Array(8192);

/** The same work everywhere, so that times of two machines can be compared. */
function reference(): void {
  for (let i = 0; i < numbers.length; i++) numbers[i] = Math.sin(i + numbers[(i * 31) % numbers.length]);
}

/** Takes turns, so that whatever else the machine does slows both: a thousand calls, fewer of slow ones. */
function compare(step: () => unknown, baseline: () => unknown): { medianMs: number; worstMs: number; times: number } {
  const warmMs = performance.now() + 100;
  while (performance.now() < warmMs) {
    step();
    baseline();
  }
  const stepMs: number[] = [];
  const baselineMs: number[] = [];
  const endMs = performance.now() + 500;
  while (stepMs.length < 5 || (stepMs.length < 1000 && performance.now() < endMs)) {
    stepMs.push(timeMs(step));
    baselineMs.push(timeMs(baseline));
  }
  return { medianMs: median(stepMs), worstMs: Math.max(...stepMs), times: median(stepMs) / median(baselineMs) };
}

const median = (values: readonly number[]) => values.toSorted((a, b) => a - b)[Math.floor(values.length / 2)];

function timeMs(step: () => unknown): number {
  const startMs = performance.now();
  step();
  return performance.now() - startMs;
}
