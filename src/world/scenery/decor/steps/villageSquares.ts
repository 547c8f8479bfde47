import type { Steps } from "../../../../core/steps";
import { villageSide } from "../../../landscape/villages";
import type { Place } from "../../../records";
import { roadHalfWidthM, shoulderWidthM } from "../../../routes/roadProfile";
import { villageStreetM } from "../../../routes/villageReach";
import { propModels } from "../../catalog/propModels";
import type { PropSpec } from "../../catalog/propSpec";
import { themeCatalogProps } from "../../catalog/themeCatalogProps";
import { themeDecorKits } from "../../catalog/themeDecorKits";
import type { PlacedLandmark } from "../../landmarks/siting/placedLandmark";
import { pickSeeded } from "../../placement/draws";
import { placeBeside } from "../../placement/housePlot";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import { villageHomes } from "../../villages/homes";
import { marketSquareIn, squarePieces } from "../../villages/squares";
import type { EggSink } from "../eggSink";
import { lawn } from "../lawn";
import { placeStalls } from "../placeStalls";
import { marketGround, pavedSquare } from "../paving";
import { gravelWay, troddenEarth } from "../troddenEarth";

const stallEveryM = 4.2;
const stallsM = 10.6;
/** Distance from a road's middle to the square beside it. */
const fromRoadM = 6.4;
const wayHalfM = 3;
/** Distance from the middle of a great market square to the steps before it. */
const squareStepsM = 20.6;
const signpostM = { besideRoad: 7.2, beyondStreet: 12 };
/**
 * Random numbers that each well and fountain takes from the stream, whether or not it has a place: otherwise, all that
 * later steps draw from the stream would move.
 */
const squareDraws = 16;

type Ground = Pick<EggSink, "decal" | "group">;

/** Wells, fountains and markets in the middle of villages, and signposts where they begin. */
export function* placeVillageSquares(placer: SectionPlacer, sink: Ground): Steps {
  const {
    world,
    world: { def, route, theme },
    section: { villages },
  } = placer;
  for (const village of villages) {
    const centreM = def.villages[village].at * route.length;
    const streetM = villageStreetM(def.villages[village]);
    const marketSquare = marketSquareIn(world, village);
    if (marketSquare) sink.decal.push(gravelWay(placer, wayToSquare(marketSquare), wayHalfM, sink.group.position));
    for (const piece of squarePieces(world, village)) {
      if (piece === propModels.market) yield* placeMarket(placer, sink, village, centreM, streetM);
      else yield* placeSquare(placer, sink, village, piece);
      yield;
    }
    if (themeDecorKits[theme.id].roadside.includes(propModels.signpost)) {
      for (const side of [1, -1]) placeSignpost(placer, centreM - side * (streetM + signpostM.beyondStreet), side);
    }
    yield;
  }
}

/** Returns the way from the road to the steps of a market square. */
function wayToSquare({ x, z, yaw, lat }: PlacedLandmark): Place[] {
  return [Math.abs(lat) - roadHalfWidthM - shoulderWidthM, squareStepsM].map((ahead) =>
    placeBeside({ x, z, yaw }, 0, ahead),
  );
}

/** Three stalls in a row, across the road from most houses. */
function* placeMarket(
  placer: SectionPlacer,
  { decal, group }: Ground,
  village: number,
  centreM: number,
  streetM: number,
): Steps {
  const { theme } = placer.world;
  if (!placer.shelf.has(propModels.market.name)) return;
  const side = -villageSide(placer.world, village);
  for (let attempt = 0; attempt < 6; attempt++) {
    const atM = centreM + (placer.streamB() - 0.5) * streetM;
    const [x, z] = placer.ground.side(atM, side * stallsM);
    if (!placer.ground.isFree(x, z, 6, 8.6)) continue;
    const yaw = placer.ground.faceRoad(x, z);
    const row = { x, z, yaw, w: 13, d: 3 };
    placeStalls(placer, row, stallEveryM);
    if (theme.fields) decal.unshift(yield* lawn(placer, row, group.position));
    decal.push(pavedSquare(placer, marketGround(row, stallsM - fromRoadM), group.position));
    return;
  }
}

/** Places a well or a fountain where the street's houses have left room for it. */
function* placeSquare(placer: SectionPlacer, { decal, group }: Ground, village: number, piece: PropSpec): Steps {
  const {
    world,
    world: { def, theme },
    shelf,
  } = placer;
  const isFountain = piece === propModels.fountain;
  const fountains = isFountain ? themeCatalogProps(theme.id).square : [];
  const name = pickSeeded(
    [piece, ...fountains].filter((spec) => shelf.has(spec.name)),
    village,
    13,
    def.seed,
  )?.name;
  if (!name) return;
  for (let draw = 0; draw < squareDraws; draw++) placer.streamB();
  const { square: place } = villageHomes(world, village);
  if (place?.piece !== piece) return;
  const { x, z } = place;
  const yaw = placer.ground.faceRoad(x, z);
  placer.put(name, x, z, yaw + (piece === propModels.well ? Math.PI / 4 : 0), 1, -0.1);
  const square = { x, z, yaw, w: 5, d: 5 };
  if (theme.fields) decal.unshift(yield* lawn(placer, square, group.position));
  if (!isFountain) {
    decal.push(troddenEarth(placer, [placeBeside(square, -5, 0), placeBeside(square, 5, 0)], 3.6, group.position));
    return;
  }
  decal.push(pavedSquare(placer, { x, z, yaw, w: 12, d: 11.4 }, group.position));
  for (const turn of [-0.6, 0.6]) {
    const [benchX, benchZ] = placeBeside({ x, z, yaw: yaw + Math.PI + turn }, 0, 4.5);
    placer.put(themeDecorKits[theme.id].bench.name, benchX, benchZ, Math.atan2(x - benchX, z - benchZ));
  }
}

/** Places a signpost on the side of those who come towards it. */
function placeSignpost(placer: SectionPlacer, atM: number, side: number): void {
  const { route } = placer.world;
  if (!route.loop && (atM < 0 || atM > route.length)) return;
  const [x, z] = placer.ground.side(atM, side * signpostM.besideRoad);
  if (placer.isRoadsideFree(atM, x, z, 0.6))
    placer.put(propModels.signpost.name, x, z, placer.ground.roadYaw(atM) + (side > 0 ? Math.PI : 0));
}
