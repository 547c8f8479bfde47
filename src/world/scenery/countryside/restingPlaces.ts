import type { Steps } from "../../../core/steps";
import type { Place } from "../../records";
import { hash3 } from "../../space/random";
import { propModels } from "../catalog/propModels";
import { sceneryDensities, wantedCount } from "../catalog/sceneryDensities";
import { roadsidePerKm, themeDecorKits } from "../catalog/themeDecorKits";
import type { EggSink } from "../decor/eggSink";
import { troddenEarth } from "../decor/troddenEarth";
import { footprintOf, isInRoadside } from "../placement/footprint";
import { placeBeside } from "../placement/housePlot";
import { layFlat } from "../placement/layFlat";
import { routePlace } from "../../routes/routePlace";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { isFarFromVillages, loadedEntries, pickEntry, searchSpots, sideBy } from "../placement/spots";

const fromVillageM = { pieces: 220, props: 200 };
const signpostM = 7.2;
const tableM = 11.6;
/**
 * Distance from the road's middle to just beyond its guard rails and reflector posts: these hide nothing from the road.
 */
const vergeM = 6.3;
/** Least and greatest distance along the road from a resting place's first thing to each of its others. */
const togetherM = [4.5, 10] as const;
const propsM = [7.3, 12.3] as const;
const propTries = 12;
/** Height below which things follow the slope of the ground; higher ones stand upright. */
const lowM = 1.2;

type Sink = Pick<EggSink, "decal" | "group">;

/** A signpost or a table here and there, far from villages. */
export function* placeRoadsidePieces(placer: SectionPlacer, sink: Sink): Steps {
  const {
    world: {
      def: { seed },
      theme,
    },
    section: { i },
    km,
    streamB,
  } = placer;
  const pieces = themeDecorKits[theme.id].roadside.filter((piece) => piece !== propModels.mailbox);
  if (pieces.length === 0) return;
  let placed = 0;
  yield* searchSpots(
    placer,
    {
      wanted: wantedCount(roadsidePerKm, km, hash3(i, 4, seed)),
      tries: 20,
      lateralM: [signpostM, signpostM],
      random: streamB,
    },
    ({ atM, side }) => {
      if (!isFarFromVillages(placer, atM, fromVillageM.pieces)) return false;
      const piece = pieces[placed % pieces.length];
      const isTable = piece === propModels.picnic;
      const [x, z] = placer.ground.side(atM, side * (isTable ? tableM : signpostM));
      if (!placer.ground.isFree(x, z, isTable ? 2 : 0.6, 6.6) || isBehindWall(placer, x, z)) return false;
      const yaw = placer.ground.roadYaw(atM) + (isTable ? Math.PI / 2 : side > 0 ? Math.PI : 0);
      stand(placer, sink, piece.name, [x, z], yaw, 1);
      placed++;
      return true;
    },
  );
}

/**
 * Makes a place where somebody likes to stop: a section's tables, signposts, hives and logs stand together, and then
 * there is nothing for a while.
 */
export function* placeRoadsideProps(placer: SectionPlacer, sink: Sink): Steps {
  const {
    section: { a, b },
    km,
    isLow,
    random,
  } = placer;
  const entries = loadedEntries(placer, "roadside");
  if (entries.length === 0) return;
  const wanted = wantedCount(sceneryDensities.roadside, km, random(), isLow);
  let scene = sceneSoFar(placer);
  const names = scene ? [scene.name] : [];
  const place = (atM: number, side: number, x: number, z: number) => {
    if (
      atM < a ||
      atM >= b ||
      !isFarFromVillages(placer, atM, fromVillageM.props) ||
      !placer.ground.isFree(x, z, 1, 6.7) ||
      isBehindWall(placer, x, z)
    )
      return false;
    const entry = pickEntry(
      entries.filter(({ name }) => !names.some((other) => purposeOf(other) === purposeOf(name))),
      random,
    );
    const size = entry && placer.shelf.size(entry.name);
    const ground =
      size && footprintOf({ x, z, yaw: placer.ground.faceRoad(x, z) + 0.6 * (random() - 0.5), scale: 1 }, size);
    if (!ground || isInRoadside(placer, ground, 0.2)) return false;
    stand(placer, sink, entry.name, [x, z], ground.yaw, 0.9 + 0.2 * random());
    names.push(entry.name);
    scene ??= { name: entry.name, atM, side };
    return true;
  };
  let placed = 0;
  if (!scene)
    yield* searchSpots(
      placer,
      { wanted: Math.min(1, wanted), tries: propTries * wanted, lateralM: propsM, random },
      ({ atM, side, x, z }) => place(atM, side, x, z) && ++placed > 0,
    );
  for (let left = propTries * wanted; scene && placed < wanted && left > 0; left--) {
    const atM = scene.atM + sideBy(random()) * (togetherM[0] + random() * (togetherM[1] - togetherM[0]));
    if (
      place(atM, scene.side, ...placer.ground.side(atM, scene.side * (propsM[0] + random() * (propsM[1] - propsM[0]))))
    )
      placed++;
    yield;
  }
}

/** Whether a wall or something else of the road's hides a place: nobody gets there from the road, nor sees it. */
function isBehindWall(placer: SectionPlacer, x: number, z: number): boolean {
  const place = routePlace(placer.world, x, z);
  if (!place) return true;
  const beyondVergeM = Math.abs(place.lat) - vergeM;
  return placer.ground.road.has(
    ...placer.ground.side(place.d, Math.sign(place.lat) * (vergeM + beyondVergeM / 2)),
    0.5,
    beyondVergeM / 2,
  );
}

/** The signpost or table that the section has already. */
function sceneSoFar(placer: SectionPlacer): { name: string; atM: number; side: number } | undefined {
  const {
    world,
    world: { theme },
    placed,
  } = placer;
  const pieces = themeDecorKits[theme.id].roadside
    .filter((piece) => piece !== propModels.mailbox)
    .map(({ name }) => name);
  for (const { name, x, z } of placed) {
    const place = pieces.includes(name) ? routePlace(world, x, z) : undefined;
    if (place && isFarFromVillages(placer, place.d, fromVillageM.pieces))
      return { name, atM: place.d, side: Math.sign(place.lat) };
  }
  return undefined;
}

/** Names what a thing is for: one signpost and one table are enough. */
const purposeOf = (name: string): string =>
  /sign|wegweiser|picnic/.exec(name)?.[0].replace("wegweiser", "sign") ?? name;

function stand(
  placer: SectionPlacer,
  { decal, group }: Sink,
  name: string,
  [x, z]: Place,
  yaw: number,
  scale: number,
): void {
  const size = placer.shelf.size(name);
  if (!size) return;
  if (size.y < lowM) layFlat(placer, name, x, z, yaw, scale, -0.04);
  else placer.put(name, x, z, yaw, scale, -0.04);
  if (/picnic/.test(name))
    decal.push(
      troddenEarth(
        placer,
        [placeBeside({ x, z, yaw }, -1.7, 0), placeBeside({ x, z, yaw }, 1.7, 0)],
        1.5,
        group.position,
      ),
    );
}
