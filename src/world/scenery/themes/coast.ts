import { southGroupDensities } from "../catalog/sceneryDensities";
import type { ThemeScene } from "./themeSite";

const formation = "nb_felsformation";
/** A coast has fewer of them than a canyon. */
const formationShare = 0.4;

/** Rocks that stand alone in the land behind the shore. */
function* placeFormations(site: Parameters<ThemeScene>[0]): ReturnType<ThemeScene> {
  const { placer, draw } = site;
  if (site.usable(formation).length === 0) return;
  yield* site.search(formationShare * southGroupDensities.formation, [60, 210], ({ x, z }) => {
    if (!placer.ok(x, z, 7, 50)) return false;
    const scale = 0.6 + 0.6 * draw();
    placer.put(formation, x, z, 2 * Math.PI * draw(), scale, -1.2 * scale, placer.lowGround(x, z, 5 * scale));
    placer.mark(x, z, 7 * scale);
    return true;
  });
}

export const coastScenes: readonly ThemeScene[] = [placeFormations];
