import { clamp } from "../../../core/numbers";
import { translate } from "../../../i18n/translate";
import { fillGlow, type Ctx } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import { roundRectPath } from "../../kit/panels";
import { makeSprite, type Sprite } from "../../kit/sprites";
import { drawOutlinedText } from "../../kit/text";
import { sprintConstants } from "../sprintLevels";
import { startLightCount, type SprintState } from "../sprintState";
import { px, type SprintDisplay } from "./displayState";

const { gold, white, good } = hudPalette;
const lampKinds = { off: 0, red: 1, green: 2, redGlow: 3, greenGlow: 4 } as const;
const lenses = [
  { lit: "#262b38", middle: "#262b38", rim: "#262b38" },
  { lit: "#ffe2dc", middle: "#ff4a40", rim: "#8c1410" },
  { lit: "#e6fff0", middle: good, rim: "#127a45" },
];
/** Seconds after green at which the box with the lights begins to leave, and at which it is gone. */
const [leavesS, goneS] = [0.6, 1.2];
const { lights } = sprintConstants;

function paintLamp(ctx: Ctx, c: number, { lit, middle, rim }: (typeof lenses)[number]): void {
  const circle = (colour: string | CanvasGradient, x: number, y: number, radius: number) => {
    ctx.fillStyle = colour;
    ctx.beginPath();
    ctx.arc(x, y, radius, 0, 2 * Math.PI);
    ctx.fill();
  };
  circle("#05070c", c, c, 0.95 * c);
  const glass = ctx.createRadialGradient(0.75 * c, 0.7 * c, 0, c, c, 0.78 * c);
  glass.addColorStop(0, lit);
  glass.addColorStop(0.4, middle);
  glass.addColorStop(1, rim);
  circle(glass, c, c, 0.78 * c);
  circle("rgba(255,255,255,0.18)", 0.75 * c, 0.65 * c, 0.2 * c);
}

function paintGlow(ctx: Ctx, radius: number, rgb: string): void {
  fillGlow(ctx, radius, radius, 0, radius, [
    [0, `rgba(${rgb},0.55)`],
    [1, `rgba(${rgb},0)`],
  ]);
}

/** Pictures of the lamps, painted once for a size. */
function lampsOf(display: SprintDisplay, dpr: number): readonly (Sprite | null)[] {
  const c = 1.55 * display.u;
  if (display.lampSize === c * dpr) return display.lamps;
  display.lampSize = c * dpr;
  return (display.lamps = [
    ...lenses.map((lens) => makeSprite(2 * c, 2 * c, (ctx) => paintLamp(ctx, c, lens), 1.1 * dpr)),
    ...["255,72,64", "62,224,138"].map((rgb) =>
      makeSprite(4.8 * c, 4.8 * c, (ctx) => paintGlow(ctx, 2.4 * c, rgb), 0.5 * dpr),
    ),
  ]);
}

export function drawStartLights(ctx: Ctx, display: SprintDisplay, state: SprintState, dpr: number): void {
  const { u, w, h, calm, isNarrow } = display;
  const isGreen = state.phase === "race";
  if (state.phase !== "lights" && !(isGreen && state.raceT < goneS)) return;
  const lamps = lampsOf(display, dpr);
  const left = isGreen ? clamp((goneS - state.raceT) / (goneS - leavesS), 0, 1) : 1;
  const c = 1.55 * u * (isGreen ? 1 + 0.08 * Math.min(1, 5 * state.raceT) : 1);
  // On narrow screens the lights hang lower, because the board with the place is in the way.
  const top = Math.max(isNarrow ? 12.8 * u : 6.2 * u, 0.13 * h) - (1 - left) * 3 * u;
  const width = 13.8 * c;
  const x = (w - width) / 2;
  const barBottom = 4.6 * u;
  ctx.globalAlpha = left;
  ctx.fillStyle = "rgba(20,24,32,0.85)";
  for (const share of [0.2, 0.8]) ctx.fillRect(x + share * width - 0.2 * u, barBottom, 0.4 * u, top - barBottom);
  roundRectPath(ctx, x, top, width, 3 * c, 0.7 * c);
  ctx.fillStyle = "rgba(12,14,22,0.94)";
  ctx.fill();
  ctx.strokeStyle = "rgba(255,255,255,0.14)";
  ctx.lineWidth = 1.5;
  ctx.stroke();

  const count = startLightCount(state);
  const pulse = count === lights && !calm ? 0.85 + 0.15 * Math.sin(14 * state.phaseT) : 1;
  for (let i = 0; i < lights; i++) {
    const [lampX, lampY] = [x + 1.8 * c + i * 2.55 * c, top + 1.5 * c];
    put(ctx, lamps[isGreen ? lampKinds.green : i < count ? lampKinds.red : lampKinds.off], lampX, lampY, c);
    if (!isGreen && i >= count) continue;
    ctx.globalCompositeOperation = "lighter";
    ctx.globalAlpha = left * pulse;
    put(ctx, lamps[isGreen ? lampKinds.greenGlow : lampKinds.redGlow], lampX, lampY, 2.4 * c);
    ctx.globalCompositeOperation = "source-over";
    ctx.globalAlpha = left;
  }
  ctx.globalAlpha = 1;
  if (isGreen) return;
  const isReady = count === lights;
  drawOutlinedText(
    ctx,
    translate(isReady ? "Bei Grün antreten" : "Bereit machen"),
    px(w / 2),
    px(top + 3 * c + 1.6 * u),
    px(1.35 * u),
    isReady ? gold : white,
  );
}

function put(ctx: Ctx, sprite: Sprite | null, x: number, y: number, radius: number): void {
  if (sprite) ctx.drawImage(sprite.image, x - radius, y - radius, 2 * radius, 2 * radius);
}
