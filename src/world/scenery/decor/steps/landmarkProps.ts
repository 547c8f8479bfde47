import type { Steps } from "../../../../core/steps";
import type { Point } from "../../../mesh/polygons";
import type { LandmarkKind, LandmarkSpot, Place } from "../../../records";
import { propModels as prop } from "../../catalog/propModels";
import type { PropSpec } from "../../catalog/propSpec";
import { isCuriosity } from "../../../routes/landmarks";
import { stackLogs } from "../../countryside/stackLogs";
import { waterlineOf } from "../../catalog/waterlines";
import { buildLandmarkEgg } from "../../eggs/landmarkEggs";
import { type HousePlot, placeBeside } from "../../placement/housePlot";
import type { Placed } from "../../placement/placed";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import type { DecorKit } from "../decorKit";
import { landmarkHasCustomModel } from "../decorModelNames";
import type { EggSink } from "../eggSink";
import { lawn } from "../lawn";
import { placeStalls } from "../placeStalls";
import { marketGround, pavedSquare } from "../paving";
import { addWires, pylonAnchors, wiresBetween } from "../powerLines";
import { standHouse } from "../standHouse";
import { placeViewpointWay } from "./viewpointWay";

interface LandmarkSite {
  placer: SectionPlacer;
  sink: EggSink;
  kit: DecorKit;
  /** Ends of the wires' pieces, in pairs. */
  wires: Point[];
}

type Builder = (spot: LandmarkSpot, site: LandmarkSite) => void;

const quarter = Math.PI / 2;
const longestWireM = 200;
/** Size of the lawn on which a landmark stands among fields: metres along its front, and to the back. */
const lotSizes: Partial<Record<LandmarkKind, Place>> = {
  castle: [24, 15],
  tower: [8, 8],
  church: [9, 16],
  cabin: [10, 8],
  fountain: [8, 6],
  market: [14, 5],
};

/** Sights of the route's recipe, put together from models. */
export function* placeLandmarks(placer: SectionPlacer, sink: EggSink, kit: DecorKit): Steps {
  const { world, section } = placer;
  const wires: Point[] = [];
  for (const i of section.landmarks) {
    const spot = world.scenery.landmarks()[i];
    if (!landmarkHasCustomModel(world, spot.kind)) {
      placeLandmarkProps(spot, { placer, sink, kit, wires });
      const size = lotSizes[spot.kind];
      if (world.theme.fields && size)
        sink.decal.unshift(yield* lawn(placer, { ...spot, w: size[0], d: size[1] }, sink.group.position));
    }
    yield;
  }
  addWires(sink, kit, wires);
  yield* placeViewpointWay(placer, sink);
}

export function placeLandmarkProps(spot: LandmarkSpot, site: LandmarkSite): void {
  if (isCuriosity(spot.kind)) buildLandmarkEgg(spot.kind, spot, site);
  else builders[spot.kind]?.(spot, site);
}

/** Puts a model to the right and to the front of a landmark's middle. */
function put(
  { placer }: LandmarkSite,
  spot: LandmarkSpot,
  { name }: PropSpec,
  [right, ahead]: Place,
  turn = 0,
  { scale = 1, up = 0 } = {},
): void {
  const [x, z] = placeBeside(spot, right, ahead);
  placer.put(name, x, z, spot.yaw + turn, scale, up);
}

function build(
  { placer, sink }: LandmarkSite,
  spot: LandmarkSpot,
  { name }: PropSpec,
  [right, ahead]: Place = [0, 0],
  scale = 1,
): void {
  standHouse(placer, sink, name, ...placeBeside(spot, right, ahead), spot.yaw, scale);
}

function pave({ placer, sink: { decal, group } }: LandmarkSite, plot: HousePlot): void {
  decal.push(pavedSquare(placer, plot, group.position));
}

const builders: Partial<Record<LandmarkKind, Builder>> = {
  lighthouse(spot, site) {
    build(site, spot, site.kit.has("pr_lighthouse") ? { name: "pr_lighthouse" } : prop.lighthouse);
  },
  tower(spot, site) {
    build(site, spot, prop.tower);
  },
  church(spot, site) {
    build(site, spot, prop.church);
    put(site, spot, prop.benchWood, [5, 8], Math.PI);
  },
  castle(spot, site) {
    build(site, spot, prop.castle, [0, 0], 1.15);
    build(site, spot, prop.tower, [-13, -4], 0.9);
    for (const k of [0, 1, 2]) put(site, spot, prop.wall, [-10 + 1.8 * k, 10], 0, { up: -0.3 });
  },
  cabin(spot, site) {
    build(site, spot, prop.cabin, [0, 0], 1.2);
    put(site, spot, prop.logPile, [5.5, 1], quarter, { scale: 1.8 });
    put(site, spot, prop.benchWood, [-4, 5], Math.PI);
    stackLogs(site.placer, ...placeBeside(spot, 6.2, -2.5), spot.yaw, 3);
  },
  fountain(spot, site) {
    put(site, spot, prop.fountain, [0, 0], 0, { scale: 1.3, up: -0.1 });
    for (const side of [-1, 1]) {
      put(site, spot, prop.benchWood, [5 * side, -1], -quarter * side);
      put(site, spot, prop.lantern, [4 * side, 4]);
    }
    const [x, z] = placeBeside(spot, 0, 0.5);
    pave(site, { x, z, yaw: spot.yaw, w: 12.4, d: 9.6 });
  },
  market(spot, site) {
    placeStalls(site.placer, spot, 4.3);
    put(site, spot, prop.lantern, [-7.5, 2]);
    put(site, spot, prop.benchWood, [7.5, 2], Math.PI);
    pave(site, marketGround(spot, 4.4));
  },
  pylons: placePowerLine,
  rockArch: placeRockArch,
  pier: placePier,
};

function placePowerLine({ masts }: LandmarkSpot, { placer, kit, wires }: LandmarkSite): void {
  const { name } = prop.pylon;
  const geometry = kit.geometry(name);
  const size = kit.size(name);
  if (!geometry || !size) return;
  const anchors = pylonAnchors(geometry, size);
  let last: Placed | undefined;
  for (const { x, z, yaw } of masts) {
    if (!placer.put(name, x, z, yaw, 1, -0.3, placer.lowGround(x, z, size.z / 2))) return;
    const pylon = placer.placed.at(-1)!;
    if (last && Math.hypot(x - last.x, z - last.z) < longestWireM) wires.push(...wiresBetween(last, pylon, anchors));
    last = pylon;
  }
}

const spansRoadM = 8;
const fromRoadM = 18.6;

/** Two pillars and the rock that lies on them, over the road or beside it. */
function placeRockArch(spot: LandmarkSpot, { placer, kit }: LandmarkSite): void {
  const tall = kit.size(prop.rockTall.name);
  const lintel = kit.size(prop.rockLintel.name);
  if (!tall || !lintel) return;
  const spansRoad = Math.abs(spot.lat) < spansRoadM;
  const feet = [-1, 1].map((side) =>
    spansRoad ? placer.ground.side(spot.at, side * 10.1) : placeBeside(spot, 8 * side, 0),
  );
  const bases = feet.map(([x, z]) => placer.lowGround(x, z, 3));
  feet.forEach(([x, z], i) => placer.put(prop.rockTall.name, x, z, spot.yaw + i * Math.PI, 0.95, -1, bases[i]));
  const [[x, z], [toX, toZ]] = feet;
  const spanM = Math.hypot(toX - x, toZ - z);
  placer.put(
    prop.rockLintel.name,
    (x + toX) / 2,
    (z + toZ) / 2,
    Math.atan2(z - toZ, toX - x),
    [(spanM + 0.6 * tall.x) / lintel.x, 4.5 / lintel.y, 6 / lintel.z],
    0,
    Math.min(...bases) + 0.95 * tall.y - 2.5,
  );
  const [besideX, besideZ] = placeBeside(spot, spansRoad ? 26 : 22, -14);
  if (placer.world.grid.dRoadAt(besideX, besideZ) > fromRoadM)
    placer.put(
      prop.rockFormation.name,
      besideX,
      besideZ,
      2 * Math.PI * placer.streamB(),
      1,
      -1.5,
      placer.lowGround(besideX, besideZ, 6),
    );
}

const shoreM = 200;
const pierRoomM = 4;
const deepM = 0.2;

/** Places a pier from the shore out onto the water, with a boat on each side. */
function placePier(spot: LandmarkSpot, { placer, kit }: LandmarkSite): void {
  const {
    world: { route, field },
  } = placer;
  const size = kit.size(prop.pier.name);
  if (!size) return;
  const side = spot.lat < 0 ? -1 : 1;
  const { dirX, dirZ } = route.pointAt(spot.at);
  const [outX, outZ] = [-dirZ * side, dirX * side];
  let lateralM = 4;
  const levelAt = ([x, z]: Place) => field.waterAt(x, z);
  const isWater = (place: Place) => placer.groundAt(...place) < (levelAt(place) ?? -Infinity) - deepM;
  while (lateralM < shoreM && !isWater(placer.ground.side(spot.at, side * lateralM))) lateralM += 3;
  if (lateralM >= shoreM) return;
  const level = levelAt(placer.ground.side(spot.at, side * lateralM))!;
  const [x, z] = placer.ground.side(spot.at, side * (lateralM - 2 + size.z / 2 - 3));
  const yaw = Math.atan2(outX, outZ);
  placer.put(prop.pier.name, x, z, yaw, 1, 1.1 - size.y, level);
  for (let m = -size.z / 2; m <= size.z / 2; m += pierRoomM) placer.ground.mark(x + outX * m, z + outZ * m, pierRoomM);
  for (const end of [-1, 1]) {
    const outM = size.z / 2 - 4;
    const boat: Place = [x + outX * outM + 6 * end * outZ, z + outZ * outM - 6 * end * outX];
    const boatLevel = levelAt(boat);
    if (boatLevel !== undefined)
      placer.put(
        prop.boat.name,
        ...boat,
        yaw + (end > 0 ? 0.2 : -0.3),
        1,
        -waterlineOf(prop.boat.name) * prop.boat.h!,
        boatLevel,
      );
  }
}
