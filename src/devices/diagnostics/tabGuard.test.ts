import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { TabGuard, watchOtherTabs, type TabChannel } from "./tabGuard";

type Listener = (event: { data: unknown }) => void;
const channels = new Set<Listener>();

/** Stands in for the browser's channel between its tabs. */
function openChannel(): TabChannel {
  let own: Listener | undefined;
  return {
    addEventListener(_type, listener) {
      channels.add((own = listener));
    },
    postMessage(data) {
      for (const listener of channels) if (listener !== own) listener({ data });
    },
    close() {
      if (own) channels.delete(own);
    },
  };
}

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  expect([channels.size, vi.getTimerCount()]).toEqual([0, 0]);
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

it("two tabs see each other, until one leaves", async () => {
  const [first, second] = [new TabGuard(openChannel), new TabGuard(openChannel)];
  const closeFirst = first.watch();
  await vi.advanceTimersByTimeAsync(500);
  const closeSecond = second.watch();
  expect(first.count).toBe(1);
  await vi.advanceTimersByTimeAsync(2000);
  expect(second.count).toBe(1);
  closeFirst();
  expect(second.count).toBe(0);
  closeSecond();
});

it("a tab that crashed is forgotten, nonsense is ignored", async () => {
  const guard = new TabGuard(openChannel);
  const close = guard.watch();
  const crashed = openChannel();
  for (const message of [{ id: "x" }, { id: 5 }, null, "hello"]) crashed.postMessage(message as never);
  await vi.advanceTimersByTimeAsync(5900);
  expect(guard.count).toBe(1);
  await vi.advanceTimersByTimeAsync(2200);
  expect(guard.count).toBe(0);
  close();
});

it("a hidden tab, whose timers fire once a minute, is seen all the time", async () => {
  const shown = new TabGuard(openChannel);
  const hidden = new TabGuard(openChannel);
  const closeShown = shown.watch();
  const setOften = globalThis.setInterval;
  vi.spyOn(globalThis, "setInterval").mockImplementationOnce((run, _ms) => setOften(run, 60_000));
  const closeHidden = hidden.watch();
  const counts = new Set<number>();
  shown.onChange.on(() => counts.add(shown.count));
  await vi.advanceTimersByTimeAsync(59_000);
  expect([shown.count, counts.size]).toEqual([1, 0]);
  closeHidden();
  closeShown();
});

it("the program starts where the browser refuses tabs to talk to each other", () => {
  vi.stubGlobal(
    "BroadcastChannel",
    class {
      constructor() {
        throw new DOMException("", "SecurityError");
      }
    },
  );
  watchOtherTabs()();
});
