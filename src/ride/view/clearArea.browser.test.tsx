import { flushSync } from "react-dom";
import { createRoot, type Root } from "react-dom/client";
import { afterEach, beforeEach, expect, it, onTestFinished } from "vitest";
import { page, userEvent } from "vitest/browser";
import { Vector3 } from "three";
import { DrawnView } from "../../../tests/tools/drawnView";
import { FastRide } from "../../../tests/tools/fastRide";
import type { RideMoment } from "../../core/feedback/rideMoment";
import { trainerHub } from "../../core/trainerHub";
import { KeyboardController } from "../../devices/controllers/keyboardController";
import { setLanguage } from "../../i18n/translate";
import { installNavigation } from "../../ui/navigation/navigation";
import type { RiderSnapshot, WorldFrameState, WorldLayout } from "../../world/records";
import { cameraModes } from "../../world/view/camera/cameraRig";
import { ViewCamera } from "../../world/view/camera/viewCamera";
import { sampleMoments } from "../preview/sampleMoments";
import { loadViewMode, viewModeLabels } from "../session/viewMode";
import { RideView } from "./RideView";
import "../../ui/styles/index.css";

/** Draws nothing, but knows where in the picture everything would be. */
class AimedView extends DrawnView {
  override readonly camera: ViewCamera;
  #self: RiderSnapshot | undefined;

  constructor(
    private readonly host: HTMLElement,
    private readonly layout: WorldLayout,
  ) {
    super(host);
    this.camera = new ViewCamera(layout, { ground: () => -Infinity, ceiling: () => Infinity });
  }

  knowsPanels = false;
  override showIn = (area: ViewCamera["shift"]["area"]) => {
    this.camera.shift.area = area;
    // On a busy machine, the first area may be reported before the HUD is there.
    this.knowsPanels = area.bottom < 1;
  };
  override frame = (state: WorldFrameState) => {
    this.frames++;
    this.#self = state.riders.get(state.selfId);
    this.camera.aspect = this.host.clientWidth / this.host.clientHeight;
    this.camera.follow(state, this.#self!);
  };

  /** Returns the pixel at which a point above the road is seen, `aheadM` ahead of the rider. */
  seen(aheadM: number, upM = 0): { x: number; y: number } {
    const { distM, lateralM } = this.#self!;
    const { route } = this.layout;
    const at = route.pointAt(route.wrap(distM + aheadM));
    const place = new Vector3(at.x - at.dirZ * lateralM, at.alt + upM, at.z + at.dirX * lateralM).project(this.camera);
    return { x: ((place.x + 1) / 2) * innerWidth, y: ((1 - place.y) / 2) * innerHeight };
  }
}

let root: Root;
let ride: FastRide;
let view: AimedView;
let stopNavigation: () => void;
let celebrate: (moment: RideMoment) => void;

beforeEach(async () => {
  setLanguage("de");
  localStorage.clear();
  root = createRoot(document.body.appendChild(document.createElement("div")));
  stopNavigation = installNavigation();
  ride = new FastRide({ ghostMs: 8 });
  ride.parts.ports.createView = (host, layout) => (ride.view = view = new AimedView(host, layout));
  const { createEffects } = ride.parts.ports;
  ride.parts.ports.createEffects = (parts) => {
    celebrate = parts.onMoment;
    return createEffects(parts);
  };
});

afterEach(async () => {
  root.unmount();
  stopNavigation();
  document.body.replaceChildren();
  localStorage.clear();
  setLanguage("system");
  await page.viewport(414, 896);
});

async function pass(seconds: number): Promise<void> {
  ride.pass(seconds);
  await new Promise((next) => {
    setTimeout(next, 40);
  });
}

/** Rides up to the first fork with that many ways, with every part of the HUD on show. */
async function rideToFork(routeId = "spiegelsee", ways = 2): Promise<void> {
  const sel = { routeId, laps: 1, bots: 2, ghost: true, rings: false, quality: "auto" } as const;
  flushSync(() => root.render(<RideView sel={sel} parts={ride.parts} onLeave={() => {}} />));
  await expect
    .poll(() => {
      ride.pass(0.5);
      return ride.view?.frames ?? 0;
    })
    .toBeGreaterThan(0);
  await expect.poll(() => view.knowsPanels).toBe(true);
  for (let i = 0; i < 300 && document.querySelectorAll(".w-fork-card").length < ways; i++) await pass(5);
}

const panelParts =
  ".w-group, .w-nearby, .w-chart, .w-hud-side > *, .w-bottom > *, .w-fork-title, .w-fork-card, .w-safe, .w-turn, .rx-actions > *";
const panels = () => [...document.querySelectorAll(panelParts)].map((part) => part.getBoundingClientRect());

it("leaves most of the picture free, also while a fork is near", async () => {
  await page.viewport(1280, 720);
  await rideToFork();
  const boxes = panels();
  expect(boxes.length).toBeGreaterThan(10);
  const coveredPx = boxes.reduce((sum, { width, height }) => sum + width * height, 0);
  expect(coveredPx / (1280 * 720)).toBeLessThanOrEqual(0.3);
});

it("shows a fork's ways beside the buttons and the gap to the best time in windows of every size", async () => {
  await page.viewport(1280, 720);
  // With a controller, the buttons also show its keys, which makes them wider.
  const controller = new KeyboardController("right");
  trainerHub.addController(controller);
  onTestFinished(() => trainerHub.removeController(controller));
  await controller.connect();
  await rideToFork("falkenjoch-runde", 3);
  // Buttons without visible words are still named after what they do, not after the controller's key.
  await expect.element(page.getByRole("button", { name: "Grüßen (G)", exact: true })).toBeVisible();
  const covered: string[] = [];
  const boxes = (parts: string) => [...document.querySelectorAll(parts)].map((part) => part.getBoundingClientRect());
  // The desktop program's window as it opens and at its smallest, televisions, and phones on their side and upright.
  const sizes = [
    [1350, 761],
    [960, 540],
    [784, 461],
    [1920, 1080],
    [844, 390],
    [667, 375],
    [640, 360],
    [568, 320],
    [800, 280],
    [740, 300],
    [390, 844],
  ];
  for (const watts of ["", ", with fixed watts"]) {
    if (watts) await userEvent.keyboard("f");
    for (const [width, height] of sizes) {
      await page.viewport(width, height);
      await pass(0.1);
      const others = boxes(".rx-actions > *, .rx-erg, .w-gap");
      for (const way of boxes(".w-fork-title, .w-fork-card")) {
        const isCovered = others.some(
          ({ left, top, right, bottom }) =>
            way.left < right && way.right > left && way.top < bottom && way.bottom > top,
        );
        if (isCovered || way.right > width) covered.push(`${width} × ${height}, from ${way.left.toFixed()}${watts}`);
      }
    }
  }
  expect(covered).toEqual([]);
});

/** Returns which parts of the HUD overlap in windows of these sizes. */
async function crossings(sizes: readonly (readonly [number, number])[], state: string): Promise<string[]> {
  const crossed: string[] = [];
  for (const [width, height] of sizes) {
    await page.viewport(width, height);
    await pass(0.1);
    const shown = [
      ...document.querySelectorAll(`${panelParts}, .w-chart-tab, .rx-erg, .rx-picker, .trainer-offer button`),
    ].filter((part) => part.checkVisibility({ visibilityProperty: true }));
    for (const [i, one] of shown.entries()) {
      const { left, top, right, bottom } = one.getBoundingClientRect();
      for (const other of shown.slice(i + 1)) {
        const box = other.getBoundingClientRect();
        if (left < box.right && right > box.left && top < box.bottom && bottom > box.top)
          crossed.push(`${one.className} and ${other.className} at ${width} × ${height}, ${state}`);
      }
    }
  }
  return crossed;
}

it("lays nothing on anything else in the lowest windows, also where three ways meet", async () => {
  await page.viewport(800, 280);
  await rideToFork("raureif", 3);
  const crossed: string[] = [];
  for (const keys of ["", "f", "t"]) {
    if (keys) await userEvent.keyboard(keys);
    crossed.push(
      ...(await crossings(
        [
          [800, 280],
          [740, 300],
          [851, 313],
          [932, 340],
        ],
        keys,
      )),
    );
  }
  expect([document.querySelectorAll(".w-fork-card").length, crossed]).toEqual([3, []]);
});

it("leaves buttons and the gap to the best time free without a trainer, on phones on their side", async () => {
  await page.viewport(844, 390);
  await rideToFork("spiegelsee", 0);
  await pass(10);
  ride.trainer.become("idle");
  await expect
    .poll(() => {
      ride.pass(0.5);
      return document.querySelectorAll(".w-gap, .trainer-offer").length;
    })
    .toBe(2);
  const crossed: string[] = [];
  for (const keys of ["", "f"]) {
    if (keys) await userEvent.keyboard(keys);
    crossed.push(
      ...(await crossings(
        [
          [568, 320],
          [640, 360],
          [667, 375],
          [740, 360],
          [844, 390],
          [932, 430],
        ],
        keys,
      )),
    );
  }
  expect([document.querySelectorAll(".rx-erg").length, crossed]).toEqual([1, []]);
  // Messages have to come below the offer of a trainer: beside it, they would push its buttons from under the finger.
  const box = (part: string) => document.querySelector(part)?.getBoundingClientRect();
  const { bottom } = box(".trainer-offer")!;
  await Promise.all([
    expect.poll(() => box(".w-toast:last-child")?.top).toBeGreaterThanOrEqual(bottom),
    userEvent.keyboard("v"),
  ]);
  celebrate({ id: 1, ...sampleMoments.sprintBest });
  await expect.poll(() => box(".moment-big")?.top).toBeGreaterThanOrEqual(bottom);
});

it("leaves every phrase to the finger while a fork's ways are there", async () => {
  await page.viewport(1280, 720);
  await rideToFork();
  const covered: string[] = [];
  for (const more of ["", " with fixed watts, just after words and without a trainer"]) {
    if (more) {
      await userEvent.keyboard("f3");
      ride.trainer.become("idle");
      await pass(4);
      expect(document.querySelector(".w-safe")).not.toBeNull();
    }
    for (const [width, height] of [
      [1350, 761],
      [960, 540],
      [892, 412],
      [667, 375],
      [800, 280],
      [740, 300],
      [412, 892],
      [360, 640],
      [820, 1180],
    ]) {
      await page.viewport(width, height);
      // Opened anew for each size: the list closes by itself after a while.
      await userEvent.keyboard(document.querySelector(".rx-picker") ? "tt" : "t");
      await pass(0.1);
      const phrases = [...document.querySelectorAll(".rx-picker button")];
      expect([phrases.length, document.querySelectorAll(".w-fork-card").length]).toEqual([8, 2]);
      for (const phrase of phrases) {
        const { left, top, right, bottom } = phrase.getBoundingClientRect();
        const [x, y] = [(left + right) / 2, (top + bottom) / 2];
        const isFree = [
          [left + 2, y],
          [right - 2, y],
          [x, top + 2],
          [x, bottom - 2],
        ].every(([atX, atY]) => phrase.contains(document.elementFromPoint(atX, atY)));
        if (!isFree) covered.push(`${phrase.textContent} at ${width} × ${height}${more}`);
      }
    }
  }
  expect(covered).toEqual([]);
});

it.each([
  [412, 892],
  [360, 640],
  [1366, 768],
])("shows the whole of what the rider says beside them at %i × %i", async (width, height) => {
  await page.viewport(width, height);
  await rideToFork();
  await userEvent.keyboard("3");
  const said = () => document.querySelector<HTMLElement>(".rx-bubbles .own:not([hidden])")?.getBoundingClientRect();
  await expect.poll(said).toBeDefined();
  const { left, top, right, bottom } = said()!;
  expect(left).toBeGreaterThanOrEqual(0);
  expect(right).toBeLessThanOrEqual(width);
  const lines = [...document.querySelectorAll(".rx-feed li")].map((line) => line.getBoundingClientRect());
  expect(
    [...panels(), ...lines].filter(
      (panel) => panel.left < right && panel.right > left && panel.top < bottom && panel.bottom > top,
    ),
  ).toEqual([]);
});

it.each([
  [360, 640],
  [412, 892],
  [820, 1180],
])("keeps words and celebrations off open phrases at %i × %i", async (width, height) => {
  await page.viewport(width, height);
  await rideToFork();
  await userEvent.keyboard("3t");
  celebrate({ id: 1, ...sampleMoments.sprintBest });
  await pass(0.1);
  const phrases = document.querySelector(".rx-picker")!.getBoundingClientRect();
  const seen = (parts: string) =>
    [...document.querySelectorAll(parts)]
      .filter((part) => part.checkVisibility({ visibilityProperty: true }))
      .map((part) => part.getBoundingClientRect());
  const lines = seen(".rx-feed li");
  expect(lines.length).toBeGreaterThan(0);
  for (const { top, bottom } of [...lines, ...seen(".rx-bubbles .own, .moment, .w-toast")])
    expect(top >= phrases.bottom || bottom <= phrases.top).toBe(true);
  // The card stays for two seconds, and on a busy machine the press may take as long.
  await Promise.all([expect.poll(() => seen(".moment-big").length).toBe(1), userEvent.keyboard("t")]);
});

it.each([
  [360, 640],
  [412, 892],
  [820, 1180],
])("tells how to steer beside buttons and numbers at %i × %i", async (width, height) => {
  await page.viewport(width, height);
  await rideToFork();
  dispatchEvent(new PointerEvent("pointerdown", { pointerType: "touch" }));
  const hints = () => [...document.querySelectorAll(".rx-steer > *")].map((hint) => hint.getBoundingClientRect());
  await expect.poll(() => hints().length).toBe(3);
  for (const { left, top, right, bottom } of hints()) {
    expect(
      panels().filter((panel) => panel.left < right && panel.right > left && panel.top < bottom && panel.bottom > top),
    ).toEqual([]);
  }
});

it.each([
  [390, 844],
  [844, 390],
  [1366, 768],
  [1920, 1080],
  [2560, 1440],
])("shows the whole bike and the road ahead at %i × %i", async (width, height) => {
  await page.viewport(width, height);
  await rideToFork();
  const hidden: string[] = [];
  for (const mode of cameraModes) {
    await pass(4);
    expect(loadViewMode()).toBe(mode);
    const look = (what: string, aheadM: number, upM: number) => {
      const { x, y } = view.seen(aheadM, upM);
      const isFree =
        x >= 0 &&
        x <= innerWidth &&
        y >= 0 &&
        y <= innerHeight &&
        !panels().some(({ left, top, right, bottom }) => x > left && x < right && y > top && y < bottom);
      if (!isFree) hidden.push(`${viewModeLabels[mode]}: ${what} at ${x.toFixed()}, ${y.toFixed()}`);
    };
    if (mode !== "ego") {
      look("front wheel", 0.85, 0.05);
      look("back wheel", -0.85, 0.05);
      look("head", 0.3, 1.5);
    }
    // The other views don't look along the road.
    if (["chase", "close", "high"].includes(mode))
      for (const aheadM of [5, 10, 20, 35, 50]) look(`road in ${aheadM} m`, aheadM, 0);
    await userEvent.keyboard("v");
  }
  expect(hidden).toEqual([]);
});
