// Runs in a page: a whole ride on a simulated graphics card that draws nothing, so that only our own work takes time.
import { defaultSettings } from "../../src/core/settings";
import { RideSession } from "../../src/ride/session/rideSession";
import { fullWorld } from "../../src/world/fullWorld";
import type { Tier } from "../../src/world/quality/tiers";
import { RenderScaler } from "../../src/world/quality/renderScaler";
import { seededRandom } from "../../src/world/space/random";
import { routeEntryById } from "../../src/world/routes/catalog";
import { WorldView } from "../../src/world/view/worldView";
import { replaceGraphics } from "./countingRenderer";
import { FastRide } from "./fastRide";

export interface LoadingTime {
  stage: string;
  ms: number;
}

/**
 * The most that any frame of a ride drew, shadows and effects included. `linked` counts the shader programs that were
 * only linked during the ride.
 */
export interface Drawn {
  calls: number;
  triangles: number;
  sections: number;
  meanSections: number;
  programs: number;
  linked: number;
}

/** What has just been loaded when the progress of the world reaches each share. */
const stages: readonly (readonly [share: number, stage: string])[] = [
  [0.15, "sky and weather"],
  [0.45, "ground"],
  [0.55, "road, water"],
  [0.6, "landmarks, first section"],
  [0.72, "other sections"],
  [0.85, "plants, mountains"],
  [1, "shaders"],
];
const frameMs = 1000 / 60;

let fastRide: FastRide;
let view: WorldView;

/** Loads a ride with eight computer riders and a ghost. */
export async function load(routeId: string, graphics: Tier): Promise<LoadingTime[]> {
  replaceGraphics();
  Math.random = seededRandom(7);

  const times: LoadingTime[] = [];
  let startMs = performance.now();
  const note = (stage: string) => {
    const nowMs = performance.now();
    times.push({ stage, ms: nowMs - startMs });
    startMs = nowMs;
  };
  // As strong as the computer riders, who then stay near.
  fastRide = new FastRide({ ghostMs: 8, powerW: 183, frameMs });
  const { parts } = fastRide;
  const createView = (host: HTMLElement, layout: ConstructorParameters<typeof WorldView>[1]) => {
    note("layout");
    view = new WorldView(host, layout, {
      level: 2,
      isAuto: true,
      settings: { ...defaultSettings, graphics, worldTime: "noon", worldWeather: "sun" },
      scaler: new RenderScaler({ warmupS: Infinity }),
      providers: fullWorld,
    });
    note("renderer");
    const left = [...stages];
    const build = view.build.bind(view);
    view.build = (progress) =>
      build((share) => {
        while (left.length > 0 && share >= left[0][0]) note(left.shift()![1]);
        progress(share);
      });
    return view;
  };
  const session = new RideSession(
    document.querySelector("main")!,
    { def: routeEntryById(routeId)!, laps: 20, bots: 8, ghost: true, collect: true, quality: 2 },
    { ...parts, ports: { ...parts.ports, createView } },
  );
  await session.load(() => {});
  note("riders, last shaders");
  return times;
}

/** Rides on, and gives the time of each frame in ms. */
export async function ride(seconds: number, afterFrame?: () => void): Promise<number[]> {
  const timesMs = new Float64Array(Math.round((1000 * seconds) / frameMs));
  for (let i = 0; i < timesMs.length; i++) {
    const startMs = performance.now();
    fastRide.pass(frameMs / 1000);
    timesMs[i] = performance.now() - startMs;
    afterFrame?.();
    // Lets the page run its timers between frames, as in a real ride.
    if (i % 30 === 29)
      await new Promise((next) => {
        setTimeout(next);
      });
  }
  return [...timesMs];
}

/** Rides on, and counts what the frames draw. */
export async function watch(seconds: number): Promise<Drawn> {
  const { info } = view.renderer;
  const reset = info.reset.bind(info);
  // Otherwise, three.js would reset its counts with each pass, and leave out shadows and all effects but the last.
  info.reset = () => {};
  reset();
  const most = { calls: 0, triangles: 0, sections: 0 };
  let [sections, frames] = [0, 0];
  const prepared = new Set(info.programs);
  await ride(seconds, () => {
    most.calls = Math.max(most.calls, info.render.calls);
    most.triangles = Math.max(most.triangles, info.render.triangles);
    most.sections = Math.max(most.sections, view.sectionsInView);
    sections += view.sectionsInView;
    frames++;
    reset();
  });
  info.reset = reset;
  return {
    ...most,
    meanSections: sections / frames,
    programs: info.programs!.length,
    linked: info.programs!.filter((program) => !prepared.has(program)).length,
  };
}
