import { ClampToEdgeWrapping, type DataTexture } from "three";
import { smoothStep } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import { makeDataTexture } from "../../files/bakes/bakedTextures";
import { Painting } from "../../files/bakes/painting";

/** A part of the picture, and the metres that it shows: across, and up from the ground. */
interface Shape {
  u: readonly [number, number];
  v: readonly [number, number];
  across: readonly [number, number];
  up: readonly [number, number];
}

const up = [-0.06, 1.66] as const;
/**
 * Parts of the picture: a rider as the sun sees them from the side, looking towards higher `u`, and from behind; a soft
 * spot; a wheel's spokes, which nobody can tell apart; and the road below, where rider and bike keep off the sky.
 */
export const shadowShapes = {
  side: { u: [0, 0.4], v: [0, 1], across: [-0.92, 0.92], up },
  behind: { u: [0.4, 0.6], v: [0, 1], across: [-0.46, 0.46], up },
  spot: { u: [0.6, 0.8], v: [0, 0.5], across: [-0.5, 0.5], up: [-0.5, 0.5] },
  spokes: { u: [0.6, 0.8], v: [0.5, 1], across: [-0.5, 0.5], up: [-0.5, 0.5] },
  below: { u: [0.8, 1], v: [0, 1], across: [-0.65, 0.65], up: [-1.3, 1.3] },
} as const satisfies Record<string, Shape>;

type Limb = readonly [fromX: number, fromY: number, toX: number, toY: number, radius: number];
const [wheelAt, wheelRadius] = [0.495, 0.328];
const fromSide: readonly Limb[] = [
  // Frame and fork, bar, saddle.
  [-0.495, 0.34, -0.09, 0.27, 0.012],
  [-0.495, 0.34, -0.25, 0.8, 0.01],
  [-0.09, 0.27, -0.29, 0.95, 0.018],
  [-0.09, 0.27, 0.33, 0.7, 0.022],
  [-0.24, 0.78, 0.3, 0.82, 0.018],
  [0.29, 0.85, 0.495, 0.34, 0.016],
  [0.3, 0.87, 0.46, 0.91, 0.02],
  [-0.42, 0.96, -0.16, 0.96, 0.025],
  // One leg up, one down.
  [-0.28, 1.02, 0.1, 0.83, 0.08],
  [0.1, 0.83, -0.03, 0.47, 0.05],
  [-0.06, 0.42, 0.1, 0.42, 0.035],
  [-0.28, 1.02, 0.02, 0.63, 0.075],
  [0.02, 0.63, -0.16, 0.2, 0.045],
  [-0.18, 0.13, 0, 0.11, 0.035],
  [-0.26, 1.06, 0.1, 1.3, 0.12],
  [0.14, 1.3, 0.21, 1.05, 0.045],
  [0.21, 1.05, 0.46, 0.95, 0.035],
  [0.17, 1.36, 0.3, 1.46, 0.06],
  [0.29, 1.49, 0.34, 1.49, 0.105],
];
const fromBehind: readonly Limb[] = [
  [0, 0.03, 0, 0.66, 0.016],
  [0, 0.66, 0, 0.95, 0.03],
  [0.1, 0.98, 0.12, 0.62, 0.075],
  [0.12, 0.62, 0.12, 0.15, 0.045],
  [-0.1, 0.98, -0.12, 0.8, 0.08],
  [-0.12, 0.8, -0.12, 0.45, 0.05],
  [0, 1.02, 0, 1.26, 0.16],
  [-0.15, 1.3, 0.15, 1.3, 0.07],
  [0, 1.34, 0, 1.43, 0.095],
  // Hands on the bar. Head and hands are drawn lower than they are, since they are ahead of the rest: where this
  // outline lies in full view, the sun is ahead too, and lays them nearer to the wheels.
  [0.18, 1.29, 0.28, 1, 0.042],
  [0.28, 1, 0.26, 0.66, 0.036],
  [-0.18, 1.29, -0.28, 1, 0.042],
  [-0.28, 1, -0.26, 0.66, 0.036],
  [-0.26, 0.65, 0.26, 0.65, 0.036],
];

/** Distance from a limb, below zero inside of it. */
function outside([fromX, fromY, toX, toY, radius]: Limb, x: number, y: number): number {
  const [alongX, alongY] = [toX - fromX, toY - fromY];
  const share = clamp(((x - fromX) * alongX + (y - fromY) * alongY) / (alongX ** 2 + alongY ** 2), 0, 1);
  return Math.hypot(x - fromX - share * alongX, y - fromY - share * alongY) - radius;
}

/** How dark the road below a bike is: faint below the body, darker along the wheels, and black where a tyre stands. */
function darknessBelow(x: number, z: number): number {
  const soft = (widthM: number, lengthM: number, fromM: number) =>
    1 - smoothStep(0, 1, Math.hypot(x / widthM, fromM / lengthM));
  const along = Math.abs(z);
  return (
    1 -
    (1 - 0.46 * soft(0.6, 1.25, along)) *
      (1 - 0.3 * soft(0.2, 0.35, Math.max(0, along - 0.55))) *
      (1 - 0.9 * soft(0.09, 0.3, along - wheelAt))
  );
}

function darkness(name: keyof typeof shadowShapes, x: number, y: number): number {
  if (name === "below") return darknessBelow(x, y);
  if (name === "spot") return 0.78 * clamp(1 - 2 * Math.hypot(x, y), 0, 1) ** 1.6;
  // The nearer to the hub, the closer the spokes are, and the darker their shadow.
  if (name === "spokes") return clamp(0.25 / Math.hypot(x, y), 0.6, 1) * (1 - smoothStep(0.42, 0.48, Math.hypot(x, y)));
  const limbs = Math.min(...(name === "side" ? fromSide : fromBehind).map((limb) => outside(limb, x, y)));
  const fromAxle = name === "side" ? Math.hypot(Math.abs(x) - wheelAt, y - 0.34) : Infinity;
  const tyre = Math.abs(fromAxle - wheelRadius) - 0.02;
  // The sun isn't a point: the higher something is, the softer its shadow.
  const soft = 0.014 + 0.018 * Math.max(y, 0);
  return Math.max(1 - smoothStep(-soft, soft, Math.min(limbs, tyre)), fromAxle < wheelRadius ? 0.14 : 0);
}

const [width, height] = [320, 128];

export const riderShadows = new Painting("shadows", function* () {
  const bytes = new Uint8Array(4 * width * height);
  for (const [name, { u, v, across, up: high }] of Object.entries(shadowShapes) as [
    keyof typeof shadowShapes,
    Shape,
  ][]) {
    const [columns, rows] = [Math.round((u[1] - u[0]) * width), (v[1] - v[0]) * height];
    for (let row = 0; row < rows; row++) {
      for (let column = 0; column < columns; column++) {
        const x = across[0] + ((column + 0.5) / columns) * (across[1] - across[0]);
        const y = high[0] + ((row + 0.5) / rows) * (high[1] - high[0]);
        bytes[4 * ((v[0] * height + row) * width + u[0] * width + column) + 3] = 255 * darkness(name, x, y);
      }
      yield;
    }
  }
  return bytes;
});

/** Creates the texture that riders' plain shadows are drawn with. */
export function shadowTexture(): DataTexture {
  const texture = makeDataTexture(riderShadows.picture, width, height, false, ClampToEdgeWrapping);
  texture.wrapT = ClampToEdgeWrapping;
  return texture;
}
