import type { Steps } from "../../../core/steps";
import { deepWaterAt } from "../../landscape/groundUse";
import type { CatalogEntry } from "../catalog/catalogEntry";
import { animalHabitat, animalTraits, type Habitat, herdSize } from "../catalog/animalTraits";
import { sceneryDensities, wantedCount } from "../catalog/sceneryDensities";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { beforeWater, type Shore, shorelineOf, type Shoreline } from "../placement/shoreline";
import { isInSight } from "../placement/sight";
import { isOwnGround, loadedEntries, pickEntry, searchSpots } from "../placement/spots";
import { WaterSite } from "./waterSite";

type WaterStep = (site: WaterSite, shoreline: Shoreline) => Steps;

const steps: readonly WaterStep[] = [placeJetties, placeBoats, placeBuoys, placeWaterBirds, placeBeachAnimals];

/** Jetties, boats and buoys, birds on the water and animals on its beach. */
export function* placeWaterLife(placer: SectionPlacer): Steps {
  const { theme } = placer.world;
  if (theme.water.ice) return;
  const shoreline = yield* shorelineOf(placer);
  const site = new WaterSite(placer);
  if (shoreline) for (const step of steps) yield* step(site, shoreline);
  // A lake may lie further off than any shore that belongs to the road.
  else if (theme.id === "lake") for (const step of [placeBoats, placeBuoys]) yield* step(site);
}

const aboveWaterM = 0.6;
/**
 * Metres from the water at which the bank may be half as many metres high, but no higher: nobody gets onto a jetty over
 * a cliff.
 */
const bankM = 5;
const deckM = 0.8;
/** Metres back from the water at which dry ground is looked for. */
const reach = [0, 1, 2, 3, 4, 5, 6] as const;
const rowboats = { name: "pr_rowboat", belowM: 2 } as const;

interface Search {
  perKm: number;
  /** How many places are tried for each thing. */
  tries: number;
  /** Largest distance from the road's middle to the water. */
  withinM: number;
  /** Number of places of which only the nearest to the road is tried. */
  looks?: number;
}

/** Looks along the shore, one place after the other, for as many as the section is to have. */
export function* searchShore(
  { placer: { random, km, isLow } }: Pick<WaterSite, "placer">,
  shoreline: Shoreline,
  { perKm, tries, withinM, looks = 1 }: Search,
  take: (shore: Shore) => boolean,
): Steps {
  const wanted = wantedCount(perKm, km, random(), isLow);
  for (let left = tries * wanted, placed = 0; placed < wanted && left > 0; left--) {
    const shore = shoreline.pickNear(withinM, looks, random);
    if (shore && take(shore)) placed++;
    yield;
  }
}

/** Jetties that lead from the bank out onto the water, each with a rowboat beside its end. */
function* placeJetties(site: WaterSite, shoreline: Shoreline): Steps {
  const {
    placer,
    placer: {
      world: { field, grid },
    },
  } = site;
  const [jetty] = loadedEntries(placer, "jetty");
  if (!jetty) return;
  const { name } = jetty;
  const lengthM = placer.shelf.size(name)!.z;
  const boats = loadedEntries(placer, "boat");
  const boat =
    boats.find((entry) => entry.name === rowboats.name) ?? boats.find(({ heightM }) => heightM < rowboats.belowM);
  yield* searchShore(site, shoreline, { perKm: sceneryDensities.jetty, tries: 12, withinM: 90, looks: 3 }, (shore) => {
    const { levelM, outX, outZ, roadM } = shore;
    // The jetty has to reach from dry ground to where a boat can float.
    const bank = reach.find((m) => placer.groundAt(...beforeWater(shore, m)) > levelM);
    if (bank === undefined || roadM - bank < 8.6 || placer.groundAt(...beforeWater(shore, bankM)) > levelM + bankM / 2)
      return false;
    const [x, z] = beforeWater(shore, bank + 1 - lengthM / 2);
    if (grid.heightAt(...beforeWater(shore, bank + 3 - lengthM)) > levelM - 0.3) return false;
    if (!site.hasRoom(x, z, 3) || !isInSight(placer, shore.atM, [x, z], deckM, levelM)) return false;
    const yaw = Math.atan2(outX, outZ);
    placer.put(name, x, z, yaw, 1, -1, levelM);
    site.take(x, z);
    const [boatX, boatZ] = beforeWater({ ...shore, x, z }, 2 - lengthM / 2, 2.4);
    if (boat && field.waterAt(boatX, boatZ) !== undefined)
      placer.float(boat.name, boatX, boatZ, yaw + 0.15, levelM, 0.15);
    return true;
  });
}

interface Waters {
  perKm: number;
  lateralM: readonly [nearest: number, farthest: number];
  deepM: number;
  aroundM: number;
  roomM: number;
  looks?: number;
}

/**
 * Looks for places on open water off the shore, or anywhere beside the section if there is none, where it is deep
 * enough.
 */
function* searchWater(
  site: WaterSite,
  shoreline: Shoreline | undefined,
  { perKm, lateralM, deepM, aroundM, roomM, looks }: Waters,
  take: (x: number, z: number, levelM: number) => void,
): Steps {
  const {
    placer,
    placer: { random, km, isLow },
  } = site;
  const [nearest, farthest] = lateralM;
  const tries = 15;
  const tryAt = (x: number, z: number) => {
    const level =
      isOwnGround(placer, x, z) && site.hasRoom(x, z, roomM)
        ? deepWaterAt(placer.world, x, z, deepM, aroundM)
        : undefined;
    if (level === undefined) return false;
    take(x, z, level);
    site.take(x, z);
    return true;
  };
  if (!shoreline)
    return yield* searchSpots(
      placer,
      { wanted: wantedCount(perKm, km, random(), isLow), tries, lateralM, random },
      ({ x, z }) => tryAt(x, z),
    );
  yield* searchShore(site, shoreline, { perKm, tries, withinM: farthest, looks }, ({ atM, side, roadM }) => {
    const from = Math.max(nearest, roadM);
    return tryAt(...placer.ground.side(atM, side * (from + random() * (farthest - from))));
  });
}

/** Boats and ships. Only boats get onto ponds. */
function* placeBoats(site: WaterSite, shoreline?: Shoreline): Steps {
  const {
    placer,
    placer: { random },
  } = site;
  const boats = loadedEntries(placer, "boat");
  if (boats.length === 0) return;
  yield* searchWater(
    site,
    shoreline,
    { perKm: sceneryDensities.boat, lateralM: [30, 220], deepM: 1.4, aroundM: 5, roomM: 5 },
    (x, z, levelM) => {
      const isWide = deepWaterAt(placer.world, x, z, 1.4, 30) !== undefined;
      const boat = pickEntry(
        boats.filter(({ heightM }) => isWide || heightM < rowboats.belowM),
        random,
      );
      if (boat) placer.float(boat.name, x, z, 2 * Math.PI * random(), levelM, 2, 0.9 + 0.2 * random());
    },
  );
}

function* placeBuoys(site: WaterSite, shoreline?: Shoreline): Steps {
  const {
    placer,
    placer: { random },
  } = site;
  const buoys = loadedEntries(placer, "buoy");
  if (buoys.length === 0) return;
  yield* searchWater(
    site,
    shoreline,
    { perKm: sceneryDensities.buoy, lateralM: [40, 260], deepM: 2, aroundM: 3, roomM: 3 },
    (x, z, levelM) => {
      placer.float(pickEntry(buoys, random)!.name, x, z, 2 * Math.PI * random(), levelM, 0.5);
    },
  );
}

const animalsOf = (placer: SectionPlacer, habitat: Habitat): CatalogEntry[] =>
  loadedEntries(placer, "animal").filter(({ name }) => animalHabitat(name) === habitat);

function herdCount(name: string, usual: readonly [number, number], random: () => number): number {
  const [least, most] = herdSize(name, usual);
  return least + Math.floor(random() * (most - least + 1));
}

/** Ducks and swans, near enough to be seen, on their way together. */
function* placeWaterBirds(site: WaterSite, shoreline: Shoreline): Steps {
  const {
    placer,
    placer: { random },
  } = site;
  const birds = animalsOf(placer, "Wasser");
  if (birds.length === 0) return;
  yield* searchWater(
    site,
    shoreline,
    { perKm: sceneryDensities.birds, lateralM: [12, 60], deepM: 0.3, aroundM: 5, roomM: 3, looks: 5 },
    (x, z, levelM) => {
      const { name, heightM } = pickEntry(birds, random)!;
      const heading = 2 * Math.PI * random();
      const count = herdCount(name, [2, 5], random);
      for (let k = 0; k < count; k++) {
        const [turn, awayM] = [(2 * Math.PI * (k + 0.4 * random())) / count, 1.2 + 1.3 * random()];
        const scale = 0.9 + 0.2 * random();
        const sunkM = heightM * scale * (animalTraits[name].sink ?? 0.3);
        placer.animal(
          name,
          x + awayM * Math.cos(turn),
          z + awayM * Math.sin(turn),
          heading + 0.8 * (random() - 0.5),
          scale,
          -sunkM,
          levelM,
          true,
        );
      }
    },
  );
}

/** Seals at the edge of the water. */
function* placeBeachAnimals(site: WaterSite, shoreline: Shoreline): Steps {
  const {
    placer,
    placer: { random },
  } = site;
  const animals = animalsOf(placer, "Strand");
  if (animals.length === 0) return;
  yield* searchShore(site, shoreline, { perKm: sceneryDensities.seals, tries: 12, withinM: 120 }, (shore) => {
    const { levelM, outX, outZ, roadM } = shore;
    const [x, z] = beforeWater(shore, 2.5);
    if (roadM - 2.5 < 12.6 || !site.hasRoom(x, z, 3) || placer.groundAt(x, z) > levelM + aboveWaterM) return false;
    const { name } = pickEntry(animals, random)!;
    const count = herdCount(name, [2, 4], random);
    for (let k = 0; k < count; k++) {
      const [atX, atZ] = beforeWater(shore, 2.5 + random() - 0.5, (k - (count - 1) / 2) * 2.2 + random() - 0.5);
      const aboveM = placer.groundAt(atX, atZ) - levelM;
      if (aboveM < 0 || aboveM > aboveWaterM || placer.world.grid.slopeAt(atX, atZ) > 0.25) continue;
      placer.animal(name, atX, atZ, Math.atan2(outX, outZ) + 1.2 * (random() - 0.5), 0.9 + 0.2 * random(), -0.05);
    }
    site.take(x, z);
    return true;
  });
}
