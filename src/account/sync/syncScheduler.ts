import type { SyncDocument, SyncOutcome } from "./syncDocument";

type Job = () => Promise<SyncOutcome>;
type Exchanges = Pick<SyncDocument, "pull" | "push">;

/** Keeps all documents alike, one exchange at a time. Before anything is sent, everything is fetched once. */
export class SyncScheduler {
  readonly delayMs = 3000;
  readonly retryMs = 120_000;
  readonly #documents: readonly Exchanges[];
  readonly #isOnline: () => boolean;
  #timer: ReturnType<typeof setTimeout> | undefined;
  #running: Promise<SyncOutcome> | undefined;
  #isAsked = false;
  #isPulled = false;
  #isStopped = false;

  constructor(documents: readonly Exchanges[], isOnline = () => true) {
    this.#documents = documents;
    this.#isOnline = isOnline;
  }

  pullAll(): Promise<SyncOutcome> {
    return this.run(async () => {
      const outcome = await exchangeAll(this.#documents, (document) => document.pull());
      if (outcome === "ok" || outcome === "error") this.#isPulled = true;
      return outcome;
    });
  }

  pushAll(): Promise<SyncOutcome> {
    return this.#isPulled
      ? this.run(() => exchangeAll(this.#documents, (document) => document.push()))
      : this.pullAll();
  }

  /** Sends soon what has changed here. */
  schedule(): void {
    if (!this.#isStopped) this.later(this.delayMs);
  }

  /** Sends what is due, at once. */
  async flush(): Promise<SyncOutcome> {
    clearTimeout(this.#timer);
    await this.#running;
    return this.pushAll();
  }

  stop(): void {
    this.#isStopped = true;
    clearTimeout(this.#timer);
  }

  later(ms: number): void {
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => {
      // Waits for the running exchange. What it has just received counts as a change, too, and running it once more
      // would fetch years of rides again.
      if (this.#running) this.later(this.delayMs);
      // Offline, nothing is sent: the next sign-in starts with a pull, which also sends what was due.
      else if (this.#isOnline()) void this.pushAll();
    }, ms);
  }

  /** Runs a job. If one is running already, that one runs once more instead. */
  run(job: Job): Promise<SyncOutcome> {
    if (this.#running) this.#isAsked = true;
    this.#running ??= this.#repeat(job).finally(() => {
      this.#running = undefined;
    });
    return this.#running;
  }

  async #repeat(job: Job): Promise<SyncOutcome> {
    let outcome: SyncOutcome;
    do {
      this.#isAsked = false;
      outcome = await job();
    } while (this.#isAsked && outcome === "ok" && !this.#isStopped);
    if ((outcome === "offline" || outcome === "error") && !this.#isStopped) this.later(this.retryMs);
    return outcome;
  }
}

/**
 * Exchanges the documents one by one. Without session or connection it stops; after any other failure it goes on, and
 * the last failure counts.
 */
async function exchangeAll(
  documents: readonly Exchanges[],
  exchange: (document: Exchanges) => Promise<SyncOutcome>,
): Promise<SyncOutcome> {
  let result: SyncOutcome = "ok";
  for (const document of documents) {
    const outcome = await exchange(document);
    if (outcome === "auth" || outcome === "offline") return outcome;
    if (outcome !== "ok") result = outcome;
  }
  return result;
}
