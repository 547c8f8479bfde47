import type { Steps } from "../../../core/steps";
import type { CatalogEntry } from "../catalog/catalogEntry";
import { isDryAndLevel } from "../../landscape/groundUse";
import { hash3 } from "../../space/random";
import { footprintOf, isInRoadside, isInThings, overlapM } from "../placement/footprint";
import { type HousePlot, housePlot, placeBeside } from "../placement/housePlot";
import { sideBy } from "../placement/spots";
import { villageHomes } from "../villages/homes";
import { type NatureSite, vergeM } from "./natureSite";

const limits = { steepest: 0.3, aboveWaterM: 0.6 };
const besideRoadM = vergeM + 1.5;
const gapM = 0.3;

interface Yard {
  plot: HousePlot;
  /** Other houses of the village. */
  neighbours: readonly HousePlot[];
}

/** What people keep beside their houses: firewood and sledges, barrels and presses, snowmen. */
export function* placeYardThings(site: NatureSite): Steps {
  const {
    placer,
    placer: {
      world: {
        def: { seed },
      },
      section: { villages },
      random,
    },
  } = site;
  const has = {
    haus: site.of("haus").length > 0,
    winzer: site.of("winzer").length > 0,
    dorf: site.of("dorf").length > 0,
  };
  if (!has.haus && !has.winzer && !has.dorf) return;
  for (const village of villages) {
    const { houses } = villageHomes(placer.world, village);
    const plots = houses.map((house) => housePlot(placer, house));
    for (const [i, { kind }] of houses.entries()) {
      if (kind === "church") continue;
      const plot = plots[i];
      const yard = { plot, neighbours: plots.filter((other) => other !== plot) };
      const key = village * 131 + i;
      const pick = hash3(key, seed, 401);
      const side = sideBy(hash3(key, seed, 402));
      if (has.haus && pick < 0.55) {
        const entry = site.pick("haus");
        const awayM = plot.w / 2 + (placer.shelf.size(entry.name)?.z ?? 1) / 2 + gapM;
        keep(site, yard, entry, side * awayM, 0.4 * plot.d * (hash3(i, village, 403) - 0.3), (side * Math.PI) / 2);
      }
      if (has.winzer && pick > 0.4 && pick < 0.9) {
        const entry = site.pick("winzer");
        keep(
          site,
          yard,
          entry,
          -side * (plot.w / 2 + Math.min(site.reachOf(entry), 1.6) + gapM),
          0.3 * plot.d,
          site.jitter(0.3),
        );
      }
      if (has.dorf && pick > 0.55) {
        keep(
          site,
          yard,
          site.pick("dorf"),
          -side * (plot.w / 2 + 1.6 + 2 * hash3(i, village, 405)),
          0.35 * plot.d,
          site.jitter(0.4),
          0.9 + 0.2 * random(),
        );
      }
      yield;
    }
  }
}

/** Puts something beside a house, where nothing else is. */
function keep(
  site: NatureSite,
  { plot, neighbours }: Yard,
  entry: CatalogEntry,
  alongM: number,
  aheadM: number,
  turn: number,
  scale = 1,
): void {
  const {
    placer,
    placer: { world, shelf },
  } = site;
  const size = shelf.size(entry.name);
  if (!size) return;
  const [x, z] = placeBeside(plot, alongM, aheadM);
  const yaw = plot.yaw + turn;
  const reachM = site.reachOf(entry);
  if (world.grid.dRoadAt(x, z) < besideRoadM || !isDryAndLevel(world, x, z, limits, placer.groundAt)) return;
  if (placer.ground.isInEvent(x, z) || placer.ground.isAmongPlants(x, z, reachM)) return;
  const ground = footprintOf({ x, z, yaw, scale }, size);
  const isTaken =
    isInRoadside(placer, ground) ||
    neighbours.some((other) => overlapM(ground, other) > -1) ||
    isInThings(placer, ground);
  if (!isTaken) site.lie(entry, [x, z], yaw, -0.05, scale);
}
