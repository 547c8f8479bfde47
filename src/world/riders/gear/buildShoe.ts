import { BoxGeometry, type BufferGeometry, CylinderGeometry, Quaternion, Vector3 } from "three";
import { linearColour, scaleColour } from "../../../core/colour";
import { smoothStep } from "../../../core/easing";
import { mapRow } from "../body/canonical";
import type { KitCut } from "../body/kitCut";
import { type KitColors, lightness } from "../kitColors";
import { sweepRect } from "./sweeps";
import { type FourCorners, TriBuilder } from "./triBuilder";

const places = [0, 0.15, 0.35, 0.55, 0.75, 0.9, 1];
const heights = [0.105, 0.118, 0.104, 0.082, 0.06, 0.047, 0.034];
const widths = [0.62, 0.7, 0.74, 0.88, 1, 0.9, 0.55];
const soleM = 0.011;
/** Where rings run around the upper: close together at heel and toe, which are round. */
const rings = {
  high: [0, 0.006, 0.022, 0.05, 0.1, 0.18, 0.27, 0.36, 0.45, 0.55, 0.65, 0.75, 0.84, 0.91, 0.96, 0.99, 1],
  low: [0, 0.018, 0.09, 0.38, 0.76, 0.95, 1],
};
const [soleColour, heelPad, strapColour, dialColour] = [0x17181b, 0x2a2c30, 0x2a2d33, 0x1b1d21].map(linearColour);

/**
 * Builds a cycling shoe that stands on the ground, for a foot with this ankle and ball. Whether it is a left or a right
 * one follows from the side of the ankle.
 */
export function buildShoe(
  { shoes, cleat }: KitColors,
  ankle: Vector3,
  ball: Vector3,
  { shoeLen, shoeWidth, shoeHeel = 0.68 }: Pick<KitCut, "shoeLen" | "shoeWidth" | "shoeHeel">,
  isHigh: boolean,
): BufferGeometry {
  const builder = new TriBuilder();
  const out = Math.sign(ankle.x) || 1;
  const heelZ = ball.z - shoeHeel * shoeLen;
  /**
   * Point and normal on the upper. `along` runs from heel to toe, `angle` around it, from the left side over the
   * instep.
   */
  const section = (along: number, angle: number) => {
    const end = along < 0.08 ? -(0.08 - along) / 0.08 : along > 0.86 ? (along - 0.86) / 0.14 : 0;
    const round = Math.sqrt(Math.max(0, 1 - end * end));
    const halfWidth = (shoeWidth / 2) * mapRow(places, widths, along) * Math.max(0.04, round);
    const halfHeight = ((mapRow(places, heights, along) - soleM) / 2) * Math.max(0.25, round);
    const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
    const power = sin < 0 ? 0.35 : 0.8;
    const point = new Vector3(
      ankle.x +
        out * (0.004 + 0.02 * smoothStep(0.2, 0.75, along)) +
        halfWidth * Math.sign(cos) * Math.abs(cos) ** power,
      soleM + halfHeight + halfHeight * Math.sign(sin) * Math.abs(sin) ** power,
      heelZ + along * shoeLen,
    );
    const normal = new Vector3(cos / Math.max(0.01, halfWidth), sin / Math.max(0.01, halfHeight), 0).normalize();
    if (end !== 0)
      normal
        .multiplyScalar(1 - 0.7 * Math.abs(end))
        .add(new Vector3(0, 0, end))
        .normalize();
    return { point, normal };
  };

  const upper = linearColour(shoes);
  const heel = scaleColour(upper, lightness(shoes) > 0.6 ? 0.82 : 1.35);
  const [along, around] = isHigh ? [rings.high, 12] : [rings.low, 6];
  const surface = along.map((place) =>
    Array.from({ length: around }, (_, k) => section(place, (k / around) * 2 * Math.PI)),
  );
  for (let i = 0; i < along.length - 1; i++) {
    for (let k = 0; k < around; k++) {
      const cell = [surface[i][k], surface[i][(k + 1) % around], surface[i + 1][(k + 1) % around], surface[i + 1][k]];
      const isHeel = (along[i] + along[i + 1]) / 2 < 0.2 && Math.sin(((k + 0.5) / around) * 2 * Math.PI) < 0.5;
      builder.quad(
        cell.map(({ point }) => point) as unknown as FourCorners,
        cell.map(({ normal }) => normal) as unknown as FourCorners,
        isHeel ? heel : upper,
      );
    }
  }
  addSole(builder, (along, angle) => section(along, angle).point, isHigh ? 14 : 5);
  if (!isHigh) return builder.build();

  builder.addGeometry(
    new BoxGeometry(0.04, 0.006, 0.026).translate(ankle.x + out * 0.004, -0.003, heelZ + 0.02),
    heelPad,
  );
  addCleat(builder, ankle.x + out * 0.018, ball.z, linearColour(cleat));
  for (const [along, width] of [
    [0.66, 0.018],
    [0.46, 0.012],
  ]) {
    const over = Array.from({ length: 9 }, (_, k) => section(along, 0.12 + ((Math.PI - 0.24) * k) / 8));
    // High enough that the upper's edges stay below.
    sweepRect(
      builder,
      over.map(({ point, normal }) => point.addScaledVector(normal, 0.0026)),
      { up: over.map(({ normal }) => normal), width, height: 0.0022, colour: strapColour },
    );
  }
  const { point, normal } = section(0.4, (out > 0 ? 0.3 : 0.7) * Math.PI);
  const dial = new CylinderGeometry(0.0135, 0.0145, 0.008, 12).applyQuaternion(
    new Quaternion().setFromUnitVectors(new Vector3(0, 1, 0), normal),
  );
  builder.addGeometry(dial.translate(...point.addScaledVector(normal, 0.004).toArray()), dialColour);
  return builder.build();
}

/** Adds the sole, a little wider and longer than the upper. */
function addSole(builder: TriBuilder, outline: (along: number, angle: number) => Vector3, steps: number): void {
  const rim = 0.003;
  const rows = Array.from({ length: steps + 1 }, (_, k) => {
    const longer = k === 0 ? -rim : k === steps ? rim : 0;
    const [left, right] = [0, Math.PI].map((angle) => outline(k / steps, angle));
    const at = ({ x, z }: Vector3, wider: number, y: number) => new Vector3(x + wider, y, z + longer);
    return {
      left: at(left, rim, 0),
      right: at(right, -rim, 0),
      leftTop: at(left, rim, soleM),
      rightTop: at(right, -rim, soleM),
    };
  });
  const [x, y, z] = [new Vector3(1, 0, 0), new Vector3(0, 1, 0), new Vector3(0, 0, 1)];
  const minus = (axis: Vector3) => axis.clone().negate();
  for (const [k, to] of rows.entries()) {
    if (k === 0) continue;
    const from = rows[k - 1];
    builder.quad([from.left, from.right, to.right, to.left], minus(y), soleColour);
    builder.quad([from.leftTop, from.rightTop, to.rightTop, to.leftTop], y, soleColour);
    builder.quad([from.left, to.left, to.leftTop, from.leftTop], x, soleColour);
    builder.quad([from.right, to.right, to.rightTop, from.rightTop], minus(x), soleColour);
  }
  for (const [{ left, right, leftTop, rightTop }, towards] of [
    [rows[0], minus(z)],
    [rows[steps], z],
  ] as const)
    builder.quad([left, right, rightTop, leftTop], towards, soleColour);
}

/** Adds the cleat, which clicks into the pedal. */
function addCleat(builder: TriBuilder, middle: number, ballZ: number, colour: ReturnType<typeof linearColour>): void {
  const depth = -0.009;
  const corners = [
    new Vector3(middle, depth, ballZ + 0.04),
    new Vector3(middle - 0.036, depth, ballZ - 0.03),
    new Vector3(middle + 0.036, depth, ballZ - 0.03),
  ] as const;
  const down = new Vector3(0, -1, 0);
  builder.tri(corners, [down, down, down], colour);
  const centre = new Vector3(middle, depth, ballZ - 0.007);
  for (const [i, from] of corners.entries()) {
    const to = corners[(i + 1) % 3];
    const side = to.clone().sub(from).cross(down).normalize();
    if (side.dot(from.clone().sub(centre)) < 0) side.negate();
    builder.quad([from, to, to.clone().setY(0), from.clone().setY(0)], side, colour);
  }
}
