import { clamp } from "../../../core/numbers";
import type { Steps } from "../../../core/steps";
import { formatNumber } from "../../../i18n/format";
import { hash01 } from "../../kit/numbers";
import { fillGlow, radialFade, verticalFade, type Ctx } from "../../kit/paint";
import { playerColours } from "../../kit/palette";
import { roundRectPath } from "../../kit/panels";
import { drawRiderFigure } from "../../kit/riderFigure";
import { drawHudText, hudTextWidth } from "../../kit/text";
import { racerName } from "../opponents";
import { racerColours } from "../racerLooks";
import type { PhotoFinish, PhotoRacer } from "./photoFinish";

/** Size of the photo in its own units, and how many pixels each unit has. */
export const photoSize = { w: 720, h: 300, scale: 1.5 } as const;
const { w, h } = photoSize;
/** Racers who cross the line more than this many seconds before or after the rider aren't in the photo. */
const widestS = 2.5;

const skies = {
  day: [
    [0, "#e9e2d4"],
    [0.42, "#d9d2c4"],
    [0.46, "#2d4066"],
    [0.53, "#2d4066"],
    [0.535, "#8a93a3"],
    [0.55, "#5c5a62"],
    [1, "#3e3c44"],
  ],
  night: [
    [0, "#2a3142"],
    [0.42, "#323a4e"],
    [0.46, "#1b2538"],
    [0.53, "#1b2538"],
    [0.535, "#8a93a3"],
    [0.55, "#2a2f3a"],
    [1, "#1a1d25"],
  ],
} as const;
const shirts = ["#e0584a", "#3f7fd8", "#f2c14e", "#53b37a", "#a46ad8", "#f08a3c", "#e8e8ee"];
const skins = ["#f1c7a5", "#d9a27f", "#b07a56", "#7d5238"];

/** How a photo finish maps time to place: whoever comes later is further to the left. */
export interface PhotoScale {
  pxPerS: number;
  lineX: number;
}

export function photoScale(offsetsS: readonly number[]): PhotoScale {
  const near = offsetsS.filter((dtS) => Math.abs(dtS) <= widestS);
  const [lo, hi] = [Math.min(0, ...near), Math.max(0, ...near)];
  const pxPerS = clamp(446.4 / Math.max(0.35, hi - lo), 140, 1100);
  return { pxPerS, lineX: clamp(144 + hi * pxPerS + 36, 252, 590.4) };
}

export function* paintPhoto(ctx: Ctx, { racers, finishS }: PhotoFinish, dark: boolean, textScale: number): Steps {
  paintBackdrop(ctx, dark);
  yield;
  const scale = photoScale(racers.map(({ dtS }) => dtS));
  const inPicture = racers.filter(({ dtS }) => Math.abs(dtS) <= widestS).toSorted((a, b) => b.lane - a.lane);
  for (const racer of inPicture) {
    paintRacer(ctx, racer, scale);
    yield;
  }
  ctx.fillStyle = "rgba(230,40,40,0.9)";
  ctx.fillRect(scale.lineX - 1, 0, 2, h);
  paintRuler(ctx, scale, finishS, textScale);
  yield;
  paintTags(ctx, inPicture, scale, textScale);
  ctx.fillStyle = radialFade(ctx, w / 2, h / 2, 90, 446.4, [
    [0, "rgba(30,20,10,0)"],
    [1, "rgba(30,20,10,0.28)"],
  ]);
  ctx.fillRect(0, 0, w, h);
}

function paintBackdrop(ctx: Ctx, dark: boolean): void {
  ctx.fillStyle = verticalFade(ctx, 0, h, skies[dark ? "night" : "day"]);
  ctx.fillRect(0, 0, w, h);
  // The camera is focused on the line, so spectators behind it are soft and pale.
  for (const row of [0, 1, 2])
    for (let x = -4; x < w; x += 8)
      paintSpectator(ctx, x + 5 * hash01(x + row / 3), 48 + 17 * row + 9 * hash01(x + row / 7), 0.24 + 0.1 * row);
  ctx.globalAlpha = 1;
  if (dark) paintFlash(ctx);
  ctx.fillStyle = "rgba(255,90,46,0.85)";
  ctx.fillRect(0, 136.5, w, 3.6);
  ctx.fillStyle = "rgba(244,245,247,0.55)";
  for (const at of [0.6, 0.7, 0.8, 0.92]) ctx.fillRect(0, at * h, w, 2);
}

function paintSpectator(ctx: Ctx, x: number, y: number, alpha: number): void {
  const chance = hash01(x + y);
  if (chance > 0.88) return;
  ctx.globalAlpha = alpha;
  ctx.fillStyle = ctx.strokeStyle = shirts[Math.floor(hash01(x) * shirts.length)];
  roundRectPath(ctx, x - 5, y, 10, 126 - y, 4);
  ctx.fill();
  if (chance < 0.3) {
    ctx.lineWidth = 2.6;
    ctx.lineCap = "round";
    ctx.beginPath();
    ctx.moveTo(x - 4, y + 3);
    ctx.lineTo(x - 6, y - 11);
    ctx.moveTo(x + 4, y + 3);
    ctx.lineTo(x + 6.5, y - 11);
    ctx.stroke();
  }
  ctx.globalAlpha = Math.min(1, 2 * alpha);
  ctx.fillStyle = skins[Math.floor(hash01(y) * skins.length)];
  ctx.beginPath();
  ctx.arc(x, y - 4, 3.4, 0, 2 * Math.PI);
  ctx.fill();
}

/** At night a flash lights the road, or black tyres couldn't be seen. */
function paintFlash(ctx: Ctx): void {
  ctx.save();
  ctx.translate(w / 2, 0.76 * h);
  ctx.scale(0.62 * w, 0.3 * h);
  fillGlow(ctx, 0, 0, 0, 1, [
    [0, "rgba(190,205,235,0.42)"],
    [1, "rgba(190,205,235,0)"],
  ]);
  ctx.restore();
}

const sizeOf = (lane: number) => 63 * (1 - 0.09 * lane);
const groundOf = (lane: number) => h * (0.66 + 0.09 * (3 - lane));

function paintRacer(ctx: Ctx, { id, lane, dtS, crank }: PhotoRacer, { pxPerS, lineX }: PhotoScale): void {
  const { jersey, frame, helmet, skin } = racerColours[id];
  const size = sizeOf(lane);
  ctx.globalAlpha = id === 0 ? 1 : 0.95;
  // A white frame would vanish in front of the light crowd.
  drawRiderFigure(
    ctx,
    lineX - dtS * pxPerS - 0.83 * size,
    groundOf(lane),
    size,
    crank,
    2.6 * crank,
    { jersey, helmet, skin, frame: frame === "#f4f5f7" ? "#d9dde4" : frame },
    0,
    0.6,
  );
  ctx.globalAlpha = 1;
}

function paintRuler(ctx: Ctx, { pxPerS, lineX }: PhotoScale, finishS: number, textScale: number): void {
  const font = 11 * textScale;
  const height = Math.round(font + 15);
  ctx.fillStyle = "rgba(10,12,18,0.72)";
  ctx.fillRect(0, h - height, w, height);
  const tickS = pxPerS > 500 ? 0.05 : pxPerS > 250 ? 0.1 : 0.25;
  const every = 2 * Math.max(1, Math.ceil((hudTextWidth(ctx, "00,00", font) + font) / (2 * tickS * pxPerS)));
  for (let i = -Math.floor((w - lineX) / (tickS * pxPerS)); lineX - i * tickS * pxPerS >= 0; i++) {
    const x = lineX - i * tickS * pxPerS;
    ctx.fillStyle = "rgba(255,255,255,0.75)";
    ctx.fillRect(x - 0.5, h - height, 1, i % 2 === 0 ? 10 : 5);
    if (i % every === 0 && x > 2.2 * font && x < w - 2.2 * font)
      drawHudText(ctx, formatNumber(finishS + i * tickS, 2), x, h - 4, font, "rgba(255,255,255,0.85)", "center");
  }
}

function paintTags(ctx: Ctx, racers: readonly PhotoRacer[], { pxPerS, lineX }: PhotoScale, textScale: number): void {
  const s = Math.max(1, (11 / 13) * textScale);
  const height = 20 * s;
  const taken: { x: number; y: number; width: number }[] = [];
  for (const { id, lane, dtS } of racers) {
    const offset = id > 0 && Math.abs(dtS) >= 0.005 ? ` ${dtS < 0 ? "−" : "+"}${formatNumber(Math.abs(dtS), 2)}` : "";
    const text = racerName(id) + offset;
    const width = hudTextWidth(ctx, text, 13 * s, 800) + 14 * s;
    const x = clamp(lineX - dtS * pxPerS - 0.83 * sizeOf(lane) - width / 2, 4, w - 4 - width);
    let y = Math.max(4, groundOf(lane) - 1.75 * sizeOf(lane) - 0.6 * height);
    const isTaken = () =>
      taken.some((other) => Math.abs(other.y - y) < height && x < other.x + other.width && other.x < x + width);
    for (let tries = 0; tries < 4 && isTaken(); tries++) y = Math.max(4, y - height - 3);
    taken.push({ x, y, width });
    roundRectPath(ctx, x, y, width, height, height / 2);
    ctx.fillStyle = "rgba(10,12,18,0.78)";
    ctx.fill();
    drawHudText(ctx, text, x + width / 2, y + 0.54 * height, 13 * s, playerColours[id], "center", 800, "middle");
  }
}
