import { lerp } from "../../../core/easing";
import { houseCircle, isClearOf, isDryAndLevel } from "../../landscape/groundUse";
import { villageSide } from "../../landscape/villages";
import type { Circle, LandmarkKind, WorldLayout } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { apartAlong } from "../../routes/loopDistance";
import { villageStreetM } from "../../routes/villageReach";
import { hash3 } from "../../space/random";
import { propModels } from "../catalog/propModels";
import type { PropSpec } from "../catalog/propSpec";
import { themeDecorKits } from "../catalog/themeDecorKits";
import type { PlacedLandmark } from "../landmarks/siting/placedLandmark";
import { routeLandmarks } from "../landmarks/siting/routeLandmarks";
import { isOpenRoadside } from "./openRoadside";

/** The room around a village's well or fountain. */
export interface VillageSquare extends Circle {
  piece: PropSpec;
}

/** Landmarks that take the place of a piece: a village with such a landmark doesn't get the piece as well. */
const landmarkOf = new Map<PropSpec, LandmarkKind>([
  [propModels.fountain, "fountain"],
  [propModels.market, "market"],
]);
const roomM = 5;
/** Metres between a square and a house, whose garden may have a fence. */
const fromHouseM = 3;
/** Metres from the road's middle to that of the square, nearest and farthest, and least distance from any road. */
const [nearestM, farthestM, fromRoadM] = [12.6, 18.6, 9.6];
/** Share of a village's street, to both sides of its middle, in which its square may lie. */
const reach = 0.4;
const tries = 40;
const ground = { steepest: 0.3, aboveWaterM: 0.6 };

/** A great market square with a fountain and stalls of its own. */
export function marketSquareIn(world: WorldLayout, village: number): PlacedLandmark | undefined {
  return routeLandmarks(world.def.id, world).find(
    ({ kind, at }) => kind === "marktplatz" && isInStreet(world, village, at),
  );
}

/** What a village may have in its middle: well, fountain, market. */
export function squarePieces(world: WorldLayout, village: number): readonly PropSpec[] {
  const { def, scenery, theme } = world;
  if (def.city || marketSquareIn(world, village)) return [];
  const landmarks = scenery
    .landmarks()
    .filter(({ at }) => isInStreet(world, village, at))
    .map(({ kind }) => kind);
  return themeDecorKits[theme.id].square.filter((piece) => !landmarks.some((kind) => kind === landmarkOf.get(piece)));
}

function isInStreet({ def, route }: WorldLayout, village: number, atM: number): boolean {
  const spec = def.villages[village];
  return apartAlong(route, atM, spec.at * route.length) < villageStreetM(spec);
}

/**
 * The place for a village's well or fountain, as near to its middle as possible, where the fewest houses of the street
 * would have to move. `street`: the ground of these houses. `taken`: what stays where it is, besides the houses of the
 * landscape.
 */
export function findSquare(
  world: WorldLayout,
  village: number,
  street: readonly Circle[],
  taken: readonly Circle[],
): VillageSquare | undefined {
  const {
    def,
    def: { seed },
    field,
    grid,
    route,
    scenery,
  } = world;
  const piece = squarePieces(world, village).find((one) => one !== propModels.market);
  if (!piece) return undefined;
  const spec = def.villages[village];
  const side = villageSide(world, village);
  const fixed = [...scenery.houses(village).map((house) => houseCircle(house, fromHouseM)), ...taken];
  let best: { square: VillageSquare; moving: number } | undefined;
  for (let attempt = 0; attempt < tries && best?.moving !== 0; attempt++) {
    const draw = (n: number) => hash3(village, attempt, seed + n);
    const atM = spec.at * route.length + ((draw(91) < 0.5 ? -1 : 1) * reach * villageStreetM(spec) * attempt) / tries;
    if (!route.loop && (atM < 0 || atM > route.length)) continue;
    const { x, z } = besideRoute(route, route.wrap(atM), side * lerp(nearestM, farthestM, draw(92)));
    const isFree =
      grid.dRoadAt(x, z) >= fromRoadM &&
      isClearOf(fixed, { x, z }, roomM) &&
      isDryAndLevel(world, x, z, ground) &&
      field.riverClear(x, z) > roomM &&
      [-roomM, roomM].every((m) => isOpenRoadside(world, route.wrap(atM + m), side));
    if (!isFree) continue;
    const moving = street.filter((house) => !isClearOf([house], { x, z }, roomM)).length;
    if (!best || moving < best.moving) best = { square: { piece, x, z, r: roomM }, moving };
  }
  return best?.square;
}
