import { optional, type Steps } from "../../../core/steps";
import { placeBirds } from "../countryside/birds";
import { placeFarmYards, placeLoneTowers } from "../countryside/farmYards";
import { placeOrchards, placeScarecrows, placeTractors } from "../countryside/fieldWork";
import { placeBales, placeSheaves } from "../countryside/hay";
import { placeLogPiles } from "../countryside/logPiles";
import { placeMills } from "../countryside/mills";
import { placeRoadsidePieces, placeRoadsideProps } from "../countryside/restingPlaces";
import { placeNatureGroups } from "../nature/placeNatureGroups";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { placeThemeProps } from "../themes/placeThemeProps";
import { placeFishingBoats } from "../water/fishingBoats";
import { placeWaterLife } from "../water/waterLife";
import type { DecorKit } from "./decorKit";
import type { EggSink } from "./eggSink";
import { placeHerds } from "../herds/placeHerds";
import { placeSectionEggs, reserveEggs } from "./steps/eggs";
import { placeFarms } from "./steps/farms";
import { placeFootpaths } from "./steps/footpaths";
import { placeGardens } from "./steps/gardens";
import { placeHomeLife } from "./steps/homeLife";
import { placeKmStones } from "./steps/kmStones";
import { placeLandmarks } from "./steps/landmarkProps";
import { placeLandmarkVisitors } from "./steps/landmarkVisitors";
import { placeModelHouses } from "./steps/modelHouses";
import { placeNeighbours } from "./steps/neighbours";
import { bringPeople } from "./steps/people";
import { placeRaces } from "./steps/races";
import { placeVillageGates } from "./steps/villageGates";
import { placeVillageLamps } from "./steps/villageLamps";
import { placeVillageLife } from "./steps/villageLife";
import { placeVillageSquares } from "./steps/villageSquares";

/**
 * Puts one kind of thing beside a section, and pauses often: what it does between two pauses takes a few milliseconds
 * at most.
 */
export type DecorStep = (placer: SectionPlacer, sink: EggSink, kit: DecorKit) => Steps;

/** In this order: each finds the ground taken by those before it. */
const steps: readonly DecorStep[] = [
  reserveEggs,
  placeVillageLamps,
  placeFootpaths,
  placeGardens,
  placeModelHouses,
  placeVillageSquares,
  placeFarms,
  placeHerds,
  placeLogPiles,
  placeSheaves,
  placeRoadsidePieces,
  placeFishingBoats,
  placeLandmarks,
  placeSectionEggs,
  placeRaces,
  placeVillageLife,
  placeHomeLife,
  placeKmStones,
  placeRoadsideProps,
  placeBales,
  placeScarecrows,
  placeOrchards,
  placeFarmYards,
  placeTractors,
  placeLoneTowers,
  placeMills,
  placeBirds,
  placeNatureGroups,
  placeThemeProps,
  placeWaterLife,
  placeNeighbours,
  placeVillageGates,
  placeLandmarkVisitors,
  bringPeople,
];

/** All that belongs beside a section. A step that fails costs the section its own things only. */
export function* placeDecor(placer: SectionPlacer, sink: EggSink, kit: DecorKit): Steps {
  yield* placer.takeGround();
  for (const step of steps)
    yield* optional(`Section ${placer.section.i} does without ${step.name}`, () => step(placer, sink, kit));
}
