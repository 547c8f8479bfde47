import { fract } from "../../../../core/numbers";
import type { WorldLayout } from "../../../records";
import type { InstancePlacement } from "../../placements";
import {
  brickMuseum,
  clearOfEggSpots,
  clearOfRoads,
  type PlazaFrame,
  plazaHeightAt,
  plazaToWorld,
} from "../../sites/plaza";
import { isInPit, pitM } from "../../sites/treePits";
import { shirtColors } from "../../street/props/people";

/** Metres along the square and across it. */
type Spot = readonly [along: number, across: number];

const row = (alongs: readonly number[], across: number): Spot[] => alongs.map((along) => [along, across]);

/**
 * A row of trees behind the choir, where the square ends above the river's meadow: its place along the square, and that
 * of each tree across it. Benches stand between them.
 */
const [riverEdgeAlong, riverEdgeTrees] = [88.9, Array.from({ length: 12 }, (_, i) => 46 + 11 * i)];

const treeSpots: readonly Spot[] = [
  ...row([-199, -186, -173, -160, -147], 12.5),
  [-209, 30],
  [-209, 50],
  [-209, 70],
  ...row([-193, -177, -161], 42),
  ...row([-193, -177, -161], 64),
  ...row([-199, -185, -171, -157, -143, -129], 91),
  ...row([-60, -40, -20, 0, 20, 40], 170),
  ...row([-347, -331, -315, -299, -283], 94),
  ...riverEdgeTrees.map((across): Spot => [riverEdgeAlong, across]),
  ...row([62, 74], 15.4),
  [113, 62],
  [121, 96],
  [130, 74],
  [137, 118],
  [146, 56],
  [155, 90],
];
const lampSpots: readonly Spot[] = [
  [-200, 22],
  [-150, 26],
  [-190, 60],
  [-150, 70],
  [-180, 88],
  [-130, 88],
  [-70, 14],
  [-10, 14],
  [50, 14],
  [-60, 168],
  [20, 168],
  [87.2, 40.5],
  [87.2, 73.5],
  [87.2, 106.5],
];
const benchSpots: readonly (readonly [...Spot, yaw: number])[] = [
  [-192.5, 16.5, Math.PI],
  [-166.5, 16.5, Math.PI],
  ...[-192, -178, -164, -150, -136].map((along) => [along, 95, Math.PI] as const),
  [-209, 42, -Math.PI / 2],
  [-209, 62, -Math.PI / 2],
  [45, 17.8, 0],
  [53, 17.8, 0],
  ...riverEdgeTrees.slice(0, 6).map((across) => [riverEdgeAlong, across + 5.5, Math.PI / 2] as const),
];
/** Flower beds between trees: before the brick museum, and beside the road. */
const bedSpots: readonly Spot[] = [...[42, 64].flatMap((across) => row([-185, -169], across)), ...row([68, 80], 15.4)];
/** Banners in a line before the museum's glass front, in sight between the trees. */
const bannerSpots = row([-192, -178, -164, -150, -136], 86);
const fountainSpots: readonly Spot[] = [[-130, 32]];
/** Half a bed's length and depth, and a fountain's radius. */
export const [bedHalf, fountainM] = [[3.5, 0.9], 4.2] as const;
const feetM = 0.25;
/** Where people gather: how many try to find room within `r` metres. */
const groups: readonly { at: Spot; count: number; r: number; seed: number }[] = [
  { at: [-170, 30], count: 9, r: 7, seed: 1 },
  { at: [-140, 55], count: 7, r: 6, seed: 2 },
  { at: [-180, 95], count: 8, r: 6, seed: 3 },
  { at: [-112, 70], count: 10, r: 8, seed: 4 },
  { at: [-60, 13], count: 6, r: 5, seed: 5 },
  { at: [30, 14], count: 5, r: 5, seed: 6 },
  { at: [-20, 165], count: 8, r: 7, seed: 7 },
  { at: [56, 12.8], count: 6, r: 3.5, seed: 8 },
  { at: [80, 44], count: 7, r: 5, seed: 9 },
  { at: [80, 60], count: 5, r: 4, seed: 10 },
];

export interface PlazaPlaces {
  trees: InstancePlacement[];
  lamps: InstancePlacement[];
  people: InstancePlacement[];
  /** From here on, places count along the square and across it, not in the world. */
  benches: { along: number; across: number; yaw: number }[];
  bollards: Spot[];
  beds: Spot[];
  banners: Spot[];
  fountains: Spot[];
}

/** Whether a place is clear of flower beds, fountains and the masts of banners. */
export function clearOfFurniture(along: number, across: number, marginM: number): boolean {
  return (
    fountainSpots.every((spot) => Math.hypot(along - spot[0], across - spot[1]) > fountainM + marginM) &&
    bannerSpots.every((spot) => Math.hypot(along - spot[0], across - spot[1]) > marginM) &&
    bedSpots.every(
      (spot) => Math.abs(along - spot[0]) > bedHalf[0] + marginM || Math.abs(across - spot[1]) > bedHalf[1] + marginM,
    )
  );
}

/** Whether somebody would stand behind the museum's glass front, or halfway through it. */
function isInMuseum([along, across]: Spot): boolean {
  const {
    along: [from, to],
    across: [front],
  } = brickMuseum;
  return along > from && along < to && across > front - feetM;
}

/** Moves the place of somebody who would stand in the earth around a tree to just beside it. */
function besidePit([along, across]: Spot, trees: readonly Spot[]): Spot {
  const reachM = pitM.square / 2 + feetM;
  const tree = trees.find(([x, z]) =>
    isInPit({ x, z, dx: 1, dz: 0, sizeM: pitM.square }, { x: along, z: across }, feetM),
  );
  if (!tree) return [along, across];
  const [da, dc] = [along - tree[0], across - tree[1]];
  return Math.abs(da) > Math.abs(dc)
    ? [tree[0] + reachM * (Math.sign(da) || 1), across]
    : [along, tree[1] + reachM * (Math.sign(dc) || 1)];
}

const isOpenOn =
  (world: WorldLayout, frame: PlazaFrame) =>
  (marginM: number) =>
  ([along, across]: readonly [number, number, ...unknown[]]): boolean =>
    clearOfEggSpots(frame, along, across, marginM) && clearOfRoads(world, frame, along, across);

/**
 * Squares of earth around trees that stand in the square's paving: their places in the world (`x`, `z`) and on the
 * square (`along`, `across`), and their height above it.
 */
export function plazaPits(
  world: WorldLayout,
  frame: PlazaFrame,
): { x: number; z: number; along: number; y: number; across: number }[] {
  return treeSpots.filter(isOpenOn(world, frame)(4)).flatMap(([along, across]) => {
    const [x, z] = plazaToWorld(frame, along, across);
    const y = plazaHeightAt(world, x, z);
    return y === undefined ? [] : [{ x, z, along, y: y - frame.y, across }];
  });
}

/**
 * What stands on the square. All but the benches are left out where a hidden scene needs the room or another road
 * passes.
 */
export function plazaPlaces(
  world: WorldLayout,
  frame: PlazaFrame,
  heightAt: (x: number, z: number) => number,
): PlazaPlaces {
  const isOpen = isOpenOn(world, frame);
  const stand = (
    [along, across]: readonly [number, number, ...unknown[]],
    yaw: number,
    s: number,
    c: number,
  ): InstancePlacement => {
    const [x, z] = plazaToWorld(frame, along, across);
    return { x, y: plazaHeightAt(world, x, z) ?? heightAt(x, z), z, yaw, s, c };
  };
  const heading = Math.atan2(frame.uz, frame.ux);
  const planted = treeSpots.filter(isOpen(4));
  return {
    trees: planted.map((spot) => {
      const o = fract(43758.5453 * Math.sin(12.9898 * spot[0] + 78.233 * spot[1]));
      return stand(spot, 6.28 * o, 0.95 + 0.3 * o, Math.floor(16777215 * o));
    }),
    lamps: lampSpots.filter(isOpen(1)).map((spot) => stand(spot, -heading, 1, 0)),
    people: groups.flatMap(({ at, count, r, seed }) => {
      const draw = congruentRandom(seed);
      return Array.from({ length: count }, () => {
        const angle = 6.283 * draw();
        const away = r * Math.sqrt(draw());
        const spot: Spot = [at[0] + away * Math.cos(angle), at[1] + away * Math.sin(angle)];
        if (
          !isOpen(0.5)(spot) ||
          !clearOfFurniture(...spot, 0.4) ||
          plazaHeightAt(world, ...plazaToWorld(frame, ...spot)) === undefined
        )
          return [];
        const person = stand(
          besidePit(spot, planted),
          6.283 * draw(),
          0.94 + 0.12 * draw(),
          shirtColors[Math.floor(16 * draw())],
        );
        person.y += 0.02;
        // Left out only now that all random numbers are drawn, so that the people who follow keep their places.
        return isInMuseum(spot) ? [] : [person];
      }).flat();
    }),
    benches: benchSpots.map(([along, across, yaw]) => ({ along, across, yaw })),
    bollards: Array.from({ length: 67 }, (_, i): Spot => [-124 + 3.2 * i, 8.4]).filter(isOpen(0.3)),
    beds: bedSpots.filter(isOpen(4)),
    banners: bannerSpots.filter(isOpen(1)),
    fountains: fountainSpots.filter(isOpen(fountainM)),
  };
}

/** Random numbers from 0 to 1. Each group of people has its own, so that one more person moves nobody elsewhere. */
function congruentRandom(seed: number): () => number {
  let state = 9301 * seed + 49297;
  return () => (state = (9301 * state + 49297) % 233280) / 233280;
}
