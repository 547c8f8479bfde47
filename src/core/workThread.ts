import { settleWithin } from "./settleWithin";

/** What a thread does for a page, by name. What goes in and out is plain data. */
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

/** What a page and its thread have of each other. */
interface Line {
  postMessage: (message: unknown, transfer: Transferable[]) => void;
  onmessage: ((event: MessageEvent) => void) | null;
}

type OtherThread = Line & Pick<Worker, "terminate" | "onerror">;

/** What a thread says before it was asked anything: its script has been loaded. */
const hereId = 0;
/** Long enough for the longest job on a slow machine. */
const patienceMs = 20_000;

/** Another thread that takes work off the page's own. There may be none, and it may fail: who asks can do the same work here. */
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

  /** Settles once it can be asked, or is lost. On a busy machine that takes longer than its first jobs. */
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

  /** Undefined when nobody could do it. */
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

  /** Nobody waits for it any more. */
  #lose(): void {
    this.#thread?.terminate();
    this.#thread = null;
    for (const resolve of this.#asked.values()) resolve();
  }
}

/** On the thread's side. A job that fails has no result. */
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

/** Large numbers of bytes are handed over, not copied. */
function buffersIn(value: unknown): ArrayBuffer[] {
  if (ArrayBuffer.isView(value)) return [value.buffer as ArrayBuffer];
  return typeof value === "object" && value !== null ? [...new Set(Object.values(value).flatMap(buffersIn))] : [];
}
