import type { Steps } from "../../../core/steps";
import type { EggSink } from "../decor/eggSink";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { placeEyeCatcher } from "./eyeCatcher";
import { placeBankThings, placeBoatSheds, placeFloatingThings } from "./lakeShore";
import { NatureSite } from "./natureSite";
import { placeHarvest, placeVineyardHuts } from "./vineyard";
import { placeRests, placeShelters, placeWaysideCrosses } from "./wayside";
import { placeSnowHeaps, placeSnowPoles } from "./winterRoad";
import { placeDeadWood, placeFeedingRacks, placeHuntingStands, placeLogPolters } from "./woods";
import { placeYardThings } from "./yards";

/** Groups in the order in which they are placed: each finds the ground taken by those before it. */
const groups: readonly ((site: NatureSite) => Steps)[] = [
  placeEyeCatcher,
  placeLogPolters,
  placeDeadWood,
  placeHuntingStands,
  placeFeedingRacks,
  placeWaysideCrosses,
  placeRests,
  placeShelters,
  placeYardThings,
  placeSnowPoles,
  placeSnowHeaps,
  placeHarvest,
  placeVineyardHuts,
];
const onOpenWater: typeof groups = [placeBankThings, placeBoatSheds, placeFloatingThings];

/** What a walker expects in lake country, hills, snow and vineyards: each thing where somebody would have left it. */
export function* placeNatureGroups(placer: SectionPlacer, sink: EggSink): Steps {
  const site = new NatureSite(placer, sink);
  if (site.isEmpty) return;
  for (const place of placer.world.theme.water.ice ? groups : [...groups, ...onOpenWater]) {
    yield* place(site);
    yield;
  }
  yield* site.searchOn();
}
