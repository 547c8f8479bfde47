import { afterEach, beforeEach, expect, it, vi } from "vitest";
import type { MomentTier } from "../../core/feedback/rideMoment";
import { MomentQueue, type ShownMoments } from "./momentQueue";

let queue: MomentQueue;
let shown: string;

const names = ({ big, band, hints }: ShownMoments) => [big, band, ...hints].map((one) => one?.m.title ?? "-").join(" ");
const add = (tier: MomentTier, ...titles: string[]) => {
  for (const title of titles)
    queue.add({ m: { id: title.codePointAt(0)!, kind: "lap", title, sub: "" }, tier, flash: false });
};
/** Lets these times pass one after the other, and returns what is shown after each. */
const after = (...ms: number[]) =>
  ms.map((one) => {
    vi.advanceTimersByTime(one);
    return shown;
  });

beforeEach(() => {
  vi.useFakeTimers();
  queue = new MomentQueue();
  queue.onChange.on((now) => {
    shown = names(now);
  });
  shown = "- -";
});
afterEach(() => {
  vi.useRealTimers();
});

it("shows big cards one after the other, and at most five of a crowd", () => {
  add(2, "A", "B", "C", "D", "E", "F");
  expect(after(0, 2399, 1, 2400, 2400, 2400, 2400)).toEqual(["A -", "A -", "C -", "D -", "E -", "F -", "- -"]);
});

it.each([
  { soon: "comes back for its whole time", afterMs: 500, seen: ["K -", "- B", "- B", "- -"] },
  { soon: "doesn't come back", afterMs: 1500, seen: ["K -", "- -", "- -", "- -"] },
])("a band that a big card displaces after $afterMs ms $soon", ({ afterMs, seen }) => {
  add(1, "B");
  vi.advanceTimersByTime(afterMs);
  add(2, "K");
  expect(after(0, 2400, 2199, 1)).toEqual(seen);
});

it("shows two hints below a band, none beside a big card, and forgets the oldest of many", () => {
  add(1, "B");
  add(0, "a", "b", "c", "d", "e", "f");
  expect(after(0, 1600)).toEqual(["- B a b", "- B d e"]);
  add(2, "K");
  expect(after(0, 2400, 1600)).toEqual(["K -", "- - d e", "- - f"]);
});

it("shows nothing while it is held, and afterwards what nobody has seen yet, but no old hints", () => {
  add(2, "A", "B");
  add(0, "a");
  vi.advanceTimersByTime(1000);
  queue.hold(true);
  add(1, "C");
  expect(after(0, 60_000)).toEqual(["- -", "- -"]);
  queue.hold(false);
  expect(after(0, 2400, 2200)).toEqual(["B -", "- C", "- -"]);
});

it("doesn't bring back the ride's hints once it is over, neither those that show nor those that a card has displaced", () => {
  add(0, "a", "b", "c");
  add(1, "B");
  queue.forgetHints();
  expect(shown).toBe("- B");
  add(0, "d");
  add(2, "K");
  queue.forgetHints();
  expect(after(0, 2400, 2200)).toEqual(["K -", "- B", "- -"]);
});

it("forgets everything at once, timers too, and says what that was", () => {
  add(2, "A", "B");
  add(1, "C");
  expect(queue.reset()).toEqual(["A", "C", "B"].map((title) => title.codePointAt(0)));
  expect([shown, vi.getTimerCount()]).toEqual(["- -", 0]);
});
