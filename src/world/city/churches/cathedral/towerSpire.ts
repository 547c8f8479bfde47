import type { Steps } from "../../../../core/steps";
import type { Point } from "../../../mesh/polygons";
import { ringCorners } from "../../../mesh/solids";
import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { GroundPoint } from "../../../scenery/stone/stoneMeshBuilder";
import { finial } from "../gothic/finial";
import { pinnacle } from "../gothic/pinnacle";
import { type CathedralContext, cathedralGablet, palette, sides } from "./cathedralContext";

const [octagonY, spireY, tipY] = [96, 113, 149.5];
const octagonR = 9.6;
const [spireR, tipR] = [8.9, 0.55];
const colour = palette.tower;
const stone = stoneCellSpec("STONE", 2);

/** What stands on a tower's square storeys. */
export function* towerSpire(context: CathedralContext, x: number, z: number): Steps {
  yield* octagon(context, x, z);
  cornerTurrets(context, x, z);
  yield;
  spire(context, x, z);
  yield;
  finial(context.b, x, 149, z, 8.4, colour, context.hi);
}

function* octagon(context: CathedralContext, x: number, z: number): Steps {
  const { b, hi } = context;
  const corners = ringCorners(x, z, 0, octagonR, 8).map(([px, , pz]): GroundPoint => [px, pz]);
  for (const [k, from] of corners.entries()) {
    const to = corners[(k + 1) % 8];
    const side = Math.hypot(to[0] - from[0], to[1] - from[1]);
    b.walls([from, to], octagonY, spireY, colour, stoneCellSpec("LANCET4", side, 17.4, [from[0], 95.8, from[1]]), [
      x,
      z,
    ]);
    /** A point of this face, `share` of the way from one corner to the next, pushed `out` metres outwards. */
    const at = (share: number, out: number): GroundPoint => {
      const angle = ((k + 1) * Math.PI) / 4;
      return [
        from[0] + share * (to[0] - from[0]) + out * Math.cos(angle),
        from[1] + share * (to[1] - from[1]) + out * Math.sin(angle),
      ];
    };
    cathedralGablet(context, at(0.12, 0.5), at(0.88, 0.5), 109, 10, colour);
    const outwards = (out: number): GroundPoint => [
      x + (from[0] - x) * (1 + out / octagonR),
      z + (from[1] - z) * (1 + out / octagonR),
    ];
    const [[px, pz], [qx, qz]] = [outwards(0.6), outwards(0.4)];
    pinnacle(b, px, 111, pz, 8, 0.55, colour, hi);
    if (hi) b.prism(qx, qz, octagonY, 111, 0.5, 0.5, 4, colour, stone);
    yield;
  }
}

function cornerTurrets({ b, hi }: CathedralContext, x: number, z: number): void {
  for (const sx of sides) {
    for (const sz of sides) {
      const [px, pz] = [x + 7.9 * sx, z + 7.9 * sz];
      b.prism(px, pz, octagonY, 112, 1.7, 1.7, 8, colour, stoneCellSpec("BLIND", 1.3, 2.6, [px, octagonY, pz]));
      pinnacle(b, px, 112, pz, 13, 1.5, colour, hi);
      if (hi) b.beam([px, 109, pz], [x + 6.1 * sx, 112, z + 6.1 * sz], 0.6, 0.8, colour, stone);
    }
  }
}

/** Eight ribs with pierced tracery between them. From nearby, also with crockets and rings. */
function spire({ b, ow, hi }: CathedralContext, x: number, z: number): void {
  const [low, high] = [ringCorners(x, z, spireY, spireR, 8), ringCorners(x, z, tipY, tipR, 8)];
  // The pattern begins at the spire's axis, so that each face shows the same on both sides of its middle.
  const tracery = stoneCellSpec("STONE", 2.6, undefined, [x, spireY, z]);
  const own = ow.varyColor(colour, 0.03);
  const radiusAt = (y: number) => spireR + ((tipR - spireR) * (y - spireY)) / (tipY - spireY);
  low.forEach((foot, k) => {
    const next = (k + 1) % 8;
    ow.poly([foot, low[next], high[next], high[k]], own, tracery, { inside: [x, spireY, z], vary: 0.01 });
    b.beam(foot, high[k], hi ? 0.85 : 1, hi ? 0.85 : 1, colour, stone);
    if (hi) crockets(b, x, z, Math.PI / 8 + (k * Math.PI) / 4);
  });
  if (!hi) return;
  for (const y of [121, 129, 137, 144]) {
    const radius = radiusAt(y);
    b.prism(x, z, y, y + 0.55, radius + 0.25, radius + 0.2, 8, colour, stone);
  }
}

function crockets(b: CathedralContext["b"], x: number, z: number, angle: number): void {
  for (let k = 1; k <= 14; k++) {
    const r = k / 15;
    const radius = 9.45 - 8.35 * r;
    const at: Point = [x + radius * Math.cos(angle), 113 + 36.5 * r, z + radius * Math.sin(angle)];
    b.prism(at[0], at[2], at[1] - 0.35, at[1] + 0.7, 0.42 * (1 - 0.4 * r), 0, 3, colour, stone, { rot: angle });
  }
}
