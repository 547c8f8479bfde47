import { availableParallelism } from "node:os";
import { fileURLToPath } from "node:url";
import { parentPort, Worker } from "node:worker_threads";
import { readRecipes } from "./families";

export interface Job {
  file: string;
  /** Address of the bundle that has its recipe. */
  module: string;
}

export type Result = { bytes: Uint8Array } | { fault: string };

/**
 * Makes all files, as many at once as there are cores. A recipe that fails, or ends its worker, doesn't hold up the
 * others.
 */
export async function makeFiles(jobs: readonly Job[], onDone: (file: string, result: Result) => void): Promise<void> {
  const waiting = [...jobs];
  const serve = async () => {
    let worker: Worker | undefined;
    for (let job = waiting.shift(); job; job = waiting.shift()) {
      // The bundle of this command is its own worker.
      worker ??= new Worker(fileURLToPath(import.meta.url));
      const { result, isAlive } = await answer(worker, job);
      if (!isAlive) worker = undefined;
      onDone(job.file, result);
    }
    await worker?.terminate();
  };
  await Promise.all(Array.from({ length: Math.min(availableParallelism(), jobs.length) }, serve));
}

function answer(worker: Worker, job: Job): Promise<{ result: Result; isAlive: boolean }> {
  return new Promise((done) => {
    const end = (result: Result, isAlive: boolean) => {
      // Each event by its name: without one, the worker's own listeners go too, and it never answers again.
      for (const event of ["message", "error", "exit"]) worker.removeAllListeners(event);
      done({ result, isAlive });
    };
    worker.once("message", (result: Result) => end(result, true));
    worker.once("error", (error) => end({ fault: String(error) }, false));
    worker.once("exit", () => end({ fault: "its worker ended" }, false));
    worker.postMessage(job);
  });
}

/** What runs inside a worker. */
export function serveJobs(): void {
  parentPort!.on("message", ({ file, module }: Job) => {
    const make = async () => (await readRecipes(module))[file]();
    make().then(
      (bytes) => parentPort!.postMessage({ bytes } satisfies Result),
      (error: unknown) =>
        parentPort!.postMessage({
          fault: error instanceof Error ? (error.stack ?? error.message) : String(error),
        } satisfies Result),
    );
  });
}
