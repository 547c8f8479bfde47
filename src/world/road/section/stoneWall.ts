import { BufferAttribute, BufferGeometry } from "three";
import { smoothStep } from "../../../core/easing";
import type { RoutePath, RoutePoint } from "../../records";
import { newIndex } from "../../mesh/joinGeometries";
import type { Triple } from "../../mesh/polygons";
import { hash3 } from "../../space/random";
import type { SectionStart } from "./extrude";
import type { Profile } from "./profiles";

/** Metres of wall in one repeat of the stones' image, on all sides, as on bridges. */
const repeatM = 2.4;
/** Length of the shortest and the longest stone in the top row. */
const [shortestM, longestM] = [0.5, 1.1];

const point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };

/** How a wall of one world looks and ends. */
export interface WallLook {
  /** Ground on which the wall stands, instead of at the road's altitude. */
  ground?: (x: number, z: number) => number;
  /** Whether nothing follows at its start and at its end: a free end has a post. */
  ends?: readonly [boolean, boolean];
  /** Change of colour on the top of the wall, where moss or snow has grown to this share, 0 to 1. */
  top?: (growth: number) => Readonly<Triple>;
}

const bare: Readonly<Triple> = [0, 0, 0];
/** Half of a post's side, and how far it stands out above the wall. */
export const [postHalfM, postRiseM] = [0.34, 0.28];

/**
 * Builds a wall along the road that is closed at both ends. Each stone of its top row has its own length and height.
 * The profile has four points: from its foot over the top to the other foot.
 */
export function stoneWall(
  route: RoutePath,
  a: number,
  b: number,
  profile: Profile,
  start: SectionStart,
  { ground, ends = [false, false], top: topColour = () => bare }: WallLook = {},
): BufferGeometry {
  const joints = jointsBetween(a, b);
  const stones = joints.length - 1;
  const lats = profile.map(([lat]) => lat);
  const [foot, top] = [profile[0][1], profile[1][1]];
  const draw = (k: number, n: number) => hash3(k, Math.floor(a), n);
  const frames = joints.map((d) => {
    const { x, z, dirX, dirZ, alt } = route.pointAt(d, point);
    const middle = (lats[0] + lats[3]) / 2;
    return {
      x: x - start.x,
      z: z - start.z,
      dirX,
      dirZ,
      y: ground ? ground(x - dirZ * middle, z + dirX * middle) : alt,
      along: d - start.uvM,
    };
  });
  const weathered = (joint: number) => 0.12 * (draw(joint, 936) - 0.5);
  const caps = joints.map((_, joint) => topColour(draw(joint, 937)));
  const walls = new Quads(4 * stones + 1 + 5 * ends.filter(Boolean).length);
  let tone = 0;
  const corner = (
    joint: number,
    lat: number,
    h: number,
    u: number,
    v: number,
    colour: Readonly<Triple> = bare,
    aheadM = 0,
  ) => {
    const { x, y, z, dirX, dirZ } = frames[joint];
    // Splashed earth and damp darken the foot.
    const damp = 0.36 * (1 - smoothStep(foot + 0.1, foot + 0.75, h));
    walls.add(
      x - dirZ * lat + dirX * aheadM,
      y + h,
      z + dirX * lat + dirZ * aheadM,
      u / repeatM,
      v / repeatM,
      colour,
      tone - damp,
    );
  };

  // Height of the stone before; at both ends of the wall, that of its foot.
  let before = foot;
  for (let k = 0; k <= stones; k++) {
    const height = top + 0.05 * (draw(k, 931) - 0.5);
    const tilt = 0.02 * (draw(k, 932) - 0.5);
    tone = 0.24 * (draw(k, 935) - 0.5);
    const from = k < stones ? height - tilt : foot;
    // Between two stones one sees the side of the higher one, and at the ends the whole wall.
    const [near, far] = from > before ? [lats[3], lats[0]] : [lats[0], lats[3]];
    const [low, high] = from > before ? [before, from] : [from, before];
    corner(k, near, low, near, low);
    corner(k, near, high, near, high);
    corner(k, far, high, far, high);
    corner(k, far, low, far, low);
    if (k === stones) break;

    const to = (before = height + tilt);
    const [u0, u1] = [frames[k].along, frames[k + 1].along];
    for (let j = 0; j < 3; j++) {
      const [lat0, lat1] = [lats[j], lats[j + 1]];
      const [isTop, rises, falls] = [j === 1, j === 0, j === 2];
      const [colour, nextColour] = isTop ? [caps[k], caps[k + 1]] : [bare, bare];
      // Each stone's top has a tone of its own. On the sides of the wall, the tone changes gradually: stripes from top
      // to foot would make them look like boards.
      const ownTone = tone;
      tone = isTop ? ownTone : weathered(k);
      // The image follows the height on upright faces, and the depth on the top.
      corner(k, lat0, rises ? foot : from, u0, isTop ? lat0 : rises ? foot : from, colour);
      corner(k, lat1, falls ? foot : from, u0, isTop ? lat1 : falls ? foot : from, colour);
      if (!isTop) tone = weathered(k + 1);
      corner(k + 1, lat1, falls ? foot : to, u1, isTop ? lat1 : falls ? foot : to, nextColour);
      corner(k + 1, lat0, rises ? foot : to, u1, isTop ? lat0 : rises ? foot : to, nextColour);
      tone = ownTone;
    }
  }

  ends.forEach((isOpen, end) => {
    if (!isOpen) return;
    const joint = end * stones;
    const [middle, high] = [(lats[0] + lats[3]) / 2, top + postRiseM];
    const round = [
      [-1, -1],
      [-1, 1],
      [1, 1],
      [1, -1],
    ].map(([side, ahead]) => [middle + side * postHalfM, ahead * postHalfM] as const);
    round.forEach(([lat, ahead], i) => {
      const [nextLat, nextAhead] = round[(i + 1) % 4];
      const [u0, u1] = [2 * postHalfM * i, 2 * postHalfM * (i + 1)];
      corner(joint, lat, foot, u0, foot, bare, ahead);
      corner(joint, lat, high, u0, high, bare, ahead);
      corner(joint, nextLat, high, u1, high, bare, nextAhead);
      corner(joint, nextLat, foot, u1, foot, bare, nextAhead);
    });
    for (const [lat, ahead] of [...round].reverse()) corner(joint, lat, high, lat, ahead, caps[joint], ahead);
  });
  return walls.geometry();
}

/** Collects flat faces of four corners, which follow each other counter-clockwise. */
class Quads {
  readonly #position: Float32Array;
  readonly #normal: Float32Array;
  readonly #uv: Float32Array;
  readonly #stain: Float32Array;
  #vertex = 0;

  constructor(private readonly count: number) {
    this.#position = new Float32Array(12 * count);
    this.#normal = new Float32Array(12 * count);
    this.#uv = new Float32Array(8 * count);
    this.#stain = new Float32Array(12 * count);
  }

  add(x: number, y: number, z: number, u: number, v: number, colour: Readonly<Triple>, tone: number): void {
    const at = 3 * this.#vertex;
    for (let i = 0; i < 3; i++) this.#stain[at + i] = (1 + colour[i]) * (1 + tone) - 1;
    this.#position[at] = x;
    this.#position[at + 1] = y;
    this.#position[at + 2] = z;
    this.#uv[2 * this.#vertex] = u;
    this.#uv[2 * this.#vertex + 1] = v;
    if (++this.#vertex % 4 === 0) this.#light(at - 9);
  }

  geometry(): BufferGeometry {
    const index = newIndex(4 * this.count, 6 * this.count);
    for (let at = 0, vertex = 0; at < index.length; vertex += 4) {
      for (const corner of faceCorners) index[at++] = vertex + corner;
    }
    return new BufferGeometry()
      .setAttribute("position", new BufferAttribute(this.#position, 3))
      .setAttribute("normal", new BufferAttribute(this.#normal, 3))
      .setAttribute("uv", new BufferAttribute(this.#uv, 2))
      .setAttribute("aStain", new BufferAttribute(this.#stain, 3))
      .setIndex(new BufferAttribute(index, 1));
  }

  /** Sets a face's normal from its two diagonals, which also holds where two corners fall together. */
  #light(at: number): void {
    const p = this.#position;
    const [ax, ay, az] = [p[at + 6] - p[at], p[at + 7] - p[at + 1], p[at + 8] - p[at + 2]];
    const [bx, by, bz] = [p[at + 9] - p[at + 3], p[at + 10] - p[at + 4], p[at + 11] - p[at + 5]];
    const [x, y, z] = [ay * bz - az * by, az * bx - ax * bz, ax * by - ay * bx];
    const length = Math.hypot(x, y, z) || 1;
    for (let i = at; i < at + 12; i += 3) {
      this.#normal[i] = x / length;
      this.#normal[i + 1] = y / length;
      this.#normal[i + 2] = z / length;
    }
  }
}

const faceCorners = [0, 1, 2, 0, 2, 3];

function jointsBetween(a: number, b: number): number[] {
  const joints = [a];
  for (let k = 0, d = a; ; k++) {
    d += shortestM + (longestM - shortestM) * hash3(k, Math.floor(a), 930);
    if (d > b - shortestM) return [...joints, b];
    joints.push(d);
  }
}
