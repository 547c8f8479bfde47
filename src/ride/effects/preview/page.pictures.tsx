// Moments of a ride: /app/src/ride/effects/preview/?route=rebenhang&moment=kom&time=noon&graphics=high&view=chase&speed=9
// `calm` celebrates quietly, `at` shows the moment elsewhere, `bare` leaves out what stands beside the road.
import { fxLevelStore } from "../../../core/feedback/fxLevel";
import { fullWorld } from "../../../world/fullWorld";
import { buildWorldLayout } from "../../../world/landscape/worldLayout";
import type { Tier } from "../../../world/quality/tiers";
import type { CameraMode } from "../../../world/records";
import { routeEntryById } from "../../../world/routes/catalog";
import { seededRandom } from "../../../world/space/random";
import { placesOf } from "../../../world/view/preview/places";
import { emptyWorld } from "../../../world/view/providers";
import { EffectsDirector } from "../effectsDirector";
import { stagedMoments } from "./moments";
import { MomentStage } from "./momentStage";

const query = new URLSearchParams(location.search);
const text = (name: string, usual: string) => query.get(name) ?? usual;
const host = document.getElementById("root")!;
Object.assign(document.body.style, { margin: "0", background: "#111" });
Object.assign(host.style, { position: "fixed", inset: "0" });
Math.random = seededRandom(7);
if (query.has("calm")) fxLevelStore.set("calm");

const layout = buildWorldLayout(routeEntryById(text("route", "rebenhang"))!);
const stage = new MomentStage(host, {
  layout,
  graphics: text("graphics", "high") as Tier,
  settings: { worldTime: text("time", "noon") as "noon", worldWeather: text("weather", "sun") as "sun" },
  providers: query.has("bare") ? { ...emptyWorld, loadFigures: fullWorld.loadFigures } : fullWorld,
  createEffects: (parts) => new EffectsDirector(parts),
  onMoment: ({ title, sub }) => { console.info(title, sub); },
});
await stage.ride.open((share) => { document.title = `${Math.round(100 * share)} %`; });

async function show(wish: string): Promise<void> {
  const asked = new URLSearchParams(wish);
  const moment = { ...stagedMoments[asked.get("moment") ?? "kom"] };
  const at = asked.get("at");
  if (at) moment.atM = () => placesOf(layout).find(({ kind }) => kind === at)?.atM ?? Number(at);
  stage.ride.eye = { mode: (asked.get("view") ?? "chase") as CameraMode, intro: 1, orbit: false, free: null };
  await stage.show(moment, Number(asked.get("speed") ?? 9));
}

// Without a graphics card a frame takes a second to draw: only the last ones are.
Object.assign(window, { show, rideOn: (seconds: number) => stage.ride.rideOn(Math.round(60 * seconds), 2), view: stage.ride.view });
if (!query.has("wait")) await show(location.search);
document.title = "ready";
