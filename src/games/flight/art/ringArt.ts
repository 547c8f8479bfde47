import { fillFacet, type Ctx, type Point } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import { dropSprite, makeSprite, type Sprite } from "../../kit/sprites";
import { layerColour } from "./flightPalettes";

interface RingColours {
  hi: string;
  mid: string;
  deep: string;
  /** Red, green and blue, ready for `rgba()`. */
  glow: string;
}

export const ringColours = {
  teal: { hi: "#d2fff7", mid: hudPalette.teal, deep: "#0b6f68", glow: "45,212,191" },
  gold: { hi: "#fff2d0", mid: "#ffc36b", deep: "#d6681e", glow: "255,195,107" },
  coral: { hi: "#ffe0cc", mid: "#ff8a5c", deep: "#c8401a", glow: "255,138,92" },
} as const satisfies Record<string, RingColours>;

/** Width of a ring as a share of its height. Rings and the glider are seen from the same side. */
export const ringAspect = 0.92 * Math.sin(0.58);

export interface RingSprites {
  back: Sprite | null;
  front: Sprite | null;
  glow: Sprite | null;
  gold: Sprite | null;
  coral: Sprite | null;
}

let kept: { r: number; band: number; dpr: number; sprites: RingSprites } | undefined;

/** Returns the pictures of rings of one size. Only those of the last size asked for are kept. */
export function ringSprites(r: number, band: number, dpr: number): RingSprites {
  if (kept?.r === r && kept.band === band && kept.dpr === dpr) return kept.sprites;
  if (kept) Object.values(kept.sprites).forEach(dropSprite);
  const sprites = buildRingSprites(r, band, dpr);
  kept = { r, band, dpr, sprites };
  return sprites;
}

function buildRingSprites(r: number, band: number, dpr: number): RingSprites {
  const rx = r * ringAspect;
  const [w, h] = [2 * (rx + 4 * band), 2 * (r + 4 * band)];
  const [x, y] = [w / 2, h / 2];
  const [top, bottom, round] = [-Math.PI / 2, Math.PI / 2, 2 * Math.PI];
  const flash = (colours: RingColours) =>
    makeSprite(
      w,
      h,
      (ctx) => {
        drawRingGlow(ctx, x, y, rx, r, band, colours.glow);
        paintRingBand(ctx, x, y, rx, r, band, top, top + round, colours);
      },
      dpr,
    );
  return {
    back: makeSprite(w, h, (ctx) => paintRingBand(ctx, x, y, rx, r, band, top, bottom, ringColours.teal, 0.22), dpr),
    front: makeSprite(
      w,
      h,
      (ctx) => paintRingBand(ctx, x, y, rx, r, band, bottom, bottom + Math.PI, ringColours.teal),
      dpr,
    ),
    glow: makeSprite(
      w,
      h,
      (ctx) => drawRingGlow(ctx, x, y, rx, r, band, ringColours.teal.glow),
      Math.max(0.5, dpr / 2),
    ),
    gold: flash(ringColours.gold),
    coral: flash(ringColours.coral),
  };
}

export function drawRingGlow(ctx: Ctx, x: number, y: number, rx: number, ry: number, width: number, rgb: string): void {
  for (const [wide, alpha] of [
    [7, 0.05],
    [4.6, 0.08],
    [2.8, 0.14],
    [1.7, 0.2],
  ]) {
    ctx.strokeStyle = `rgba(${rgb},${alpha})`;
    ctx.lineWidth = wide * width;
    ctx.beginPath();
    ctx.ellipse(x, y, rx, ry, 0, 0, 2 * Math.PI);
    ctx.stroke();
  }
}

/** A band of facets: its outer half takes the light of the low sun, its inner half lies in the shade. */
function paintRingBand(
  ctx: Ctx,
  x: number,
  y: number,
  rx: number,
  ry: number,
  band: number,
  from: number,
  to: number,
  { deep, mid, hi }: RingColours,
  darker = 0,
): void {
  const tone = { shade: deep, base: mid, lit: hi };
  const count = Math.max(8, Math.round(((to - from) / (2 * Math.PI)) * 22));
  const at = (angle: number, out: number): Point => [
    x + Math.cos(angle) * (rx + out),
    y + Math.sin(angle) * (ry + out),
  ];
  ctx.lineJoin = "round";
  for (let i = 0; i < count; i++) {
    const [a, b] = [from + ((to - from) * i) / count, from + ((to - from) * (i + 1)) / count];
    const facing = -0.75 * Math.sin((a + b) / 2) + 0.25 * Math.cos((a + b) / 2);
    const turn = i % 2 === 0 ? 0.06 : -0.06;
    for (const [outer, inner, light, step] of [
      [0.5, 0.05, 0.62 + 0.3 * facing, 0.05],
      [0.05, -0.5, 0.45 - 0.25 * facing, 0.06],
    ]) {
      const [p, q, r, s] = [at(a, outer * band), at(b, outer * band), at(a, inner * band), at(b, inner * band)];
      fillFacet(ctx, layerColour(tone, light + turn - darker), [p, q, r], 0.6);
      fillFacet(ctx, layerColour(tone, light + turn - step - darker), [q, s, r], 0.6);
    }
  }
}
