import type { Steps } from "../../../../core/steps";
import { isDryAndLevel } from "../../../landscape/groundUse";
import type { Place } from "../../../records";
import { hash3 } from "../../../space/random";
import type { PropSpec } from "../../catalog/propSpec";
import { themeCatalogProps } from "../../catalog/themeCatalogProps";
import { themeDecorKits } from "../../catalog/themeDecorKits";
import { villageHomes } from "../../villages/homes";
import { alongPath, laneHalfM } from "../../villages/lanes";
import { pickSeeded } from "../../placement/draws";
import { isInRoadside } from "../../placement/footprint";
import { putFence } from "../../placement/fence";
import { type HousePlot, housePlot, isOnPlot, placeBeside } from "../../placement/housePlot";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import type { EggSink } from "../eggSink";
import { type FrontDoor, frontDoor } from "../frontDoor";
import { lawn } from "../lawn";
import { gravelWay, troddenEarth } from "../troddenEarth";

const beforeFrontM = 2.5;
const fromRoadM = 7.1;
/** Of the way to a door, to each side of its middle, with its ragged edges. */
const pathHalfM = 0.8;
/** The last steps of a way fade: they lie behind the door. */
const behindDoorM = 1.5;

/** Fences or hedges before every other house of a village, ways that lead to its doors, and earth trodden bare at barn gates. */
export function* placeGardens(placer: SectionPlacer, { decal, group }: Pick<EggSink, "decal" | "group">): Steps {
  const { world: { theme }, section: { villages } } = placer;
  for (const village of villages) {
    const fence = gardenFence(placer, village);
    const { houses, lanes } = villageHomes(placer.world, village);
    const plots = houses.map((house) => housePlot(placer, house));
    if (theme.fields) {
      for (const plot of plots) {
        decal.unshift(yield* lawn(placer, plot, group.position));
        yield;
      }
    }
    for (const [i, plot] of plots.entries()) {
      const others = plots.filter((other) => other !== plot);
      const hasGarden = houses[i].origin === "landscape" ? placer.streamA() < 0.5 : hash3(Math.round(plot.x), Math.round(plot.z), 20) < 0.6;
      const lane = lanes.find(({ house }) => house === houses[i]);
      const isFenced = hasGarden && fence !== undefined && fenceGarden(placer, plot, others, fence, lane ? alongPath(lane.path, 1) : []);
      const isBarn = houses[i].kind === "barn";
      const door = frontDoor(placer, houses[i], plot);
      const path = isBarn ? yardOf(plot) : pathFrom(plot, door, isFenced);
      if ((isBarn || !lane) && path.every((place) => isOpen(placer, place, others))) decal.push(isBarn ? troddenEarth(placer, path, 2.6, group.position) : gravelWay(placer, path, pathHalfM, group.position));
      yield;
      if (!lane) continue;
      const way = [...lane.path, ...wayToDoor(plot, door, lane.path.at(-1)!)];
      decal.push(isBarn ? troddenEarth(placer, way, laneHalfM, group.position) : gravelWay(placer, way, pathHalfM, group.position));
      yield;
    }
  }
}

/** The fence or hedge that a village's gardens have in common. */
export function gardenFence({ world: { def, theme }, shelf }: SectionPlacer, village: number): PropSpec | undefined {
  const { garden } = themeDecorKits[theme.id];
  return pickSeeded([...garden ? [garden] : [], ...themeCatalogProps(theme.id).fences].filter(({ name }) => shelf.has(name)), village, 7, def.seed);
}

/** Three pieces along the house's front, and one back to its corner; the other end is left open for those who live there. */
function fenceGarden(placer: SectionPlacer, plot: HousePlot, others: readonly HousePlot[], { name, len }: PropSpec, lane: readonly Place[]): boolean {
  const { x: alongX, z: alongZ } = placer.shelf.size(name)!;
  const deepM = Math.min(alongX, alongZ);
  const lengthM = len ?? placer.shelf.span(name)!.len;
  const frontM = plot.d / 2 + beforeFrontM;
  const pieces = [
    ...[-1, 0, 1].map((k) => ({ place: placeBeside(plot, k * lengthM, frontM), yaw: plot.yaw, lengthM })),
    { place: placeBeside(plot, gardenSide(plot) * 1.5 * lengthM, frontM - beforeFrontM / 2), yaw: plot.yaw + Math.PI / 2, lengthM: beforeFrontM },
  ];
  if (!pieces.every(({ place }) => isOpen(placer, place, others))) return false;
  const isGate = ([x, z]: Place, pieceM: number) => lane.some(([laneX, laneZ]) => Math.hypot(laneX - x, laneZ - z) < laneHalfM + pieceM / 2);
  return pieces.filter(({ place: [x, z], yaw, lengthM: pieceM }) => !isGate([x, z], pieceM) && !isInRoadside(placer, { x, z, yaw, w: pieceM, d: deepM }) && putFence(placer, name, x, z, yaw, pieceM)).length > 0;
}

const gardenSide = ({ x, z }: HousePlot): number => hash3(Math.round(x), Math.round(z), 19) < 0.5 ? -1 : 1;

function pathFrom(plot: HousePlot, { alongM, aheadM }: FrontDoor, isFenced: boolean): Place[] {
  const door = placeBeside(plot, alongM, aheadM - behindDoorM);
  if (!isFenced) return [door, placeBeside(plot, alongM, plot.d / 2 + 1.2), placeBeside(plot, alongM + 0.4, plot.d / 2 + 3), placeBeside(plot, alongM - 0.3, plot.d / 2 + 7)];
  const openSide = -gardenSide(plot);
  return [door, placeBeside(plot, alongM, plot.d / 2 + 1.2), placeBeside(plot, openSide * (plot.w / 2 + 1), plot.d / 2 + 1.3), placeBeside(plot, openSide * (plot.w / 2 + 3), plot.d / 2 + 4)];
}

/** From where a lane ends, around the house's corner if need be. */
function wayToDoor(plot: HousePlot, { alongM, aheadM }: FrontDoor, [x, z]: Place): Place[] {
  const [awayX, awayZ] = [x - plot.x, z - plot.z];
  const besideM = awayX * Math.cos(plot.yaw) - awayZ * Math.sin(plot.yaw);
  const isBefore = awayX * Math.sin(plot.yaw) + awayZ * Math.cos(plot.yaw) > plot.d / 2 + 0.5;
  const corner = isBefore ? [] : [placeBeside(plot, Math.sign(besideM) * (plot.w / 2 + 1.5), plot.d / 2 + 1.5)];
  return [...corner, placeBeside(plot, alongM, plot.d / 2 + 1.2), placeBeside(plot, alongM, aheadM - behindDoorM)];
}

const yardOf = (plot: HousePlot): Place[] => [placeBeside(plot, 0, plot.d / 2 - 1.2), placeBeside(plot, 0, plot.d / 2 + 6)];

function isOpen({ world, ground: { road }, groundAt }: SectionPlacer, place: Place, others: readonly HousePlot[]): boolean {
  const [x, z] = place;
  return world.grid.dRoadAt(x, z) >= fromRoadM && !road.has(x, z, 1, 0.3) && isDryAndLevel(world, x, z, { aboveWaterM: 0 }, groundAt) && !others.some((other) => isOnPlot(other, place, 0.8));
}
