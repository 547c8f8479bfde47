// Moments of a ride:
// /app/src/ride/effects/preview/?route=rebenhang&moment=kom&time=noon&graphics=high&view=chase&speed=9
// `calm` celebrates quietly, `record` makes a lap the best one ever, `at` shows the moment elsewhere, `bare` leaves out
// what stands beside the road.
import { flushSync } from "react-dom";
import { createRoot } from "react-dom/client";
import { fxLevelStore } from "../../../core/feedback/fxLevel";
import type { RideMoment } from "../../../core/feedback/rideMoment";
import { MomentChips } from "../../../ui/moments/MomentChips";
import { fullWorld } from "../../../world/fullWorld";
import { buildWorldLayout } from "../../../world/landscape/worldLayout";
import type { Tier } from "../../../world/quality/tiers";
import type { CameraMode } from "../../../world/records";
import { courseKey, routeEntryById } from "../../../world/routes/catalog";
import { seededRandom } from "../../../world/space/random";
import { placesOf } from "../../../world/view/preview/places";
import { emptyWorld } from "../../../world/view/providers";
import { EffectsDirector } from "../effectsDirector";
import { storeLapBest } from "../lapBests";
import { stagedMoments } from "./moments";
import { MomentStage } from "./momentStage";
import "../../../ui/styles/index.css";

const query = new URLSearchParams(location.search);
const text = (name: string, usual: string) => query.get(name) ?? usual;
const host = document.getElementById("root")!;
Object.assign(document.body.style, { margin: "0", background: "#111" });
Object.assign(host.style, { position: "fixed", inset: "0" });
Math.random = seededRandom(7);
if (query.has("calm")) fxLevelStore.set("calm");

const sky = document.body.appendChild(document.createElement("div"));
sky.style.cssText = "position: fixed; inset: 12vh 0 auto; font-size: 1.35vw";
const chips = createRoot(sky);
const told: RideMoment[] = [];
let isRunUp = true;

/** Shows a moment in the same picture as its sparks, as in a ride. */
function tell(moment: RideMoment): void {
  if (isRunUp) return;
  told.push(moment);
  flushSync(() => chips.render(<MomentChips moments={[...told]} level={fxLevelStore.level} />));
}

const layout = buildWorldLayout(routeEntryById(text("route", "rebenhang"))!);
if (query.has("record")) storeLapBest(courseKey(layout.def), 1003.6);
const stage = new MomentStage(host, {
  layout,
  graphics: text("graphics", "high") as Tier,
  settings: { worldTime: text("time", "noon") as "noon", worldWeather: text("weather", "sun") as "sun" },
  providers: query.has("bare") ? { ...emptyWorld, loadFigures: fullWorld.loadFigures } : fullWorld,
  createEffects: (parts) => new EffectsDirector(parts),
  onMoment: tell,
});
await stage.ride.open((share) => {
  document.title = `${Math.round(100 * share)} %`;
});

async function show(wish: string): Promise<void> {
  const asked = new URLSearchParams(wish);
  const moment = { ...stagedMoments[asked.get("moment") ?? "kom"] };
  const at = asked.get("at");
  if (at) moment.atM = () => placesOf(layout).find(({ kind }) => kind === at)?.atM ?? Number(at);
  stage.ride.eye = { mode: (asked.get("view") ?? "chase") as CameraMode, intro: 1, orbit: false, free: null };
  isRunUp = true;
  await stage.show(moment, Number(asked.get("speed") ?? 9));
  isRunUp = false;
}

// Without a graphics card a frame takes a second to draw, so only the last ones are drawn.
Object.assign(window, {
  show,
  rideOn: (seconds: number) => stage.ride.rideOn(Math.round(60 * seconds), 2),
  view: stage.ride.view,
});
if (!query.has("wait")) await show(location.search);
document.title = "ready";
