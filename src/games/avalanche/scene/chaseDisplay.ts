import { clamp } from "../../../core/numbers";
import type { Ctx } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import { drawPanel, roundRectPath } from "../../kit/panels";
import { drawHudText } from "../../kit/text";
import { avalanchePower, riddenPower, type AvalancheState } from "../avalancheState";
import type { AvalancheHud } from "./hudTexts";
import type { AvalancheScene } from "./avalancheScene";

/** Change of the gap, in m/s, up to which it counts as steady. */
const holdsMs = 0.1;

/**
 * Colour of the rider's watts and of the arrows beside the gap. Green only while the gap grows: riders who have just
 * begun to press harder still lose ground for a while.
 */
export function chaseColour(gain: number, state: AvalancheState): string {
  const isShort = riddenPower(state) < 0.9 * avalanchePower(state);
  if (gain <= -holdsMs) return isShort ? hudPalette.bad : hudPalette.gold;
  if (isShort) return hudPalette.gold;
  return gain < holdsMs ? hudPalette.hudText : hudPalette.good;
}

/**
 * Draws the rider's power as a bar, with a mark at the power that the avalanche climbs with: right of the mark is safe.
 */
export function drawPower(
  ctx: Ctx,
  { gain }: AvalancheScene,
  hud: AvalancheHud,
  state: AvalancheState,
  y: number,
): void {
  const { o, w, isTall, corner } = hud;
  const width = isTall ? w - 2 * o : clamp(w - 18 * o, 15 * o, 24 * o);
  const x = (w - width) / 2;
  const ridden = Math.round(riddenPower(state));
  const wanted = Math.round(avalanchePower(state));
  const colour = chaseColour(gain, state);
  drawPanel(ctx, x, y, width, 3.3 * o, corner);
  drawHudText(
    ctx,
    hud.power.of(ridden),
    x + 0.8 * o,
    y + 1.7 * o,
    (ridden < 1000 ? 1.9 : 1.4) * o,
    colour,
    "left",
    900,
    "middle",
  );

  const from = Math.round(x + 8.3 * o);
  const long = Math.round(width - 9.2 * o);
  const thick = Math.round(0.8 * o);
  const top = Math.round(y + 1.95 * o);
  drawHudText(
    ctx,
    hud.wanted.of(wanted),
    from,
    y + 1.05 * o,
    Math.max(11, 0.85 * o),
    hudPalette.hudText,
    "left",
    700,
    "middle",
  );
  if (width > 18 * o)
    drawHudText(
      ctx,
      hud.spare.of(ridden - wanted),
      from + long,
      y + 1.05 * o,
      1.15 * o,
      colour,
      "right",
      900,
      "middle",
    );
  // The mark stands in the middle; the bar reaches from 50 to 150 % of the power needed.
  roundRectPath(ctx, from, top, long, thick, thick / 2);
  ctx.fillStyle = "rgba(255,255,255,0.14)";
  ctx.fill();
  ctx.fillStyle = "rgba(62,224,138,0.3)";
  ctx.fillRect(from + long / 2, top, long / 2 - thick / 2, thick);
  roundRectPath(ctx, from, top, Math.max(thick, long * clamp(ridden / wanted - 0.5, 0, 1)), thick, thick / 2);
  ctx.fillStyle = colour;
  ctx.fill();
  ctx.fillStyle = hudPalette.white;
  ctx.fillRect(from + long / 2 - 0.12 * o, top - 0.3 * o, 0.24 * o, thick + 0.6 * o);
}

/**
 * Draws arrows that point away from the avalanche while the gap grows, and back to it while the gap shrinks: the faster
 * it changes, the more arrows.
 */
export function drawTrend(
  ctx: Ctx,
  { gain, time, calm }: AvalancheScene,
  state: AvalancheState,
  o: number,
  right: number,
  y: number,
): void {
  const pace = Math.abs(gain);
  if (pace < holdsMs) return;
  const way = gain > 0 ? 1 : -1;
  const count = pace > 1.5 ? 3 : pace > 0.5 ? 2 : 1;
  const slide = calm ? 0 : way * 0.3 * o * ((2 * time) % 1);
  ctx.strokeStyle = chaseColour(gain, state);
  ctx.lineWidth = 0.36 * o;
  ctx.lineCap = ctx.lineJoin = "round";
  ctx.beginPath();
  for (let i = 0; i < count; i++) {
    const tip = right - (0.7 + 0.85 * i) * o + slide;
    ctx.moveTo(tip - 0.25 * way * o, y - 0.6 * o);
    ctx.lineTo(tip + 0.25 * way * o, y);
    ctx.lineTo(tip - 0.25 * way * o, y + 0.6 * o);
  }
  ctx.stroke();
}
