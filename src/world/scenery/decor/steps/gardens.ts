import type { Steps } from "../../../../core/steps";
import { isDryAndLevel } from "../../../landscape/groundUse";
import type { Place } from "../../../records";
import type { PropSpec } from "../../catalog/propSpec";
import { themeCatalogProps } from "../../catalog/themeCatalogProps";
import { themeDecorKits } from "../../catalog/themeDecorKits";
import { villageHomes } from "../../villages/homes";
import { alongPath, laneHalfM } from "../../villages/lanes";
import { pickSeeded } from "../../placement/draws";
import { type HousePlot, housePlot, isOnPlot, placeBeside } from "../../placement/housePlot";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import type { EggSink } from "../eggSink";
import { type FrontDoor, frontDoor } from "../frontDoor";
import { fenceGarden, fenceYard } from "../gardenFences";
import { lawn } from "../lawn";
import { gravelWay, houseFoot, troddenEarth } from "../troddenEarth";

const fromRoadM = 7.1;
/** Half the width of the way to a door, with its ragged edges. */
const pathHalfM = 0.8;
/** Metres that a way goes on behind the door, so that its faded end doesn't show. */
const behindDoorM = 1.5;
const barnYardM = 2.6;
/** Half the width of a gate. A barn's is wider, for tractors. */
const gateHalfM = { house: 1, barn: 1.6 };

type Ground = Pick<EggSink, "decal" | "group" | "still">;

/**
 * Ways that lead to a village's doors, earth trodden bare at barn gates, and fences or hedges around yards and gardens.
 */
export function* placeGardens(placer: SectionPlacer, sink: Ground): Steps {
  const {
    world,
    section: { villages },
  } = placer;
  for (const village of villages) {
    const plots = villageHomes(world, village).houses.map((house) => housePlot(placer, house));
    if (world.theme.fields) {
      for (const plot of plots) {
        sink.decal.unshift(yield* lawn(placer, plot, sink.group.position));
        yield;
      }
    }
    // Plain machines do without the bare strip at the foot of each house.
    for (const plot of placer.isLow ? [] : plots) {
      sink.decal.push(houseFoot(placer, plot, sink.group.position));
      yield;
    }
    yield* fenceVillage(placer, sink, village, plots, yield* layWays(placer, sink, village, plots));
  }
}

/**
 * Lays the ways to the doors of a village's houses, to which `plots` belong. Returns places on all ways, half a metre
 * apart.
 */
function* layWays(
  placer: SectionPlacer,
  { decal, group }: Ground,
  village: number,
  plots: readonly HousePlot[],
): Steps<Place[]> {
  const { houses, lanes } = villageHomes(placer.world, village);
  const places: Place[] = [];
  for (const [i, plot] of plots.entries()) {
    const others = plots.filter((other) => other !== plot);
    const lane = lanes.find(({ house }) => house === houses[i]);
    const isBarn = houses[i].kind === "barn";
    const door = frontDoor(placer, houses[i], plot);
    const yard = isBarn ? yardOf(plot) : pathFrom(plot, door);
    const ways = [
      ...((isBarn || !lane) && yard.every((place) => isOpen(placer, place, others))
        ? [{ path: yard, halfM: isBarn ? barnYardM : pathHalfM }]
        : []),
      ...(lane
        ? [{ path: [...lane.path, ...wayToDoor(plot, door, lane.path.at(-1)!)], halfM: isBarn ? laneHalfM : pathHalfM }]
        : []),
    ];
    // Also where there is no room for a way, people leave their house.
    for (const path of ways.length > 0 ? ways.map((way) => way.path) : [yard]) places.push(...alongPath(path, 0.5));
    for (const { path, halfM } of ways) {
      decal.push((isBarn ? troddenEarth : gravelWay)(placer, path, halfM, group.position));
      yield;
    }
  }
  return places;
}

function* fenceVillage(
  placer: SectionPlacer,
  sink: Ground,
  village: number,
  plots: readonly HousePlot[],
  ways: readonly Place[],
): Steps {
  const { houses, yards } = villageHomes(placer.world, village);
  const [atStreet, atGardens] = [yardFence(placer, village), gardenFence(placer, village)];
  // At the street, plain machines have the walls only.
  if (atStreet && !placer.isLow) {
    for (const yard of yards) {
      fenceYard(
        { placer, sink, name: atStreet.name, ways, plots, gateHalfM: gateHalfM.house },
        yard,
        yard.houses.map((house) => plots[houses.indexOf(house)]),
      );
      yield;
    }
  }
  for (const [i, plot] of plots.entries()) {
    // Who lives at the street has a yard there.
    const hasGarden =
      houses[i].origin === "landscape" &&
      placer.streamA() < 0.5 &&
      !yards.some((yard) => yard.houses.includes(houses[i]));
    if (!hasGarden || !atGardens) continue;
    yield* fenceGarden(
      {
        placer,
        sink,
        name: atGardens.name,
        ways,
        plots,
        gateHalfM: houses[i].kind === "barn" ? gateHalfM.barn : gateHalfM.house,
      },
      plot,
    );
    yield;
  }
}

/** The fence or hedge that a village's gardens have in common. */
function gardenFence({ world: { def, theme }, shelf }: SectionPlacer, village: number): PropSpec | undefined {
  const { garden } = themeDecorKits[theme.id];
  return pickSeeded(
    [...(garden ? [garden] : []), ...themeCatalogProps(theme.id).fences].filter(({ name }) => shelf.has(name)),
    village,
    7,
    def.seed,
  );
}

/**
 * The fence that closes the yards at a village's street. Hedges would be too much for a whole row. Where gardens have
 * no fence, that of pastures is taken.
 */
export function yardFence(placer: SectionPlacer, village: number): PropSpec | undefined {
  const { fences, pasture } = themeCatalogProps(placer.world.theme.id);
  const own = gardenFence(placer, village);
  return [...(own ? [own] : []), ...fences, ...pasture].find(
    ({ name }) => !name.includes("hedge") && placer.shelf.has(name),
  );
}

function pathFrom(plot: HousePlot, { alongM, aheadM }: FrontDoor): Place[] {
  return [
    placeBeside(plot, alongM, aheadM - behindDoorM),
    placeBeside(plot, alongM, plot.d / 2 + 1.2),
    placeBeside(plot, alongM + 0.4, plot.d / 2 + 3),
    placeBeside(plot, alongM - 0.3, plot.d / 2 + 7),
  ];
}

/** Returns the way from the end of a lane to the door, around the house's corner if need be. */
function wayToDoor(plot: HousePlot, { alongM, aheadM }: FrontDoor, [x, z]: Place): Place[] {
  const [awayX, awayZ] = [x - plot.x, z - plot.z];
  const besideM = awayX * Math.cos(plot.yaw) - awayZ * Math.sin(plot.yaw);
  const isBefore = awayX * Math.sin(plot.yaw) + awayZ * Math.cos(plot.yaw) > plot.d / 2 + 0.5;
  const corner = isBefore ? [] : [placeBeside(plot, Math.sign(besideM) * (plot.w / 2 + 1.5), plot.d / 2 + 1.5)];
  return [...corner, placeBeside(plot, alongM, plot.d / 2 + 1.2), placeBeside(plot, alongM, aheadM - behindDoorM)];
}

const yardOf = (plot: HousePlot): Place[] => [
  placeBeside(plot, 0, plot.d / 2 - 1.2),
  placeBeside(plot, 0, plot.d / 2 + 6),
];

function isOpen(
  { world, ground: { road }, groundAt }: SectionPlacer,
  place: Place,
  others: readonly HousePlot[],
): boolean {
  const [x, z] = place;
  return (
    world.grid.dRoadAt(x, z) >= fromRoadM &&
    !road.has(x, z, 1, 0.3) &&
    isDryAndLevel(world, x, z, { aboveWaterM: 0 }, groundAt) &&
    !others.some((other) => isOnPlot(other, place, 0.8))
  );
}
