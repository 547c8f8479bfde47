import { clamp } from "../../../core/numbers";
import { translate, type TextKey } from "../../../i18n/translate";
import type { Ctx } from "../../kit/paint";
import { roundRectPath } from "../../kit/panels";
import { hudPalette } from "../../kit/palette";
import { widthOf } from "../../kit/text";
import { dangerColour } from "../art/flightPalettes";
import type { FlightState } from "../flightState";
import { screenX, screenY, type FlightScene } from "./flightScene";
import { hudMargin, type FlightHud } from "./hudPlaces";

const winds = {
  head: { text: "Gegenwind: mehr Druck", label: "Gegenwind", fill: "#7a1f1f", sign: "#b3342c" },
  thermal: { text: "Thermik: leichter treten", label: "Thermik", fill: "#0b4f4a", sign: "#0e7f76" },
} as const satisfies Record<string, { text: TextKey; label: TextKey; fill: string; sign: string }>;

/** Draws the notice of the storm ahead or, without one, of the wind that blows. Banners show below it. */
export function drawNotice(
  ctx: Ctx,
  scene: FlightScene,
  hud: FlightHud,
  { zone, shields, shieldT }: FlightState,
): void {
  const {
    layout: { w, hudTop, topFree },
  } = scene;
  const { a } = hud;
  const below = hudTop + (shields > 0 && shieldT <= 0 ? 7.7 : 5.1) * a;
  // On narrow screens the panels reach into the middle.
  scene.bannerTop = topFree > hudTop + 5 * a ? below : topFree;
  const { storm, side } = scene.way;
  if (!zone && !storm) return;
  const text = translate(
    storm ? (side > 0 ? "Gewitter: ↑ oben vorbei" : "Gewitter: ↓ unten vorbei") : winds[zone!.kind].text,
  );
  const font = storm ? hud.warning : hud.strong;
  const height = (storm ? 3 : 2.2) * a;
  const half = widthOf(ctx, font, text) / 2 + a;
  const y = half < w / 2 - hudMargin(a) - 11.6 * a ? topFree : below;
  pill(
    ctx,
    text,
    w / 2,
    y + height / 2,
    half,
    height,
    storm ? dangerColour : winds[zone!.kind].fill,
    storm ? hudPalette.ink : hudPalette.white,
    font,
  );
  scene.bannerTop = y + height + 0.6 * a;
}

function pill(
  ctx: Ctx,
  text: string,
  x: number,
  y: number,
  half: number,
  height: number,
  fill: string,
  ink: string,
  font: string,
): void {
  roundRectPath(ctx, x - half, y - height / 2, 2 * half, height, height / 2);
  ctx.fillStyle = fill;
  ctx.fill();
  ctx.textBaseline = "middle";
  ctx.font = font;
  ctx.textAlign = "center";
  ctx.fillStyle = ink;
  ctx.fillText(text, x, y + 0.04 * height);
  ctx.textBaseline = "alphabetic";
}

/** Draws a label in the air at the beginning of each wind. */
export function drawZoneLabels(ctx: Ctx, scene: FlightScene, hud: FlightHud, { zones }: FlightState): void {
  const {
    layout: { w, u, bandTop, hudTop },
    follow,
  } = scene;
  const { a } = hud;
  const y = Math.max(bandTop + 1.2 * a, hudTop + 8.8 * a) - follow;
  for (const { x0, kind } of zones) {
    const x = screenX(scene, x0);
    if (x < -10 * u || x > w) continue;
    // Labels fade out towards the power band on the left.
    ctx.globalAlpha = clamp((x - 5 * a) / (4 * a), 0, 1);
    const text = translate(winds[kind].label);
    const half = widthOf(ctx, hud.strong, text) / 2 + 0.8 * a;
    if (isCovered(hud, x + half, y, half)) continue;
    pill(ctx, text, x + half, y, half, 2 * a, winds[kind].sign, hudPalette.white, hud.strong);
  }
  ctx.globalAlpha = 1;
}

/** Whether a label would cover the watts to ride, which must always be readable. */
const isCovered = ({ a, wayPill }: FlightHud, x: number, y: number, half: number) =>
  wayPill.half > 0 && Math.abs(x - wayPill.x) < half + wayPill.half + 0.5 * a && Math.abs(y - wayPill.y) < 2.9 * a;

/** Draws the watts to ride: those that bring the glider past a storm, or else through the next ring. */
export function drawWayPower(ctx: Ctx, scene: FlightScene, hud: FlightHud): void {
  const {
    layout: { w, u, bandTop },
    gliderX,
    size,
    follow,
    way: { ring, storm, side, y: altitude, powerW },
  } = scene;
  const { a, wayPill } = hud;
  wayPill.half = 0;
  if (!ring) return;
  const x = screenX(scene, storm ? storm.x : ring.x);
  const near = storm ? 1 : clamp((x - gliderX - 4.5 * size) / (5 * size), 0, 1);
  if (near <= 0) return;
  const text = hud.ringPower.of(5 * Math.round(powerW / 5));
  const half = widthOf(ctx, hud.ring, text) / 2 + 0.9 * a;
  const above = storm ? screenY(scene, altitude) - 2.3 * a * side : screenY(scene, ring.y + ring.r) - 2.1 * a;
  // High up, where banners show, the number stands below its ring.
  const isFree = storm !== null || above + follow > scene.bannerTop + 3.4 * u + 1.5 * a;
  // On small screens the warning of a storm reaches down to the number.
  const highest = storm ? Math.max(bandTop - 2 * a, scene.bannerTop + 1.5 * a - follow) : bandTop - 2 * a;
  const y = Math.max(highest, isFree ? above : screenY(scene, ring.y - ring.r) + 2.1 * a);
  // The number stays ahead of the glider.
  const middle = Math.max(x, gliderX + 4.5 * size + half);
  ctx.globalAlpha = near;
  wayPill.x = clamp(middle, half + 4, Math.max(half + 4, w - half - 4));
  wayPill.y = y;
  wayPill.half = half;
  pill(ctx, text, wayPill.x, y, half, 2.9 * a, "#5ff0dc", hudPalette.ink, hud.ring);
  ctx.globalAlpha = 1;
}
