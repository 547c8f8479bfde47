import type { BufferGeometry } from "three";
import { linearColour, type LinearColour, mixColours, scaleColour } from "../../../../core/colour";
import type { Triple } from "../../../mesh/polygons";
import { seededRandom } from "../../../space/random";
import { flowerCorners, type TuftCorner } from "./flowers";
import { plantGeometry } from "./plantParts";

export const petalColours: readonly number[] = [0xffe14a, 0xffffff, 0xb07ce0, 0xff7a8a];

/** How the grass of a climate grows. Lengths are metres. */
export interface TuftProfile {
  blades: number;
  h: number;
  w: number;
  spread: number;
  lean: number;
  curl: number;
}

export interface TuftColours {
  base: number;
  tip: number;
  alt: number;
}

export interface TuftOptions {
  /** Factor on the width of the blades. */
  widthF?: number;
  /** Share of the blades whose tip has the colour `alt`. */
  altShare?: number;
  /** Number of small groups of flowers. */
  flowers?: number;
  petals?: readonly number[];
  /** Metres that the flowers of a group reach from its middle. */
  bloom?: number;
  flowerH?: number;
  /** Whether it is covered with rime: the colour of the tips then begins close above the ground. */
  isRimed?: boolean;
}

const up: Triple = [0, 1, 0];

function unit([x, y, z]: Triple): Triple {
  const length = Math.hypot(x, y, z) || 1;
  return [x / length, y / length, z / length];
}

/** Makes a geometry of corners, three for each triangle. Nothing in a tuft takes the tint of an instance. */
function tuftOf(corners: readonly TuftCorner[]): BufferGeometry {
  const flat = (values: readonly (readonly number[])[]) => new Float32Array(values.flat());
  return plantGeometry(
    flat(corners.map(({ at }) => at)),
    flat(corners.map(({ normal }) => normal)),
    flat(corners.map(({ colour }) => colour)),
    new Float32Array(corners.map(({ wind }) => wind)),
    Float32Array.from(corners, ({ mark = 0 }) => mark),
  );
}

/** Reeds or dune grass. */
export function reedTuftGeometry(
  count: number,
  height: number,
  seed: number,
  base: number,
  tip: number,
  flowers = 0,
  widthF = 1,
  petals: readonly number[] = petalColours,
  bloom = 0.07,
): BufferGeometry {
  const random = seededRandom(seed);
  const [foot, top] = [linearColour(base), linearColour(tip)];
  const middle = mixColours(foot, top, 0.5);
  const corners: TuftCorner[] = [];
  const push = (colour: LinearColour, ...at: Triple) => corners.push({ at, normal: up, colour, wind: at[1] });
  for (let k = 0; k < count; k++) {
    const angle = 2 * Math.PI * random();
    const [dx, dz] = [Math.cos(angle), Math.sin(angle)];
    const away = 0.35 * random();
    const bladeM = height * (0.6 + 0.6 * random());
    const lean = (random() - 0.5) * 0.5;
    const half = (0.05 + 0.03 * random()) * widthF;
    const [sx, sz] = [Math.cos(angle + 1.57) * half, Math.sin(angle + 1.57) * half];
    const [x, z] = [dx * away, dz * away];
    const [mx, mz] = [x + (dx * lean) / 2, z + (dz * lean) / 2];
    const left = () => push(middle, mx - 0.6 * sx, 0.55 * bladeM, mz - 0.6 * sz);
    const right = () => push(middle, mx + 0.6 * sx, 0.55 * bladeM, mz + 0.6 * sz);
    push(foot, x - sx, 0, z - sz);
    push(foot, x + sx, 0, z + sz);
    right();
    push(foot, x - sx, 0, z - sz);
    right();
    left();
    left();
    right();
    push(top, x + dx * lean, bladeM, z + dz * lean);
  }
  for (let i = 0; i < flowers; i++) {
    const [x, z] = [(random() - 0.5) * 0.6, (random() - 0.5) * 0.6];
    const y = height * (0.7 + 0.5 * random());
    const petal = linearColour(petals[i % petals.length]);
    push(foot, x - 0.01, 0, z);
    push(foot, x + 0.01, 0, z);
    push(foot, x, y, z);
    for (const angle of [0, (2 * Math.PI) / 3, (4 * Math.PI) / 3]) {
      push(petal, x, y + 0.02, z);
      for (const side of [angle, angle + 2.1]) push(petal, x + Math.cos(side) * bloom, y, z + Math.sin(side) * bloom);
    }
  }
  return tuftOf(corners);
}

/** Reeds in the distance: a triangle for each blade. */
export function farReedGeometry(
  count: number,
  height: number,
  seed: number,
  base: number,
  tip: number,
): BufferGeometry {
  const random = seededRandom(seed);
  const [foot, top] = [linearColour(base), linearColour(tip)];
  return tuftOf(
    Array.from({ length: count }, () => {
      const [around, away, facing] = [2 * Math.PI * random(), 0.5 * Math.sqrt(random()), Math.PI * random()];
      const [x, z] = [Math.cos(around) * away, Math.sin(around) * away];
      const [sx, sz] = [0.05 * Math.cos(facing), 0.05 * Math.sin(facing)];
      // Outer blades are shorter and lean outwards.
      const bladeM = height * (1.2 - 0.9 * away) * (0.75 + 0.25 * random());
      const corner = (colour: LinearColour, ...at: Triple): TuftCorner => ({ at, normal: up, colour, wind: at[1] });
      return [corner(foot, x - sx, 0, z - sz), corner(foot, x + sx, 0, z + sz), corner(top, 1.3 * x, bladeM, 1.3 * z)];
    }).flat(),
  );
}

/** A tuft of curved blades with flowers among them. Each blade has `segments` pieces. */
export function grassTuftGeometry(
  { h, w, spread, lean, curl }: TuftProfile,
  blades: number,
  segments: number,
  seed: number,
  colours: TuftColours,
  {
    widthF = 1,
    altShare = 0.25,
    flowers = 0,
    petals = petalColours,
    bloom = 0.07,
    flowerH = h,
    isRimed = false,
  }: TuftOptions = {},
): BufferGeometry {
  const random = seededRandom(seed);
  const [base, tip, alt] = [colours.base, colours.tip, colours.alt].map(linearColour);
  const isFine = segments >= 3;
  // How far normals follow the faces of a blade, in place of looking straight up. Under rime they don't: it is as light
  // as the snow around it, also against the sun.
  const lift = isRimed ? 0 : isFine ? 0.55 : 0.2;
  const corners: TuftCorner[] = [];
  for (let blade = 0; blade < blades; blade++) {
    const angle = 2 * Math.PI * random();
    const away = Math.sqrt(random()) * spread;
    const facing = angle + (random() - 0.5) * 1.1;
    const bladeM = h * (0.62 + 0.6 * random());
    const leans = lean * (0.5 + random());
    const curls = curl * (0.5 + random());
    const width = w * (0.75 + 0.5 * random()) * widthF;
    const side = facing + Math.PI / 2 + (random() - 0.5) * 0.9;
    const end = random() < altShare ? alt : tip;
    const [fx, fz, bx, bz] = [Math.cos(facing), Math.sin(facing), Math.cos(side), Math.sin(side)];
    const rings = Array.from({ length: segments + 1 }, (_, k): TuftCorner[] => {
      const t = k / segments;
      const bend = bladeM * (leans * t + curls * t * t);
      const at: Triple = [
        Math.cos(angle) * away + fx * bend,
        bladeM * (t - 0.45 * curls * t ** 3),
        Math.sin(angle) * away + fz * bend,
      ];
      const slope = bladeM * (leans + 2 * curls * t);
      const [ax, ay, az] = unit([fx * slope, bladeM * (1 - 1.35 * curls * t * t), fz * slope]);
      // Normal of the blade's face, at right angles to its width and its axis.
      const across = unit([-bz * ay, bz * ax - bx * az, bx * ay]);
      const sign = across[1] < 0 ? -lift : lift;
      const corner = {
        normal: unit([across[0] * sign, across[1] * sign + 1, across[2] * sign]),
        colour: mixColours(scaleColour(base, 0.6 + 0.4 * t), end, t ** (isRimed ? 0.45 : 1.3)),
        wind: bladeM * t ** 1.6,
      };
      if (k === segments) return [{ at, ...corner }];
      const half = (width / 2) * (1 - t) ** 0.85;
      return [-half, half].map((out) => ({ at: [at[0] + bx * out, at[1], at[2] + bz * out], ...corner }));
    });
    for (let k = 0; k < segments; k++) {
      const [[left, right], [nextLeft, nextRight]] = [rings[k], rings[k + 1]];
      corners.push(left, right, nextRight ?? nextLeft);
      if (nextRight) corners.push(left, nextRight, nextLeft);
    }
  }
  if (flowers > 0)
    corners.push(
      ...flowerCorners(seed, { groups: flowers, petals, bloom, heightM: flowerH, stalk: base, leaf: tip, isFine }),
    );
  return tuftOf(corners);
}
