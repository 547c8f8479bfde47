import type { RoutePath } from "../src/world/records";

const stepM = 20;

/**
 * Distances of the tops that stand at least 150 m above the lowest point of the 8 km before them, and at least 100 m
 * above that of the 8 km after them.
 */
export function summits(route: RoutePath): number[] {
  const alts = altitudes(route);
  const around = (k: number, steps: number) =>
    Array.from({ length: Math.abs(steps) }, (_, i) => alts.at((k + Math.sign(steps) * (i + 1)) % alts.length)!);
  return alts.flatMap((alt, k) => {
    const isTop = Math.max(...around(k, -75)) < alt && Math.max(...around(k, 75)) <= alt;
    return isTop && alt - Math.min(...around(k, -400)) >= 150 && alt - Math.min(...around(k, 400)) >= 100
      ? [k * stepM]
      : [];
  });
}

/** Most metres gained over 400 to 8,000 m with a mean grade of at least 3.5 %. */
export function biggestClimb(route: RoutePath): number {
  const alts = altitudes(route);
  let best = 0;
  for (let to = 20; to < alts.length; to++) {
    for (let from = Math.max(0, to - 400); from <= to - 20; from++) {
      const gainM = alts[to] - alts[from];
      if (gainM > best && gainM >= 0.035 * (to - from) * stepM) best = gainM;
    }
  }
  return best;
}

function altitudes(route: RoutePath): number[] {
  return Array.from({ length: Math.floor(route.length / stepM) }, (_, k) => route.altAt(k * stepM));
}
