import type { Steps } from "../../../../core/steps";
import { villageStreetM } from "../../../routes/villageReach";
import type { PropSpec } from "../../catalog/propSpec";
import { themeCatalogProps } from "../../catalog/themeCatalogProps";
import { themeDecorKits } from "../../catalog/themeDecorKits";
import { pickSeeded } from "../../placement/draws";
import { beforeWalls } from "../../placement/roadside";
import type { SectionPlacer } from "../../placement/sectionPlacer";
import { besideDrives } from "../../villages/homes";
import { lampEveryM, streetBenches } from "../../villages/streetBenches";

const lampM = 6.8;
const benchM = 8;

/** Street lamps on alternating sides, and now and then a bench across from one. None of them stands in a drive. */
export function* placeVillageLamps(placer: SectionPlacer): Steps {
  const {
    world: { def, route, theme },
    section: { villages },
    shelf,
  } = placer;
  const kit = themeDecorKits[theme.id];
  const catalog = themeCatalogProps(theme.id);
  const pick = (own: PropSpec, others: readonly PropSpec[], village: number, draw: number) =>
    pickSeeded(
      [own, ...others].filter(({ name }) => shelf.has(name)),
      village,
      draw,
      def.seed,
    )?.name;
  for (const village of villages) {
    const spec = def.villages[village];
    const reachM = villageStreetM(spec);
    const lamp = pick(kit.lamp, catalog.lamps, village, 3);
    const bench = pick(kit.bench, catalog.benches, village, 5);
    const depthM = lamp ? (shelf.size(lamp)?.z ?? 0) : 0;
    const centreM = spec.at * route.length;
    for (let k = 0; k * lampEveryM <= 2 * reachM; k++) {
      yield;
      const atM = centreM - reachM + k * lampEveryM;
      if (!route.loop && (atM < 0 || atM > route.length)) continue;
      const side = k % 2 === 0 ? 1 : -1;
      const lampAtM = besideDrives(placer.world, village, atM, side, 0.3);
      const lateralM = beforeWalls(lampM, depthM);
      const [x, z] = placer.ground.side(lampAtM, side * lateralM);
      // The post of a lamp with an arm stands at its back.
      if (
        lamp &&
        placer.isRoadsideFree(lampAtM, ...placer.ground.side(lampAtM, side * (lateralM + depthM / 2 - 0.2)), 0.3)
      )
        placer.put(lamp, x, z, placer.ground.roadYaw(lampAtM) + (side * Math.PI) / 2);
    }
    if (!bench) continue;
    for (const { atM, side } of streetBenches(placer.world, village)) {
      const [x, z] = placer.ground.side(atM, side * beforeWalls(benchM, shelf.size(bench)?.z ?? 0));
      if (placer.isRoadsideFree(atM, x, z, 0.8))
        placer.put(bench, x, z, placer.ground.roadYaw(atM) + (side * Math.PI) / 2);
    }
  }
}
