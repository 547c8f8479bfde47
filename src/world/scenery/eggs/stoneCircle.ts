import { BoxGeometry, CylinderGeometry } from "three";
import { seededRandom } from "../../../core/random";
import type { EggContext, EggSpot } from "./egg";
import { addStill, composeMatrix, localFrame, mixColour, paintGeometry } from "./eggShapes";

const stones = 12;
const radiusM = 9.5;
/** Pairs of neighbouring stones that carry another one. */
const bearers: readonly (readonly [number, number])[] = [
  [3, 4],
  [8, 9],
];

export function buildStoneCircle({ x, z, yaw }: EggSpot, context: EggContext): void {
  const { placer } = context;
  const base = placer.groundAt(x, z);
  const frame = localFrame(x, base, z, yaw);
  const random = seededRandom(Math.round(31 * x + 17 * z));
  const groundAt = (right: number, ahead: number) => placer.groundAt(...frame.world(right, ahead)) - base;
  const ring = Array.from({ length: stones }, (_, i) => {
    const angle = (i / stones) * 2 * Math.PI;
    const height = bearers.some((pair) => pair.includes(i)) ? 4.2 : 3.2 + 1.4 * random();
    const colour = mixColour(0x84857e, 0xa3a39a, random());
    const tilt = 0.08 * (random() - 0.5);
    const tip = 0.08 * (random() - 0.5);
    const [right, ahead] = [radiusM * Math.cos(angle), radiusM * Math.sin(angle)];
    const foot = groundAt(right, ahead) - 0.4;
    // Hewn, not turned: without normals of its own each face is flat.
    const hewn = new CylinderGeometry(0.55, 0.8, height, 5).deleteAttribute("normal");
    const shape = paintGeometry(
      hewn,
      colour,
      composeMatrix(right, foot + height / 2, ahead, tilt, Math.PI / 2 - angle, tip, 1.35, 1, 0.85),
    );
    return { angle, right, ahead, top: foot + height, shape };
  });
  const lintels = bearers.map(([first, second]) => {
    const [a, b] = [ring[first], ring[second]];
    const place = composeMatrix(
      (a.right + b.right) / 2,
      Math.min(a.top, b.top) + 0.3,
      (a.ahead + b.ahead) / 2,
      0,
      -(a.angle + b.angle) / 2,
    );
    return paintGeometry(new BoxGeometry(1, 0.8, 5.6), 0x8f8f88, place);
  });
  const altar = paintGeometry(
    new BoxGeometry(2.4, 0.7, 1.3),
    0x7d7e78,
    composeMatrix(0, groundAt(0, 0) + 0.2, 0, 0, 0.4),
  );
  addStill(context, [...ring.map(({ shape }) => shape), ...lintels, altar], frame);
}
