import type { Group, LOD } from "three";
import type { Steps } from "../../../core/steps";
import type { Point } from "../../mesh/polygons";
import { ModernCell } from "../atlas/modernCells";
import { AtlasMeshBuilder, type GroundPoint, modernCellSpec, type Tile } from "../mesh/atlasMeshBuilder";
import { builderMesh, type DetailLevel, namedGroup, twoLevelLod } from "../mesh/atlasMeshes";
import { roundApron } from "./apron";
import { ceilingLight, warningLight } from "./landmarkLights";
import { clothOverWall, dome, rimHeight, tentHeight, tentRings } from "./tentShape";
import { paint, panels } from "./surfaces";

const metal = 0xc7cbce;
const blues = [0x2c5eb8, 0x2d63c2];

const membrane = modernCellSpec(ModernCell.MEMBRAN, 4, 6);

export interface MusicalDomeOptions {
  skala?: number;
}

/** The theatre under a blue tent that hangs on three masts. */
export function musicalDome({ dist = 700, ...options }: MusicalDomeOptions & { dist?: number } = {}): Steps<LOD> {
  return twoLevelLod("city-musicaldome", (detail) => buildMusicalDome(detail, options), dist);
}

export function* buildMusicalDome(detail: DetailLevel, { skala = 1 }: MusicalDomeOptions = {}): Steps<Group> {
  const isHigh = detail === "high";
  const builder = new AtlasMeshBuilder(7200);
  const columns = isHigh ? 72 : 24;
  const rings = tentRings(skala, columns, isHigh ? 14 : 5);
  walls(builder, skala, rings);
  yield;
  yield* roof(builder, rings, isHigh);
  ropes(builder, skala, isHigh);
  masts(builder, skala, isHigh);
  canopy(builder, dome.halfZ * skala, isHigh);
  yield;
  const name = `musicaldome-${detail}`;
  return namedGroup(name, [builderMesh(name, builder)]);
}

function walls(builder: AtlasMeshBuilder, scale: number, rings: readonly (readonly Point[])[]): void {
  const columns = rings[0].length;
  const ellipse = (widerX: number, widerZ: number) =>
    Array.from({ length: columns }, (_, i): GroundPoint => {
      const angle = (i * 2 * Math.PI) / columns;
      return [dome.halfX * scale * widerX * Math.cos(angle), dome.halfZ * scale * widerZ * Math.sin(angle)];
    });
  const outline = ellipse(1, 1);
  // Paving all around, on which the tent's ropes end.
  roundApron(builder, ellipse(1.3, 1.3));
  builder.ringWalls(outline, 0, 6, 0xffffff, modernCellSpec(ModernCell.CURTAIN, 1.5, 3));
  builder.ringWalls(ellipse(1.003, 1.004), 6, 6.6, metal, panels);
  // Glass up to the cloth: without it, one would see into an empty tent below its scallops.
  const cloth = clothOverWall(rings);
  const glass = modernCellSpec(ModernCell.CURTAIN, 1.5, 3, [0, 6.6, 0]);
  outline.forEach(([x, z], i) => {
    const next = (i + 1) % columns;
    const [nextX, nextZ] = outline[next];
    builder.poly(
      [
        [x, 6.6, z],
        [nextX, 6.6, nextZ],
        [nextX, cloth[next], nextZ],
        [x, cloth[i], z],
      ],
      0xffffff,
      glass,
      { inside: [0, 6, 0] },
    );
  });
}

function* roof(builder: AtlasMeshBuilder, rings: readonly (readonly Point[])[], isHigh: boolean): Steps {
  const inside: Point = [0, -50, 0];
  const rim = rings[0];
  const columns = rim.length;
  const alongM = [0];
  for (let i = 0; i < columns; i++) {
    const [[ax, , az], [bx, , bz]] = [rim[i], rim[(i + 1) % columns]];
    alongM.push(alongM[i] + Math.hypot(bx - ax, bz - az));
  }
  const last = rings.length - 1;
  for (let e = 0; e < last; e++) {
    const tile = (i: number, ring: number): Tile => [(alongM[i] * (1 - ring / last)) / membrane.su, 0.6 * ring];
    const options = { inside, both: e === 0 };
    for (let i = 0; i < columns; i++) {
      const next = (i + 1) % columns;
      const [a, b, c, d] = [rings[e][i], rings[e][next], rings[e + 1][next], rings[e + 1][i]];
      const [ta, tb, tc, td] = [tile(i, e), tile(i + 1, e), tile(i + 1, e + 1), tile(i, e + 1)];
      builder.poly([a, b, c], blues[e % 2], membrane, { ...options, uvs: [ta, tb, tc] });
      builder.poly([a, c, d], blues[e % 2], membrane, { ...options, uvs: [ta, tc, td] });
    }
    yield;
  }
  if (isHigh) rim.forEach((point, i) => builder.beam(point, rim[(i + 1) % columns], 0.3, 0.3, 0x1f4a99, paint));
}

/** Ropes that pull the tent's rim down to the ground. */
function ropes(builder: AtlasMeshBuilder, scale: number, isHigh: boolean): void {
  const foundation = modernCellSpec(ModernCell.BETON, 2);
  for (let k = 0; k < dome.scallops; k++) {
    const angle = (k * 2 * Math.PI) / dome.scallops;
    const at = (reach: number, y: number): Point => [
      dome.halfX * scale * reach * Math.cos(angle),
      y,
      dome.halfZ * scale * reach * Math.sin(angle),
    ];
    const [from, to] = [at(dome.overhang, rimHeight(angle)), at(1.22, 0)];
    if (!isHigh) {
      builder.beam(from, to, 0.5, 0.5, 0xe6e8e8, paint);
      continue;
    }
    builder.tube(from, to, 0.22, 6, 0xe6e8e8, paint);
    builder.frame(to[0], 0, to[2]).box(-0.7, 0, -0.7, 0.7, 0.9, 0.7, 0xb5b3ad, foundation);
    builder.frame();
  }
}

function masts(builder: AtlasMeshBuilder, scale: number, isHigh: boolean): void {
  for (const [mastX, top] of dome.masts) {
    const x = mastX * scale;
    if (!isHigh) {
      builder.beam([x, top - 2, 0], [x, top + 9, 0], 0.8, 0.8, 0xe6e8e8, paint);
      continue;
    }
    builder.tube([x, 6, 0], [x, top + 9, 0], 0.45, 8, 0xe6e8e8, paint);
    warningLight(builder, x, top + 9.25, 0, 0.25);
    for (let k = 0; k < 6; k++) {
      const angle = (k * Math.PI) / 3 + 0.3;
      const [footX, footZ] = [x + 12 * Math.cos(angle), 9 * Math.sin(angle)];
      builder.tube([x, top + 8.5, 0], [footX, tentHeight(footX, footZ, scale) + 0.15, footZ], 0.06, 4, 0x9fa4a8, paint);
    }
  }
}

function canopy(builder: AtlasMeshBuilder, frontZ: number, isHigh: boolean): void {
  const white = 0xeef0f0;
  builder.box(-11, 5.3, frontZ - 1.5, 11, 5.8, frontZ + 6, white, paint, { skip: [] });
  if (!isHigh) return;
  for (const x of [-10, 10]) builder.tube([x, 0, frontZ + 5.4], [x, 5.3, frontZ + 5.4], 0.2, 8, white, paint);
  for (let x = -9; x <= 9; x += 3) ceilingLight(builder, x, 5.3, frontZ + 2.5, 1.2, 4);
}
