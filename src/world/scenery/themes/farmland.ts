import type { Steps } from "../../../core/steps";
import type { Crop, Place } from "../../records";
import { southGroupDensities } from "../catalog/sceneryDensities";
import { fieldAngle, plotAt } from "../countryside/fields";
import { placeBalloons } from "./balloons";
import { placeFarmLife } from "./farmLife";
import type { ThemeScene, ThemeSite } from "./themeSite";

/**
 * Least distance from the middle of a road, in metres: behind the grain that still stands there, or just within any
 * other field.
 */
const fieldRoadM = { grain: 74, other: 13.7 };
const isGrain = (kind: Crop["kind"]): boolean => kind === "wheat" || kind === "corn";

/** Twelve sheaves in rows, as reapers left them. */
function* placeSheaves(site: ThemeSite): Steps {
  const { placer, draw } = site;
  const [name] = site.usable("nb_garbe");
  const angle = fieldAngle(placer);
  if (!name || angle === undefined) return;
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  yield* site.search(southGroupDensities.garben, [21.7, 111.7], ({ x, z }) => {
    const plot = plotAt(placer, x, z);
    if (!plot || (plot.kind !== "wheat" && plot.kind !== "plowed") || plot.edge < 10) return false;
    const roadM = isGrain(plot.kind) ? fieldRoadM.grain : fieldRoadM.other;
    if (!placer.ground.isFree(x, z, 6, roadM + 8)) return false;
    const places = Array.from({ length: 12 }, (_, k): Place => {
      const [u, v] = [(Math.floor(k / 3) - 1.5) * 5 + draw() - 0.5, ((k % 3) - 1) * 6 + draw() - 0.5];
      return [x + u * cos - v * sin, z + u * sin + v * cos];
    });
    putAll(site, name, places, 0.5, roadM, -0.05);
    placer.ground.mark(x, z, 10);
    return true;
  });
}

function* placeScarecrows(site: ThemeSite): Steps {
  const { placer, draw } = site;
  const [name] = site.usable("nb_vogelscheuche");
  if (!name) return;
  yield* site.search(southGroupDensities.scheuche, [19.7, 89.7], ({ x, z }) => {
    const plot = plotAt(placer, x, z);
    if (
      !plot ||
      plot.kind === "pasture" ||
      plot.edge < 8 ||
      !placer.ground.isFree(x, z, 1.5, isGrain(plot.kind) ? fieldRoadM.grain : fieldRoadM.other)
    )
      return false;
    return placer.put(name, x, z, placer.ground.faceRoad(x, z) + 0.6 * (draw() - 0.5), 0.9 + 0.2 * draw(), -0.15);
  });
}

/** Hay that waits for its cart. */
function* placeHaystacks(site: ThemeSite): Steps {
  const { placer, draw } = site;
  const [name] = site.usable("nb_heuhaufen");
  if (!name) return;
  yield* site.search(southGroupDensities.heu, [19.7, 99.7], ({ x, z }) => {
    const plot = plotAt(placer, x, z);
    if (plot?.kind !== "pasture" || plot.edge < 10 || !placer.ground.isFree(x, z, 6, 17.7)) return false;
    const count = 2 + Math.floor(3 * draw());
    const places = Array.from({ length: count }, (_, k): Place => [
      x + (k - count / 2) * 8 + 2 * (draw() - 0.5),
      z + 6 * (draw() - 0.5),
    ]);
    putAll(site, name, places, 2, fieldRoadM.other, -0.1);
    placer.ground.mark(x, z, 10);
    return true;
  });
}

/**
 * Puts up things that belong together. They may stand closer than `isFree` lets others: room is looked for before the
 * first of them takes any.
 */
function putAll(
  { placer, draw }: ThemeSite,
  name: string,
  places: readonly Place[],
  roomM: number,
  roadM: number,
  aboveM: number,
): void {
  for (const place of places.filter((place) => placer.ground.isFree(...place, roomM, roadM)))
    placer.put(name, ...place, 2 * Math.PI * draw(), 0.85 + 0.3 * draw(), aboveM);
}

export const farmlandScenes: readonly ThemeScene[] = [
  placeBalloons,
  placeSheaves,
  placeScarecrows,
  placeHaystacks,
  placeFarmLife,
];
