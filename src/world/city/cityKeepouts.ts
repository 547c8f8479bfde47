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

/** Where no tree grows, because a city stands there. */
export function* cityKeepouts(world: WorldLayout): Steps<Circle[]> {
  if (!world.def.city) return [];
  const late = frameDeadline();
  const tower = triangleSite(world);
  const taken: Circle[] = [];
  for (const circlesOf of [cityReserves, plazaPaving, cableKeepouts, cottageKeepouts]) {
    taken.push(...circlesOf(world));
    if (late()) yield;
  }
  if (tower) taken.push({ x: tower.cx, z: tower.cz, r: tower.r });
  taken.push(...yield* riverKeepouts(world, late));
  for (const section of world.sections) {
    taken.push(...parkKeepouts(world, section));
    if (late()) yield;
    taken.push(...(yield* standingBlocks(world, section, late)).map((block) => ({ x: block.x, z: block.z, r: footprintRadius(block) })));
    const square = mainStationSite(world, section.i);
    if (square) taken.push(square);
  }
  if (isCologne(world)) for (const spec of skylineSpecs) taken.push(...yield* planSkyline(world, spec, late, isLowTier()));
  return taken;
}
