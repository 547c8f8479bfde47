import type { Steps } from "../../../core/steps";
import type { Place } from "../../records";
import { placeBeside } from "../placement/housePlot";
import type { ThemeSite } from "./themeSite";

const track = "nb_gleis";
const engine = "nb_lok";
const tries = 320;
const lateralsM = [21.7, 29.7, 37.7, 45.7];
const levelM = 1.05;
/** Metres by which wheels stand lower than the track's top, so that they touch the rails. */
const onRailsM = 0.03;
const couplingM = 0.8;
const buriedM = 0.15;
const across = [-2.4, 0, 2.4];
const quarter = Math.PI / 2;

/** A train that stands in the desert, once in each world. */
export function* placeRailway(site: ThemeSite): Steps {
  const {
    placer,
    placer: { shelf, isLow },
  } = site;
  if (site.usable(track, engine).length < 2) return;
  const { x: partM, y: highM } = shelf.size(track)!;
  const cars = isLow ? [engine] : site.usable(engine, "nb_kohlewagen", "nb_wagen");
  const distances = yield* site.featurePlaces(tries / 8);
  for (let k = 0; k < 8 * distances.length; k++) {
    const atM = distances[Math.floor(k / 8)];
    const yaw = placer.ground.roadYaw(atM);
    const [x, z] = placer.ground.side(atM, (k % 2 === 0 ? 1 : -1) * lateralsM[Math.floor(k / 2) % lateralsM.length]);
    yield;
    const baseY = levelGround(
      site,
      Array.from({ length: 9 }, (_, i) =>
        across.map((right) => placeBeside({ x, z, yaw }, right, ((i - 4) * partM) / 4)),
      ).flat(),
    );
    if (baseY === undefined) continue;
    const middle = { x, z, yaw, baseY };
    const parts = isLow ? [0.5] : [-0.5, 0.5];
    for (const part of parts) placer.put(track, ...placeBeside(middle, 0, part * partM), yaw - quarter, 1, 0, baseY);
    buryEnd(site, middle, (parts[0] - 0.5) * partM, -1);
    buryEnd(site, middle, (parts.at(-1)! + 0.5) * partM, 1);
    let frontM = 0.8 * partM;
    for (const car of cars) {
      const lengthM = shelf.size(car)!.z;
      placer.put(car, ...placeBeside(middle, 0, frontM - lengthM / 2), yaw, 1, highM - onRailsM, baseY);
      frontM -= lengthM + couplingM;
    }
    placer.ground.mark(x, z, partM + 3);
    return;
  }
}

/** Lets the rails lead into the sand beyond an end of the track. */
function buryEnd(
  { placer }: ThemeSite,
  middle: { x: number; z: number; yaw: number; baseY: number },
  fromM: number,
  direction: 1 | -1,
): void {
  const { x: partM, y: highM } = placer.shelf.size(track)!;
  const places = [0.25, 0.5, 0.75, 1].map((part) => placeBeside(middle, 0, fromM + direction * part * partM));
  if (!places.every((place) => placer.ground.isFree(...place, 2, 15.7))) return;
  const [, place, , end] = places;
  const fallM = middle.baseY + highM + buriedM - placer.groundAt(...end);
  placer.put(track, ...place, middle.yaw - quarter, 1, 0, middle.baseY - fallM / 2, {
    rise: (-direction * fallM) / partM,
  });
  placer.ground.mark(...place, partM / 2);
}

/** The height of an embankment's foot. Undefined where something is in its way, or the land isn't level. */
function levelGround({ placer }: ThemeSite, places: readonly Place[]): number | undefined {
  if (!places.every((place) => placer.ground.isFree(...place, 2, 15.7))) return undefined;
  const heights = places.map((place) => placer.groundAt(...place));
  const lowest = Math.min(...heights) - 0.05;
  return Math.max(...heights) - lowest <= levelM ? lowest : undefined;
}
