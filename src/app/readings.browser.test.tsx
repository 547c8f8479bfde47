import type { ReactNode } from "react";
import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, vi } from "vitest";
import { page } from "vitest/browser";
import { FakeStrap, FakeTrainer } from "../../tests/tools/fakeDrivers";
import { FastRide } from "../../tests/tools/fastRide";
import type { ControllerSide } from "../core/records";
import { normaliseSettings } from "../core/settings";
import { trainerHub } from "../core/trainerHub";
import { HandlebarController } from "../devices/controllers/handlebarController";
import { ControllerTestCard } from "../devices/screens/ControllerTestCard";
import { setLanguage } from "../i18n/translate";
import { saveChartPrefs } from "../ride/hud/chartPrefs";
import { RouteSelectScreen } from "../ride/screens/RouteSelectScreen";
import type { RideWorldView } from "../ride/session/ridePorts";
import { RideView } from "../ride/view/RideView";
import { ErgRide } from "../training/screens/rides/ErgRide";
import { WorkoutRide } from "../training/screens/rides/WorkoutRide";
import { workStep } from "../training/workouts/makeSteps";
import "../ui/styles/index.css";

let root: Root;
const { settings } = trainerHub;
const live = { ...trainerHub.live };

beforeEach(async () => {
  setLanguage("de");
  localStorage.clear();
  await page.viewport(1280, 800);
  trainerHub.applySettings({ ...normaliseSettings(), ftpW: 250 });
  root = createRoot(document.body.appendChild(document.createElement("div")));
});

afterEach(async () => {
  vi.useRealTimers();
  root.unmount();
  document.body.replaceChildren();
  trainerHub.setTrainer(null);
  trainerHub.setHeartRate(null);
  for (const one of trainerHub.controllers) await trainerHub.removeController(one);
  trainerHub.applySettings(settings);
  Object.assign(trainerHub.live, live);
  localStorage.clear();
  setLanguage("system");
  await page.viewport(414, 896);
});

const nothing = () => {};
const show = (screen: ReactNode) => flushSync(() => root.render(screen));
const press = (name: string) => page.getByRole("button", { name, exact: true }).click();

const sel = { routeId: "raureif", laps: 2, bots: 2, ghost: true, rings: false, quality: "auto" } as const;
const choose = () =>
  show(
    <RouteSelectScreen
      state={sel}
      testing={false}
      onChange={nothing}
      onStart={nothing}
      onTest={nothing}
      onExit={nothing}
    />,
  );

async function ride(seconds: number, then: (ride: FastRide) => unknown): Promise<void> {
  const fast = new FastRide({ frameMs: 100 });
  show(<RideView sel={sel} parts={fast.parts} onLeave={nothing} />);
  await expect
    .poll(() => {
      fast.pass(0.1);
      return fast.view?.frames ?? 0;
    })
    .toBeGreaterThan(0);
  fast.pass(3.7 + seconds);
  await then(fast);
  fast.pass(0.3);
}

/**
 * Keeps the computer rider Lena `fromM` ahead of the rider for 20 s, and then suddenly puts her `toM` ahead (behind, if
 * negative). Jonas, who also comes along, stays far away.
 */
const meetLena = (fromM: number, toM: number) =>
  ride(0, (fast) => {
    let aheadM = fromM;
    const view: RideWorldView = fast.view!;
    view.frame = ({ riders }) => {
      const [self, lena, jonas] = ["self", "bot0", "bot1"].map((id) => riders.get(id)!);
      lena.distM = self.distM + aheadM;
      jonas.distM = self.distM + 300;
    };
    fast.pass(20);
    aheadM = toM;
  });

/** Rides on a training screen for 90 s at 200 W, 84 rpm, 141 bpm and 8.5 m/s. */
function train(screen: ReactNode): void {
  vi.useFakeTimers({ toFake: ["setInterval", "clearInterval", "performance", "Date"] });
  const [trainer, strap] = [new FakeTrainer(), new FakeStrap()];
  trainerHub.setTrainer(trainer);
  trainerHub.setHeartRate(strap);
  show(screen);
  for (let s = 0; s < 90; s++) {
    trainer.report({ powerW: 200, cadenceRpm: 84 });
    strap.onBpm.emit(141);
    // Set by hand, since the hub isn't started: its own clock would move the rider, too.
    Object.assign(trainerHub.live, { speedMs: 8.5, distanceM: trainerHub.live.distanceM + 8.5 });
    vi.advanceTimersByTime(1000);
  }
}

const workout = {
  id: "long",
  category: "tempo",
  name: () => "",
  description: () => "",
  steps: [workStep(600, 0.9, 90)],
} as const;

const addController = (side: ControllerSide, battery: number | null) =>
  trainerHub.addController(Object.assign(new HandlebarController(side, "Griff", { model: "play", side }), { battery }));

/** Text of an element, with a space between its pieces. No-break spaces become ordinary ones. */
function textOf(element: Element): string {
  const pieces = document.createTreeWalker(element, NodeFilter.SHOW_TEXT);
  const texts: string[] = [];
  while (pieces.nextNode()) texts.push(pieces.currentNode.textContent!.trim().replaceAll(/\s/g, " "));
  return texts.filter(Boolean).join(" ");
}

const textsAt = (places: string) => Array.from(document.querySelectorAll(places), textOf);

/** Texts of all buttons on the screen that are pressed, each after the name of its group. */
const pressedButtons = () =>
  Array.from(document.querySelectorAll("[aria-pressed=true]"), (button) =>
    [button.closest("[role=group]")?.getAttribute("aria-label"), textOf(button.querySelector("b") ?? button)]
      .filter(Boolean)
      .join(" "),
  );

interface Reading {
  state: string;
  open: () => unknown;
  at: string;
  reads: string[];
  pressed?: string[];
}

it.each<Reading>([
  {
    state: "two laps of 35,637 m that climb 429.6 m each",
    open: choose,
    at: "[aria-pressed=true] .rs-facts, .rs-summary .stat, .rs-start p > span:not(.pill)",
    reads: ["35,6 km 430 Hm Mittel", "Länge 71,3 km", "Anstieg 859 Hm", "Bestzeit Keine", "71,3 km · 859 Hm"],
    pressed: [
      "Strecke Raureifrunde",
      "Runden 2",
      "Begleiter 2",
      "Geist An",
      "Sammelringe Aus",
      "Tageszeit Standard",
      "Wetter Standard",
      "Minikarte An",
    ],
  },
  {
    state: "ten gears above the lightest, after 6:30 min",
    open: () => ride(390, ({ parts }) => parts.hub.setGear(10)),
    at: ".ch-reference, .w-chart footer, .w-gear",
    reads: ["FTP 250", "vor 5 min jetzt", "Gang 11 / 24"],
    pressed: ["Zeitraum 5 min"],
  },
  {
    state: "233 W held from 6:30 min on, then a little more, and a longer chart",
    open() {
      saveChartPrefs({ on: true, min: 10 });
      return ride(390, async ({ trainer }) => {
        trainer.report({ powerW: 233 });
        await press("Feste Watt");
        await press("5 W mehr");
      });
    },
    at: ".w-chart footer, .rx-erg > span",
    reads: ["vor 7 min jetzt", "Feste Leistung 240 W"],
    pressed: ["Zeitraum 10 min", "Feste Watt"],
  },
  {
    state: "Lena, who falls behind",
    open: () => meetLena(5, -5),
    at: ".w-toast:last-child",
    reads: ["Du überholst Lena"],
    pressed: ["Zeitraum 5 min"],
  },
  {
    state: "Lena, who comes past",
    open: () => meetLena(-5, 5),
    at: ".w-toast:last-child",
    reads: ["Lena überholt dich"],
    pressed: ["Zeitraum 5 min"],
  },
  {
    state: "90 s at 65 % of 250 W, in steps of 5",
    open: () => train(<ErgRide onDone={nothing} />),
    at: ".tr-hero-foot > span, .tr-tile",
    reads: [
      "Ziel 165 W",
      "66 % der FTP",
      "Zielleistung 165 W ▲▼ 5 W · ◀▶ 25 W",
      "Trittfrequenz 84 U/min",
      "Puls 141 bpm Z3 Mittel",
      "Tempo 30,6 km/h",
      "Strecke 0,8 km",
      "Arbeit 18 kJ",
    ],
  },
  {
    state: "90 s of ten minutes at 90 % of 250 W and 90 rpm",
    open: () => train(<WorkoutRide workout={workout} sprintsFree={false} onDone={nothing} />),
    at: ".tr-hero-foot > span, .tr-tile",
    reads: [
      "Ziel 225 W",
      "90 % der FTP",
      "Intensität 100 % ▲▼ ± 5 %",
      "Trittfrequenz 84 U/min Schneller treten · Ziel 85 bis 95",
      "Puls 141 bpm Z3 Mittel",
      "Rest gesamt 8:30",
      "Tempo 30,6 km/h",
      "Strecke 0,8 km",
    ],
  },
  {
    state: "a controller at 8 %, and one that doesn't say",
    open() {
      addController("right", null);
      addController("left", 8);
      show(<ControllerTestCard />);
    },
    at: ".controller-side, .controller-panel > .note",
    reads: ["links", "Griff · Akku 8 %", "rechts", "Griff"],
  },
])("tells of $state", async ({ open, at, reads, pressed = [] }) => {
  await open();
  // No pause between two looks: it would move a faked clock, too.
  await expect
    .poll(() => ({ reads: textsAt(at), pressed: pressedButtons() }), { interval: 0 })
    .toEqual({ reads, pressed });
});
