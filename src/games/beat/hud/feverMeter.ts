import { translate } from "../../../i18n/translate";
import type { Ctx } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import { drawPanel, drawPill } from "../../kit/panels";
import { drawHudText, drawOutlinedText, hudTextWidth } from "../../kit/text";
import { beatColours, rainbowAt } from "../art/beatThemes";
import { beatConstants } from "../beatLevels";
import { beatBottomBar, beatFontSize } from "../beatLayout";
import { bannerS, type BeatScene } from "../beatScene";
import type { BeatState } from "../beatState";
import { drawGlow } from "../frame/light";
import { fillBar, type HudPlaces } from "./hudPlaces";

const { gold, orange } = beatColours;

export function drawFeverMeter(ctx: Ctx, scene: BeatScene, places: HudPlaces, { fever, feverT }: BeatState): void {
  const {
    layout: { wide },
    accent,
    time,
  } = scene;
  const isBurning = feverT > 0;
  const isFull = fever >= 1 && !isBurning;
  const blinks = isFull && Math.floor(4 * time) % 2 === 0;
  const level = isBurning ? feverT / beatConstants.feverS : fever;
  const colour = isBurning ? accent : isFull ? gold : orange;
  const glow = isBurning || blinks ? 0.6 : isFull ? 0.35 : 0;
  const cap = isBurning || blinks ? gold : "rgba(255,195,107,0.35)";
  if (wide) drawUpright(ctx, scene, places, level, colour, glow, cap);
  else drawFlat(ctx, scene, places, level, colour, cap);
  if (isFull) drawIgniteHint(ctx, scene);
}

function drawUpright(
  ctx: Ctx,
  scene: BeatScene,
  { fever: { x, y, w, h }, feverTrack: track, radius, small }: HudPlaces,
  level: number,
  colour: string,
  glow: number,
  cap: string,
): void {
  const { hu } = scene.layout;
  const middle = x + Math.round(w / 2);
  const bottom = track.y + track.h;
  const height = Math.round(level * track.h);
  drawPanel(ctx, x, y, w, h, radius, beatColours.panel);
  drawHudText(ctx, translate("Fieber"), middle, Math.round(track.y - 1.2 * hu), small, hudPalette.hudDim, "center");
  if (glow > 0) {
    ctx.globalCompositeOperation = "lighter";
    drawGlow(ctx, scene, colour, middle, bottom - height / 2, 1.7 * track.w, 0.75 * height, glow);
    ctx.globalCompositeOperation = "source-over";
    ctx.globalAlpha = 1;
  }
  fillBar(ctx, track.x, track.y, track.w, track.h, 5, "rgba(255,255,255,0.1)");
  fillBar(ctx, track.x, bottom - height, track.w, height, 5, colour);
  drawPill(ctx, "Z", Math.round(middle - 0.75 * hu), Math.round(bottom + 1.05 * hu), Math.round(1.5 * hu), cap);
}

function drawFlat(
  ctx: Ctx,
  { layout: { hu, hitY } }: BeatScene,
  { feverTrack: { x, y, w, h } }: HudPlaces,
  level: number,
  colour: string,
  cap: string,
): void {
  fillBar(ctx, x, y, w, h, 4, beatColours.panel);
  fillBar(ctx, x, y, Math.round(level * w), h, 4, colour);
  // Short screens have no room between the lanes and the bar.
  const labelY = y - 2 * hu < hitY + hu ? y + 0.9 * hu : y - 0.4 * hu;
  drawHudText(
    ctx,
    translate("Fieber"),
    Math.round(x + 0.3 * hu),
    Math.round(labelY),
    Math.round(beatFontSize(hu, 0.8)),
    hudPalette.hudText,
  );
  drawPill(ctx, "Z", Math.round(1.4 * hu), y + Math.round(h / 2), Math.round(2 * hu), cap);
}

function drawIgniteHint(ctx: Ctx, { layout: { w, h, wide, hu, hitY }, time, calm }: BeatScene): void {
  const text = translate("Fieber zünden");
  const size = beatFontSize(hu, 0.95);
  const width = hudTextWidth(ctx, text, size, 800) + 4.2 * hu;
  const bar = beatBottomBar(w, h);
  const isLow = wide && hitY + 5.5 * hu > h - bar;
  const x = isLow ? w / 2 - 0.6 * bar - width : (w - width) / 2;
  const y = isLow ? h - bar / 2 : hitY + 4.4 * hu;
  ctx.globalAlpha = calm ? 1 : 0.85 + 0.15 * Math.sin(8 * time);
  fillBar(ctx, x, y - 1.2 * hu, width, 2.4 * hu, 4 * hu, "rgba(14,10,28,0.86)");
  drawPill(ctx, "Z", x + 0.8 * hu, y, 1.6 * hu, gold);
  drawHudText(ctx, text, x + 3.1 * hu, y, size, gold, "left", 800, "middle");
  ctx.globalAlpha = 1;
}

/** Announces the fever in the sky: the road belongs to the notes, which now count double. */
export function drawFeverBanner(ctx: Ctx, { layout: { cx, hy, u, hu }, banner, calm, time }: BeatScene): void {
  const r = 1 - banner / bannerS;
  const scale = calm ? 1 : r < 0.15 ? 0.5 + (0.7 * r) / 0.15 : 1.2 - Math.min(0.2, 0.6 * (r - 0.15));
  const size = 4.4 * u * scale;
  const below = 3.4 * Math.max(u, hu);
  const y = hy - 1.2 * hu - below;
  const away = u * (calm ? 0.12 : 0.3 + 0.15 * Math.sin(30 * time));
  const text = translate("Fieber!");
  const alpha = r > 0.75 ? Math.max(0, (1 - r) / 0.25) : 1;
  ctx.globalAlpha = alpha;
  ctx.globalCompositeOperation = "lighter";
  drawHudText(ctx, text, cx - away, y - 0.3 * away, size, rainbowAt(time), "center", 900, "middle");
  drawHudText(ctx, text, cx + away, y + 0.3 * away, size, rainbowAt(time + 0.5), "center", 900, "middle");
  ctx.globalCompositeOperation = "source-over";
  drawOutlinedText(ctx, text, cx, y, size, "#fff6e6", "center", 900);
  drawOutlinedText(ctx, translate("Doppelte Punkte"), cx, y + below, beatFontSize(hu, 1.1), "#fff6e6");
  ctx.globalAlpha = 1;
}
