// Runs in a page: a look at one place of a whole world, on a graphics card that draws nothing.
import { whole } from "../../src/core/steps";
import { buildWorldLayout } from "../../src/world/landscape/worldLayout";
import { fullWorld } from "../../src/world/fullWorld";
import type { Tier } from "../../src/world/quality/tiers";
import type { WorldLayout } from "../../src/world/records";
import { routeEntryById } from "../../src/world/routes/catalog";
import { seededRandom } from "../../src/world/space/random";
import { PreviewRide } from "../../src/world/view/preview/previewRide";
import type { VegetationView, WorldProviders } from "../../src/world/view/providers";
import { replaceGraphics } from "./countingRenderer";

/** What plants, water, weather and lamps add to a frame, shadows included, and how long they take. */
export interface CountryCosts {
  calls: number;
  triangles: number;
  /** Draw calls of the whole frame. */
  allCalls: number;
  allTriangles: number;
  programs: number;
  /** Milliseconds spent on plants and water while the world is being built. */
  plantMs: number;
  waterMs: number;
  /** Milliseconds that plants took in their slowest frame. */
  updateMs: number;
}

const natureGroups = ["vegetation", "water", "weather", "lamps"];

let layout: WorldLayout;

/** Rides 400 m up to a place, then looks at it. */
export async function costsAt(routeId: string, atM: number, graphics: Tier): Promise<CountryCosts> {
  replaceGraphics();
  Math.random = seededRandom(7);
  if (layout?.def.id !== routeId) layout = buildWorldLayout(routeEntryById(routeId)!);
  const spent = { plantMs: 0, waterMs: 0 };
  const timed = <T>(part: keyof typeof spent, work: () => T): T => {
    const startMs = performance.now();
    try {
      return work();
    } finally {
      spent[part] += performance.now() - startMs;
    }
  };
  let updateMs = 0;
  const plant = (plants: VegetationView): VegetationView => {
    const { stream, update } = plants;
    plants.stream = (...wish) => timed("plantMs", () => stream.apply(plants, wish));
    plants.update = (...moment) => {
      const startMs = performance.now();
      update.apply(plants, moment);
      updateMs = Math.max(updateMs, performance.now() - startMs);
    };
    return plants;
  };
  const providers: WorldProviders = {
    ...fullWorld,
    *createVegetation(...site) {
      yield;
      return plant(timed("plantMs", () => whole(fullWorld.createVegetation(...site))));
    },
    createWater: (...site) => timed("waterMs", () => fullWorld.createWater(...site)),
  };
  const ride = new PreviewRide(document.querySelector("main")!, layout, providers, {
    graphics,
    worldTime: "noon",
    worldWeather: "sun",
  });
  await ride.open(() => {});
  const { plantMs, waterMs } = spent;
  const {
    view,
    view: {
      scene,
      renderer: { info },
    },
  } = ride;

  ride.atM = atM - 400;
  const wait = async () => {
    for (ride.frame(0, 0, 500); !view.isComplete; ride.frame(0, 0, 500))
      await new Promise((next) => {
        setTimeout(next);
      });
  };
  await wait();
  ride.speedMs = 16;
  ride.rideOn((200 / 16) * 60, 1);
  // By now, what runs often is compiled.
  updateMs = 0;
  ride.rideOn((200 / 16) * 60, 1);
  await wait();

  const reset = info.reset.bind(info);
  info.reset = () => {};
  // Far shadows come with every second frame.
  const count = () => {
    const most = { calls: 0, triangles: 0 };
    for (let i = 0; i < 4; i++) {
      reset();
      ride.frame(1 / 60);
      most.calls = Math.max(most.calls, info.render.calls);
      most.triangles = Math.max(most.triangles, info.render.triangles);
    }
    return most;
  };
  const all = count();
  const programs = info.programs!.length;
  const hidden = scene.children.filter(({ name }) => natureGroups.includes(name));
  for (const group of hidden) scene.remove(group);
  const rest = count();
  scene.add(...hidden);
  info.reset = reset;
  ride.dispose();
  return {
    calls: all.calls - rest.calls,
    triangles: all.triangles - rest.triangles,
    allCalls: all.calls,
    allTriangles: all.triangles,
    programs,
    plantMs,
    waterMs,
    updateMs,
  };
}
