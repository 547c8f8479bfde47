import type { Ctx, Point } from "../../kit/paint";
import { spaceBar } from "../../kit/panels";
import { hudFont } from "../../kit/text";
import type { GameDevice } from "../../records";
import { laneCaptions } from "../beatLevels";

export interface LaneLook {
  /**
   * Corners of the lane's plate, which reaches from −1 to 1 both ways, clockwise from the left end of its upper edge.
   */
  outline: readonly Point[];
  /** Neighbouring lanes differ in lightness too, for colour-blind riders. */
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

/** Look of each lane's plate on the hit line. Notes have the shape of the plate that they run towards. */
export const laneLooks: readonly LaneLook[] = [
  { outline: plate(tip, corner), isDark: false },
  { outline: plate(corner, tip), isDark: true },
  { outline: plate(corner, corner), isDark: false },
  { outline: plate(wedge, wedge), isDark: true },
];

/** Height of a sign in the units of its outline. These are integers, which need no memory on the heap. */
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
/** Font size at which capital letters are as high as a sign. */
const letterSize = 139;

/** Traces a scaled outline. Runs in every frame, so it creates no objects. */
export function traceScaled(ctx: Ctx, points: readonly Point[], rx: number, ry: number): void {
  ctx.beginPath();
  for (let k = 0; k < points.length; k++) {
    const point = points[k];
    if (k === 0) ctx.moveTo(point[0] * rx, point[1] * ry);
    else ctx.lineTo(point[0] * rx, point[1] * ry);
  }
  ctx.closePath();
}

/** Draws the sign of the lane's button, `h` high, around the origin. Leaves the context scaled. */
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
