import { lerp } from "../../../core/easing";
import type { Point } from "../../mesh/polygons";
import type { VillageHouse } from "../../records";
import { type Facets, type Frame, inFrame } from "./facets";
import { houseColours as colours } from "./houseColours";
import { gableTopM, type RoofShape } from "./houseRoof";
import type { HouseSurface } from "./houseSurfaces";

const quarter = Math.PI / 2;

/** What a wall is made of. */
export interface Wall {
  colour: number;
  surface?: HouseSurface;
}

/**
 * What all walls of a house look like: `below` up to the height `splitM`, and `above` from there. `tone` is their
 * brightness, which differs a little from house to house.
 */
export interface Coat {
  below: Wall;
  above: Wall;
  splitM: number;
  tone: number;
}

export const plinth: Wall = { colour: colours.plinth, surface: "stones" };
export const baseM = 0.6;
/** Height up to which rain splashes dirt on to a wall. */
export const cleanM = 1.2;
/** Height of the darker strip at the top of a wall, below a roof that stands out. */
const shadeM = 0.75;
export const stain = (y: number): number => 0.6 + 0.4 * Math.min(1, (y - 0.2) / (cleanM - 0.2));

/** Adds side walls, and two fronts that reach up to the ridge, on a base of stone. */
export function addWalls(
  walls: Facets,
  frame: Frame,
  house: VillageHouse,
  shape: RoofShape,
  { below, above, splitM, tone }: Coat,
): void {
  const { w, h, d } = house;
  const [x, z, top, roofM] = [w / 2, d / 2, h + 0.2, shape.highM];
  const highest = gableTopM(house, shape);
  const eaves = top - shadeM;
  const split = Math.min(splitM, eaves);
  const levels = [0.2, baseM, cleanM, split, eaves].sort((a, b) => a - b);
  for (const turn of [0, Math.PI]) {
    const [front, side] = [inFrame(frame, 0, 0, 0, turn), inFrame(frame, 0, 0, 0, turn + quarter)];
    const band = (from: number, to: number, wall: Wall, low: number, high: number) => {
      const light = [low * tone, low * tone, high * tone, high * tone];
      walls.add(
        side,
        [
          [-z, from, x],
          [z, from, x],
          [z, to, x],
          [-z, to, x],
        ],
        wall.colour,
        light,
        wall,
      );
      return light;
    };
    for (let i = 1; i < levels.length; i++) {
      const [from, to] = [levels[i - 1], levels[i]];
      if (to - from < 0.01) continue;
      const wall = from < baseM ? plinth : from < split ? below : above;
      const light = band(from, to, wall, stain(from), stain(to));
      walls.add(
        front,
        [
          [-x, from, z],
          [x, from, z],
          [x, to, z],
          [-x, to, z],
        ],
        wall.colour,
        light,
        wall,
      );
    }
    band(eaves, top, above, 1, 0.5);
    const gable = (points: readonly Point[], light: readonly number[]) => {
      const cut = cutAbove(points, light, highest);
      if (cut.points.length > 2) walls.add(front, cut.points, above.colour, cut.light, above);
    };
    gable(
      [
        [-x, eaves, z],
        [x, eaves, z],
        [0, eaves + roofM, z],
      ],
      [tone, tone, tone],
    );
    const shade = [tone, tone, 0.55 * tone, 0.55 * tone];
    gable(
      [
        [0, eaves + roofM, z],
        [x, eaves, z],
        [x, top, z],
        [0, top + roofM, z],
      ],
      shade,
    );
    gable(
      [
        [-x, eaves, z],
        [0, eaves + roofM, z],
        [0, top + roofM, z],
        [-x, top, z],
      ],
      shade,
    );
  }
}

const drip = { halfM: 0.13, highM: 0.85, besideM: 0.14 };

/**
 * Adds the dirt below the ends of a window's sill, where water runs off. The wall looks along its frame's z; the
 * window's middle is at `x`, its sill at `y`.
 */
export function addDrips(
  walls: Facets,
  wall: Frame,
  [x, y, z]: Point,
  width: number,
  { below, above, splitM, tone }: Coat,
): void {
  const { halfM, highM, besideM } = drip;
  const isAbove = y > splitM;
  const { colour, surface } = isAbove ? above : below;
  const foot = Math.max(y - highM, isAbove ? splitM : cleanM);
  for (const side of [-1, 1]) {
    const at = x + side * (width / 2 + besideM);
    const end: Point = [at - 0.03 * side, foot, z];
    walls.add(wall, [[at - halfM, y, z], end, [at, y, z]], colour, [tone, tone, 0.66 * tone], { surface });
    walls.add(wall, [[at, y, z], end, [at + halfM, y, z]], colour, [0.66 * tone, tone, tone], { surface });
  }
}

/** Returns what is left of a face, and of its light, below a height. */
function cutAbove(
  points: readonly Point[],
  light: readonly number[],
  highest: number,
): { points: Point[]; light: number[] } {
  const left = { points: [] as Point[], light: [] as number[] };
  points.forEach((point, i) => {
    const next = (i + 1) % points.length;
    const [from, to] = [point[1], points[next][1]];
    if (from <= highest) {
      left.points.push(point);
      left.light.push(light[i]);
    }
    if (from <= highest === to <= highest) return;
    const share = (highest - from) / (to - from);
    left.points.push([lerp(point[0], points[next][0], share), highest, lerp(point[2], points[next][2], share)]);
    left.light.push(lerp(light[i], light[next], share));
  });
  return left;
}

const dripLine = { wideM: 0.55, aboveM: 0.06, stones: 0x6e675b };

/**
 * Adds a strip of bare, dark ground around a house: where rain drips from the eaves nothing grows, and little light
 * falls below the wall. Without it, houses seem to hover.
 */
export function addDripLine(
  walls: Facets,
  frame: Frame,
  { w, d }: VillageHouse,
  groundBelow: (place: Frame) => number,
  snow: number | undefined,
): void {
  for (let side = 0; side < 4; side++) {
    const [halfM, outM] = side & 1 ? [d / 2, w / 2] : [w / 2, d / 2];
    const wall = inFrame(frame, 0, 0, 0, side * quarter);
    const at = (x: number, z: number): Point => [x, groundBelow(inFrame(wall, x, 0, z)) + dripLine.aboveM, z];
    const pieces = 3;
    for (let i = 0; i < pieces; i++) {
      const [from, to] = [(2 * i) / pieces - 1, (2 * (i + 1)) / pieces - 1];
      const edge = outM + dripLine.wideM;
      walls.add(
        wall,
        [
          at(from * (halfM + dripLine.wideM), edge),
          at(to * (halfM + dripLine.wideM), edge),
          at(to * halfM, outM),
          at(from * halfM, outM),
        ],
        snow ?? dripLine.stones,
        [0.75, 0.75, 0.25, 0.25],
      );
    }
  }
}
