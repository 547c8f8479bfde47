import type { Vector3 } from "three";
import { smoothStep } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import type { WorldLayout } from "../../records";

/** Writes the level direction towards the sea as x and y, and as z how much of the view it fills, 0 to 1. */
export type SeaDirection = (x: number, z: number, out: Vector3) => Vector3;

const windowM = 600;

/** Makes a function that finds the sea around a place near the route. Undefined for a world without a coast. */
export function coastBackdrop({
  coast,
  route,
  index,
}: Pick<WorldLayout, "coast" | "route" | "index">): SeaDirection | undefined {
  if (!coast) return undefined;
  const { xs, zs, count, loop, ds } = route;
  const reach = Math.max(1, Math.round(windowM / ds));
  const step = Math.max(1, Math.round(reach / 12));
  const sample = (i: number) => (loop ? ((i % count) + count) % count : clamp(i, 0, count - 1));

  return (x, z, out) => {
    const here = index.nearest(x, z, 300);
    let [sumX, sumZ, samples] = [0, 0, 0];
    for (let k = -reach; here && k <= reach; k += step) {
      const i = sample(here.i + k);
      const [before, after] = [sample(i - 1), sample(i + 1)];
      const [alongX, alongZ] = [xs[after] - xs[before], zs[after] - zs[before]];
      const share = (coast.side * smoothStep(800, 200, coast.extra[i])) / (Math.hypot(alongX, alongZ) || 1);
      sumX -= alongZ * share;
      sumZ += alongX * share;
      samples++;
    }
    const length = Math.hypot(sumX, sumZ);
    return length < 1e-6 ? out.set(0, 0, 0) : out.set(sumX / length, sumZ / length, length / samples);
  };
}
