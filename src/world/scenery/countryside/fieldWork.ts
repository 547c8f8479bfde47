import type { Steps } from "../../../core/steps";
import { isInSeason } from "../../nature/plants/seasons";
import type { Crop } from "../../records";
import { sceneryDensities, wantedCount } from "../catalog/sceneryDensities";
import { placeBeside } from "../placement/housePlot";
import { layFlat } from "../placement/layFlat";
import type { SectionPlacer } from "../placement/sectionPlacer";
import { loadedEntries, pickEntry, searchSpots } from "../placement/spots";
import { fieldAngle, plotAt } from "./fields";

const guarded: readonly Crop["kind"][] = ["wheat", "corn", "vines"];
const orchardRowM = 6;
const orchardRoadM = 18;
const levelSlope = 0.18;
const pullingShare = 0.6;
const drawbarM = 0.1;

/** Scarecrows among what birds like. */
export function* placeScarecrows(placer: SectionPlacer): Steps {
  const { km, isLow, random } = placer;
  const entries = loadedEntries(placer, "field");
  if (entries.length === 0 || fieldAngle(placer) === undefined) return;
  yield* searchSpots(
    placer,
    { wanted: wantedCount(sceneryDensities.field, km, random(), isLow), tries: 15, lateralM: [12.6, 72.6], random },
    ({ x, z }) => {
      const plot = plotAt(placer, x, z);
      return (
        plot !== undefined &&
        guarded.includes(plot.kind) &&
        placer.ground.isFree(x, z, 0.8, 10.6) &&
        placer.put(
          pickEntry(entries, random)!.name,
          x,
          z,
          placer.ground.faceRoad(x, z) + 0.8 * (random() - 0.5),
          1,
          -0.05,
        )
      );
    },
  );
}

/** A few rows of fruit trees. */
export function* placeOrchards(placer: SectionPlacer): Steps {
  const {
    km,
    isLow,
    random,
    world: { grid, theme },
  } = placer;
  const entries = loadedEntries(placer, "orchard").filter(({ name }) => isInSeason(theme.id, name));
  if (entries.length === 0) return;
  yield* searchSpots(
    placer,
    { wanted: wantedCount(sceneryDensities.orchard, km, random(), isLow), tries: 20, lateralM: [24, 84], random },
    ({ x, z }) => {
      const plot = plotAt(placer, x, z);
      if (plot && (plot.kind !== "pasture" || plot.edge < 14)) return false;
      if (!placer.ground.isFree(x, z, 12, 20) || grid.slopeAt(x, z) > levelSlope) return false;
      const { name } = pickEntry(entries, random)!;
      const angle = fieldAngle(placer) ?? placer.ground.faceRoad(x, z);
      const rows = 3 + Math.floor(3 * random());
      for (let k = 0; k < rows; k++) {
        const place = placeBeside({ x, z, yaw: -angle }, (k - (rows - 1) / 2) * orchardRowM, 0);
        if (grid.dRoadAt(...place) > orchardRoadM) layFlat(placer, name, ...place, -angle, 1, -0.1);
      }
      placer.ground.mark(x, z, 14);
      return true;
    },
  );
}

/** Somebody at work: tractors stand along the rows of their field, and some pull a trailer. */
export function* placeTractors(placer: SectionPlacer): Steps {
  const { km, isLow, random, shelf } = placer;
  const vehicles = loadedEntries(placer, "vehicle");
  if (vehicles.length === 0 || fieldAngle(placer) === undefined) return;
  const trailers = vehicles.filter(({ name }) => /trailer/.test(name));
  yield* searchSpots(
    placer,
    { wanted: wantedCount(sceneryDensities.tractor, km, random(), isLow), tries: 15, lateralM: [14.6, 54.6], random },
    ({ x, z }) => {
      if (!placer.ground.isFree(x, z, 3, 12.6)) return false;
      const { name } = pickEntry(vehicles, random)!;
      const yaw = plotAt(placer, x, z)!.yaw + (random() < 0.5 ? Math.PI : 0);
      const trailer =
        /tra[ck]tor/.test(name) && random() < pullingShare ? pickEntry(trailers, random)?.name : undefined;
      if (trailer) {
        const behind = placeBeside({ x, z, yaw }, 0, -(shelf.size(name)!.z + shelf.size(trailer)!.z) / 2 - drawbarM);
        if (placer.ground.isFree(...behind, 2, 12.6)) layFlat(placer, trailer, ...behind, yaw, 1, -0.05);
      }
      return layFlat(placer, name, x, z, yaw, 1, -0.05);
    },
  );
}
