import type { Steps } from "../../../../core/steps";
import type { Place } from "../../../records";
import { hash3 } from "../../../space/random";
import type { PropSpec } from "../../catalog/propSpec";
import { themeCatalogProps } from "../../catalog/themeCatalogProps";
import { themeDecorKits } from "../../catalog/themeDecorKits";
import { pickSeeded } from "../../placement/draws";
import { putFence } from "../../placement/fence";
import { type HousePlot, housePlot, isOnPlot, placeBeside } from "../../placement/housePlot";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import type { EggSink } from "../eggSink";
import { lawn } from "../lawn";
import { troddenEarth } from "../troddenEarth";

const beforeFrontM = 2.5;
const fromRoadM = 7.1;
/** Of the path from a door, to each side of its middle. */
const pathHalfM = 0.8;

/** Fences or hedges before every other house of a village, and earth trodden bare at doors and barn gates. */
export function* placeGardens(placer: SectionPlacer, { decal, group }: Pick<EggSink, "decal" | "group">): Steps {
  const { world: { def, theme, scenery }, section: { villages }, shelf } = placer;
  const { garden } = themeDecorKits[theme.id];
  const gardens = [...garden ? [garden] : [], ...themeCatalogProps(theme.id).fences].filter(({ name }) => shelf.has(name));
  for (const village of villages) {
    const fence = pickSeeded(gardens, village, 7, def.seed);
    const houses = scenery.houses(village);
    const plots = houses.map((house) => housePlot(placer, house));
    if (theme.fields) {
      for (const plot of plots) {
        decal.unshift(yield* lawn(placer, plot, group.position));
        yield;
      }
    }
    for (const [i, plot] of plots.entries()) {
      const others = plots.filter((other) => other !== plot);
      const isFenced = placer.streamA() < 0.5 && fence !== undefined && fenceGarden(placer, plot, others, fence);
      const path = houses[i].kind === "barn" ? yardOf(plot) : pathFrom(plot, isFenced);
      if (path.every((place) => isFree(placer, place, others))) decal.push(troddenEarth(placer, path, houses[i].kind === "barn" ? 2.6 : pathHalfM, group.position));
      yield;
    }
  }
}

/** Three pieces along the house's front, and one back to its corner; the other end is left open for those who live there. */
function fenceGarden(placer: SectionPlacer, plot: HousePlot, others: readonly HousePlot[], { name, len }: PropSpec): boolean {
  const lengthM = len ?? placer.shelf.span(name)!.len;
  const frontM = plot.d / 2 + beforeFrontM;
  const pieces = [
    ...[-1, 0, 1].map((k) => ({ place: placeBeside(plot, k * lengthM, frontM), yaw: plot.yaw, lengthM })),
    { place: placeBeside(plot, gardenSide(plot) * 1.5 * lengthM, frontM - beforeFrontM / 2), yaw: plot.yaw + Math.PI / 2, lengthM: beforeFrontM },
  ];
  if (!pieces.every(({ place }) => isFree(placer, place, others))) return false;
  return pieces.filter(({ place: [x, z], yaw, lengthM: pieceM }) => putFence(placer, name, x, z, yaw, pieceM)).length > 0;
}

const gardenSide = ({ x, z }: HousePlot): number => hash3(Math.round(x), Math.round(z), 19) < 0.5 ? -1 : 1;

function pathFrom(plot: HousePlot, isFenced: boolean): Place[] {
  const door = placeBeside(plot, 0, plot.d / 2 - 0.5);
  if (!isFenced) return [door, placeBeside(plot, 0.4, plot.d / 2 + 3), placeBeside(plot, -0.3, plot.d / 2 + 7)];
  const openSide = -gardenSide(plot);
  return [door, placeBeside(plot, 0, plot.d / 2 + 1.2), placeBeside(plot, openSide * (plot.w / 2 + 1), plot.d / 2 + 1.3), placeBeside(plot, openSide * (plot.w / 2 + 3), plot.d / 2 + 4)];
}

const yardOf = (plot: HousePlot): Place[] => [placeBeside(plot, 0, plot.d / 2 - 1.2), placeBeside(plot, 0, plot.d / 2 + 6)];

function isFree({ world: { grid, field }, road, groundAt }: SectionPlacer, place: Place, others: readonly HousePlot[]): boolean {
  const [x, z] = place;
  return grid.dRoadAt(x, z) >= fromRoadM && !road.has(x, z, 1, 0.3) && groundAt(x, z) > (field.waterAt(x, z) ?? -Infinity) && !others.some((other) => isOnPlot(other, place, 0.8));
}
