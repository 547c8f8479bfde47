import type { Steps } from "../../../core/steps";
import { deepWaterAt } from "../../landscape/groundUse";
import type { Place } from "../../records";
import { placeBeside } from "../placement/housePlot";
import { beforeWater, type Shore, shorelineOf } from "../placement/shoreline";
import { searchShore } from "../water/waterLife";
import { WaterSite } from "../water/waterSite";
import { natureDensity, type NatureGroup } from "./natureGroups";
import { type NatureSite, vergeM } from "./natureSite";

/** Distances from the water at which a bank is looked for, in metres. */
const bankM = { nearest: 1, farthest: 16, every: 1.5 };
const bankSlope = 0.28;
const dryM = 0.7;
const nearRiders = { withinM: 90, looks: 5 };
const shedFloorM = 0.25;
const shedRoadM = vergeM + 8;
const floatingM = { nearest: 25, farthest: 145, free: 6, taken: 8, deep: 1.2, around: 4 };

function* alongShore(
  site: NatureSite,
  group: NatureGroup,
  { withinM, looks }: { withinM: number; looks?: number },
  take: (shore: Shore) => boolean,
): Steps {
  const { placer } = site;
  const perKm = natureDensity[group]?.[placer.world.theme.id];
  const shoreline = perKm && site.of(group).length > 0 ? yield* shorelineOf(placer) : undefined;
  if (perKm && shoreline) yield* searchShore(site, shoreline, { perKm, tries: 14, withinM, looks }, take);
}

/** The nearest dry and level ground. Undefined where the shore is steep or too wide. */
function bankOf(
  {
    placer: {
      groundAt,
      world: { grid },
    },
  }: NatureSite,
  shore: Shore,
): Place | undefined {
  for (let backM = bankM.nearest; backM <= bankM.farthest; backM += bankM.every) {
    const place = beforeWater(shore, backM);
    if (groundAt(...place) > shore.levelM + dryM && grid.slopeAt(...place) < bankSlope) return place;
  }
  return undefined;
}

const toWater = ({ outX, outZ }: Shore): number => Math.atan2(outX, outZ);

/** Fire pits, canoes on the bank and life rings. */
export function* placeBankThings(site: NatureSite): Steps {
  yield* alongShore(site, "ufer", nearRiders, (shore) => {
    const bank = bankOf(site, shore);
    const entry = site.pick("ufer");
    if (!bank || !site.hasRoom(...bank, Math.min(1.4, site.reachOf(entry)), 4)) return false;
    const yaw = toWater(shore) + (entry.name.includes("kanu") ? Math.PI / 2 + site.jitter(0.3) : site.jitter(0.15));
    if (!site.lie(entry, bank, yaw)) return false;
    if (entry.name.includes("feuer")) site.tread({ x: bank[0], z: bank[1], yaw }, 0, 1.9);
    return true;
  });
}

/** Sheds that open onto the water. */
export function* placeBoatSheds(site: NatureSite): Steps {
  const { placer } = site;
  yield* alongShore(site, "schuppen", nearRiders, (shore) => {
    const bank = bankOf(site, shore);
    const entry = site.pick("schuppen");
    if (!bank || !placer.ground.isFreeAtRace(...bank, 2.5, vergeM + 6)) return false;
    const yaw = toWater(shore);
    const [x, z] = placeBeside({ ...shore, yaw }, 0, 0.1 * (placer.shelf.size(entry.name)?.z ?? 7));
    if (placer.ground.isTaken(x, z, 3.5) || placer.world.grid.dRoadAt(x, z) < shedRoadM) return false;
    return site.stand(entry, [x, z], yaw, 0, 1, shore.levelM + shedFloorM);
  });
}

/** Canoes and bathing platforms on the water. */
export function* placeFloatingThings(site: NatureSite): Steps {
  const {
    placer,
    placer: { random },
  } = site;
  if (site.of("see").length === 0) return;
  const water = new WaterSite(placer);
  yield;
  yield* alongShore(site, "see", { withinM: floatingM.farthest }, ({ atM, side, roadM }) => {
    const fromM = Math.max(floatingM.nearest, roadM);
    const [x, z] = placer.ground.side(atM, side * (fromM + random() * (floatingM.farthest - fromM)));
    const levelM = water.hasRoom(x, z, floatingM.free)
      ? deepWaterAt(placer.world, x, z, floatingM.deep, floatingM.around)
      : undefined;
    if (levelM === undefined) return false;
    const { name } = site.pick("see");
    placer.ground.mark(x, z, floatingM.taken);
    return placer.float(name, x, z, 2 * Math.PI * random(), levelM, name.includes("kanu") ? 1 : 0.2);
  });
}
