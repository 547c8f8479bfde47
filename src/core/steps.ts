/**
 * Long work in small pieces: it may pause at each `yield`, and frees what it has made in `finally` when it is given up.
 */
export type Steps<T = void> = Generator<unknown, T, undefined>;

/**
 * Yielded by a step that waits for something outside, such as a file. The runner then pauses at once, because running
 * on wouldn't help.
 */
export const waiting = Symbol("waiting");

/** Does the work in one go, without a pause. */
export function whole<T>(steps: Steps<T>): T {
  for (;;) {
    const step = steps.next();
    if (step.done) return step.value;
  }
}

/** Waits until a promise is settled, whether it worked or not. */
export function* settled(running: Promise<unknown>): Steps {
  let isDone = false;
  const finish = () => {
    isDone = true;
  };
  running.then(finish, finish);
  while (!isDone) yield waiting;
}

/** Runs work that isn't essential: when it fails, the error only goes to the console, with `warning` in front. */
export function* optional(warning: string, start: () => Steps<unknown>): Steps {
  try {
    yield* start();
  } catch (error) {
    console.warn(warning, error);
  }
}

/**
 * The most that a single pause adds to the time spent waiting. Pauses are long on a hidden page, where nobody checks
 * whether the wait is over.
 */
const longestPauseMs = 100;

/**
 * Runs the steps, but gives them up with an error once they have worked or waited for `patienceMs`. Pauses in which
 * others work don't count.
 */
export function* withPatience<T>(
  steps: Steps<T>,
  patienceMs: number,
  now: () => number = () => performance.now(),
): Steps<T> {
  let spentMs = 0;
  try {
    while (spentMs < patienceMs) {
      const startMs = now();
      const step = steps.next();
      if (step.done) return step.value;
      if (step.value !== waiting) spentMs += now() - startMs;
      yield step.value;
      if (step.value === waiting) spentMs += Math.min(longestPauseMs, now() - startMs);
    }
    throw new Error("the work took too long");
  } finally {
    steps.return(undefined as T);
  }
}

/** Runs long work a little at a time, so that no frame waits for it. */
export class StepRunner<T = void> {
  readonly #steps: Steps<T>;
  readonly #now: () => number;
  #end: { result: T } | { error: unknown } | undefined;

  constructor(steps: Steps<T>, now: () => number = () => performance.now()) {
    this.#steps = steps;
    this.#now = now;
  }

  /**
   * Goes on until the work is done, has to wait or the clock reaches `deadlineMs`. Gives true once it is done; throws
   * what the work threw, each time.
   */
  runUntil(deadlineMs: number): boolean {
    while (!this.#end && this.#now() < deadlineMs) {
      try {
        const step = this.#steps.next();
        if (step.done) this.#end = { result: step.value };
        else if (step.value === waiting) return false;
      } catch (error) {
        this.#end = { error };
      }
    }
    if (this.#end && "error" in this.#end) throw this.#end.error;
    return this.#end !== undefined;
  }

  /** What the work returned, undefined before its end. */
  get result(): T | undefined {
    return this.#end && "result" in this.#end ? this.#end.result : undefined;
  }

  /** Gives unfinished work up. Later runs throw, so that nobody takes it for done. */
  dispose(): void {
    if (this.#end) return;
    this.#end = { error: new Error("the work was given up") };
    this.#steps.return(undefined as T);
  }
}
