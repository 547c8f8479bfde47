import type { Ctx } from "../../../kit/paint";
import { hudPalette } from "../../../kit/palette";
import type { Outline } from "../polygonBatch";
import type { AtlasPart } from "./atlas";

const shirts = ["#e0584a", "#3f7fd8", "#f2c14e", "#53b37a", "#a46ad8", "#f08a3c", "#e8e8ee", "#3b4456"];
const skins = ["#f1c7a5", "#d9a27f", "#b07a56", "#7d5238"];
const hairs = ["#2a1d16", "#5a3a22", "#c9a061", "#1b1b22", "#8a8f99"];
const trousers = ["#2b3446", "#4a4f5c", "#3d3a52"];

export const spectatorVariants = 10;
/** Width of one spectator. */
export const spectatorM = 0.62;

export interface SpectatorLook {
  shirt: string;
  skin: string;
  hair: string;
  legs: string;
}

const lookOf = (i: number): SpectatorLook => ({
  shirt: shirts[i % 8],
  skin: skins[(3 * i + 1) % 4],
  legs: trousers[i % 3],
  // Some have dyed their hair, in the colour of a shirt.
  hair: i % 4 === 3 ? shirts[(i + 3) % 8] : hairs[(7 * i + 2) % 5],
});

export const spectatorLooks: readonly SpectatorLook[] = Array.from({ length: spectatorVariants }, (_, i) => lookOf(i));

const flags: Readonly<Partial<Record<number, string>>> = { 0: hudPalette.orange, 5: hudPalette.teal };

/** Shoulder, elbow and hand of both arms. */
const armsDown = [
  [11, 37, 8, 52, 9, 62],
  [29, 37, 32, 52, 31, 62],
] as const;
const armsUp = [
  [11, 37, 5, 22, 4, 8],
  [29, 37, 35, 22, 36, 8],
] as const;

function paintSpectator(ctx: Ctx, variant: number, isCheering: boolean): void {
  const { shirt, skin, hair, legs } = spectatorLooks[variant];
  ctx.translate(0, 20);
  ctx.fillStyle = legs;
  ctx.fillRect(13, 60, 6, 38);
  ctx.fillRect(21, 60, 6, 38);
  fillTorso(ctx, shirt, 10, 12);
  fillTorso(ctx, "rgba(255,255,255,0.16)", 20, 20);
  ctx.lineCap = ctx.lineJoin = "round";
  for (const [x, y, elbowX, elbowY, handX, handY] of isCheering ? armsUp : armsDown) {
    ctx.strokeStyle = shirt;
    ctx.lineWidth = 5;
    ctx.beginPath();
    ctx.moveTo(x, y);
    ctx.lineTo(elbowX, elbowY);
    ctx.lineTo(handX, handY);
    ctx.stroke();
    disc(ctx, skin, handX, handY, 3);
  }
  disc(ctx, skin, 20, 25, 7.5);
  ctx.fillStyle = hair;
  ctx.beginPath();
  ctx.arc(20, 23, 7.8, 1.02 * Math.PI, 1.98 * Math.PI);
  ctx.fill();
  const flag = flags[variant];
  if (flag) paintFlag(ctx, isCheering ? armsUp[1] : armsDown[1], flag);
}

function fillTorso(ctx: Ctx, colour: string, left: number, leftFoot: number): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.moveTo(left, 34);
  ctx.lineTo(30, 34);
  ctx.lineTo(28, 64);
  ctx.lineTo(leftFoot, 64);
  ctx.fill();
}

function disc(ctx: Ctx, colour: string, x: number, y: number, radius: number): void {
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.arc(x, y, radius, 0, 2 * Math.PI);
  ctx.fill();
}

function paintFlag(
  ctx: Ctx,
  [, , , , x, y]: (typeof armsUp)[number] | (typeof armsDown)[number],
  colour: string,
): void {
  const top = y - 20;
  ctx.strokeStyle = "#e8e8ee";
  ctx.lineWidth = 1.4;
  ctx.beginPath();
  ctx.moveTo(x, y);
  ctx.lineTo(x, top);
  ctx.stroke();
  ctx.fillStyle = colour;
  ctx.beginPath();
  ctx.moveTo(x, top);
  ctx.lineTo(x - 11, top + 4.5);
  ctx.lineTo(x, top + 9);
  ctx.fill();
}

/** Pictures of all spectators with their arms down, then of all with their arms up. */
export const spectatorParts: readonly AtlasPart[] = [false, true].flatMap((isCheering) =>
  spectatorLooks.map((_, variant) => ({
    w: 40,
    h: 120,
    standsAt: 0.985,
    paint: (ctx: Ctx) => paintSpectator(ctx, variant, isCheering),
  })),
);

/**
 * Converts points of a spectator's picture, which is 40 wide and 120 high, to widths of the spectator, measured from
 * the foot.
 */
const outline = (...points: readonly number[]): Outline =>
  points.map((at, i) => (i % 2 === 0 ? (at - 20) / 40 : (118 - at) / 40));

/** Outlines by which spectators far away are drawn. */
export const spectatorOutlines = {
  legs: outline(13, 78, 27, 78, 27, 118, 13, 118),
  shirt: outline(10, 54, 30, 54, 28, 84, 12, 84),
  cheeringShirt: outline(
    3,
    26,
    8,
    26,
    12,
    54,
    28,
    54,
    32,
    26,
    37,
    26,
    32,
    60,
    29.6,
    59,
    28,
    84,
    12,
    84,
    10.4,
    59,
    8,
    60,
  ),
  face: outline(13, 38, 27, 38, 27, 52, 13, 52),
  hair: outline(13, 36, 27, 36, 27, 41, 13, 41),
} as const;
