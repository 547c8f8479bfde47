import type { Point } from "../../mesh/polygons";
import { ColorMeshBuilder } from "../mesh/colorMeshBuilder";
import { arenaSpec } from "../sites/skyline";

const steel = 0x7f888f;
const sides = 40;
const archPieces = 18;
const hungFrom = [5, 7, 9, 11, 13];

/** A round hall under one great arch. */
export function arenaShape(groundY: number): ColorMeshBuilder {
  const { x, z, r, spann, hoch } = arenaSpec;
  const to = new ColorMeshBuilder().frame(x, groundY - 0.6, z, 0.35);
  to.ring(0, 0, 0, 6, r + 3, r + 3, sides, 0x8f8a82, { top: 0xa39d93 });
  to.ring(0, 0, 6, 16, r, r, sides, 0x4e6170);
  to.ring(0, 0, 16, 30, r, r - 2, sides, 0x9ea6ab, { top: 0x8a9296 });
  const roofM = 0.6 * r;
  to.ring(0, 0, 30, 40, r - 2, roofM, sides, 0x8a9296);
  const arch = Array.from({ length: archPieces + 1 }, (_, k): Point => {
    const n = -1 + (2 * k) / archPieces;
    return [spann * n, 2 + hoch * (1 - n * n), 0];
  });
  for (let k = 1; k <= archPieces; k++) to.beam(arch[k - 1], arch[k], 4.6, 4.2, steel);
  for (const foot of [-spann, spann]) to.box(foot - 5, 0, -5, foot + 5, 3, 5, 0x8f8a82, { skipDown: true });
  for (const k of hungFrom) {
    const [px, top] = arch[k];
    const out = Math.abs(px);
    if (out > r - 3) continue;
    const foot = out < roofM ? 40 : 40 - (10 * (out - roofM)) / (r - 2 - roofM);
    to.beam([px, top, 0], [px, foot, 0], 0.5, 0.5, steel);
  }
  return to;
}
