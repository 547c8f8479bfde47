import type { Ctx, Point } from "../../kit/paint";
import { spaceBar } from "../../kit/panels";
import { hudFont } from "../../kit/text";
import type { GameDevice } from "../../records";
import { laneCaptions } from "../beatLevels";

export interface LaneLook {
  /** Within a plate of 2 × 2, clockwise from the upper edge's left end. */
  outline: readonly Point[];
  /** Neighbours differ in lightness too: whoever sees few colours still tells them apart. */
  isDark: boolean;
}

type Cut = readonly [x: number, y: number];
const [tip, corner, wedge]: Cut[] = [
  [0.55, 1],
  [0.12, 0.26],
  [0.4, 1],
];

const plate = ([lx, ly]: Cut, [rx, ry]: Cut): Point[] => [
  [lx - 1, -1],
  [1 - rx, -1],
  [1, ry - 1],
  [1, 1 - ry],
  [1 - rx, 1],
  [lx - 1, 1],
  [-1, 1 - ly],
  [-1, ly - 1],
];

/** Notes have the shape of the plate that they come to. */
export const laneLooks: readonly LaneLook[] = [
  { outline: plate(tip, corner), isDark: false },
  { outline: plate(corner, tip), isDark: true },
  { outline: plate(corner, corner), isDark: false },
  { outline: plate(wedge, wedge), isDark: true },
];

/** As high as a sign, in whole numbers: those cost no memory. */
const signHeight = 100;
const arrow: readonly Point[] = [
  [85, 0],
  [8, 56],
  [8, 20],
  [-80, 20],
  [-80, -20],
  [8, -20],
  [8, -56],
];
const arrows = new Map<string, readonly Point[]>([
  ["→", arrow],
  ["←", arrow.map(([x, y]): Point => [-x, y])],
]);

const outlineOf = (caption: string, device: GameDevice) =>
  caption === "A" && device === "keys" ? spaceBar : arrows.get(caption);
/** Its capital letters are as high as a sign. */
const letterSize = 139;

/** In every frame, so it leaves nothing behind. */
export function traceScaled(ctx: Ctx, points: readonly Point[], rx: number, ry: number): void {
  ctx.beginPath();
  for (let k = 0; k < points.length; k++) {
    const point = points[k];
    if (k === 0) ctx.moveTo(point[0] * rx, point[1] * ry);
    else ctx.lineTo(point[0] * rx, point[1] * ry);
  }
  ctx.closePath();
}

/** The lane's button, `h` high, around the origin. Leaves the context scaled. */
export function drawLaneSign(ctx: Ctx, lane: number, device: GameDevice, h: number, colour: string): void {
  const caption = laneCaptions[lane];
  const points = outlineOf(caption, device);
  const scale = h / signHeight;
  // Flat on the road, a wider sign reads better.
  ctx.scale(1.2 * scale, scale);
  ctx.fillStyle = colour;
  if (points) {
    traceScaled(ctx, points, 1, 1);
    ctx.fill();
  } else {
    ctx.font = hudFont(letterSize, 900);
    ctx.textAlign = "center";
    ctx.textBaseline = "alphabetic";
    ctx.fillText(caption, 0, signHeight / 2);
  }
}
