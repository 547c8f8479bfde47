import type { Ctx } from "./paint";

/** A picture that is painted once and drawn often. Its size is in the units that it was painted in, not in pixels. */
export interface Sprite {
  image: HTMLCanvasElement;
  w: number;
  h: number;
}

/** Creates a canvas that isn't on the page; null where no picture can be painted. */
export function makeBackCanvas(w: number, h: number): { canvas: HTMLCanvasElement; ctx: Ctx } | null {
  if (typeof document === "undefined") return null;
  const canvas = document.createElement("canvas");
  canvas.width = w;
  canvas.height = h;
  const ctx = canvas.getContext("2d");
  return ctx && { canvas, ctx };
}

interface Placing {
  scale: number;
  left: number;
  top: number;
}

/**
 * Transform of the display that is being drawn. It is read once for all panels, because each `getTransform` creates a
 * new matrix.
 */
let display: { ctx: Ctx; placing: Placing | null } | null = null;

/** Draws a display whose transform stays as it is now. */
export function withDisplay(ctx: Ctx, draw: () => void): void {
  const outer = display;
  display = { ctx, placing: readPlacing(ctx) };
  try {
    draw();
  } finally {
    display = outer;
  }
}

/** Scale and place of what is drawn now; null if it is turned or stretched, so that no prepared picture would fit. */
export const placingOf = (ctx: Ctx): Placing | null => (display?.ctx === ctx ? display.placing : readPlacing(ctx));
export const transformScale = (ctx: Ctx): number | null => placingOf(ctx)?.scale ?? null;

function readPlacing(ctx: Ctx): Placing | null {
  if (typeof document === "undefined") return null;
  const { a, b, c, d, e, f } = ctx.getTransform();
  return Math.abs(b) <= 1e-6 && Math.abs(c) <= 1e-6 && a > 0 && Math.abs(a - d) <= 1e-6
    ? { scale: a, left: e, top: f }
    : null;
}

/** Creates an empty sprite, and the context to paint it with. */
export function openSprite(wantedW: number, wantedH: number, scale: number): { sprite: Sprite; ctx: Ctx } | null {
  const [w, h] = [Math.max(1, Math.ceil(wantedW)), Math.max(1, Math.ceil(wantedH))];
  const back = makeBackCanvas(Math.ceil(w * scale), Math.ceil(h * scale));
  if (!back) return null;
  const { canvas: image, ctx } = back;
  // Fills the image up to its very last pixel: a half empty one would show as a line where pictures meet.
  ctx.scale(image.width / w, image.height / h);
  return { sprite: { image, w, h }, ctx };
}

export function makeSprite(
  w: number,
  h: number,
  paint: (ctx: Ctx, w: number, h: number) => void,
  scale = 1,
): Sprite | null {
  const opened = openSprite(w, h, scale);
  if (!opened) return null;
  const { sprite, ctx } = opened;
  paint(ctx, sprite.w, sprite.h);
  return sprite;
}

export function drawSprite(ctx: Ctx, { image, w, h }: Sprite, x: number, y: number, width = w, height = h): void {
  ctx.drawImage(image, x, y, width, height);
}

/** Draws copies side by side, from the left edge to `width`. `offset` moves them to the left. */
export function tileSprite(
  ctx: Ctx,
  { image, w, h }: Sprite,
  offset: number,
  y: number,
  width: number,
  scale = 1,
): void {
  const each = w * scale;
  for (let x = -(((offset % each) + each) % each); x < width; x += each)
    ctx.drawImage(image, x, y, each + 0.5, h * scale);
}

/** Gives the picture's memory back at once; browsers keep it for a while otherwise. */
export function dropSprite(sprite: Sprite | null | undefined): void {
  if (sprite) sprite.image.width = 0;
}
