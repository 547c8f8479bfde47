import type { Point } from "../../../mesh/polygons";
import type { StoneCellSpec } from "../../stone/stoneCells";
import type { StoneMeshBuilder } from "../../stone/stoneMeshBuilder";
import { landmarkPalette, landmarkTiles } from "./landmarkPalette";
import { crenellatedRing } from "./walls";

export interface TowerRoof {
  h: number;
  color: number;
  tile: StoneCellSpec;
  /** How far it stands out over the wall. */
  over?: number;
}

/** A tower that grows a little wider towards its foot, with a band below its roof or battlements. */
export function roundTower(
  b: StoneMeshBuilder,
  cx: number,
  cz: number,
  y0: number,
  y1: number,
  radius: number,
  sides: number,
  colour: number,
  roof: TowerRoof | undefined,
  crenellated: boolean,
): void {
  const { rubble, fine } = landmarkTiles;
  const bandTop = y1 + 0.5;
  b.prism(cx, cz, y0, y1, 1.06 * radius, radius, sides, colour, rubble, { top: null });
  b.prism(cx, cz, y1, bandTop, radius + 0.25, radius + 0.25, sides, landmarkPalette.stoneLight, fine, {
    top: crenellated ? fine : null,
    base: true,
  });
  if (crenellated)
    crenellatedRing(b, cx, cz, bandTop, radius + 0.25, Math.max(6, Math.round(0.6 * sides)), colour, rubble);
  if (!roof) return;
  const eaves = crenellated ? y1 + 1.2 : bandTop;
  b.prism(cx, cz, eaves, eaves + roof.h, radius + (roof.over ?? 0.5), 0, sides, roof.color, roof.tile, { vary: 0.02 });
}

/** A gable roof that keeps its pitch where it stands out over the walls. */
export function gableRoof(
  b: StoneMeshBuilder,
  x0: number,
  x1: number,
  z0: number,
  z1: number,
  eaveY: number,
  rise: number,
  ridgeAlongX: boolean,
  colour: number,
  tile: StoneCellSpec,
  gableEnds?: { color: number; tile: StoneCellSpec } | null,
  overhang = 0.5,
): void {
  const [middleX, middleZ] = [(x0 + x1) / 2, (z0 + z1) / 2];
  if (gableEnds) {
    const ends: Point[][] = ridgeAlongX
      ? [x0, x1].map((x) => [
          [x, eaveY, z0],
          [x, eaveY, z1],
          [x, eaveY + rise, middleZ],
        ])
      : [z0, z1].map((z) => [
          [x0, eaveY, z],
          [x1, eaveY, z],
          [middleX, eaveY + rise, z],
        ]);
    for (const end of ends)
      b.poly(end, gableEnds.color, gableEnds.tile, { inside: [middleX, eaveY, middleZ], vary: 0.03 });
  }
  const f = overhang / ((ridgeAlongX ? z1 - z0 : x1 - x0) / 2);
  b.gable(
    x0 - overhang,
    x1 + overhang,
    z0 - overhang,
    z1 + overhang,
    eaveY - rise * f,
    rise * (1 + f),
    ridgeAlongX,
    colour,
    tile,
  );
}

/** A roof of slates in rings above each other, for onion domes and bent spires. */
export function tieredRoof(
  b: StoneMeshBuilder,
  cx: number,
  cz: number,
  y: number,
  tiers: readonly (readonly [height: number, radius: number])[],
  sides: number,
  colour: number,
): void {
  for (let i = 1; i < tiers.length; i++) {
    const [[low, lowRadius], [high, highRadius]] = [tiers[i - 1], tiers[i]];
    b.prism(cx, cz, y + low, y + high, lowRadius, highRadius, sides, colour, landmarkTiles.slate, {
      top: null,
      vary: i === 1 ? 0.03 : 0,
      base: i === 1,
    });
  }
}
