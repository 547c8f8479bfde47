// One place of one world as a rider sees it: ?route=spiegelsee&at=0&view=chase&graphics=high&time=noon&weather=sun
import { defaultSettings } from "../../../core/settings";
import { seededRandom } from "../../space/random";
import { fullWorld } from "../../fullWorld";
import { RenderScaler } from "../../quality/renderScaler";
import type { CameraMode, MotionState, RiderSnapshot, WorldFrameState } from "../../records";
import { defaultLook } from "../../riders/looks";
import { routeCatalog } from "../../routes/catalog";
import { buildWorldLayout } from "../../landscape/worldLayout";
import { WorldView } from "../worldView";

const query = new URLSearchParams(location.search);
const text = (name: string, usual: string) => query.get(name) ?? usual;

const settings = { ...defaultSettings, graphics: text("graphics", "high") as "high", worldTime: text("time", "auto") as "auto", worldWeather: text("weather", "auto") as "auto" };
Math.random = seededRandom(7);

const def = routeCatalog.find(({ id }) => id === text("route", "spiegelsee"))!;
const layout = buildWorldLayout(def);
/** Never acts, however slow this machine is. */
const scaler = new RenderScaler({ warmupS: Infinity });
const view = new WorldView(document.querySelector("main")!, layout, {
  level: 2, isAuto: true, settings, scaler, providers: fullWorld,
});
const startMs = performance.now();
await view.build((share) => { document.title = `${Math.round(100 * share)} %`; });
view.addRider("self", "self", defaultLook);
for (const i of [0, 1, 2]) view.addRider(`bot${i}`, "bot", defaultLook, `Bot ${i}`, `bot${i}`);
await view.warmUp();
await view.startWarmer();
console.info(`built in ${Math.round(performance.now() - startMs)} ms`);


const rider = (distM: number, lateralM: number, speedMs: number): RiderSnapshot => ({
  distM, lateralM, speedMs, cadenceRpm: 85, powerW: 200, finished: false, visible: true, crankRad: 0.6, wheelRad: 0,
});
const motion: MotionState = {
  speedMs: 8, crankRad: 0.6, wheelRad: 0, curvature: 0, leanRad: 0, cornerLimitMs: Infinity, cornerBrake: 0, standing: false, posture: "hoods", drops: 0, tuck: 0, accelMs2: 0,
};
const { route } = layout;
const places: Record<string, () => number> = {
  climb: () => route.grades.indexOf(Math.max(...route.grades)) * route.ds - 40,
  tunnel: () => (route.tunnels[0]?.[0] ?? 0) - 40,
};
let time = 0;

/** Rides on for a few frames from a place, and tells what a frame cost. */
async function show(place: string): Promise<string> {
  const wish = new URLSearchParams(place);
  const wanted = (name: string, usual: number) => Number(wish.get(name) ?? usual);
  const at = places[wish.get("at") ?? ""]?.() ?? wanted("at", 0);
  const speedMs = wanted("speed", 8);
  const state: WorldFrameState = {
    time, dt: 0.05, selfId: "self", pickups: [{ id: 0, distM: at + 60, latM: 0, kind: "ring", taken: false }], pickupCursor: 0, boostActive: false, ringsM: at,
    riders: new Map([["self", rider(at, 1.2, speedMs)], ["bot0", rider(at + 9, 1.6, 8)], ["bot1", rider(at + 14, 0.4, 8)], ["bot2", rider(at + 40, 2, 8)]]),
    mode: (wish.get("view") ?? "chase") as CameraMode, intro: wanted("intro", 1), orbit: wish.has("orbit"), headingRad: 0, motion, calm: true, names: "always",
  };
  const timesMs: number[] = [];
  for (let i = 0; i < wanted("frames", 3); i++) {
    time = state.time += state.dt;
    const fromMs = performance.now();
    view.frame(state);
    timesMs.push(performance.now() - fromMs);
    await new Promise(requestAnimationFrame);
  }
  const { render, memory, programs } = view.renderer.info;
  return JSON.stringify({ calls: render.calls, triangles: render.triangles, ...memory, programs: programs?.length, frameMs: timesMs.map(Math.round) });
}
Object.assign(window, { show, view });
if (!query.has("wait")) console.info(await show(location.search));
document.title = "ready";
