import type { Steps } from "../../../core/steps";
import type { Crop } from "../../records";
import { hash3 } from "../../space/random";
import { propModels } from "../catalog/propModels";
import { sceneryDensities, wantedCount } from "../catalog/sceneryDensities";
import { hayPerKm, themeDecorKits } from "../catalog/themeDecorKits";
import { layFlat } from "../placement/layFlat";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { isFarFromVillages, loadedEntries, pickEntry, searchSpots } from "../placement/spots";
import { fieldAngle, plotAt } from "./fields";

/** Metres from the road to the first mown fields: nearer, the grain still stands. */
const fieldRoadM = 70;
const mown: readonly Crop["kind"][] = ["wheat", "pasture", "plowed"];
const sheafM = { across: 6, along: 7 };
const baleEveryM = 6;
/** Distance between the tracks that a baler drives. */
const trackM = 4.8;
/** Height above which a model is a whole heap of bales, and stands alone. */
const heapM = 2;
/** Metres above the water up to which a coast is sand, without bales. */
const sandM = 4;
/** Metres from a village's middle up to which a desert has hay: nobody mows there, so it lies where it is fed. */
const ranchM = 260;

/** Sheaves in rows on harvested fields. */
export function* placeSheaves(placer: SectionPlacer): Steps {
  const {
    world: {
      def: { seed },
      theme,
    },
    section: { i },
    km,
    streamB,
  } = placer;
  const angle = fieldAngle(placer);
  if (!themeDecorKits[theme.id].hay || angle === undefined || !placer.shelf.has(propModels.hay.name)) return;
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  const jitter = () => streamB() - 0.5;
  yield* searchSpots(
    placer,
    { wanted: wantedCount(hayPerKm, km, hash3(i, 3, seed)), tries: 30, lateralM: [76, 106], random: streamB },
    ({ x, z }) => {
      const plot = plotAt(placer, x, z);
      if (plot?.kind !== "wheat" || plot.edge < 14 || !placer.ground.isFree(x, z, 6, fieldRoadM)) return false;
      for (const row of [-1, 0, 1]) {
        for (const place of [-1, 0, 1]) {
          const [u, v] = [row * sheafM.across + jitter(), place * sheafM.along + jitter()];
          placer.put(
            propModels.hay.name,
            x + u * cos - v * sin,
            z + u * sin + v * cos,
            2 * Math.PI * streamB(),
            0.85 + 0.3 * streamB(),
            -0.1,
          );
        }
      }
      return true;
    },
  );
}

/** Bales as a baler left them on its way over the field, or a heap of them. */
export function* placeBales(placer: SectionPlacer): Steps {
  const {
    world: { coast, field, theme },
    km,
    isLow,
    random,
    shelf,
  } = placer;
  const bales = loadedEntries(placer, "bale");
  if (bales.length === 0) return;
  const angle = fieldAngle(placer);
  const isField = angle !== undefined;
  const [nearest, roadM] = isField ? [76, fieldRoadM] : [24, 14];
  yield* searchSpots(
    placer,
    {
      wanted: wantedCount(sceneryDensities.bale, km, random(), isLow),
      tries: 20,
      lateralM: [nearest, nearest + 40],
      random,
    },
    ({ atM, x, z }) => {
      if (theme.id === "canyon" && isFarFromVillages(placer, atM, ranchM)) return false;
      const plot = plotAt(placer, x, z);
      if (plot && (!mown.includes(plot.kind) || plot.edge < 10)) return false;
      if (
        !placer.ground.isFree(x, z, 7, isField ? roadM : 16) ||
        (coast && placer.groundAt(x, z) < (field.waterAt(x, z) ?? coast.level) + sandM)
      )
        return false;
      const { name } = pickEntry(bales, random)!;
      const along = angle ?? 2 * Math.PI * random();
      const [cos, sin] = [Math.cos(along), Math.sin(along)];
      const count = shelf.size(name)!.y > heapM ? 1 : 3 + Math.floor(5 * random());
      for (let k = 0; k < count; k++) {
        const u = (k - count / 2) * baleEveryM + 2 * (random() - 0.5);
        const v = trackM * Math.round(2 * (random() - 0.5)) + 0.4 * (random() - 0.5);
        const [atX, atZ] = [x + u * cos - v * sin, z + u * sin + v * cos];
        if (placer.ground.isFree(atX, atZ, 1, roadM))
          layFlat(placer, name, atX, atZ, -along + 0.5 * (random() - 0.5), 0.9 + 0.2 * random(), -0.08);
      }
      return true;
    },
  );
}
