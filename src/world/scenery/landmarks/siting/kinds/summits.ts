import type { Steps } from "../../../../../core/steps";
import type { RoutePath } from "../../../../records";
import { roadHalfWidthM } from "../../../../routes/roadProfile";
import { evenly, findSite } from "../findSite";
import { placeLandmark } from "../placeLandmark";
import { siteIsClear } from "../siteIsClear";
import type { SitingContext } from "../sitingContext";

const everyM = 20;
const topSamples = 75;
const climbSamples = 400;
const leastUpM = 150;
const leastDownM = 100;
const apartM = 4000;

/** Route distances of the passes: long climbs end there. */
export function summitsOf(route: RoutePath): number[] {
  const count = Math.floor(route.length / everyM);
  const alts = Array.from({ length: count }, (_, k) => route.altAt(k * everyM));
  const altAt = (k: number) => alts[((k % count) + count) % count];
  const lowest = (k: number, way: -1 | 1) => {
    let low = Infinity;
    for (let i = 1; i <= climbSamples; i++) low = Math.min(low, altAt(k + way * i));
    return low;
  };
  const isTop = (k: number) => {
    for (let i = 1; i <= topSamples; i++) if (altAt(k - i) >= alts[k] || altAt(k + i) > alts[k]) return false;
    return alts[k] - lowest(k, -1) >= leastUpM && alts[k] - lowest(k, 1) >= leastDownM;
  };
  const summits: number[] = [];
  for (let k = 0; k < count; k++) {
    if (!isTop(k)) continue;
    const last = summits.at(-1);
    if (last === undefined || k * everyM - last >= apartM) summits.push(k * everyM);
    else if (alts[k] > route.altAt(last)) summits[summits.length - 1] = k * everyM;
  }
  return summits;
}

const signR = 1.2;
const signLat = roadHalfWidthM + 3.4;

/** Puts a sign for those who come up and a stone cross at each pass. */
export function* siteSummits(context: SitingContext): Steps {
  const {
    placed,
    world: { route },
  } = context;
  for (const summit of summitsOf(route)) {
    yield;
    const at = route.wrap(summit + 12);
    const { x, z, dirX, dirZ } = context.sitePoint(at, signLat);
    if (siteIsClear(context, x, z, signR, { roadM: 6.2 })) {
      placed.push({
        kind: "passschild",
        x,
        y: context.coarseHeightAt(x, z),
        z,
        yaw: Math.atan2(-dirX, -dirZ),
        at,
        lat: signLat,
        r: signR,
      });
    }
    const cross = yield* findSite(
      context,
      [
        {
          from: summit - 120,
          to: summit + 120,
          step: 8,
          sides: [1, -1],
          lats: evenly(14, 34, 4),
          score(atX, atZ, d) {
            const flat = context.flatnessAt(atX, atZ, 3, 2.5);
            return flat && flat.mid - route.altAt(d) - 0.01 * Math.abs(d - summit);
          },
        },
      ],
      3.5,
    );
    placeLandmark(context, "steinkreuz", cross, 3.5, "lo");
  }
}
