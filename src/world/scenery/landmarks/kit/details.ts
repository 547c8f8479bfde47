import { IcosahedronGeometry } from "three";
import { hexColour, linearColour, scaleColour } from "../../../../core/colour";
import type { Point } from "../../../mesh/polygons";
import { hash3 } from "../../../space/random";
import type { StoneCellSpec } from "../../stone/stoneCells";
import type { StoneMeshBuilder } from "../../stone/stoneMeshBuilder";
import { landmarkPalette, landmarkTiles } from "./landmarkPalette";

const balls: (readonly number[])[] = [];

/** Corners of a round body's triangles, one after another. */
function ball(detail: number): readonly number[] {
  const known = balls[detail];
  if (known) return known;
  const geometry = new IcosahedronGeometry(1, detail);
  return balls[detail] = Array.from(geometry.attributes.position.array);
}

/** A boulder, half sizes `sx`, `sy`, `sz`. The same seed gives the same one. */
export function rockLump(
  b: StoneMeshBuilder, cx: number, cy: number, cz: number, sx: number, sy: number, sz: number, colour: number, tile: StoneCellSpec, seed: number, detail = 1,
): void {
  const corners = ball(detail);
  const cornerAt = (i: number): Point => {
    const [x, y, z] = [corners[3 * i], corners[3 * i + 1], corners[3 * i + 2]];
    // Faces that meet in a corner have to agree about it.
    const out = 1 + (hash3(Math.round(50 * x), Math.round(50 * y) + 7 * Math.round(50 * z), seed) - 0.5) * 0.56;
    return [cx + sx * x * out, cy + sy * y * out, cz + sz * z * out];
  };
  for (let i = 0; i < corners.length / 3; i += 3) {
    const own = hexColour(scaleColour(linearColour(colour), 1 + (hash3(i, seed, 7) - 0.5) * 0.16));
    b.poly([cornerAt(i), cornerAt(i + 1), cornerAt(i + 2)], own, tile, { inside: [cx, cy, cz], vary: 0.02 });
  }
}

/** On a pole, in a steady wind. */
export function landmarkFlag(
  clothBuilder: StoneMeshBuilder, stoneBuilder: StoneMeshBuilder, x: number, y: number, z: number, width: number, height: number, stripes: readonly number[], yaw: number, segments = 6,
): void {
  const { iron, gold } = landmarkPalette;
  const { plain } = landmarkTiles;
  const tip = y + height + 1.2;
  stoneBuilder.prism(x, z, y - 0.2, tip, 0.07, 0.06, 6, iron, plain, { vary: 0 });
  stoneBuilder.prism(x, z, tip, tip + 0.18, 0.14, 0.14, 6, gold, plain, { vary: 0, base: true });
  const at = (a: number, down: number): Point => {
    const wave = 0.18 * a * Math.sin(5.5 * a);
    return [x + a * width * Math.cos(yaw) - wave * Math.sin(yaw), y + height + 1 - down * height, z + a * width * Math.sin(yaw) + wave * Math.cos(yaw)];
  };
  stripes.forEach((colour, row) => {
    const [top, bottom] = [row / stripes.length, (row + 1) / stripes.length];
    for (let k = 0; k < segments; k++) {
      const [from, to] = [k / segments, (k + 1) / segments];
      clothBuilder.poly([at(from, top), at(to, top), at(to, bottom), at(from, bottom)], colour, plain, { vary: 0.01 });
    }
  });
}

/** A lit box below an iron cap. */
export function lantern(glowBuilder: StoneMeshBuilder, stoneBuilder: StoneMeshBuilder, x: number, y: number, z: number, size = 0.35): void {
  const { plain } = landmarkTiles;
  const [half, cap] = [size / 2, 0.7 * size];
  glowBuilder.box(x - half, y, z - half, x + half, y + 1.2 * size, z + half, 0xFFD9A0, plain, { skip: [] });
  stoneBuilder.box(x - cap, y + 1.2 * size, z - cap, x + cap, y + 1.45 * size, z + cap, landmarkPalette.iron, plain, { skip: [] });
}
