import { clamp } from "../../core/numbers";
import type { Ctx } from "./paint";
import { hudPalette } from "./palette";
import { makeBackCanvas, transformScale } from "./sprites";
import { SeenTwiceGate, WeightedLru } from "./weightedLru";

const families = 'system-ui, -apple-system, "Segoe UI", Roboto, Inter, sans-serif';
const outlineColour = "rgba(8, 10, 18, 0.75)";

const mostWidths = 256;
/** Widths by font, then by text: a key made of both would be a new string in every frame. */
const textWidths = new Map<string, Map<string, number>>();
let widthCount = 0;
/** CSS fonts by size and weight. */
const fonts = new Map<number, string>();
const textBitmaps = new WeightedLru<{ image: HTMLCanvasElement; textW: number; margin: number }>(64, 3_000_000);
const textGate = new SeenTwiceGate(128);

/** Unit for all sizes in a game's display. It grows with the picture, within limits. */
export const hudUnit = (width: number, height: number): number => clamp(Math.min(width, 1.25 * height) / 42, 8.5, 26);

export function hudFont(size: number, weight = 700): string {
  const px = Math.round(size);
  const key = 1000 * px + weight;
  let font = fonts.get(key);
  if (font === undefined) fonts.set(key, (font = `${weight} ${px}px ${families}`));
  return font;
}

export function drawHudText(
  ctx: Ctx,
  text: string,
  x: number,
  y: number,
  size: number,
  colour: string = hudPalette.hudText,
  align: CanvasTextAlign = "left",
  weight = 700,
  baseline: CanvasTextBaseline = "alphabetic",
): void {
  ctx.font = hudFont(size, weight);
  ctx.textAlign = align;
  ctx.textBaseline = baseline;
  ctx.fillStyle = colour;
  ctx.fillText(text, x, y);
}

export function hudTextWidth(ctx: Ctx, text: string, size: number, weight = 700): number {
  return widthOf(ctx, hudFont(size, weight), text);
}

/** Width in pixels. Up to `mostWidths` widths are kept, so that texts aren't measured in every frame. */
export function widthOf(ctx: Ctx, font: string, text: string): number {
  let widths = textWidths.get(font);
  const known = widths?.get(text);
  if (known !== undefined) return known;
  if (widthCount >= mostWidths) {
    textWidths.clear();
    widths = undefined;
    widthCount = 0;
  }
  if (!widths) textWidths.set(font, (widths = new Map()));
  ctx.font = font;
  const { width } = ctx.measureText(text);
  widths.set(text, width);
  widthCount++;
  return width;
}

/** Draws text with a dark outline, readable on any background. */
export function drawOutlinedText(
  ctx: Ctx,
  text: string,
  x: number,
  y: number,
  size: number,
  colour: string,
  align: CanvasTextAlign = "center",
  weight = 800,
): void {
  ctx.font = hudFont(size, weight);
  ctx.textAlign = align;
  ctx.textBaseline = "middle";
  paintOutlined(ctx, text, x, y, Math.max(2, 0.16 * size), colour);
}

function paintOutlined(ctx: Ctx, text: string, x: number, y: number, line: number, colour: string): void {
  ctx.lineJoin = "round";
  ctx.lineWidth = line;
  ctx.strokeStyle = outlineColour;
  ctx.strokeText(text, x, y);
  ctx.fillStyle = colour;
  ctx.fillText(text, x, y);
}

/**
 * Draws outlined text from a picture that is painted once at `keySize`, so that a text may pulse without a new picture.
 */
export function drawCachedText(
  ctx: Ctx,
  text: string,
  x: number,
  y: number,
  size: number,
  colour: string,
  align: CanvasTextAlign,
  weight: number,
  keySize: number,
): void {
  const scale = transformScale(ctx);
  const picture =
    scale === null || text === "" || !(size > 0) || !(keySize > 0)
      ? null
      : textPicture(ctx, text, colour, weight, keySize, scale);
  if (!picture) {
    drawOutlinedText(ctx, text, x, y, size, colour, align, weight);
    return;
  }
  const { image, textW, margin } = picture;
  const k = size / Math.max(1, Math.round(keySize * scale!));
  const anchor =
    align === "center" ? textW / 2 + margin : align === "right" || align === "end" ? textW + margin : margin;
  ctx.drawImage(image, x - anchor * k, y - (image.height / 2) * k, image.width * k, image.height * k);
}

function textPicture(ctx: Ctx, text: string, colour: string, weight: number, keySize: number, scale: number) {
  const fontSize = Math.max(1, Math.round(keySize * scale));
  const line = (Math.max(2, 0.16 * keySize) * fontSize) / keySize;
  const key = `${weight}|${fontSize}|${Math.round(4 * line)}|${colour}|${text}`;
  const known = textBitmaps.get(key);
  if (known || !textGate.again(key)) return known ?? null;
  const font = hudFont(fontSize, weight);
  const textW = widthOf(ctx, font, text);
  const margin = Math.ceil(line / 2 + 2);
  const back = makeBackCanvas(Math.ceil(textW + 2 * margin), Math.ceil(1.5 * fontSize + 2 * margin));
  if (!back) return null;
  const { canvas: image, ctx: pen } = back;
  pen.font = font;
  pen.textAlign = "left";
  pen.textBaseline = "middle";
  paintOutlined(pen, text, margin, image.height / 2, line, colour);
  const made = { image, textW, margin };
  textBitmaps.set(key, made, image.width * image.height);
  return made;
}
