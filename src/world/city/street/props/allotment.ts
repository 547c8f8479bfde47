import { FacadeCell } from "../../atlas/facadeCells";
import type { ColorMeshBuilder } from "../../mesh/colorMeshBuilder";
import { addHedge, pickColor } from "./furniture";

const hutColors = [0x75867e, 0x84604c, 0x94805f, 0x66785a, 0xb8a88a, 0x6e7880];
const roofColors = [0x5d4a40, 0x6b6e72, 0x8d4f3e];
const rows = [0x4f7a35, 0x6f9440, 0x3f6b3a, 0x86a04e, 0x7a4a5a];
const [soil, trim] = [0x5a4733, 0xe9e4d8];
/** Depth in the ground, so that nothing hangs over uneven ground. */
const sinkM = 0.6;

/**
 * Adds a small garden with a hut, in a hedge that is open towards -z. `halfX` and `halfZ` are half of its width and
 * depth.
 */
export function addAllotment(to: ColorMeshBuilder, halfX: number, halfZ: number, random: () => number): void {
  const hedgeM = 1 + 0.35 * random();
  const row = (x0: number, z0: number, x1: number, z1: number) => addHedge(to, [x0, -sinkM, z0], [x1, hedgeM, z1]);
  const gate = (random() - 0.5) * halfX;
  row(-halfX, -halfZ, gate - 0.6, 0.6 - halfZ);
  row(gate + 0.6, -halfZ, halfX, 0.6 - halfZ);
  // The hedges on both sides are half as thick: the neighbour's is the other half.
  row(-halfX, 0.6 - halfZ, 0.3 - halfX, halfZ);
  row(halfX - 0.3, 0.6 - halfZ, halfX, halfZ);
  row(0.3 - halfX, halfZ - 0.6, halfX - 0.3, halfZ);
  to.box(gate - 0.55, 0.1, 0.25 - halfZ, gate + 0.55, 0.95, 0.31 - halfZ, 0x7a6248);

  const left = random() < 0.5 ? -1 : 1;
  const hutX = left * (halfX - 3);
  const [wall, roof] = [pickColor(hutColors, random()), pickColor(roofColors, random())];
  const front = halfZ - 4.6;
  to.box(hutX - 1.7, -sinkM, front, hutX + 1.7, 2.2, halfZ - 1.6, wall, {
    uv: { cell: FacadeCell.PUTZ, su: 1.2, sv: 2.5, y0: to.groundY },
    skipDown: true,
  });
  to.gable(hutX - 2, hutX + 2, front - 0.7, halfZ - 1.4, 2.2, 1, false, roof, undefined, FacadeCell.TILE, wall);
  to.box(hutX - 1.3, 0, front - 0.04, hutX - 0.5, 1.95, front, trim, { skip: ["+z"] });
  to.box(hutX + 0.2, 0.9, front - 0.04, hutX + 1.2, 1.75, front, trim, { skip: ["+z"] });
  to.box(hutX + 0.28, 0.98, front - 0.06, hutX + 1.12, 1.67, front, 0x3a4650, { skip: ["+z"] });

  for (let i = 0; i < 4; i++) {
    const x = -left * (halfX - 1.6 - 1.5 * i);
    const [near, far] = [1.6 - halfZ, halfZ - 1.8 - 2 * random()];
    to.box(x - 0.55, -sinkM, near, x + 0.55, 0.1, far, soil, { skipDown: true });
    const high = 0.25 + 0.5 * random();
    to.box(x - 0.35, 0.05, near + 0.3, x + 0.35, high, far - 0.3, pickColor(rows, random()), { skipDown: true });
  }
}
