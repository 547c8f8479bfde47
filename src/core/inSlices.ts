import { sleep } from "./sleep";
import { StepRunner, type Steps, waiting } from "./steps";

const usualSliceMs = 25;

/**
 * Lets the page draw and handle input before the caller goes on. Uses a message, because timers run only once a second
 * on a hidden page.
 */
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

/**
 * Runs long work in short slices, so that the page stays responsive. When `signal` aborts, it frees what was made and
 * rejects.
 */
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

/** Turns work into steps. `work` takes a budget in milliseconds and returns true once nothing is left to do. */
export function* portions(work: (budgetMs: number) => boolean): Steps {
  for (;;) {
    const endMs = performance.now() + usualSliceMs;
    if (work(usualSliceMs)) return;
    yield performance.now() < endMs ? waiting : undefined;
  }
}
