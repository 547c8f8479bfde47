import type { Point } from "../../../mesh/polygons";
import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { GroundPoint, StoneMeshBuilder } from "../../../scenery/stone/stoneMeshBuilder";

/**
 * Openings of the painted lancet windows, as shares of a window's width: their middles, half of their width, their
 * sill, the foot of their arch, and the height of the whole picture.
 */
const lightsOf = {
  LANCET2: { at: [0.35, 0.65], half: 0.13, sill: 0.16, spring: 1.44, extent: 2.1 },
  LANCET4: { at: [0.255, 0.405, 0.595, 0.745], half: 0.058, sill: 0.12, spring: 2.14, extent: 2.9 },
} as const;
/** Openings that are wider than this have a stone bar in their middle. */
const widestM = 1.6;
const stoneM = 0.2;
const ironM = 0.1;
const betweenIronsM = 1.7;
const outM = 0.07;
const iron = 0x2a2a2c;
const stone = stoneCellSpec("STONE", 2);
const metal = stoneCellSpec("PLAIN", 1);

/**
 * Divides the tall lights of painted windows with bars of stone and iron: nearby, bare panes would look like holes.
 * Windows stand side by side from `from` to `to`, each `across` wide and `up` high above `y`.
 */
export function mullions(
  b: StoneMeshBuilder,
  cell: keyof typeof lightsOf,
  from: GroundPoint,
  to: GroundPoint,
  y: number,
  across: number,
  up: number,
  outward: GroundPoint,
  colour: number,
): void {
  const lights = lightsOf[cell];
  const lengthM = Math.hypot(to[0] - from[0], to[1] - from[1]);
  const [ux, uz] = [(to[0] - from[0]) / lengthM, (to[1] - from[1]) / lengthM];
  const at = (along: number, height: number): Point => [
    from[0] + along * ux + outM * outward[0],
    height,
    from[1] + along * uz + outM * outward[1],
  ];
  const inside: Point = [from[0] - outward[0], y, from[1] - outward[1]];
  const bar = (a0: number, y0: number, a1: number, y1: number) => {
    b.poly(
      [at(a0 - stoneM / 2, y0), at(a0 + stoneM / 2, y0), at(a1 + stoneM / 2, y1), at(a1 - stoneM / 2, y1)],
      colour,
      stone,
      { inside, vary: 0 },
    );
  };
  const heightOf = (share: number) => y + (share / lights.extent) * up;
  const [sill, spring] = [heightOf(lights.sill), heightOf(lights.spring)];
  const half = lights.half * across;
  const irons = Math.floor((spring - sill) / betweenIronsM);
  for (let window = 0; window < Math.round(lengthM / across); window++) {
    for (const light of lights.at) {
      const middle = (window + light) * across;
      if (2 * half > widestM) {
        bar(middle, sill, middle, spring);
        // At its top, the bar parts into two arches.
        for (const side of [-1, 1])
          bar(middle, spring, middle + (side * half) / 2, heightOf(lights.spring + 0.75 * lights.half * Math.sqrt(3)));
      }
      for (let k = 1; k <= irons; k++) {
        const height = sill + (k * (spring - sill)) / (irons + 1);
        b.poly(
          [
            at(middle - half, height),
            at(middle + half, height),
            at(middle + half, height + ironM),
            at(middle - half, height + ironM),
          ],
          iron,
          metal,
          { inside, vary: 0 },
        );
      }
    }
  }
}
