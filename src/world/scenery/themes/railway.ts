import type { Steps } from "../../../core/steps";
import type { Place } from "../../records";
import { placeBeside } from "../placement/housePlot";
import type { ThemeSite } from "./themeSite";

const track = "nb_gleis";
const engine = "nb_lok";
const tries = 320;
const lateralsM = [21.7, 29.7, 37.7, 45.7];
const levelM = 1.05;
/** Wheels stand on the rails, not above them. */
const onRailsM = 0.03;
const couplingM = 0.8;
const across = [-2.4, 0, 2.4];

/** Once in each world: a train that stands in the desert. */
export function* placeRailway(site: ThemeSite): Steps {
  const { placer, placer: { shelf, isLow } } = site;
  const span = shelf.span(track);
  if (!span || site.usable(track, engine).length < 2) return;
  const cars = isLow ? [engine] : site.usable(engine, "nb_kohlewagen", "nb_wagen");
  const distances = yield* site.featurePlaces(tries / 8);
  for (let k = 0; k < 8 * distances.length; k++) {
    const atM = distances[Math.floor(k / 8)];
    const yaw = placer.roadYaw(atM);
    const [x, z] = placer.side(atM, (k % 2 === 0 ? 1 : -1) * lateralsM[Math.floor(k / 2) % lateralsM.length]);
    const ahead = (m: number) => placeBeside({ x, z, yaw }, 0, m);
    yield;
    const baseY = levelGround(site, Array.from({ length: 9 }, (_, i) => across.map((right) => placeBeside({ x, z, yaw }, right, (i - 4) * span.len / 4))).flat());
    if (baseY === undefined) continue;
    for (const m of isLow ? [span.len / 2] : [-span.len / 2, span.len / 2]) placer.put(track, ...ahead(m), yaw + Math.PI / 2 - span.turn, 1, 0, baseY);
    const railsM = shelf.size(track)!.y - onRailsM;
    let frontM = 0.8 * span.len;
    for (const car of cars) {
      const lengthM = shelf.size(car)!.z;
      placer.put(car, ...ahead(frontM - lengthM / 2), yaw, 1, railsM, baseY);
      frontM -= lengthM + couplingM;
    }
    placer.mark(x, z, span.len + 3);
    return;
  }
}

/** The height of an embankment's foot. Undefined where something is in its way, or the land isn't level. */
function levelGround({ placer }: ThemeSite, places: readonly Place[]): number | undefined {
  if (!places.every((place) => placer.ok(...place, 2, 15.7))) return undefined;
  const heights = places.map((place) => placer.groundAt(...place));
  const lowest = Math.min(...heights) - 0.05;
  return Math.max(...heights) - lowest <= levelM ? lowest : undefined;
}
