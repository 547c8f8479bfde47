import type { HeightAt } from "../../../landscape/buildSite";
import type { Point } from "../../../mesh/polygons";
import type { LandmarkBuilderSet } from "./assembleLandmark";
import { lanternShine } from "./details";
import type { LampBuilder } from "./lampLight";
import { landmarkPalette, landmarkTiles } from "./landmarkPalette";

const { iron } = landmarkPalette;
const { plain } = landmarkTiles;

/** Colours of the ground that a building's lamps light up, as pale as it looks in that light. */
export const litGround = { snow: 0xe4e8ee, ice: 0xb0bec9, grass: 0xa8a878, asphalt: 0x6a6a6c } as const;
/**
 * Metres between the land and the light on it. From afar, land is drawn with fewer corners: any lower, the light would
 * lie below it.
 */
const aboveLandM = 0.3;

/**
 * A point on the ground, and the share of the light there that shows. It is 0 at the edge of what is lit, where one
 * would see a line otherwise.
 */
export type LitPoint = readonly [x: number, z: number, share: number];

/**
 * Steepest ground that is lit, as rise by length. Anything steeper is a cliff's edge, and light would hang in the air
 * before it.
 */
const steepest = 1;

/** Lets a building's lamps shine on the ground between rows of points. */
export function lightGround(
  glow: LampBuilder,
  groundAt: HeightAt,
  rows: readonly (readonly LitPoint[])[],
  colour: number,
  aboveM = aboveLandM,
): void {
  const corners = rows.map((row) =>
    row.map(([x, z, share]): { place: Point; share: number } => ({ place: [x, groundAt(x, z) + aboveM, z], share })),
  );
  for (let i = 1; i < corners.length; i++) {
    for (let k = 1; k < corners[i].length; k++) {
      const [a, b, c, d] = [corners[i - 1][k - 1], corners[i][k - 1], corners[i][k], corners[i - 1][k]];
      for (const face of [
        [a, b, c],
        [a, c, d],
      ]) {
        const ups = face.map(({ place }) => place[1]);
        const low = Math.min(...ups);
        if (Math.max(...ups) - low > steepest * Math.hypot(a.place[0] - c.place[0], a.place[2] - c.place[2])) continue;
        glow.ground.poly(
          face.map(({ place }) => place),
          colour,
          plain,
          { inside: [a.place[0], low - 99, a.place[2]], daylight: face.map(({ share }) => share), vary: 0 },
        );
      }
    }
  }
}

/** Returns rows of points over a piece of land, with light that fades towards its edges. */
export function groundRows(x0: number, z0: number, x1: number, z1: number, stepM: number): LitPoint[][] {
  const [across, along] = [x1 - x0, z1 - z0].map((lengthM) => Math.ceil(lengthM / stepM));
  const shareAt = (i: number, k: number) => Math.min(1, 0.5 * Math.min(i, along - i, k, across - k));
  return Array.from({ length: along + 1 }, (_, i) =>
    Array.from({ length: across + 1 }, (_, k): LitPoint => [
      x0 + ((x1 - x0) * k) / across,
      z0 + ((z1 - z0) * i) / along,
      shareAt(i, k),
    ]),
  );
}

/** A floodlight on the ground before a wall. `yaw` is how far it is turned from looking to the front. */
export function floodlight(
  { stone: b, glow }: LandmarkBuilderSet,
  groundAt: HeightAt,
  x: number,
  z: number,
  yaw: number,
  reachM: number,
  isHigh: boolean,
): void {
  const y = groundAt(x, z);
  if (isHigh) {
    for (const builder of [b, glow]) builder.frame(x, y, z, yaw);
    b.box(-0.06, -0.3, -0.06, 0.06, 0.3, 0.06, iron, plain);
    const back: readonly Point[] = [
      [-0.3, 0.25, -0.1],
      [0.3, 0.25, -0.1],
      [0.3, 0.6, -0.26],
      [-0.3, 0.6, -0.26],
    ];
    const front: readonly Point[] = [
      [-0.3, 0.2, 0.16],
      [0.3, 0.2, 0.16],
      [0.3, 0.62, -0.04],
      [-0.3, 0.62, -0.04],
    ];
    b.hull(
      [...back, ...front],
      [
        [0, 1, 2, 3],
        [0, 1, 5, 4],
        [1, 2, 6, 5],
        [2, 3, 7, 6],
        [3, 0, 4, 7],
      ],
      iron,
      plain,
      { vary: 0 },
    );
    glow.poly(front, 0xffe0a0, plain, { inside: [0, 0.4, -0.2], vary: 0 });
    for (const builder of [b, glow]) builder.frame();
  }
  glow.floodlights.push({ at: [x, y + 0.45 * reachM, z], reachM, brightness: 1, colour: lanternShine });
}
