import { GCProfiler } from "node:v8";

/** Heap bytes that one call allocates, once warm. */
export function bytesPerCall(step: () => void): number {
  // Unoptimised code allocates every number that it computes, and the optimiser takes a few rounds.
  let least = Infinity;
  for (let round = 0, vain = 0; round < 20 && vain < 3; round++) {
    const bytes = warmBytes(step);
    vain = bytes < least ? 0 : vain + 1;
    least = Math.min(least, bytes);
  }
  return least;
}

function warmBytes(step: () => void): number {
  let warmCalls = 0;
  const startMs = workedMs();
  while (workedMs() - startMs < 100) {
    step();
    warmCalls++;
  }
  const calls = Math.min(Math.max(warmCalls / 10, 10), 1000);
  const reading = usualBytes(step, 0);
  return Math.round((usualBytes(step, calls) - reading) / calls);
}

/** On a busy machine, little of the time that passes is ours. */
function workedMs(): number {
  const { user, system } = process.cpuUsage();
  return (user + system) / 1000;
}

/** The middle one of five readings: now and then, memory is freed that no collection tells of. */
function usualBytes(step: () => void, calls: number): number {
  return Array.from({ length: 5 }, () => bytesOf(step, calls)).sort((a, b) => a - b)[2];
}

function bytesOf(step: () => void, calls: number): number {
  const collections = new GCProfiler();
  collections.start();
  const before = process.memoryUsage().heapUsed;
  for (let i = 0; i < calls; i++) step();
  const grown = process.memoryUsage().heapUsed - before;
  // What was collected between the two readings was allocated all the same.
  const collected = collections
    .stop()
    .statistics.reduce(
      (sum, { beforeGC, afterGC }) => sum + beforeGC.heapStatistics.usedHeapSize - afterGC.heapStatistics.usedHeapSize,
      0,
    );
  return grown + collected;
}
