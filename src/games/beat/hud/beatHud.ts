import { translate } from "../../../i18n/translate";
import type { Ctx } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import { drawPanel, roundRectPath } from "../../kit/panels";
import { drawHudText, drawOutlinedText } from "../../kit/text";
import { darkness } from "../art/beatBackdrop";
import { beatColours, lighterAccent } from "../art/beatThemes";
import { beatFontSize } from "../beatLayout";
import type { BeatScene } from "../beatScene";
import { comboMultiplier, type BeatState } from "../beatState";
import { drawGlow } from "../frame/light";
import { drawCadenceGauge } from "./cadenceGauge";
import { drawFeverMeter } from "./feverMeter";
import { placeHud, type HudPlaces } from "./hudPlaces";

const multiplierTexts = ["×1", "×2", "×3", "×4"];

export function drawBeatHud(ctx: Ctx, scene: BeatScene, state: BeatState): void {
  const places = (scene.places ??= placeHud(ctx, scene.layout));
  drawScore(ctx, scene, places, state);
  drawTime(ctx, scene, places, state);
  if (state.combo >= 2) drawComboCounter(ctx, scene, state);
  drawCadenceGauge(ctx, scene, places, state);
  drawFeverMeter(ctx, scene, places, state);
}

function drawScore(
  ctx: Ctx,
  { layout: { hu }, isRecord, recordS, writing }: BeatScene,
  { score: { x, y, w, h }, radius }: HudPlaces,
  { score }: BeatState,
): void {
  drawPanel(ctx, x, y, w, h, radius, beatColours.panel);
  if (isRecord) {
    ctx.globalAlpha = 0.55 + 0.35 * Math.sin(6 * recordS) * Math.max(0, 1 - recordS / 3);
    ctx.strokeStyle = beatColours.gold;
    ctx.lineWidth = 2;
    roundRectPath(ctx, x, y, w, h, radius);
    ctx.stroke();
    ctx.globalAlpha = 1;
  }
  const left = Math.round(x + 0.9 * hu);
  drawHudText(
    ctx,
    translate(isRecord ? "Neuer Rekord" : "Punkte"),
    left,
    Math.round(y + 1.5 * hu),
    Math.round(beatFontSize(hu, 0.8)),
    isRecord ? beatColours.gold : hudPalette.hudDim,
  );
  drawHudText(
    ctx,
    writing.score.of(Math.round(score)),
    left,
    Math.round(y + 3.6 * hu),
    Math.round((score >= 999_999.5 ? 1.6 : 1.9) * hu),
    undefined,
    "left",
    800,
  );
}

function drawTime(
  ctx: Ctx,
  { layout: { hu }, writing }: BeatScene,
  { time: { x, y, w, h }, radius }: HudPlaces,
  { p, t, grade }: BeatState,
): void {
  drawPanel(ctx, x, y, w, h, radius, beatColours.panel);
  const right = Math.round(x + w - 0.9 * hu);
  drawHudText(
    ctx,
    writing.secondsLeft.of(Math.ceil(p.duration - t)),
    right,
    Math.round(y + 2.2 * hu),
    Math.round(1.6 * hu),
    undefined,
    "right",
    800,
  );
  drawHudText(
    ctx,
    writing.gradeTenths.of(Math.round(10 * grade)),
    right,
    Math.round(y + 3.9 * hu),
    Math.round(Math.max(14, 0.95 * hu)),
    hudPalette.hudDim,
    "right",
  );
}

function drawComboCounter(ctx: Ctx, scene: BeatScene, { combo, feverT }: BeatState): void {
  const {
    layout: { w, wide, hu },
    accent,
    comboPop,
    writing,
  } = scene;
  const text = writing.combo.of(combo);
  const [x, y] = [w / 2, (wide ? 2.35 : 12.4) * hu];
  drawGlow(ctx, scene, darkness, x, y + 0.4 * hu, 7.5 * hu, 3.4 * hu, 0.75);
  ctx.globalAlpha = 1;
  const multiplier = comboMultiplier(combo);
  const isHot = multiplier > 1 || feverT > 0;
  drawOutlinedText(
    ctx,
    text,
    x,
    y,
    2.3 * hu * (1 + 0.2 * comboPop),
    isHot ? lighterAccent(accent) : beatColours.off,
    "center",
    900,
  );
  const halfWidth = 0.32 * 2.3 * hu * text.length;
  drawHudText(
    ctx,
    translate("Kombo"),
    x - halfWidth - 0.6 * hu,
    y + 0.3 * hu,
    beatFontSize(hu, 0.8),
    hudPalette.hudText,
    "right",
  );
  if (multiplier > 1) {
    const left = x + halfWidth + 0.6 * hu;
    roundRectPath(ctx, left, y - 0.85 * hu, 2.5 * hu, 1.7 * hu, 0.5 * hu);
    ctx.fillStyle = accent;
    ctx.fill();
    drawHudText(
      ctx,
      multiplierTexts[multiplier - 1],
      left + 1.25 * hu,
      y + 0.06 * hu,
      1.25 * hu,
      hudPalette.ink,
      "center",
      900,
      "middle",
    );
  }
  const barW = Math.max(2 * halfWidth, 3.6 * hu);
  ctx.fillStyle = "rgba(8,6,18,0.6)";
  ctx.fillRect(x - barW / 2, y + 1.55 * hu, barW, 0.34 * hu);
  ctx.fillStyle = accent;
  ctx.fillRect(x - barW / 2, y + 1.55 * hu, barW * (multiplier === 4 ? 1 : (combo % 8) / 8), 0.34 * hu);
}
