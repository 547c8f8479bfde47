import type { FacetMeshBuilder } from "../../mesh/facetMeshBuilder";
import type { GroundBeside } from "./siteFrame";

const riseM = 0.16;
const treadM = 0.42;
const treads = [0xaaa396, 0xa39c8f] as const;
const wall = 0x8b857a;
const cheekM = 0.5;
const bollardEveryM = 2.3;

/** End of a deck above the ground: its last x, and the direction in which the way goes on. */
interface DeckEnd {
  x: number;
  way: -1 | 1;
  halfWidth: number;
  top: number;
}

/** Wide steps from a deck down to the ground, with bollards above them. None where the deck lies on the ground. */
export function addDeckStairs(
  builder: FacetMeshBuilder,
  { x, way, halfWidth, top }: DeckEnd,
  groundAt: GroundBeside,
  isDetailed: boolean,
): void {
  const groundBelow = (atM: number) => Math.min(...[-halfWidth, 0, halfWidth].map((z) => groundAt(x + way * atM, z)));
  const dropM = top - groundBelow(3);
  const steps = Math.round(dropM / riseM);
  if (steps < 2) return;
  const foot = Math.min(groundBelow(0), groundBelow(steps * treadM)) - 0.5;
  const block = (fromM: number, toM: number, z0: number, z1: number, y: number, colour: number) =>
    builder.box(x + Math.min(way * fromM, way * toM), foot, z0, x + Math.max(way * fromM, way * toM), y, z1, colour, {
      ohneUnten: true,
    });
  for (let k = 0; k < steps - 1; k++)
    block(
      k * treadM,
      (k + 1) * treadM,
      -halfWidth + cheekM,
      halfWidth - cheekM,
      top - ((k + 1) * dropM) / steps,
      treads[k % 2],
    );
  for (const side of [-1, 1]) {
    const [near, far] = [side * halfWidth, side * (halfWidth - cheekM)];
    block(0, steps * treadM, Math.min(near, far), Math.max(near, far), top + 0.25, wall);
  }
  if (!isDetailed) return;
  for (let z = -halfWidth + bollardEveryM; z < halfWidth - 1; z += bollardEveryM) {
    builder.saeule(x - 0.8 * way, z, top, top + 0.85, 0.11, 6, 0x2c2f31);
  }
}
