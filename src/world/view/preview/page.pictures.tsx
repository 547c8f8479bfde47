// One place of one world as a rider sees it: ?route=spiegelsee&at=0&view=chase&graphics=high&time=noon&weather=sun
import { loadSettings, saveSettings } from "../../../core/settings";
import { seededRandom } from "../../routes/random";
import { RenderScaler } from "../../quality/renderScaler";
import type { CameraMode, MotionState, RiderSnapshot, WorldFrameState } from "../../records";
import { defaultLook } from "../../riders/looks";
import { createFigure } from "../../riders/figure/createFigure";
import { ghostMaterial } from "../../riders/figure/ghostMaterial";
import { routeCatalog } from "../../routes/catalog";
import { buildWorldLayout } from "../../terrain/worldLayout";
import { emptyProviders } from "../providers";
import { WorldView } from "../worldView";

const query = new URLSearchParams(location.search);
const text = (name: string, usual: string) => query.get(name) ?? usual;
const number = (name: string, usual: number) => Number(query.get(name) ?? usual);

const graphics = text("graphics", "high") as "high";
saveSettings({ ...loadSettings(), graphics, worldTime: text("time", "auto") as "auto", worldWeather: text("weather", "auto") as "auto" });
Math.random = seededRandom(7);

const def = routeCatalog.find(({ id }) => id === text("route", "spiegelsee"))!;
const layout = buildWorldLayout(def);
/** Never acts, however slow this machine is. */
const scaler = new RenderScaler({ warmupS: Infinity });
const view = new WorldView(document.querySelector("main")!, layout, {
  level: 2, isAuto: false, scaler, providers: { ...emptyProviders, createFigure, createGhostMaterial: ghostMaterial },
});
const startMs = performance.now();
await view.build((share) => { document.title = `${Math.round(100 * share)} %`; });
view.addRider("self", "self", defaultLook);
for (const i of [0, 1, 2]) view.addRider(`bot${i}`, "bot", defaultLook, `Bot ${i}`, `bot${i}`);
await view.warmUp();
await view.startWarmer();
console.info(`built in ${Math.round(performance.now() - startMs)} ms`);

const [at, speedMs] = [number("at", 0), number("speed", 8)];
const rider = (distM: number, lateralM: number): RiderSnapshot => ({
  distM, lateralM, speedMs, cadenceRpm: 85, powerW: 200, finished: false, visible: true, crankRad: 0.6, wheelRad: 0,
});
const motion: MotionState = {
  speedMs, crankRad: 0.6, wheelRad: 0, curvature: 0, leanRad: 0, cornerLimitMs: Infinity, cornerBrake: 0, standing: false, posture: "hoods", drops: 0, tuck: 0, accelMs2: 0,
};
const state: WorldFrameState = {
  time: 0, dt: 0.05, selfId: "self", pickups: [{ id: 0, distM: at + 60, latM: 0, taken: false }] as never, pickupCursor: 0, boostActive: false, mainM: at,
  riders: new Map([["self", rider(at, 1.2)], ["bot0", rider(at + 9, 1.6)], ["bot1", rider(at + 14, 0.4)], ["bot2", rider(at + 40, 2)]]),
  mode: text("view", "chase") as CameraMode, intro: number("intro", 1), orbit: query.has("orbit"), headingRad: 0, motion, calm: true, names: "always",
};
const hidden = text("hide", "").split(",");
for (const object of view.scene.children) if (hidden.includes(object.name)) object.visible = false;
if (query.has("each")) {
  const { scene, renderer, camera } = view;
  const shown = scene.children.filter((child) => child.visible && !("isLight" in child));
  for (const child of shown) child.visible = false;
  for (const child of shown) {
    child.visible = true;
    const fromMs = performance.now();
    renderer.render(scene, camera);
    renderer.getContext().readPixels(0, 0, 1, 1, 6408, 5121, new Uint8Array(4));
    console.info(child.name || child.type, Math.round(performance.now() - fromMs), "ms");
    child.visible = false;
  }
  for (const child of shown) child.visible = true;
}
const frames = number("frames", 3);
const timesMs: number[] = [];
for (let i = 0; i < frames; i++) {
  state.time += state.dt;
  const fromMs = performance.now();
  view.frame(state);
  timesMs.push(performance.now() - fromMs);
  await new Promise(requestAnimationFrame);
}
const { render, memory, programs } = view.renderer.info;
console.info(JSON.stringify({ calls: render.calls, triangles: render.triangles, ...memory, programs: programs?.length, worstMs: Math.round(Math.max(...timesMs.slice(5))) }));
document.title = "ready";
