import type { Steps } from "../../core/steps";
import { isLowTier } from "../quality/preset";
import type { Circle, WorldLayout } from "../records";
import { frameDeadline } from "../scenery/stone/frameDeadline";
import { footprintRadius, standingBlocks } from "./houses/backgroundBlocks";
import { riverKeepouts } from "./river/riverKeepouts";
import { cableKeepouts } from "./sites/cableLine";
import { cityReserves } from "./sites/cityReserves";
import { cottageKeepouts } from "./sites/cottages";
import { isCologne } from "./sites/cologne";
import { triangleSite } from "./sites/fairTower";
import { plazaPaving } from "./sites/plaza";
import { mainStationSite } from "./sites/stationSquare";
import { planSkyline, skylineSpecs } from "./skyline/skylineBlocks";
import { parkKeepouts } from "./street/parkPieces";

/** So much of a section is looked at without a pause. */
const parkStepM = 100;

/** Where no tree grows, because a city stands there. */
export function* cityKeepouts(world: WorldLayout): Steps<Circle[]> {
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
  taken.push(...yield* riverKeepouts(world, late));
  for (const section of world.sections) {
    for (let a = section.a; a < section.b; a += parkStepM) {
      taken.push(...parkKeepouts(world, { a, b: Math.min(section.b, a + parkStepM) }));
      if (late()) yield;
    }
    taken.push(...(yield* standingBlocks(world, section, late)).map((block) => ({ x: block.x, z: block.z, r: footprintRadius(block) })));
    const square = mainStationSite(world, section.i);
    if (square) taken.push(square);
  }
  if (isCologne(world)) for (const spec of skylineSpecs) taken.push(...yield* planSkyline(world, spec, late, isLowTier()));
  return taken;
}

/** What nobody has asked for yet, and all others need: it takes a while. */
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
