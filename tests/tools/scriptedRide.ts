// Runs in a page: one world on a graphics card that draws nothing, so that only our own work takes time.
import { loadSettings, saveSettings } from "../../src/core/settings";
import type { Tier } from "../../src/world/quality/tiers";
import { RenderScaler } from "../../src/world/quality/renderScaler";
import type { MotionState, RiderSnapshot, WorldFrameState } from "../../src/world/records";
import { createFigure } from "../../src/world/riders/figure/createFigure";
import { ghostMaterial } from "../../src/world/riders/figure/ghostMaterial";
import { botLooks, defaultLook } from "../../src/world/riders/looks";
import { seededRandom } from "../../src/world/routes/random";
import { routeEntryById } from "../../src/world/routes/catalog";
import { buildWorldLayout } from "../../src/world/terrain/worldLayout";
import { emptyProviders } from "../../src/world/view/providers";
import { WorldView } from "../../src/world/view/worldView";
import { nullContext } from "./countingRenderer";

export interface LoadingTime { stage: string; ms: number }

/** What stands when the progress has come so far. */
const stages: readonly (readonly [share: number, stage: string])[] = [
  [0.15, "sky and weather"], [0.45, "ground"], [0.55, "road, water"], [0.6, "landmarks, first section"], [0.72, "other sections"], [0.85, "plants, mountains"], [1, "shaders"],
];
const stepS = 1 / 60;
const speedMs = 10;

let view: WorldView;
let state: WorldFrameState;

/** Builds a world with eight computer riders and a ghost. */
export async function load(routeId: string, graphics: Tier): Promise<LoadingTime[]> {
  // oxlint-disable-next-line typescript/unbound-method -- called on its own canvas again
  const { getContext } = HTMLCanvasElement.prototype;
  HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, kind: string, ...rest: unknown[]) {
    return (kind.startsWith("webgl") ? nullContext() : getContext.call(this, kind as "2d", ...rest as [])) as never;
  };
  Math.random = seededRandom(7);
  saveSettings({ ...loadSettings(), graphics, worldTime: "noon", worldWeather: "sun" });

  const times: LoadingTime[] = [];
  let startMs = performance.now();
  const note = (stage: string) => {
    const nowMs = performance.now();
    times.push({ stage, ms: nowMs - startMs });
    startMs = nowMs;
  };
  const layout = buildWorldLayout(routeEntryById(routeId)!);
  note("layout");
  view = new WorldView(document.querySelector("main")!, layout, {
    level: 2, isAuto: true, scaler: new RenderScaler({ warmupS: Infinity }), providers: { ...emptyProviders, createFigure, createGhostMaterial: () => ghostMaterial() },
  });
  note("renderer");
  const left = [...stages];
  await view.build((share) => { while (left.length > 0 && share >= left[0][0]) note(left.shift()![1]); });
  const riders = new Map<string, RiderSnapshot>();
  const add = (id: string, kind: "self" | "bot" | "ghost", place: number) => {
    riders.set(id, { distM: 3 * place, lateralM: place % 3, speedMs, cadenceRpm: 90, powerW: 200, finished: false, visible: true });
    view.addRider(id, kind, kind === "bot" ? botLooks[place % botLooks.length] : defaultLook, undefined, id);
  };
  add("self", "self", 0);
  for (let i = 1; i <= 8; i++) add(`bot${i}`, "bot", i);
  add("ghost", "ghost", 9);
  await view.warmUp();
  await view.startWarmer();
  note("riders, last shaders");

  const motion: MotionState = {
    speedMs, crankRad: 0, wheelRad: 0, curvature: 0, leanRad: 0, cornerLimitMs: Infinity, cornerBrake: 0, standing: false, posture: "hoods", drops: 0, tuck: 0, accelMs2: 0,
  };
  state = {
    time: 0, dt: stepS, selfId: "self", riders, pickups: [], pickupCursor: 0, boostActive: false, mainM: 0,
    mode: "chase", intro: 1, orbit: false, headingRad: 0, motion, calm: true, names: "off",
  };
  return times;
}

/** Rides on, and gives the time of each frame in ms. */
export async function ride(lengthM: number): Promise<number[]> {
  const timesMs = new Float64Array(Math.round(lengthM / (speedMs * stepS)));
  for (let i = 0; i < timesMs.length; i++) {
    state.time += stepS;
    for (const rider of state.riders.values()) rider.distM += speedMs * stepS;
    state.mainM = state.riders.get("self")!.distM;
    const startMs = performance.now();
    view.frame(state);
    timesMs[i] = performance.now() - startMs;
    // Between frames, the page does what it does in a real ride.
    if (i % 30 === 29) await new Promise((next) => { setTimeout(next); });
  }
  return [...timesMs];
}
