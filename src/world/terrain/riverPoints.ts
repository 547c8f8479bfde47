import type { Place, RiverSpec, RoutePath } from "../records";
import { hash3 } from "../space/random";

/** The course of a river: its own points, or a winding line across the road. `river` counts the route's rivers. */
export function riverPoints(
  { points, cross }: RiverSpec,
  route: RoutePath,
  seed: number,
  river: number,
): readonly Place[] {
  if (points || !cross) return points ?? [];
  const { at, angle = 75, length = 2600, meander = 70 } = cross;
  const { x, z, dirX, dirZ } = route.pointAt(at * route.length);
  const turn = (angle * Math.PI) / 180;
  const alongX = dirX * Math.cos(turn) - dirZ * Math.sin(turn);
  const alongZ = dirZ * Math.cos(turn) + dirX * Math.sin(turn);
  const phase = hash3(river, 5, seed) * 6.28;
  const wave = (2 * Math.PI * 1.6) / length;
  const pieces = Math.max(4, Math.round(length / 220));
  return Array.from({ length: pieces + 1 }, (_, piece) => {
    const way = length * (piece / pieces - 0.5);
    const aside = meander * (Math.sin(wave * way) + 0.45 * (Math.sin(2.3 * wave * way + phase) - Math.sin(phase)));
    return [x + alongX * way - alongZ * aside, z + alongZ * way + alongX * aside] as const;
  });
}
