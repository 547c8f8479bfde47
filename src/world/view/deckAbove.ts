import type { WorldLayout } from "../records";

const reachM = 6.1;
const deckM = 0.8;

/** The underside of the lowest road above a place, infinite where there is none. */
export function deckAbove({ index }: Pick<WorldLayout, "index">, x: number, z: number, y: number): number {
  const { xs, zs, alts, count } = index.route;
  let lowest = Infinity;
  index.forSegments({ minX: x - reachM, maxX: x + reachM, minZ: z - reachM, maxZ: z + reachM }, (i) => {
    const j = (i + 1) % count;
    // Nearly every road lies below the camera.
    if (Math.max(alts[i], alts[j]) - deckM <= y) return;
    const [dx, dz] = [xs[j] - xs[i], zs[j] - zs[i]];
    const t = Math.min(1, Math.max(0, ((x - xs[i]) * dx + (z - zs[i]) * dz) / (dx * dx + dz * dz || 1)));
    if (Math.hypot(xs[i] + dx * t - x, zs[i] + dz * t - z) > reachM) return;
    const deck = alts[i] + (alts[j] - alts[i]) * t - deckM;
    if (deck > y) lowest = Math.min(lowest, deck);
  });
  return lowest;
}
