import { beforeEach, expect, it, vi } from "vitest";
import { pushBackHandler } from "../ui/navigation/backStack";
import { BackEntry } from "./backEntry";

/**
 * Browser history as Chromium was seen to handle it: a press of Back skips entries from which a page went on by itself,
 * without a touch since the last press.
 */
class BrowserHistory {
  #entries = [{ state: null as unknown, isPassedOver: false }];
  #at = 0;
  /** Index of the entry to which a step leads, before the page has heard of it. */
  #next = 0;
  #isTouched = true;
  hasLeft = false;

  get state(): unknown {
    return this.#entries[this.#at]!.state;
  }
  get currentEntry() {
    return { index: this.#at };
  }
  entries() {
    return this.#entries.map(() => ({ sameDocument: true }));
  }

  pushState(state: unknown): void {
    this.#entries[this.#at]!.isPassedOver = !this.#isTouched;
    this.#entries.splice(++this.#at, Infinity, { state, isPassedOver: false });
    this.#next = this.#at;
  }

  go(steps: number): void {
    this.#goTo(this.#at + steps);
  }

  pressBack(): void {
    this.#isTouched = false;
    this.#goTo(this.#entries.findLastIndex(({ isPassedOver }, i) => i < this.#next && !isPassedOver));
  }

  pressForward(): void {
    this.#goTo(this.#next + 1);
  }

  #goTo(index: number): void {
    if (index < 0) this.hasLeft = true;
    if (!this.#entries[index]) return;
    this.#next = index;
    setTimeout(() => {
      if (this.#next !== index || this.#at === index) return;
      this.#at = index;
      page.dispatchEvent(new Event("popstate"));
    }, 100);
  }
}

let page: EventTarget;
let browser: BrowserHistory;
let entry: BackEntry;
let taken: string[];

beforeEach(() => {
  vi.useFakeTimers();
  page = new EventTarget();
  browser = new BrowserHistory();
  vi.stubGlobal("history", browser);
  vi.stubGlobal("navigation", browser);
  vi.stubGlobal("document", {});
  vi.stubGlobal("addEventListener", page.addEventListener.bind(page));
  vi.stubGlobal("removeEventListener", page.removeEventListener.bind(page));
  entry = new BackEntry();
  taken = [];
  const stops = [entry.listen(), pushBackHandler(() => taken.push("back") > 0)];
  return () => {
    for (const stop of stops) stop();
    vi.useRealTimers();
    vi.unstubAllGlobals();
  };
});

async function press(button: "pressBack" | "pressForward" = "pressBack"): Promise<void> {
  browser[button]();
  await vi.runAllTimersAsync();
}

it("takes every step back on a screen without a touch in between, and lets the first one at home leave the program", async () => {
  entry.showScreen(false);
  for (let i = 0; i < 3; i++) await press();
  expect(taken).toHaveLength(3);

  // The rider goes home, and by controller to the next screen: the page isn't touched.
  entry.showScreen(true);
  await vi.runAllTimersAsync();
  entry.showScreen(false);
  await vi.runAllTimersAsync();
  await press();
  expect([taken.length, browser.hasLeft]).toEqual([4, false]);

  entry.showScreen(true);
  await vi.runAllTimersAsync();
  await press("pressForward");
  expect([taken.length, browser.hasLeft]).toEqual([4, false]);
  await press();
  expect([taken.length, browser.hasLeft]).toEqual([4, true]);
});

it("takes every step back also where the browser can't say what lies ahead", async () => {
  vi.stubGlobal("navigation", undefined);
  entry.showScreen(false);
  for (let i = 0; i < 4; i++) await press();
  expect([taken.length, browser.hasLeft]).toEqual([4, false]);
});

it("stays in the program when a slow page gets a second step back before it has answered the first", async () => {
  entry.showScreen(false);
  for (let i = 0; i < 3; i++) {
    browser.pressBack();
    vi.advanceTimersByTime(50);
    await press();
  }
  expect([taken.length, browser.hasLeft]).toEqual([3, false]);
});

it("renews the page's title without emptying it, which screen readers would get as the page's address", async () => {
  const titles: string[] = [];
  vi.stubGlobal("document", {
    get title() {
      return "Training";
    },
    set title(title: string) {
      titles.push(title.trim());
    },
  });
  entry.showScreen(false);
  await press();
  expect(new Set(titles)).toEqual(new Set(["Training"]));
});
