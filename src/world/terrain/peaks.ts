import { smoothStep } from "../../core/easing";
import type { RoutePath } from "../records";

export interface Peak {
  x: number;
  z: number;
}

const stepM = 50;
/** Samples to each side that a summit has to overlook. */
const view = 60;
const prominenceM = 80;
const reachM = 650;

/** The summits of a loop. Of a flat top the first sample counts. */
export function findPeaks(route: RoutePath): Peak[] {
  if (!route.loop || route.maxAlt - route.minAlt < prominenceM) return [];
  const count = Math.floor(route.length / stepM);
  const alts = Array.from({ length: count }, (_, k) => route.altAt(k * stepM));
  const isPeak = (alt: number, k: number) => {
    let lowest = alt;
    for (let away = -view; away <= view; away++) {
      const other = (k + away + count * view) % count;
      if (alts[other] > alt || (away < 0 && alts[other] === alt && other !== k)) return false;
      lowest = Math.min(lowest, alts[other]);
    }
    return alt - lowest >= prominenceM;
  };
  return alts.flatMap((alt, k) => (isPeak(alt, k) ? [route.pointAt(k * stepM)] : [])).map(({ x, z }) => ({ x, z }));
}

/** Share of the relief that is left: around summits the view is open. */
export function peakOpen(peaks: readonly Peak[], x: number, z: number): number {
  let open = 1;
  for (const peak of peaks) {
    const dx = Math.abs(peak.x - x);
    const dz = Math.abs(peak.z - z);
    if (dx < reachM && dz < reachM)
      open = Math.min(open, 1 - 0.7 * (1 - smoothStep(0.3 * reachM, reachM, Math.sqrt(dx * dx + dz * dz))));
  }
  return open;
}
