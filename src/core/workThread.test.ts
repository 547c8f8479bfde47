import { expect, it, vi } from "vitest";
import { answerPage, WorkThread } from "./workThread";

type Sums = { add: (a: number, b: number) => number; bytes: () => { some: Uint8Array } };
type Worker = ReturnType<ConstructorParameters<typeof WorkThread<Sums>>[0]>;

/**
 * Opens a thread that does its jobs ("well"), only says that it has loaded ("deaf"), or never says anything
 * ("loading").
 */
function openThread(state: "well" | "deaf" | "loading" = "well"): Worker {
  const { port1, port2 } = new MessageChannel();
  if (state !== "loading") {
    answerPage(
      port2 as never,
      state === "deaf"
        ? { add: () => new Promise(() => {}) }
        : {
            add: (a: number, b: number) => {
              if (a < 0) throw new Error("that job can't be done");
              return a + b;
            },
            bytes: () => ({ some: Uint8Array.of(1, 2, 3) }),
          },
    );
  }
  return Object.assign(port1, { onerror: null, terminate: () => port1.close() }) as never;
}

it("does a page's jobs, and has no result for one that fails", async () => {
  const warn = vi.spyOn(console, "warn").mockReturnValue();
  const thread = new WorkThread<Sums>(openThread);
  expect(await thread.ask("add", 1, 2)).toBeUndefined();
  await thread.start();
  expect(
    await Promise.all([
      thread.ask("add", 1, 2),
      thread.ask("add", -1, 2),
      thread.ask("add", 3, 4),
      thread.ask("bytes"),
    ]),
  ).toEqual([3, undefined, 7, { some: Uint8Array.of(1, 2, 3) }]);
  expect(warn).toHaveBeenCalledOnce();
  warn.mockRestore();
});

it.each<[string, () => Worker, fail?: (opened: Worker) => void]>([
  [
    "browser has none",
    () => {
      throw new Error("not allowed");
    },
  ],
  ["script is missing", () => openThread("loading"), (opened) => (opened.onerror as () => void)()],
  ["thread never answers", () => openThread("deaf")],
])("leaves the work to the page when its %s", async (_, open, fail) => {
  vi.useFakeTimers();
  let opened: Worker | undefined;
  const thread = new WorkThread<Sums>(() => (opened = open()));
  const started = thread.start();
  // While the thread is still loading, nobody has to wait for an answer.
  expect(await thread.ask("add", 1, 2)).toBeUndefined();
  fail?.(opened!);
  await started;
  const answer = thread.ask("add", 1, 2);
  void vi.advanceTimersByTimeAsync(30_000);
  expect(await answer).toBeUndefined();
  expect(await thread.ask("add", 1, 2)).toBeUndefined();
  vi.useRealTimers();
});
