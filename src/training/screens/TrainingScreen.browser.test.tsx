import { StrictMode } from "react";
import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { FakeController, FakeTrainer } from "../../../tests/tools/fakeDrivers";
import { watchLeftovers } from "../../../tests/tools/leftovers";
import { getSoundMixer } from "../../audio/mixer/soundMixer";
import { normaliseSettings } from "../../core/settings";
import { trainerHub } from "../../core/trainerHub";
import { setLanguage } from "../../i18n/translate";
import { runBackHandlers } from "../../ui/navigation/backStack";
import { pageFocus } from "../../ui/navigation/focus";
import { installNavigation } from "../../ui/navigation/navigation";
import { rideRecorder } from "../record/rideRecorder";
import { TrainingScreen } from "./TrainingScreen";
import "../../ui/styles/index.css";

let root: Root;
let controller: FakeController;
let stopNavigation: () => void;
const before = trainerHub.settings;

beforeEach(() => {
  setLanguage("de");
  trainerHub.applySettings({ ...normaliseSettings(), ftpW: 250 });
  trainerHub.setTrainer(new FakeTrainer());
  trainerHub.addController((controller = new FakeController()));
  const host = document.body.appendChild(document.createElement("div"));
  host.id = "root";
  root = createRoot(host);
  stopNavigation = installNavigation();
});

afterEach(async () => {
  root.unmount();
  stopNavigation();
  document.body.replaceChildren();
  await trainerHub.removeController(controller);
  trainerHub.setTrainer(null);
  trainerHub.applySettings(before);
  setLanguage("system");
});

const show = () =>
  flushSync(() =>
    root.render(
      <StrictMode>
        <TrainingScreen onExit={() => {}} />
      </StrictMode>,
    ),
  );
const button = (name: string | RegExp) => page.getByRole("button", { name });
const press = (name: Parameters<FakeController["press"]>[0]) => {
  controller.press(name);
  controller.press(name, false);
};
async function startWorkout(): Promise<void> {
  await button(/Workouts/).click();
  await button(/^Kurz und gut/).click();
  await button("Start").click();
}
const isPaused = () => document.querySelector(".tr-pause") !== null;

it("lets one press do one thing: what resumes a test never ends or pauses it again", async () => {
  show();
  await button(/^Rampentest/).click();
  await expect.poll(() => trainerHub.target).toEqual({ kind: "erg", watts: 100 });
  press("b");
  await expect.element(button("Weiter")).toHaveFocus();
  expect([trainerHub.target.kind, pageFocus.state.enabled]).toEqual(["free", true]);
  press("a");
  await expect.poll(isPaused).toBe(false);
  press("b");
  await expect.poll(isPaused).toBe(true);
  press("b");
  await expect.poll(isPaused).toBe(false);
  expect(rideRecorder.active).toBe(true);
  await expect.poll(() => trainerHub.target.kind).toBe("erg");
  press("a");
  await expect
    .element(page.getByText("Der Test war zu kurz für ein Ergebnis. Fahre mindestens eine Minute."))
    .toBeVisible();
  expect([rideRecorder.active, trainerHub.target.kind, pageFocus.state.enabled]).toEqual([false, "free", true]);
  runBackHandlers();
  await expect.element(button(/^Rampentest/)).toBeVisible();
});

it("writes an FTP with decimals as whole watts, before and in a test", async () => {
  trainerHub.applySettings({ ...trainerHub.settings, ftpW: 250.6 });
  show();
  await button(/Workouts/).click();
  await button(/^Kurz und gut/).click();
  await expect.element(page.getByText("Ziele bezogen auf deine FTP von 251 W.")).toBeVisible();
  runBackHandlers();
  await expect.element(button(/^Kurz und gut/)).toBeVisible();
  runBackHandlers();
  for (const test of [/^Rampentest/, /^20 Minuten/]) {
    await button(test).click();
    await expect.element(page.getByText("bisher 251 W")).toBeVisible();
    press("b");
    await page.getByRole("dialog").getByRole("button", { name: "Test beenden" }).click();
    await button("Fertig").click();
  }
});

it("does on the keyboard what stands on its keys, and leaves the pause its own", async () => {
  show();
  await startWorkout();
  const intensity = () => document.querySelector(".tr-tile .tr-figure")?.textContent;
  // With Ctrl or Alt, a key is the browser's.
  await userEvent.keyboard("{Control>}{ArrowDown}{/Control}{ArrowUp}{ArrowUp}{ArrowDown}");
  await expect.poll(intensity).toBe("105%");
  await userEvent.keyboard("{Escape}");
  await expect.element(button("Weiter")).toHaveFocus();
  await userEvent.keyboard("{ArrowDown}");
  await expect.element(button("Intervall überspringen")).toHaveFocus();
  expect(intensity()).toBe("105%");
  // Stops the timers: on a busy machine, the key might be held long enough to skip the interval.
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  await userEvent.keyboard("{Escape}{ArrowRight>}");
  await expect.poll(() => document.querySelector(".tr-keys .held")).not.toBeNull();
  await userEvent.keyboard("{/ArrowRight}");
  await expect.poll(() => document.querySelector(".tr-keys .held")).toBeNull();
  vi.useRealTimers();
  await expect.element(page.getByText("Einfahren", { exact: true })).toBeVisible();
});

it("puts the focus on the title of a ride that begins, so that a screen reader says it", async () => {
  show();
  await startWorkout();
  await expect.element(page.getByRole("heading", { name: "Kurz und gut" })).toHaveFocus();
});

it("has sound while a workout is ridden, and lets it sleep in a pause", async () => {
  show();
  await startWorkout();
  const isAwake = () => getSoundMixer()?.running;
  await expect.poll(isAwake).toBe(true);
  press("b");
  await expect.poll(isAwake).toBe(false);
  press("b");
  await expect.poll(isAwake).toBe(true);
});

it("moves the target pulse by all keys that its tile names", async () => {
  show();
  await button(/^Pulstraining/).click();
  await button("Start").click();
  await userEvent.keyboard("{ArrowRight}{ArrowRight}{ArrowLeft}{ArrowUp}");
  // The middle of Z2 is 120.
  await expect.poll(() => document.querySelector(".tr-tile .tr-figure")?.textContent).toBe("126bpm");
});

it("skips an interval when the button was held long enough, and only once", async () => {
  show();
  await startWorkout();
  const step = page.getByText("Einfahren", { exact: true });
  await expect.element(step).toBeVisible();
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  controller.press("right");
  vi.advanceTimersByTime(700);
  controller.press("right", false);
  vi.advanceTimersByTime(1000);
  expect(controller.vibrations).toEqual([]);
  controller.press("right");
  vi.advanceTimersByTime(2000);
  expect(controller.vibrations).toEqual([300]);
  const key = button("halten: überspringen").element();
  const touch = (type: string) => key.dispatchEvent(new PointerEvent(type, { bubbles: true }));
  touch("pointerdown");
  vi.advanceTimersByTime(700);
  touch("pointerup");
  vi.advanceTimersByTime(1000);
  expect(controller.vibrations).toEqual([300]);
  touch("pointerdown");
  vi.advanceTimersByTime(2000);
  expect(controller.vibrations).toEqual([300, 300]);
  vi.useRealTimers();
  await expect.element(page.getByText("Erholung", { exact: true })).toBeVisible();
});

it("says why the plan has waited once a hidden page is back, for long enough to read it", async () => {
  vi.useFakeTimers({ toFake: ["setTimeout", "clearTimeout"] });
  trainerHub.start();
  show();
  await button(/Freie Fahrt/).click();
  await expect.poll(() => trainerHub.target.kind).toBe("ride");
  const notice = () => document.querySelector(".tr-head > [role=alert]")?.textContent;
  const isHidden = vi.spyOn(document, "visibilityState", "get");
  for (const state of ["hidden", "visible"] as const) {
    isHidden.mockReturnValue(state);
    document.dispatchEvent(new Event("visibilitychange"));
  }
  expect(trainerHub.safeLow).toBe(false);
  await expect.poll(notice).toBe("Sicherheitsmodus: App im Hintergrund");
  vi.advanceTimersByTime(10_000);
  await expect.poll(notice).toBe(undefined);
  isHidden.mockRestore();
  trainerHub.stop();
  vi.useRealTimers();
});

it("lets the plan wait for a lost device while the recording goes on, and parts from one that never comes back", async () => {
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval", "performance", "Date"] });
  const trainer = new FakeTrainer();
  trainerHub.setTrainer(trainer);
  show();
  await startWorkout();
  const readings = () =>
    [".tr-step > .tr-figure", ".tr-head > .tr-clock", ".tr-head > [role=alert]"].map(
      (place) => document.querySelector(place)?.textContent,
    );
  const ride = (seconds: number, ...expected: (string | undefined)[]) => {
    vi.advanceTimersByTime(seconds * 1000);
    // Each pause between two looks would move the faked clock, too.
    return expect.poll(readings, { interval: 0 }).toEqual(expected);
  };
  await ride(10, "4:50", "0:10", undefined);
  trainer.become("reconnecting");
  await ride(20, "4:50", "0:30", "Sicherheitsmodus: Trainer verbindet neu");
  trainer.become("connected");
  await ride(5, "4:45", "0:35", undefined);
  controller.become("reconnecting");
  await ride(20, "4:45", "0:55", "Sicherheitsmodus: Controller verbindet neu");
  const partInPause = async () => {
    await button("Pause").click();
    await button("Trennen").click();
    await button("Weiter").click();
  };
  await partInPause();
  await ride(5, "4:40", "1:00", undefined);
  trainer.become("reconnecting");
  await partInPause();
  await ride(5, "4:35", "1:05", "Kein Trainer verbunden");
  vi.useRealTimers();
});

it.each([
  [390, 844],
  [844, 390],
  [667, 375],
  [851, 313],
  [740, 300],
  [800, 280],
  [1366, 768],
])("shows a whole ride at %i × %i, in its zone's colour", async (width, height) => {
  const before = [innerWidth, innerHeight] as const;
  await page.viewport(width, height);
  show();
  await startWorkout();
  await button("Pause").click();
  await button("Intervall überspringen").click();
  await expect
    .poll(() => getComputedStyle(document.querySelector(".tr-step")!).backgroundColor)
    .toBe("rgb(255, 208, 92)");
  const shown = (parts: string) =>
    Array.from(document.querySelectorAll(parts)).filter((part) => part.checkVisibility());
  const cut = shown(".tr-ride :is(h1, span, b, button)").filter((part) => {
    const { left, top, right, bottom } = part.getBoundingClientRect();
    const holder = (part.closest(".tr-tile, .tr-hero, .tr-step") ?? document.documentElement).getBoundingClientRect();
    return (
      left < holder.left ||
      top < holder.top ||
      right > Math.min(holder.right, width) ||
      bottom > Math.min(holder.bottom, height)
    );
  });
  expect(cut.map(({ textContent }) => textContent)).toEqual([]);
  const crossed = shown(":is(.tr-tile, .tr-hero, .tr-step) > *").filter((part) => {
    const [own, next] = [part, part.nextElementSibling].map(
      (at) => at?.checkVisibility() && at.getBoundingClientRect(),
    );
    return (
      own &&
      next &&
      own.left < next.right - 1 &&
      next.left < own.right - 1 &&
      own.top < next.bottom - 1 &&
      next.top < own.bottom - 1
    );
  });
  expect(crossed.map(({ textContent }) => textContent)).toEqual([]);
  await page.viewport(...before);
});

it("leaves nothing behind when a ride's screen just goes away", async () => {
  show();
  // React adds its own listeners with the first render and never removes them.
  flushSync(() => root.render(null));
  for (const ride of [/Freie Fahrt/, /ERG-Fahrt/, /^Rampentest/, /^20 Minuten/]) {
    const leftovers = watchLeftovers();
    try {
      show();
      await button(ride).click();
      await expect.poll(() => rideRecorder.active).toBe(true);
      flushSync(() => root.render(null));
      expect([rideRecorder.active, trainerHub.target.kind, pageFocus.state.enabled, runBackHandlers()]).toEqual([
        false,
        "free",
        true,
        false,
      ]);
      await expect.poll(() => leftovers.count()).toBe(0);
    } finally {
      leftovers.dispose();
    }
  }
});
