import type { Steps } from "../../../../../core/steps";
import type { Side } from "../../../../records";
import { evenly, findSite, type SiteArea, type SiteCandidate } from "../findSite";
import { placeLandmark } from "../placeLandmark";
import { siteIsClear } from "../siteIsClear";
import type { SitingContext } from "../sitingContext";

const bothSides: readonly Side[] = [1, -1];

export function* siteRockArch(context: SitingContext): Steps {
  const {
    length,
    world: { route },
  } = context;
  const area: SiteArea = {
    from: 0.18 * length,
    to: 0.3 * length,
    step: 80,
    sides: bothSides,
    lats: evenly(110, 260, 30),
    score(x, z, d) {
      const flat = context.flatnessAt(x, z, 24, 9);
      return flat && -(flat.hi - flat.lo) - 0.3 * Math.abs(flat.mid - route.altAt(d));
    },
  };
  placeLandmark(context, "felsbogen", yield* findSite(context, [area], 30), 30, "lo");
}

const deckR = 7;
/** Metres from the viewpoint's middle to where one steps onto the deck, and to its far edge. */
const landingM = 3.5;
const edgeM = 7.5;
const dropM = 3;
const mostOutwardsM = 80;

/** Puts a platform above the valley of a river. */
export function* siteViewpoint(context: SitingContext): Steps {
  const {
    length,
    world: { def, route },
  } = context;
  const areas = [...(def.river ? [def.river] : []), ...def.rivers].map(({ cross }): SiteArea => {
    const c = (cross?.at ?? 0) * length;
    return {
      from: c - 900,
      to: c + 900,
      step: 24,
      sides: bothSides,
      lats: evenly(16, 34, 6),
      score(x, z, d, lat) {
        const { ux, uz } = context.acrossFrom(d, lat > 0 ? 1 : -1);
        const here = context.fineHeightAt(x, z);
        const drop = Math.max(...[20, 35, 55].map((out) => here - context.fineHeightAt(x + ux * out, z + uz * out)));
        const flat = drop < 6 ? undefined : context.flatnessAt(x, z, 4.2, 2.5);
        return flat && drop - 0.5 * Math.abs(flat.mid - route.altAt(d));
      },
    };
  });
  const site = yield* findSite(context, areas, deckR);
  placeLandmark(context, "aussichtspunkt", site && overTheEdge(context, site), deckR, "hi");
}

/**
 * Moves the platform away from the road until its far edge stands out over the slope: roads have level ground beside
 * them.
 */
function overTheEdge(context: SitingContext, site: SiteCandidate): SiteCandidate {
  const side = site.lat > 0 ? 1 : -1;
  const { ux, uz } = context.acrossFrom(site.d, side);
  for (let out = 0; out <= mostOutwardsM; out += 1) {
    const [x, z] = [site.x + ux * out, site.z + uz * out];
    const landing = context.coarseHeightAt(x - ux * landingM, z - uz * landingM);
    if (landing - context.coarseHeightAt(x + ux * edgeM, z + uz * edgeM) < dropM) continue;
    return siteIsClear(context, x, z, deckR) ? { ...site, x, z, lat: site.lat + side * out } : site;
  }
  return site;
}
