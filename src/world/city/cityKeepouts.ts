import type { Steps } from "../../core/steps";
import type { Circle, Footprint, WorldLayout } from "../records";
import type { HousePlot } from "../scenery/placement/housePlot";
import { frameDeadline } from "../scenery/stone/frameDeadline";
import { townTrees } from "./green/townTrees";
import { footprintRadius, standingBlocks } from "./houses/backgroundBlocks";
import { riverKeepouts } from "./river/riverKeepouts";
import { cableKeepouts } from "./sites/cableLine";
import { cityReserves } from "./sites/cityReserves";
import { cottageGardens, cottageKeepouts } from "./sites/cottages";
import { isCologne } from "./sites/cologne";
import { triangleSite } from "./sites/fairTower";
import { plazaPaving } from "./sites/plaza";
import { mainStationSite } from "./sites/stationSquare";
import { floorPlan, planSkyline, skylineSpecs } from "./skyline/skylineBlocks";
import { parkKeepouts } from "./street/parkPieces";

/** Metres of road that are searched for parks before the work may pause. */
const parkStepM = 100;

/** Finds where no tree grows by itself because a city stands there, and the trees that the city has planted. */
export function* cityKeepouts(world: WorldLayout): Steps<Footprint[]> {
  if (!world.def.city) return [];
  const late = frameDeadline();
  yield* findFirst(world, late);
  const tower = triangleSite(world);
  const taken: Circle[] = [];
  if (late()) yield;
  for (const circlesOf of [cityReserves, plazaPaving, cableKeepouts, cottageKeepouts]) {
    taken.push(...circlesOf(world));
    if (late()) yield;
  }
  if (tower) taken.push({ x: tower.cx, z: tower.cz, r: tower.r });
  taken.push(...(yield* riverKeepouts(world, late)));
  const houses: HousePlot[] = [];
  for (const section of world.sections) {
    for (let a = section.a; a < section.b; a += parkStepM) {
      taken.push(...parkKeepouts(world, { a, b: Math.min(section.b, a + parkStepM) }));
      if (late()) yield;
    }
    houses.push(
      ...(yield* standingBlocks(world, section, late)).map(({ x, z, w, d, ax, az }) => ({
        x,
        z,
        w,
        d,
        yaw: -Math.atan2(az, ax),
      })),
    );
    const square = mainStationSite(world, section.i);
    if (square) taken.push(square);
  }
  // Houses that low graphics leave out count as well: all riders see the same trees.
  if (isCologne(world))
    for (const spec of skylineSpecs) houses.push(...(yield* planSkyline(world, spec, late, false)).map(floorPlan));
  const sites = world.scenery.citySites().filter(({ r }) => r > 0);
  const trees = yield* townTrees(world, [...taken, ...sites, ...cottageGardens(world)], houses, late);
  return [...taken, ...houses.map((house) => ({ x: house.x, z: house.z, r: footprintRadius(house) })), ...trees];
}

/** Prepares bridges, blocks and houses, which everything else needs: this takes a while, so it is done in steps. */
function* findFirst({ def, route, bridges, scenery }: WorldLayout, late: () => boolean): Steps {
  for (let d = 0; d < route.length; d += 60) {
    bridges.scan(d, d + 60);
    if (late()) yield;
  }
  yield* scenery.cityBlockSteps();
  for (let village = 0; village < def.villages.length; village++) {
    scenery.houses(village);
    if (late()) yield;
  }
}
