import { settleWithin } from "./settleWithin";

/** Functions that a worker offers to a page, by name. Arguments and results must be plain data. */
export type Jobs = Record<string, (...args: never[]) => unknown>;

interface Question {
  id: number;
  name: string;
  args: unknown[];
}
interface Answer {
  id: number;
  result?: unknown;
}

/** One end of the connection between a page and its worker. */
interface Line {
  postMessage: (message: unknown, transfer: Transferable[]) => void;
  onmessage: ((event: MessageEvent) => void) | null;
}

type OtherThread = Line & Pick<Worker, "terminate" | "onerror">;

/** Id of a worker's first message, which says that its script has been loaded. */
const hereId = 0;
/** Long enough for the longest job on a slow machine. */
const patienceMs = 20_000;

/**
 * Worker that takes jobs off the page's own thread. There may be none, and it may fail, so callers must be able to do
 * the same work themselves.
 */
export class WorkThread<T extends Jobs> {
  readonly #open: () => OtherThread;
  /** Null once it is lost. */
  #thread: OtherThread | null | undefined;
  readonly #asked = new Map<number, (result?: unknown) => void>();
  #lastId = hereId;
  #started: Promise<void> | undefined;
  #isHere = false;

  constructor(open: () => OtherThread) {
    this.#open = open;
  }

  /**
   * Starts the worker. Resolves once it answers or is lost; on a busy machine that takes longer than its first jobs.
   */
  start(): Promise<void> {
    return (this.#started ??= this.#start());
  }

  async #start(): Promise<void> {
    const here = new Promise<void>((resolve) => {
      this.#asked.set(hereId, () => resolve());
    });
    try {
      const thread = (this.#thread = this.#open());
      thread.onerror = () => this.#lose();
      thread.onmessage = ({ data: { id, result } }: MessageEvent<Answer>) => this.#asked.get(id)?.(result);
    } catch {
      this.#lose();
    }
    await here;
    this.#isHere = true;
  }

  /**
   * Has the worker do a job. Undefined when the job fails, or when the worker isn't ready, doesn't answer in time or is
   * lost.
   */
  async ask<Name extends keyof T & string>(
    name: Name,
    ...args: Parameters<T[Name]>
  ): Promise<Awaited<ReturnType<T[Name]>> | undefined> {
    const thread = this.#thread;
    if (!thread || !this.#isHere) return undefined;
    const id = ++this.#lastId;
    let hasAnswered = false;
    const answer = new Promise<unknown>((resolve) => {
      this.#asked.set(id, resolve);
    }).then((result) => {
      hasAnswered = true;
      return result;
    });
    thread.postMessage({ id, name, args } satisfies Question, []);
    const result = await settleWithin(answer, patienceMs);
    this.#asked.delete(id);
    if (!hasAnswered) this.#lose();
    return result as Awaited<ReturnType<T[Name]>> | undefined;
  }

  /** Gives up the worker. Whoever waits for an answer gets undefined. */
  #lose(): void {
    this.#thread?.terminate();
    this.#thread = null;
    for (const resolve of this.#asked.values()) resolve();
  }
}

/** Does the page's jobs, in the worker. A job that fails has undefined as its result. */
export function answerPage(line: Line, jobs: Jobs): void {
  line.onmessage = async ({ data: { id, name, args } }: MessageEvent<Question>) => {
    let result: unknown;
    try {
      result = await jobs[name](...(args as never[]));
    } catch (error) {
      console.warn(name, error);
    }
    line.postMessage({ id, result } satisfies Answer, buffersIn(result));
  };
  line.postMessage({ id: hereId } satisfies Answer, []);
}

/** Finds the buffers in a result. They are transferred to the page instead of copied. */
function buffersIn(value: unknown): ArrayBuffer[] {
  if (ArrayBuffer.isView(value)) return [value.buffer as ArrayBuffer];
  return typeof value === "object" && value !== null ? [...new Set(Object.values(value).flatMap(buffersIn))] : [];
}
