import { clamp } from "../../core/numbers";
import type { GameDevice } from "../records";
import type { Ctx, Point } from "./paint";
import { hudPalette } from "./palette";
import { makeBackCanvas, placingOf } from "./sprites";
import { hudFont, widthOf } from "./text";
import { SeenTwiceGate, WeightedLru } from "./weightedLru";

const panelBitmaps = new WeightedLru<HTMLCanvasElement>(48, 3_000_000);
const panelGate = new SeenTwiceGate(96);

/** Begins a path around a rounded rectangle. If a number isn't finite, the path stays empty. */
export function roundRectPath(ctx: Ctx, x: number, y: number, w: number, h: number, r: number): void {
  ctx.beginPath();
  if (!Number.isFinite(x + y + w + h + r)) return;
  const width = Math.max(0, w);
  const height = Math.max(0, h);
  ctx.roundRect(x, y, width, height, clamp(r, 0, Math.min(width, height) / 2));
}

export function drawPanelPlain(
  ctx: Ctx,
  x: number,
  y: number,
  w: number,
  h: number,
  radius: number,
  fill: string,
): void {
  roundRectPath(ctx, x, y, w, h, radius);
  ctx.fillStyle = fill;
  ctx.fill();
  ctx.strokeStyle = hudPalette.hudLine;
  ctx.lineWidth = 1;
  ctx.stroke();
}

/**
 * Draws the panel behind a game's numbers. Once it has been drawn before, it comes from a cached picture that fits the
 * pixels exactly.
 */
export function drawPanel(
  ctx: Ctx,
  x: number,
  y: number,
  w: number,
  h: number,
  r: number,
  fill: string = hudPalette.hudBg,
): void {
  const placing = w > 0 && h > 0 && Number.isFinite(x + y + w + h + r) ? placingOf(ctx) : null;
  const image = placing && panelPicture(w, h, r, fill, placing.scale);
  if (!image) {
    drawPanelPlain(ctx, x, y, w, h, r, fill);
    return;
  }
  const { scale, left, top } = placing;
  ctx.drawImage(
    image,
    (Math.round(x * scale + left) - 1 - left) / scale,
    (Math.round(y * scale + top) - 1 - top) / scale,
    image.width / scale,
    image.height / scale,
  );
  ctx.fillStyle = fill;
  ctx.strokeStyle = hudPalette.hudLine;
  ctx.lineWidth = 1;
}

/**
 * Keys of cached panels by colour, then by size, all for one scale. A new string for each panel would be garbage in
 * every frame.
 */
const keys = new Map<string, Map<number, string>>();
let keysScale = 0;

function panelKey(w: number, h: number, r: number, scale: number, fill: string): string {
  if (scale !== keysScale) keys.clear();
  keysScale = scale;
  let ofColour = keys.get(fill);
  if (!ofColour || ofColour.size > 100) keys.set(fill, (ofColour = new Map()));
  const size = (w * 2 ** 14 + h) * 2 ** 14 + r;
  let key = ofColour.get(size);
  if (key === undefined) ofColour.set(size, (key = `${w}|${h}|${r}|${scale}|${fill}`));
  return key;
}

function panelPicture(w: number, h: number, r: number, fill: string, scale: number): HTMLCanvasElement | null {
  const key = panelKey(Math.round(w * scale), Math.round(h * scale), Math.round(4 * r * scale), scale, fill);
  const known = panelBitmaps.get(key);
  if (known || !panelGate.again(key)) return known ?? null;
  const back = makeBackCanvas(Math.ceil(w * scale) + 2, Math.ceil(h * scale) + 2);
  if (!back) return null;
  back.ctx.translate(1, 1);
  back.ctx.scale(scale, scale);
  drawPanelPlain(back.ctx, 0, 0, w, h, r, fill);
  panelBitmaps.set(key, back.canvas, back.canvas.width * back.canvas.height);
  return back.canvas;
}

/** A key cap or a short word; centred on `y`. Returns its width. */
export function drawPill(
  ctx: Ctx,
  text: string,
  x: number,
  y: number,
  height: number,
  fill: string = hudPalette.white,
  ink: string = hudPalette.ink,
): number {
  const font = hudFont(0.62 * height, 800);
  const width = Math.max(height, widthOf(ctx, font, text) + 0.5 * height);
  roundRectPath(ctx, x, y - height / 2, width, height, 0.3 * height);
  ctx.fillStyle = fill;
  ctx.fill();
  ctx.fillStyle = ink;
  ctx.font = font;
  ctx.textAlign = "center";
  ctx.textBaseline = "middle";
  ctx.fillText(text, x + width / 2, y + 0.03 * height);
  return width;
}

/** Outline of the sign for the space bar, which has no letter: 170 wide, around its middle. */
export const spaceBar: readonly Point[] = [
  [-85, -26],
  [-63, -26],
  [-63, 4],
  [63, 4],
  [63, -26],
  [85, -26],
  [85, 26],
  [-85, 26],
];

/** The button that confirms: A on the bars, the space bar on a keyboard. */
export function drawConfirmPill(
  ctx: Ctx,
  device: GameDevice,
  x: number,
  y: number,
  height: number,
  fill: string,
): void {
  drawPill(ctx, device === "keys" ? "" : "A", x, y, height, fill);
  if (device !== "keys") return;
  const scale = (0.62 * height) / 170;
  ctx.beginPath();
  for (const point of spaceBar) ctx.lineTo(x + height / 2 + point[0] * scale, y + point[1] * scale);
  ctx.fill();
}

export function drawVignette(ctx: Ctx, w: number, h: number, strength = 0.38): void {
  // `radialFade` won't do: the gradient's two circles have different centres.
  const shade = ctx.createRadialGradient(
    w / 2,
    0.48 * h,
    0.35 * Math.min(w, h),
    w / 2,
    0.5 * h,
    0.62 * Math.hypot(w, h),
  );
  shade.addColorStop(0, "rgba(0,0,0,0)");
  shade.addColorStop(1, `rgba(0,0,0,${strength})`);
  ctx.fillStyle = shade;
  ctx.fillRect(0, 0, w, h);
}
