import { BufferGeometry, Float32BufferAttribute } from "three";
import { lerp, smoothUnit } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import type { ThemePreset } from "../../records";
import { fbmNoise, ridgedNoise } from "../../space/valueNoise";
import { mountainPainter } from "./mountainColours";
import { closeRing, crestTreesM, isLowland, mountainRings, ringCrests, ringSway } from "./mountainRings";

/**
 * How far the nearest mountains go on below their feet. From a pass, one looks down on the edge of the built land, and
 * would otherwise see sky there.
 */
const rootsM = 1800;

/** How steeply a theme's mountains rise before the eye, 0.34 to 1: the haze at their feet follows it. */
export function mountainSteepness({
  mountains: {
    height: [, high],
  },
}: ThemePreset): number {
  return clamp(5 * Math.max(...mountainRings.map(({ r, height }) => (high * height) / r)), 0.34, 1);
}

/**
 * Builds all rings in one piece. `aHaze` and `aFoot` say how much haze lies on the rock, and how high it reaches.
 * Lowlands have room for trees on their crests: `aTrees` rises to 1 at the top of it.
 */
export function mountainGeometry(theme: ThemePreset, baseY: number, detail: 0 | 1): BufferGeometry {
  const [steps, rows] = detail === 1 ? [420, 12] : [200, 7];
  const { height, snow } = theme.mountains;
  const steepness = mountainSteepness(theme);
  const treesM = isLowland(theme) ? crestTreesM : 0;
  const position: number[] = [];
  const haze: number[] = [];
  const foot: number[] = [];
  const trees: number[] = [];
  const index: number[] = [];

  for (const ring of mountainRings) {
    const { r, depth, seed, crestHaze, footHaze } = ring;
    const first = position.length / 3;
    const crests = ringCrests(height, snow, ring, steps);
    for (let k = 0; k <= steps; k++) {
      const angle = (k / steps) * 2 * Math.PI;
      const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
      const crest = crests[k];
      const footShare = clamp(0.8 * fbmNoise(0.9 * 3.2 * cos + 5, 0.9 * 3.2 * sin - 5, 431, 3) + 0.45, 0, 1);
      for (let j = 0; j <= rows; j++) {
        const t = j / rows;
        const bump =
          (closeRing(angle, (a) => ridgedNoise(38 * a + seed, 2.2 * t, 400 + seed, 3)) - 0.5) * (1 - t) * t * 4;
        const profile = snow ? t ** 0.8 : 0.85 * smoothUnit(t) + 0.15 * t;
        const radius = r + (1 - t) * depth + 60 * bump + ringSway(ring, angle, t);
        position.push(
          cos * radius,
          baseY - 160 + (crest + 160) * profile + 0.08 * bump * crest + (j === rows ? treesM : 0),
          sin * radius,
        );
        haze.push(lerp(footHaze, crestHaze, t ** 0.6));
        foot.push(footShare * 0.04 * steepness);
        trees.push(j === rows ? 1 : 0);
        if (k === steps || j === rows) continue;
        const a = first + k * (rows + 1) + j;
        const b = a + rows + 1;
        index.push(a, b + 1, a + 1, a, b, b + 1);
      }
    }
  }

  const geometry = new BufferGeometry()
    .setIndex(index)
    .setAttribute("position", new Float32BufferAttribute(position, 3))
    .setAttribute("aHaze", new Float32BufferAttribute(haze, 1))
    .setAttribute("aFoot", new Float32BufferAttribute(foot, 1));
  if (treesM > 0) geometry.setAttribute("aTrees", new Float32BufferAttribute(trees, 1));
  geometry.computeVertexNormals();
  faceRider(geometry);
  joinNormals(geometry, steps, rows);
  geometry.setAttribute("color", paint(geometry, theme, baseY, steps, rows));
  // Lowers the feet of the nearest mountains last, so that this changes neither normals nor colours.
  const { position: places } = geometry.attributes;
  for (let k = 0; k <= steps; k++) places.setY(k * (rows + 1), places.getY(k * (rows + 1)) - rootsM);
  return geometry;
}

/**
 * Turns all normals up. The crests stand nearer than the feet, which nobody sees from so far; the light must not show
 * it either.
 */
function faceRider({ attributes: { normal } }: BufferGeometry): void {
  for (let i = 0; i < normal.count; i++) normal.setY(i, -normal.getY(i));
}

/**
 * Gives the first and the last column of a ring the same normals: they stand in the same place, and no seam must show.
 */
function joinNormals({ attributes: { normal } }: BufferGeometry, steps: number, rows: number): void {
  for (let ring = 0; ring < mountainRings.length; ring++) {
    for (let j = 0; j <= rows; j++) {
      const first = ring * (steps + 1) * (rows + 1) + j;
      const last = first + steps * (rows + 1);
      const sum = [
        normal.getX(first) + normal.getX(last),
        normal.getY(first) + normal.getY(last),
        normal.getZ(first) + normal.getZ(last),
      ];
      const length = Math.hypot(...sum) || 1;
      for (const i of [first, last]) normal.setXYZ(i, sum[0] / length, sum[1] / length, sum[2] / length);
    }
  }
}

function paint(
  { attributes: { position, normal } }: BufferGeometry,
  theme: ThemePreset,
  baseY: number,
  steps: number,
  rows: number,
): Float32BufferAttribute {
  const colourOf = mountainPainter(theme);
  const colours = new Float32BufferAttribute(new Float32Array(3 * position.count), 3);
  for (let i = 0; i < position.count; i++) {
    const ring = Math.floor(i / ((steps + 1) * (rows + 1)));
    const t = (i % (rows + 1)) / rows;
    const angle = ((Math.floor(i / (rows + 1)) % (steps + 1)) / steps) * 2 * Math.PI;
    const noise = closeRing(angle, (a) => fbmNoise(30 * a, 4 * t, 640 + ring, 2));
    colours.setXYZ(
      i,
      ...colourOf({ heightM: position.getY(i) - baseY, t, ring, angle, flat: Math.abs(normal.getY(i)), noise }),
    );
  }
  return colours;
}
