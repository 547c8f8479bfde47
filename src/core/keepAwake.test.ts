import { afterEach, expect, it, vi } from "vitest";
import { Emitter } from "./emitter";
import { keepAwake } from "./keepAwake";

afterEach(() => {
  vi.unstubAllGlobals();
});

/** Stands in for a browser's wake locks: they are released when the page is hidden, and a hidden page gets none. */
class Screen {
  readonly onVisibility = new Emitter();
  isHidden = false;
  refuses = false;
  locks = new Set<object>();

  constructor() {
    vi.stubGlobal("navigator", { wakeLock: { request: async () => this.#lock() } });
  }

  readonly page = {
    isHidden: () => this.isHidden,
    onVisibility: (handler: () => void) => this.onVisibility.on(handler),
  };

  show(isShown: boolean): void {
    this.isHidden = !isShown;
    if (!isShown) this.locks.clear();
    this.onVisibility.emit();
  }

  #lock() {
    if (this.isHidden || this.refuses) throw new DOMException("Wake Lock permission request denied", "NotAllowedError");
    const lock = {
      release: async () => {
        this.locks.delete(lock);
      },
    };
    this.locks.add(lock);
    return lock;
  }
}

const settle = () =>
  new Promise((resolve) => {
    setTimeout(resolve);
  });

it("holds the screen from the start to the end, again after each return to the page", async () => {
  const screen = new Screen();
  const end = keepAwake(screen.page);
  await settle();
  expect(screen.locks.size).toBe(1);
  for (const isShown of [false, true, true]) screen.show(isShown);
  await settle();
  expect(screen.locks.size).toBe(1);
  end();
  screen.show(true);
  await settle();
  expect(screen.locks.size).toBe(0);
});

it("leaves no lock behind when the ride ends before the browser has answered, and none is no fault", async () => {
  const screen = new Screen();
  keepAwake(screen.page)();
  await settle();
  expect(screen.locks.size).toBe(0);
  screen.refuses = true;
  const end = keepAwake(screen.page);
  await settle();
  screen.refuses = false;
  screen.show(true);
  await settle();
  expect(screen.locks.size).toBe(1);
  end();
  vi.stubGlobal("navigator", {});
  keepAwake(screen.page)();
  await settle();
  expect(screen.locks.size).toBe(0);
});

it("keeps the phone's screen on while any ride lasts: the next one may begin before the last one has ended", () => {
  const isOn: boolean[] = [];
  const phone = {
    keepOn: async ({ on }: { on: boolean }) => {
      isOn.push(on);
    },
  };
  const page = new Screen().page;
  const endFirst = keepAwake(page, phone);
  const endSecond = keepAwake(page, phone);
  endFirst();
  endFirst();
  expect(isOn.at(-1)).toBe(true);
  endSecond();
  expect(isOn.at(-1)).toBe(false);
});
