import { stoneCellSpec } from "../../../scenery/stone/stoneCells";
import type { GroundPoint } from "../../../scenery/stone/stoneMeshBuilder";
import { platform } from "../../sites/plaza";
import { finial } from "../gothic/finial";
import { type CathedralContext, palette } from "./cathedralContext";

const y = 0.02;
const skirtM = 2.5;
const {
  along: [x0, x1],
  across: [z0, z1],
  cornerM,
} = platform;
const outline: readonly GroundPoint[] = [
  [x0, z0 + cornerM],
  [x0 + cornerM, z0],
  [x1 - cornerM, z0],
  [x1, z0 + cornerM],
  [x1, z1 - cornerM],
  [x1 - cornerM, z1],
  [x0 + cornerM, z1],
  [x0, z1 - cornerM],
];

/** The paved platform, with a copy of a tower's topmost flower in its true size. */
export function cathedralPlatform({ b, hi }: CathedralContext): void {
  b.poly(
    outline.map(([x, z]) => [x, y, z]),
    palette.paving,
    stoneCellSpec("PAVE", 6),
    { inside: [0, -1, 0], vary: 0 },
  );
  b.walls(
    [...outline, outline[0]],
    -skirtM,
    y,
    palette.skirt,
    stoneCellSpec("PLINTH", 4, skirtM + y, [0, -skirtM, 0]),
    [0, 0],
  );
  const [px, pz, halfM, heightM] = [-92, 36, 1.2, 1.2];
  b.box(
    px - halfM,
    0,
    pz - halfM,
    px + halfM,
    heightM,
    pz + halfM,
    palette.pedestal,
    stoneCellSpec("PLINTH", 2 * halfM, heightM, [px - halfM, 0, pz - halfM]),
  );
  finial(b, px, heightM, pz, 9.5, palette.light, hi);
}
