import { addVertex, emptyMesh } from "../mesh";
import type { Chance } from "../chance";
import type { Part } from "../model";
import type { Ramp } from "../ramp";
import { onSphere, plus, times } from "../vectors";
import type { Detail } from "./detail";
import { addFlorets } from "./florets";
import { type Clump, inside } from "./leaves";

/** Fruit or candles of blossom on the outside of a crown. */
export interface Blossoms {
  material: string;
  colours: Ramp;
  /** In the near form; fewer and larger ones stand in the others. */
  count: number;
  /** Half their width and height. */
  sizeM: readonly [across: number, up: number];
  /** A candle of so many small blossoms in the near form. Without, it is one closed body. */
  florets?: number;
}

export function blossoms(draw: Chance, clumps: readonly Clump[], { material, colours, count, sizeM: [across, up], florets }: Blossoms, detail: Detail): Part[] {
  const mesh = emptyMesh();
  // From afar fewer and larger ones cover as much.
  const shown = {
    full: [count, 1],
    plain: [Math.round(count / 4), 1.4],
    low: florets ? [Math.round(count / 2), 1.2] : [Math.round(count / 10), 1.7],
  };
  const [wanted, larger] = shown[detail];
  for (let tries = 0, found = 0; found < wanted && tries < 20 * wanted; tries++) {
    const own = tries % clumps.length;
    const { at, radius } = clumps[own];
    // Candles stand on the ends of twigs.
    const to = onSphere(draw() * 2 * Math.PI, draw.between(florets ? 0 : -0.4, 1));
    const place = plus(at, times([to[0] * radius[0], to[1] * radius[1], to[2] * radius[2]], florets ? 1.25 : 1.08));
    if (clumps.some((clump, i) => i !== own && inside(place, clump) < 0.95)) continue;
    found++;
    const size = larger * draw.between(0.8, 1.2);
    if (florets) {
      const [each, floretM] = detail === "low" ? [2, 1.2] : [florets, 0.6];
      addFlorets(mesh, draw, place, { count: each, lengthM: 2 * up * size, halfM: across * size, floretM: floretM * up * size });
      continue;
    }
    const shade = draw();
    const corner = (x: number, y: number, z: number) => {
      const tip = plus(place, [x * across * size, y * up * size, z * across * size]);
      return addVertex(mesh, tip, onSphere(Math.atan2(z, x), y * 0.8), shade);
    };
    const [top, foot] = [corner(0, 1, 0), corner(0, -1, 0)];
    const ring = [corner(1, 0, 0), corner(0, 0, 1), corner(-1, 0, 0), corner(0, 0, -1)];
    ring.forEach((here, i) => {
      const next = ring[(i + 1) % 4];
      mesh.indices.push(top, next, here, foot, here, next);
    });
  }
  return [{ material, mesh, paint: { ramp: colours } }];
}
