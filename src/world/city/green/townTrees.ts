import type { Steps } from "../../../core/steps";
import type { Circle, Footprint, Place, ScatterKind, WorldLayout } from "../../records";
import { besideRoute } from "../../routes/besideRoute";
import { villageSpread } from "../../routes/villageReach";
import { type HousePlot, placeBeside } from "../../scenery/placement/housePlot";
import { hash3 } from "../../space/random";
import { streetBlocks } from "../sites/streetBlocks";
import { FreeGround } from "./freeGround";

/**
 * Trees and bushes along a side of a house that looks out into the open. The bushes hide where its wall meets the
 * ground.
 */
const rowTrees = { everyM: 9, outM: 6.5, share: 0.95, beyondM: 6 } as const;
const rowBushes = { everyM: 3.8, outM: 1.7, share: 0.75, beyondM: 0 } as const;
/**
 * Distance from the road, in metres, up to which bushes are planted, and trees between houses. Beyond it nobody sees
 * them.
 */
const seenM = 150;
/**
 * A side of a house looks out into the open if no other house stands this far before it. Elsewhere there is a yard,
 * with a tree here and there.
 */
const openM = 24;
const yardTrees = { outM: 4.6, share: 0.35 } as const;
const treeRoomM = 2.4;
const bushRoomM = 0.6;

/**
 * Groups of trees on open land: width of the squares that hold one at most, share of squares that have one, and
 * distances from the road. Nearer to it, parks have their own trees.
 */
const squareM = 52;
const groupShare = 0.62;
const groupFromRoadM = [46, 340] as const;
/**
 * Least distance of such a group from the river, and least sum of its distances from river and road: between the two,
 * trees would hide the water.
 */
const groupFromRiverM = 40;
const besideWaterM = 180;

/** Limes beside the road, before the single houses at a town's edge. */
const limes = { everyM: 11, outM: 15.6, beyondM: 30, besideM: 10 } as const;

/**
 * Trees and bushes around the houses behind a town's streets and across its river, and groups of trees on open land. On
 * bare grass, the houses would look like a model.
 */
export function* townTrees(
  world: WorldLayout,
  taken: readonly Circle[],
  houses: readonly HousePlot[],
  late: () => boolean,
): Steps<Footprint[]> {
  const ground = new FreeGround(world, taken, houses);
  const planted: Footprint[] = [];
  const plant = (kind: ScatterKind, [x, z]: Place, scale: number) => {
    const r = kind === "bush" ? bushRoomM : treeRoomM;
    if (!ground.has([x, z], r)) return;
    planted.push({ x, z, r, plant: { kind, scale } });
    ground.take({ x, z, r });
  };
  for (const house of houses) {
    plantAround(world, ground, house, plant);
    if (late()) yield;
  }
  yield* plantLimes(world, plant, late);
  yield* plantGroups(world, plant, late);
  return planted;
}

type Plant = (kind: ScatterKind, place: Place, scale: number) => void;

const drawAt = (x: number, z: number) => (n: number) => hash3(Math.round(4 * x), Math.round(4 * z), 7100 + n);

/** How far away the route is, about. */
function toRoadM({ route, field }: WorldLayout, x: number, z: number): number {
  const nearest = field.nearestIdx(x, z);
  return nearest < 0 ? Infinity : Math.hypot(route.xs[nearest] - x, route.zs[nearest] - z);
}

function plantAround(world: WorldLayout, ground: FreeGround, house: HousePlot, plant: Plant): void {
  const { x, z, w, d, yaw } = house;
  const draw = drawAt(x, z);
  const isSeen = toRoadM(world, x, z) < seenM;
  for (let side = 0; side < 4; side++) {
    const [wide, deep] = side % 2 === 0 ? [w, d] : [d, w];
    /** A place beside this side of the house: so far along it from its middle, and so far out from its wall. */
    const at = (along: number, outM: number) =>
      placeBeside({ ...house, yaw: yaw - (side * Math.PI) / 2 }, along, -deep / 2 - outM);
    if (ground.isBuilt(at(0, openM))) {
      if (isSeen && draw(side) < yardTrees.share)
        plant("broadleaf", at(0.6 * wide * (draw(10 + side) - 0.5), yardTrees.outM), 0.75 + 0.4 * draw(20 + side));
      continue;
    }
    const row = (
      { everyM, outM, share, beyondM }: typeof rowTrees | typeof rowBushes,
      visit: (place: Place, size: number) => void,
    ) => {
      const longM = wide + 2 * beyondM;
      const count = Math.round(longM / everyM);
      for (let i = 0; i < count; i++) {
        const own = drawAt(...at(((i + 0.5) / count) * longM - longM / 2, outM));
        if (own(0) < share) visit(at(((i + 0.4 + 0.2 * own(1)) / count) * longM - longM / 2, outM + own(2)), own(3));
      }
    };
    row(rowTrees, (place, size) => plant("broadleaf", place, 0.95 + 0.35 * size));
    if (isSeen) row(rowBushes, (place, size) => plant("bush", place, 0.9 + 0.7 * size));
  }
}

function* plantLimes(world: WorldLayout, plant: Plant, late: () => boolean): Steps {
  const { def, route } = world;
  for (const village of def.villages) {
    const middle = village.at * route.length;
    const reachM = villageSpread(village) / 2 + limes.beyondM;
    const street = streetBlocks(world, middle - reachM - limes.besideM, middle + reachM + limes.besideM);
    for (let d = middle - reachM; d < middle + reachM; d += limes.everyM) {
      const at = route.wrap(d);
      for (const side of [1, -1] as const) {
        // Only houses that stand there keep limes away. A row that is merely planned doesn't: it ends before a village.
        if (street.some((house) => house.side === side && Math.abs(house.at - d) < house.w / 2 + limes.besideM))
          continue;
        const { x, z } = besideRoute(route, at, side * limes.outM);
        plant("broadleaf", [x, z], 0.85 + 0.3 * drawAt(x, z)(0));
      }
      if (late()) yield;
    }
  }
}

function* plantGroups(world: WorldLayout, plant: Plant, late: () => boolean): Steps {
  const { bounds, field } = world;
  for (let iz = Math.ceil(bounds.minZ / squareM); iz * squareM < bounds.maxZ; iz++) {
    for (let ix = Math.ceil(bounds.minX / squareM); ix * squareM < bounds.maxX; ix++) {
      if (late()) yield;
      const draw = drawAt(ix * squareM, iz * squareM);
      const [x, z] = [(ix + 0.6 * (draw(0) - 0.5)) * squareM, (iz + 0.6 * (draw(1) - 0.5)) * squareM];
      const roadM = toRoadM(world, x, z);
      if (draw(2) > groupShare || roadM < groupFromRoadM[0] || roadM > groupFromRoadM[1]) continue;
      const riverM = field.riverClear(x, z);
      if (riverM < groupFromRiverM || riverM + roadM < besideWaterM) continue;
      const kind = draw(3) < 0.12 ? "poplar" : "broadleaf";
      const count = 3 + Math.floor(5 * draw(4));
      for (let i = 0; i < count; i++) {
        // Each a golden angle on from the last, they stand evenly and in no rows. The tallest are in the middle.
        const [turn, out] = [2.4 * i + 6.3 * draw(5), 5.2 * Math.sqrt(i + 0.3) + draw(6 + i)];
        plant(kind, [x + Math.cos(turn) * out, z + Math.sin(turn) * out], 1.25 - 0.07 * i + 0.15 * draw(20 + i));
      }
    }
  }
}
