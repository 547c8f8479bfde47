import type { chance } from "../../kit/chance";
import { noise3 } from "../../kit/noise";
import type { Thing } from "../draw/plate";
import { broadleaf, conifer, type Plant, planted, tuft } from "../things/plants";
import type { Place } from "./outdoors";

export const firs = (...colours: number[]): Plant[] => [
  conifer("fir a", colours),
  conifer("fir b", colours, { tiers: 7, widthM: 0.17 }),
  conifer("fir c", colours, { tiers: 5, widthM: 0.23 }),
];
export const trees = (...colours: number[]): Plant[] => [
  broadleaf("tree a", colours),
  broadleaf("tree b", colours, { crown: [0.28, 0.4, 0.28], middle: 0.58 }),
  broadleaf("tree c", colours, { crown: [0.4, 0.32, 0.38], middle: 0.64, clumps: 18 }),
];
/** Trees that stand so far away that one sees no leaves. */
export const farTrees = (...colours: number[]): Plant[] => [
  broadleaf("far a", colours, { clumps: 8, detail: 1 }),
  broadleaf("far b", colours, { crown: [0.28, 0.4, 0.28], middle: 0.58, clumps: 8, detail: 1 }),
];

interface Wood {
  seed: string;
  plants: readonly Plant[];
  count: number;
  heightM: readonly [number, number];
  /** Least and greatest distance from the viewer, in metres. */
  from: number;
  to: number;
  /** Size of groves, and how much of the land they take. */
  groveM?: number;
  share: number;
  roomM?: number;
  isAllowed?: (x: number, z: number, height: number) => boolean;
}

/** Plants trees in groves in front of the viewer, none on the road. */
export function wood({ road, land, view: { at, to } }: Place, trees: Wood): Thing[] {
  const { seed, plants, count, heightM, from, to: last, groveM = 60, share, roomM = 8, isAllowed = () => true } = trees;
  const heading = Math.atan2(to[0] - at[0], to[2] - at[2]);
  const where = (draw: ReturnType<typeof chance>) => {
    const away = Math.sqrt(draw.between(from * from, last * last));
    const angle = heading + draw.between(-0.75, 0.75);
    const [x, z] = [at[0] + Math.sin(angle) * away, at[2] + Math.cos(angle) * away];
    const isGrove = noise3(x / groveM, z / groveM, 0, seed.length) > 1 - share - 0.08 + 0.16 * draw();
    return isGrove && road.nearest(x, z).distance > roomM && isAllowed(x, z, land(x, z))
      ? ([x, z] as const)
      : undefined;
  };
  return planted({ seed, plants, count, heightM, land, where });
}

/** Grass near the viewer, in the colours of the ground. */
export function grass(place: Place, root: number, tips: readonly number[]): Thing[] {
  const plants = ["a", "b", "c"].map((seed) => tuft(seed, root, tips));
  return wood(place, {
    seed: "grass",
    plants,
    count: 2600,
    heightM: [0.15, 0.42],
    from: 1.5,
    to: 45,
    share: 0.8,
    groveM: 5,
    roomM: 3.6,
  });
}
