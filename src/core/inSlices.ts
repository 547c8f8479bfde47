import { sleep } from "./sleep";
import { StepRunner, type Steps, waiting } from "./steps";

const usualSliceMs = 25;

/** Lets the page paint and answer. A timer would take a second for that while nobody looks at the page. */
export function pageTurn(): Promise<void> {
  return new Promise((resolve) => {
    const { port1, port2 } = new MessageChannel();
    port1.onmessage = () => {
      port1.close();
      resolve();
    };
    port2.postMessage(null);
  });
}

/** Runs long work so that the page keeps its turn. Ends with an error, and frees what was made, once nobody wants it any more. */
export async function inSlices<T>(
  steps: Steps<T>,
  signal?: AbortSignal,
  onPause?: () => void,
  sliceMs = usualSliceMs,
): Promise<T> {
  const job = new StepRunner(steps);
  try {
    for (;;) {
      const endMs = performance.now() + sliceMs;
      if (job.runUntil(endMs)) return job.result!;
      onPause?.();
      await (performance.now() < endMs ? sleep(10) : pageTurn());
      signal?.throwIfAborted();
    }
  } finally {
    job.dispose();
  }
}

/** Steps out of work that takes a budget in milliseconds and gives true once nothing is left. */
export function* portions(work: (budgetMs: number) => boolean): Steps {
  for (;;) {
    const endMs = performance.now() + usualSliceMs;
    if (work(usualSliceMs)) return;
    yield performance.now() < endMs ? waiting : undefined;
  }
}
