import type { Steps } from "../../../../../core/steps";
import type { Side, VillageSpec } from "../../../../records";
import { evenly, findSite, type SiteArea } from "../findSite";
import { placeLandmark } from "../placeLandmark";
import type { SitingContext } from "../sitingContext";

const bothSides: readonly Side[] = [1, -1];

/** Puts the castle on the hill that stands out most in one stretch of the lap. */
export function* siteCastle(context: SitingContext): Steps {
  const {
    length,
    world: { route },
  } = context;
  const area: SiteArea = {
    from: 0.36 * length,
    to: 0.5 * length,
    step: 60,
    sides: bothSides,
    lats: evenly(95, 295, 25),
    score(x, z, d) {
      const flat = context.flatnessAt(x, z, 24.8, 11);
      return flat && flat.hi - route.altAt(d) + 1.5 * (flat.mid - context.heightAround(x, z, 90, [0, 1, 2, 3, 4, 5]));
    },
  };
  placeLandmark(context, "burg", yield* findSite(context, [area], 31), 31, "hi");
}

function villagesWithoutChurch({ world: { def }, length }: SitingContext): { v: number; side: Side }[] {
  const sideOf = ({ side }: VillageSpec): Side => (side === "out" ? 1 : side);
  return def.villages
    .filter(({ church }) => !church)
    .map((village) => ({ v: village.at * length, side: sideOf(village) }));
}

export function* siteWoodenChurch(context: SitingContext): Steps {
  const { route } = context.world;
  const areas = villagesWithoutChurch(context).map(({ v, side }): SiteArea => ({
    from: v - 450,
    to: v + 450,
    step: 20,
    sides: [side, side === 1 ? -1 : 1],
    lats: evenly(40, 110, 10),
    score(x, z, d) {
      const flat = context.flatnessAt(x, z, 12, 3.5);
      return flat && -0.02 * Math.abs(d - v) - 4 * (flat.hi - flat.lo) + 0.5 * (flat.mid - route.altAt(d));
    },
  }));
  placeLandmark(context, "holzkirche", yield* findSite(context, areas, 15), 15, { doorM: 9 });
}

export function* siteMarketSquare(context: SitingContext): Steps {
  const { route } = context.world;
  const areas = villagesWithoutChurch(context).map(({ v, side }): SiteArea => ({
    from: v - 220,
    to: v + 220,
    step: 20,
    sides: [side === 1 ? -1 : 1, side],
    lats: evenly(38.6, 68.6, 10),
    score(x, z, d) {
      const flat = context.flatnessAt(x, z, 24, 4);
      return flat && -0.03 * Math.abs(d - v) - 3 * (flat.hi - flat.lo) - Math.abs(flat.mid - route.altAt(d));
    },
  }));
  placeLandmark(context, "marktplatz", yield* findSite(context, areas, 30, { roadM: 7.6 }), 30, { doorM: 3 });
}

export function* siteWindmill(context: SitingContext): Steps {
  const {
    length,
    world: { route },
  } = context;
  const area: SiteArea = {
    from: 0.03 * length,
    to: 0.16 * length,
    step: 110,
    sides: bothSides,
    lats: [90, 170, 250],
    score(x, z, d) {
      const flat = context.flatnessAt(x, z, 8.4, 4);
      return (
        flat &&
        2 * (flat.mid - context.heightAround(x, z, 70, [0, 1.57, 3.14, 4.71])) + 0.5 * (flat.mid - route.altAt(d))
      );
    },
  };
  placeLandmark(context, "windmuehle", yield* findSite(context, [area], 12), 12, { doorM: 5.5 });
}
