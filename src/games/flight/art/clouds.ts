import { clamp } from "../../../core/numbers";
import { hash01 } from "../../kit/numbers";
import { fillFacet, fillGlow, tracePolygon, verticalFade, type Ctx, type Point } from "../../kit/paint";
import { hexToRgba } from "../../kit/palette";
import { dangerColour, layerColour, type FlightPalette, type ToneSet } from "./flightPalettes";
import { fillBlob, wrapDraw } from "./shapes";

const inColour = (hex: string) => (alpha: number) => hexToRgba(hex, alpha);

export function paintCloudPuffs(
  ctx: Ctx,
  w: number,
  h: number,
  seed: number,
  { cloudLit, cloudShade }: FlightPalette,
  alpha: number,
): void {
  const puffs = Array.from({ length: 7 }, (_, k) => {
    const at = (k + 0.5) / 7;
    const bulge = Math.sin(Math.PI * at);
    return {
      x: w * (0.12 + 0.76 * at + 0.06 * (hash01(seed + 2.3 * k) - 0.5)),
      bulge,
      r: w * (0.13 + 0.08 * hash01(seed + 5.7 * k)) * (0.6 + 0.5 * bulge),
      ry: h * (0.2 + 0.18 * bulge),
    };
  });
  for (const { x, r, ry } of puffs) fillBlob(ctx, x, 0.66 * h, r, 0.8 * ry, inColour(cloudShade), 0.55 * alpha);
  for (const { x, r, ry, bulge } of puffs)
    fillBlob(ctx, x + 0.08 * r, h * (0.58 - 0.1 * bulge), 0.9 * r, ry, inColour(cloudLit), 0.75 * alpha);
}

export function paintCloudSea(ctx: Ctx, w: number, h: number, { cloudLit, cloudShade, stars }: FlightPalette): void {
  ctx.fillStyle = verticalFade(ctx, 0.45 * h, h, [
    [0, hexToRgba(cloudShade, 0)],
    [0.5, hexToRgba(cloudShade, stars ? 0.55 : 0.7)],
    [1, hexToRgba(cloudShade, stars ? 0.75 : 0.9)],
  ]);
  ctx.fillRect(0, 0.45 * h, w, 0.55 * h);
  const n = Math.round(w / (0.45 * h));
  const lay = (k: number, y: number, r: number, colour: string, alpha: number) =>
    wrapDraw(w, ((k + 0.3 * hash01(4.1 * k)) / n) * w, r, (x) =>
      fillBlob(ctx, x, y, r, 0.55 * r, inColour(colour), alpha),
    );
  for (let k = 0; k < n; k++) lay(k, 0.72 * h, h * (0.38 + 0.36 * hash01(1.7 * k)), cloudShade, stars ? 0.5 : 0.6);
  for (let k = 0; k < n; k++)
    lay(
      k + 0.5,
      h * (0.43 + 0.12 * hash01(2.9 * k)),
      h * (0.25 + 0.28 * hash01(6.3 * k)),
      cloudLit,
      stars ? 0.55 : 0.85,
    );
}

/** Distance of the storm cloud's centre from the upper edge of its picture. The unit is the picture's width / 2.6. */
const heart = 1.2;
const flatBase = 1.86;
const lobes = [
  [-0.78, 0.2, 0.42],
  [0.8, 0.18, 0.42],
  [-0.42, -0.22, 0.56],
  [0.44, -0.18, 0.54],
  [0.02, -0.55, 0.62],
  [-0.16, 0.24, 0.52],
  [0.3, 0.27, 0.5],
] as const;
const [lightX, lightY] = [0.55, -0.83];

export function paintStormCloud(ctx: Ctx, w: number, h: number, tone: ToneSet, rimColour: string): void {
  const a = w / 2.6;
  const base = flatBase * a;
  paintRainCurtain(ctx, w, h, a, tone);
  ctx.lineJoin = ctx.lineCap = "round";
  lobes.forEach(([dx, dy, r], lobe) => {
    const [x, y] = [w / 2 + dx * a, (heart + dy) * a];
    const rim = Array.from({ length: 9 }, (_, k): Point => {
      const angle = (k / 9) * 2 * Math.PI + lobe;
      const reach = r * a * (0.82 + 0.32 * hash01(3.7 * k + 11 * lobe));
      return [x + Math.cos(angle) * reach, Math.min(base, y + 0.85 * Math.sin(angle) * reach)];
    });
    const inner: Point = [x - 0.16 * r * a, y - 0.2 * r * a];
    rim.forEach((from, k) => {
      const to = rim[(k + 1) % 9];
      const [nx, ny] = [(from[0] + to[0]) / 2 - x, (from[1] + to[1]) / 2 - y];
      const facing = (nx * lightX + ny * lightY) / (Math.hypot(nx, ny) || 1);
      const low = clamp(((from[1] + to[1]) / 2 - heart * a) / (base - heart * a), 0, 1);
      fillFacet(ctx, layerColour(tone, 0.45 + 0.5 * facing + 0.15 * (hash01(5.9 * k + 3 * lobe) - 0.5) - 0.35 * low), [
        inner,
        from,
        to,
      ]);
    });
    // Soft light and shade make the lobe look round, though it is made of facets.
    ctx.save();
    tracePolygon(ctx, rim);
    ctx.clip();
    fillBlob(ctx, x + 0.3 * r * a, y - 0.42 * r * a, 0.95 * r * a, 0.8 * r * a, inColour(tone.lit), 0.85);
    fillBlob(ctx, x - 0.5 * r * a, y + 0.5 * r * a, 0.9 * r * a, 0.7 * r * a, inColour(tone.shade), 0.6);
    ctx.restore();
    ctx.strokeStyle = rimColour;
    ctx.lineWidth = Math.max(1, 0.018 * a);
    ctx.beginPath();
    rim.forEach((from, k) => {
      const to = rim[(k + 1) % 9];
      const [nx, ny] = [(from[0] + to[0]) / 2 - x, (from[1] + to[1]) / 2 - y];
      if (nx * lightX + ny * lightY < 0.35 * r * a) return;
      ctx.moveTo(from[0], from[1]);
      ctx.lineTo(to[0], to[1]);
    });
    ctx.stroke();
  });
  softenEdges(ctx, w / 2, a, tone);
  for (const [dx, dy, r] of wisps)
    fillBlob(ctx, w / 2 + dx * a, (heart + dy) * a, r * a, 0.42 * r * a, inColour(tone.lit), 0.5);
}

/** Covers the rims of the lobes with vapour: light above, dark below. */
function softenEdges(ctx: Ctx, middle: number, a: number, tone: ToneSet): void {
  lobes.forEach(([dx, dy, r], lobe) => {
    for (let k = 0; k < 11; k++) {
      const angle = ((k + 0.6 * hash01(k + 7 * lobe)) / 11) * 2 * Math.PI;
      const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
      const x = dx + 0.86 * r * cos;
      const y = Math.min(flatBase - 0.06, heart + dy + 0.76 * r * sin);
      const size = Math.min(1.29 - Math.abs(x), 0.15 + 0.14 * hash01(3.1 * k + lobe));
      fillBlob(
        ctx,
        middle + x * a,
        y * a,
        size * a,
        0.8 * size * a,
        inColour(layerColour(tone, 0.5 + 0.5 * (cos * lightX + sin * lightY))),
        0.8,
      );
    }
  });
}

const mists = [
  [-0.8, 0.26, 0.5],
  [0.8, 0.24, 0.5],
  [-0.55, -0.2, 0.74],
  [0.55, -0.18, 0.74],
  [0, -0.5, 0.8],
  [0, 0.4, 1.3],
] as const;
const wisps = [
  [-0.62, 0.5, 0.46],
  [-0.1, 0.58, 0.6],
  [0.5, 0.5, 0.52],
  [0.9, 0.34, 0.3],
  [-0.98, 0.36, 0.28],
] as const;

function paintRainCurtain(ctx: Ctx, w: number, h: number, a: number, { shade, base: mist }: ToneSet): void {
  ctx.fillStyle = verticalFade(ctx, 1.7 * a, h, [
    [0, hexToRgba(shade, 0.7)],
    [0.35, hexToRgba(shade, 0.3)],
    [1, hexToRgba(shade, 0)],
  ]);
  ctx.beginPath();
  ctx.moveTo(w / 2 - 0.95 * a, 1.7 * a);
  ctx.lineTo(w / 2 + 0.98 * a, 1.7 * a);
  ctx.lineTo(w / 2 + 0.72 * a, h);
  ctx.lineTo(w / 2 - 1.12 * a, h);
  ctx.fill();
  // Mist around the cloud, without which it would look like a rock.
  for (const [dx, dy, r] of mists)
    fillBlob(ctx, w / 2 + dx * a, (heart + dy) * a, r * a, 0.62 * r * a, inColour(mist), 0.9);
  fillBlob(ctx, w / 2, flatBase * a, 1.2 * a, 0.2 * a, inColour(shade), 1);
}

/** The cloud's outline, a little larger than the cloud that covers it. */
export function paintStormRim(ctx: Ctx, w: number): void {
  const a = w / 2.6;
  for (const [grown, alpha] of [
    [0.16, 0.3],
    [0.11, 0.5],
    [0.06, 1],
  ]) {
    ctx.save();
    ctx.beginPath();
    ctx.rect(0, 0, w, (flatBase + grown) * a);
    ctx.clip();
    ctx.fillStyle = hexToRgba(dangerColour, alpha);
    ctx.beginPath();
    for (const [dx, dy, r] of lobes) {
      ctx.moveTo(w / 2 + (dx + r + grown) * a, (heart + dy) * a);
      ctx.ellipse(w / 2 + dx * a, (heart + dy) * a, (r + grown) * a, (0.9 * r + grown) * a, 0, 0, 2 * Math.PI);
    }
    ctx.fill();
    ctx.restore();
  }
}

/** Paints the lightning inside the cloud, which is added to it as light. */
export function drawStormGlow(ctx: Ctx, w: number): void {
  const a = w / 2.6;
  fillGlow(ctx, w / 2, heart * a, 0, 1.25 * a, [
    [0, "rgba(255,240,210,0.9)"],
    [0.35, "rgba(190,160,255,0.45)"],
    [1, "rgba(140,108,255,0)"],
  ]);
}
