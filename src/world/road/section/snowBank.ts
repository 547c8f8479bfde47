import { smoothStep } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import type { Steps } from "../../../core/steps";
import type { Circle, RoutePath, RoutePoint, Side, Span, WorldLayout } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { apartAlong } from "../../routes/loopDistance";
import { markPostFeet } from "../../routes/markPosts";
import { footpathReachM, villageStreetM } from "../../routes/villageReach";
import { roofedSpans } from "../../scenery/landmarks/siting/roadStructures";
import { villageHomes } from "../../scenery/villages/homes";
import { streetBenches } from "../../scenery/villages/streetBenches";
import { fbmNoise, valueNoise } from "../../space/valueNoise";
import { dryM, type GroundMix, groundMix } from "../../terrain/tiles/groundMix";
import { setGroundMix } from "../../terrain/tiles/tileGeometry";
import type { RoadKit } from "../roadKit";
import { calmNormals } from "./calmNormals";
import { extrudeAlongRoute, stationsOf } from "./extrude";
import { heightOn, onSide, type Profile, roadsideHeight } from "./profiles";
import { packSnow } from "./packedSnow";
import type { RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";
import { archFootM, startArches } from "./startArch";

/**
 * Thin layer of snow that lies even where the plough has left nothing: slush over the asphalt's edge, and a skin that
 * runs out into the field. Metres from the middle of the road, and height of the snow above what is below it. No corner
 * is sharp: `extrudeAlongRoute` would double its point, and vertices could no longer be counted by this profile.
 */
const skin: Profile = [
  [4.42, -0.07],
  [4.6, 0.02],
  [4.82, 0.05],
  [4.92, 0.06],
  [5.05, 0.06],
  [5.45, 0.05],
  [6.3, 0.02],
  [7.8, -0.1],
];
/**
 * Heap on top of the skin, which a plough has pushed aside: the face that the blade has cut, and a back that falls away
 * slowly.
 */
const heap: Profile = [
  [4.82, 0],
  [4.92, 0.2],
  [5.05, 0.4],
  [5.45, 0.36],
  [6.3, 0.13],
  [7.8, 0],
];
const stepM = 1.3;
/** Metres by which the bank lies below the ground where there is no snow. */
const buriedM = 0.3;
/** Metres over which the bank runs out before bridges, tunnels, galleries and forks. */
const endM = 7;
/**
 * Distances from the foot of an arch at which the heap begins and is whole again: around the foot, somebody has
 * shovelled.
 */
const [clearedM, untouchedM] = [1.1, 4.5];
/**
 * Distances from the middle of a drive: up to the first there is no snow, from the second the skin is whole, from the
 * third the heap. If the heap ended at once, it would look like a loaf.
 */
const [driveM, besideDriveM, heapedM] = [1.7, 3.4, 7];
/**
 * Along a village's footpath, the heap's back is cut off: distance of its ridge from the road's middle, and the share
 * of its width that is left behind the ridge.
 */
const ridgeM = 5.45;
const cutWidth = 0.35;
/**
 * Weights of snow on the land at which the bank begins and is whole. On land with less snow, only shards of it would
 * show.
 */
const [leastSnow, fullSnow] = [0.6, 0.95];

/**
 * A bank of snow along the asphalt, dirty at its foot, where snow lies on the land beside the verge from `a` to `b`.
 */
export function* addSnowBank(
  { route, start, from, to, world }: RoadSection,
  kit: RoadKit,
  meshes: SectionMeshes,
  [a, b]: Span,
  side: Side,
  land: GroundMix,
): Steps {
  const { seed } = world.def;
  const last = land.aTint.length - 1;
  const snow = Float32Array.from({ length: last + 1 }, (_, k) => smoothStep(leastSnow, fullSnow, land.aMix[4 * k + 3]));
  if (snow.every((share) => share === 0)) return;
  const [opensAt, closesAt] = [a > from + 1e-3 ? a : -Infinity, b < to - 1e-3 ? b : Infinity];
  const stationAt = (d: number) => Math.round(clamp((d - a) / (b - a), 0, 1) * last);
  const shape = onSide(skin, side);
  const stations = stationsOf(a, b, stepM);
  const heaped = new Float32Array(stations.length * shape.length);
  const feet = archFeet(world.route, route.pointAt((a + b) / 2), (b - a) / 2 + untouchedM + 8);
  const roofs = route === world.route ? roofedSpans(world) : [];
  const { drivesM, isWalked } = villageWays(world, route, (a + b) / 2, (b - a) / 2, side);
  let moved = 0;
  const strip = extrudeAlongRoute(
    route,
    a,
    b,
    shape,
    {
      step: stepM,
      vScale: 6,
      move(vertex) {
        const { x, z, lat, distanceM, dirX, dirZ } = vertex;
        const beside = Math.abs(lat);
        const there =
          snow[stationAt(distanceM)] * smoothStep(0, endM, Math.min(distanceM - opensAt, closesAt - distanceM));
        const shovelled = feet.reduce(
          (least, foot) => Math.min(least, smoothStep(clearedM, untouchedM, Math.hypot(x - foot.x, z - foot.z))),
          1,
        );
        const open = roofs.reduce(
          (least, [first, end]) => Math.min(least, smoothStep(-2, endM, Math.max(first - distanceM, distanceM - end))),
          1,
        );
        const fromDriveM = drivesM.reduce((least, atM) => Math.min(least, apartAlong(route, atM, distanceM)), Infinity);
        const size =
          there * open * shovelled * smoothStep(driveM, heapedM, fromDriveM) * heapSize(x, z, seed + 300 * side);
        heaped[moved++] = size;
        const cut = isWalked(distanceM) * smoothStep(ridgeM, 6.3, beside);
        // The bank's foot hardly wanders: it hides the asphalt's edge and stays off the painted line beside it.
        const loose = smoothStep(4.7, 5.05, beside);
        const aside =
          side *
          (loose * (0.1 + 0.22 * valueNoise(x / 3, z / 3, seed + 89)) - cut * (1 - cutWidth) * (beside - ridgeM));
        vertex.x -= dirZ * aside;
        vertex.z += dirX * aside;
        // Some of the heap has slid down here and there. All forms but the clods are longer than a few steps of the
        // mesh: with a crease in each step, they would look like lumps.
        const whole = 0.75 + 0.3 * smoothStep(-0.4, 0.4, valueNoise(x / 6, z / 6, seed + 85));
        const heapM = heightOn(heap, beside) * size * whole * (1 - cut);
        // A hollow reaches no deeper than half of the snow: the gravel below it would come through in dark spikes.
        const clods = Math.max(
          -0.5 * Math.max(0, heightOn(skin, beside) + heapM),
          (0.02 + 0.09 * loose * size * smoothStep(7.6, 6, beside)) * valueNoise(x / 1.7, z / 1.7, seed + 91),
        );
        vertex.y +=
          roadsideHeight(lat + aside) +
          heapM +
          clods -
          buriedM * Math.max(1 - there * open * smoothStep(driveM, besideDriveM, fromDriveM), 0.5 * cut);
      },
    },
    start,
  );
  meshes.add(strip, kit.terrainMat, false);
  yield;

  const { position, normal } = strip.attributes;
  const mix = groundMix(position.count);
  for (let vertex = 0; vertex < position.count; vertex++) {
    const beside = Math.abs(shape[vertex % shape.length][0]);
    const dirt = fbmNoise((position.getX(vertex) + start.x) / 3, (position.getZ(vertex) + start.z) / 3, seed + 87, 2);
    // Wheels throw pale grit on the bank's foot, and there the snow melts first. Grit higher up would make all of the
    // face look like soot in the shade.
    const face =
      smoothStep(4.6, 4.84, beside) * (1 - smoothStep(4.94, 5.1, beside)) * Math.min(1, 1.5 * heaped[vertex]);
    mix.aMix[4 * vertex + 1] = 1;
    mix.aMix[4 * vertex + 3] = clamp(0.8 + 0.2 * smoothStep(4.6, 4.8, beside) + 0.1 * dirt, 0, 1);
    // The face sees less of the sky, but the snow around lights it as well.
    mix.aShade[vertex] = 0.2 * face;
    packSnow(normal, vertex);
    mix.aTint[vertex] = land.aTint[stationAt(stations[Math.floor(vertex / shape.length)])];
    mix.aWl[vertex] = dryM;
    mix.aRoad[vertex] = beside;
    if (vertex % 512 === 511) yield;
  }
  calmNormals(strip, route, stations, shape, (besideM) => smoothStep(5.6, 7.2, besideM));
  setGroundMix(strip, mix);
}

/**
 * Size of the heap at a place, from 0, where the plough has left nothing, to 1.4. It depends on the place in the world,
 * so that neighbouring sections agree; each side has a seed of its own.
 */
function heapSize(x: number, z: number, seed: number): number {
  return (
    1.4 *
    smoothStep(-0.65, 0.55, 0.35 * valueNoise(x / 60, z / 60, seed + 83) + 0.85 * valueNoise(x / 12, z / 12, seed + 84))
  );
}

/**
 * Finds where villagers have cleared the snow on one side, around a place of the road. `drivesM`: places of drives and
 * benches. `isWalked`: 1 along a footpath, running out to 0 at its ends.
 */
function villageWays(
  world: WorldLayout,
  route: RoutePath,
  middleM: number,
  reachM: number,
  side: Side,
): { drivesM: readonly number[]; isWalked: (distanceM: number) => number } {
  const near =
    route !== world.route
      ? []
      : [...world.def.villages.entries()].flatMap(([village, spec]) => {
          const [centreM, pathM] = [spec.at * route.length, footpathReachM(spec)];
          return apartAlong(route, centreM, middleM) < Math.max(pathM, villageStreetM(spec)) + reachM &&
            villageHomes(world, village).houses.length > 0
            ? [{ village, centreM, pathM }]
            : [];
        });
  return {
    drivesM: near.flatMap(({ village }) =>
      [...villageHomes(world, village).lanes, ...streetBenches(world, village)]
        .filter((way) => way.side === side)
        .map(({ atM }) => atM),
    ),
    isWalked: (distanceM) =>
      near.reduce(
        (most, { centreM, pathM }) =>
          Math.max(most, 1 - smoothStep(pathM - 4, pathM, apartAlong(route, centreM, distanceM))),
        0,
      ),
  };
}

/** Finds the feet of arches within `reachM` of a place. */
function archFeet(route: RoutePath, { x, z }: Pick<RoutePoint, "x" | "z">, reachM: number): Pick<Circle, "x" | "z">[] {
  const starts = startArches({ route, from: 0, to: route.length, isLast: true }).flatMap((d) =>
    [-archFootM, archFootM].map((lat) => besideRoute(route, d, lat)),
  );
  return [...markPostFeet(route), ...starts].filter((foot) => Math.hypot(foot.x - x, foot.z - z) < reachM);
}
