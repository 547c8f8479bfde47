import { IcosahedronGeometry } from "three";
import { seededRandom } from "../../../../core/random";
import type { Point } from "../../../mesh/polygons";
import type { StoneCellSpec } from "../../stone/stoneCells";
import type { StoneMeshBuilder } from "../../stone/stoneMeshBuilder";
import type { LampBuilder } from "./lampLight";
import { landmarkPalette, landmarkTiles } from "./landmarkPalette";

/** Colour of lamps. Our tone mapping takes colour from light at night, so what should look warm has to be amber. */
const lamplight = 0xd89838;
export const lanternShine: Point = [1.3, 0.76, 0.14];

const balls: (readonly number[])[] = [];

/** Corners of a round body's triangles, one after another. */
function ball(detail: number): readonly number[] {
  const known = balls[detail];
  if (known) return known;
  const geometry = new IcosahedronGeometry(1, detail);
  return (balls[detail] = Array.from(geometry.attributes.position.array));
}

/**
 * Where pieces have broken off a round stone: the direction that each break faces, and its distance from the middle.
 */
function breaksOf(seed: number): { way: Point; far: number }[] {
  const random = seededRandom(seed);
  return Array.from({ length: 13 }, () => {
    const [up, turn] = [2 * random() - 1, 2 * Math.PI * random()];
    const flat = Math.sqrt(1 - up * up);
    return { way: [flat * Math.cos(turn), up, flat * Math.sin(turn)], far: 0.74 + 0.24 * random() };
  });
}

/** A boulder, half sizes `sx`, `sy`, `sz`. The same seed gives the same one, whatever its `detail`. */
export function rockLump(
  b: StoneMeshBuilder,
  cx: number,
  cy: number,
  cz: number,
  sx: number,
  sy: number,
  sz: number,
  colour: number,
  tile: StoneCellSpec,
  seed: number,
  detail = 1,
): void {
  const corners = ball(detail);
  const breaks = breaksOf(seed);
  const cornerAt = (i: number): Point => {
    const [x, y, z] = [corners[3 * i], corners[3 * i + 1], corners[3 * i + 2]];
    let out = 1.12;
    for (const { way, far } of breaks) {
      const towards = x * way[0] + y * way[1] + z * way[2];
      if (towards > 0) out = Math.min(out, far / towards);
    }
    return [cx + sx * x * out, cy + sy * y * out, cz + sz * z * out];
  };
  const own = b.varyColor(colour, 0.05);
  for (let i = 0; i < corners.length / 3; i += 3)
    b.poly([cornerAt(i), cornerAt(i + 1), cornerAt(i + 2)], own, tile, { inside: [cx, cy, cz], vary: 0.02 });
}

/** A striped flag on a pole, in a steady wind. */
export function landmarkFlag(
  clothBuilder: StoneMeshBuilder,
  stoneBuilder: StoneMeshBuilder,
  x: number,
  y: number,
  z: number,
  width: number,
  height: number,
  stripes: readonly number[],
  yaw: number,
  segments = 6,
): void {
  const { iron, gold } = landmarkPalette;
  const { plain } = landmarkTiles;
  const tip = y + height + 1.2;
  stoneBuilder.prism(x, z, y - 0.2, tip, 0.07, 0.06, 6, iron, plain, { vary: 0 });
  stoneBuilder.prism(x, z, tip, tip + 0.18, 0.14, 0.14, 6, gold, plain, { vary: 0, base: true });
  const at = (a: number, down: number): Point => {
    const wave = 0.18 * a * Math.sin(5.5 * a);
    return [
      x + a * width * Math.cos(yaw) - wave * Math.sin(yaw),
      y + height + 1 - down * height,
      z + a * width * Math.sin(yaw) + wave * Math.cos(yaw),
    ];
  };
  stripes.forEach((colour, row) => {
    const [top, bottom] = [row / stripes.length, (row + 1) / stripes.length];
    for (let k = 0; k < segments; k++) {
      const [from, to] = [k / segments, (k + 1) / segments];
      clothBuilder.poly([at(from, top), at(to, top), at(to, bottom), at(from, bottom)], colour, plain, { vary: 0.01 });
    }
  });
}

/** A lit box below an iron cap, too small to light anything. */
export function lampion(
  glowBuilder: StoneMeshBuilder,
  stoneBuilder: StoneMeshBuilder,
  x: number,
  y: number,
  z: number,
  size: number,
): void {
  const { plain } = landmarkTiles;
  const [half, cap] = [size / 2, 0.7 * size];
  glowBuilder.box(x - half, y, z - half, x + half, y + 1.2 * size, z + half, lamplight, plain, { skip: [] });
  stoneBuilder.box(x - cap, y + 1.2 * size, z - cap, x + cap, y + 1.45 * size, z + cap, landmarkPalette.iron, plain, {
    skip: [],
  });
}

/** Panes between iron bars, wider towards their roof. It shines on the walls around it. */
export function lantern(
  glowBuilder: LampBuilder,
  stoneBuilder: StoneMeshBuilder,
  x: number,
  y: number,
  z: number,
  size = 0.35,
): void {
  const { plain } = landmarkTiles;
  const { iron } = landmarkPalette;
  const [foot, eaves] = [0.48 * size, 0.72 * size];
  const top = y + 1.2 * size;
  glowBuilder.prism(x, z, y, top, foot, eaves, 4, lamplight, plain, { top: null });
  for (const [wayX, wayZ] of [
    [-1, -1],
    [1, -1],
    [1, 1],
    [-1, 1],
  ]) {
    const corner = (radius: number, height: number): Point => [
      x + wayX * radius * Math.SQRT1_2,
      height,
      z + wayZ * radius * Math.SQRT1_2,
    ];
    stoneBuilder.beam(corner(foot, y), corner(eaves, top), 0.1 * size, 0.1 * size, iron, plain);
  }
  stoneBuilder.prism(x, z, y - 0.1 * size, y, 0.35 * size, 0.56 * size, 4, iron, plain, { base: true });
  stoneBuilder.prism(x, z, top, top + 0.5 * size, 0.95 * size, 0.16 * size, 4, iron, plain, { base: true });
  glowBuilder.lamps.push({
    at: glowBuilder.world([x, y + 0.6 * size, z]),
    reachM: 5 * size,
    brightness: 2,
    colour: lanternShine,
  });
}
