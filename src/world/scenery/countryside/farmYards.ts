import type { Steps } from "../../../core/steps";
import type { Place } from "../../records";
import { animalHabitat, herdSize } from "../catalog/animalTraits";
import { sceneryDensities, wantedCount } from "../catalog/sceneryDensities";
import type { EggSink } from "../decor/eggSink";
import { standHouse } from "../decor/standHouse";
import { herdPlaces } from "../herds/herdPlaces";
import { placeBeside } from "../placement/housePlot";
import { layFlat } from "../placement/layFlat";
import type { FarmSpot, SectionPlacer } from "../placement/sectionPlacer";
import { hidesSight } from "../placement/sight";
import { isLevel, loadedEntries, pickEntry, searchSpots } from "../placement/spots";

const yardHerdM = 7;
const places = 5;

type Sink = Pick<EggSink, "still" | "group">;

/** What makes a barn a farm: greenhouses, a tower, a tractor in the yard, and animals that run about in it. */
export function* placeFarmYards(placer: SectionPlacer, sink: Sink): Steps {
  const { farms, random } = placer;
  for (const farm of farms) {
    const tunnel = random() < 0.7 ? pickEntry(loadedEntries(placer, "farmExtra"), random)?.name : undefined;
    const besideBarn = tunnel && freePlace(placer, farm, [-16, -4], [-4, 0], 7, 20);
    if (besideBarn) standHouse(placer, sink, tunnel, ...besideBarn, farm.yaw);
    const tower = random() < 0.5 ? pickEntry(loadedEntries(placer, "farmTower"), random)?.name : undefined;
    const behindBarn = tower && freePlace(placer, farm, [12, -12], [2, -3], 5, 22);
    if (behindBarn) putTower(placer, tower, behindBarn, farm.yaw);
    yield;
    const vehicle = pickEntry(loadedEntries(placer, "vehicle"), random)?.name;
    const beforeBarn = vehicle && freePlace(placer, farm, [3, 10], [0.5, 1.5], 2.5, 16);
    if (beforeBarn) layFlat(placer, vehicle, ...beforeBarn, farm.yaw + 0.8 * (random() - 0.5));
    placeYardAnimals(placer, farm);
    yield;
  }
}

/** The nearest free place on a line away from the barn, which may be small or large. */
function freePlace(
  placer: SectionPlacer,
  farm: FarmSpot,
  [right, ahead]: Place,
  [stepRight, stepAhead]: Place,
  r: number,
  roadM: number,
): Place | undefined {
  for (let k = 0; k < places; k++) {
    const place = placeBeside(farm, right + k * stepRight, ahead + k * stepAhead);
    if (placer.ground.isFree(...place, r, roadM)) return place;
  }
  return undefined;
}

function placeYardAnimals(placer: SectionPlacer, farm: FarmSpot): void {
  const { random, isLow, shelf } = placer;
  if (random() >= (isLow ? 0.4 : 0.8)) return;
  const name = pickEntry(
    loadedEntries(placer, "animal").filter((entry) => animalHabitat(entry.name) === "Hof"),
    random,
  )?.name;
  if (!name) return;
  const [least, most] = herdSize(name, [3, 6]);
  const count = least + Math.floor(random() * (most - least + 1));
  const [right, ahead] = [-7 + 6 * random(), 11];
  const toWorld = ([u, v]: Place) => placeBeside(farm, right + u, ahead + v);
  for (const { place, yaw } of herdPlaces(count, yardHerdM, shelf.size(name)!, random, (place) =>
    placer.ground.isFree(...toWorld(place), 0.4, 14),
  )) {
    placer.animal(name, ...toWorld(place), farm.yaw + yaw, 0.85 + 0.3 * random());
  }
}

/** Silos and water towers on their own, where no farm is near. */
export function* placeLoneTowers(placer: SectionPlacer): Steps {
  const { farms, km, isLow, random } = placer;
  const towers = loadedEntries(placer, "farmTower");
  if (towers.length === 0 || farms.length > 0) return;
  yield* searchSpots(
    placer,
    { wanted: wantedCount(sceneryDensities.tower, km, random(), isLow), tries: 15, lateralM: [40, 120], random },
    ({ x, z }) =>
      placer.ground.isFree(x, z, 8, 30) &&
      putTower(placer, pickEntry(towers, random)!.name, [x, z], placer.ground.faceRoad(x, z)),
  );
}

function putTower(placer: SectionPlacer, name: string, [x, z]: Place, yaw: number): boolean {
  return (
    isLevel(placer, x, z, 4) &&
    !hidesSight(placer, x, z) &&
    placer.put(name, x, z, yaw, 1, -0.2, placer.lowGround(x, z, 4))
  );
}
