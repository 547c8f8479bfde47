import { flightComboColour } from "../art/flightPalettes";
import { gliderTips } from "../art/gliderShape";
import type { Ctx, Point } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import { ringLevel, type FlightState } from "../flightState";
import { screenY, type FlightScene } from "./flightScene";
import { moveTrailOn, trailPoint } from "./trailPoints";

const pointEveryS = 1 / 60;
const segments = 7;
const tail: Point = [-6.2, -0.6];

export function growTrail(scene: FlightScene, state: FlightState, dt: number): void {
  const { trail } = scene;
  if (state.over) {
    trail.count = Math.max(0, trail.count - 3);
    return;
  }
  // The trail hangs in the air while the game is paused.
  if (trail.count > 0 && trailPoint(trail, trail.count - 1).x === scene.x) return;
  trail.waitS += dt;
  // However many frames there are in a second, the trail keeps its length.
  if (trail.waitS >= pointEveryS - 1e-3 || trail.count === 0) {
    trail.waitS = 0;
    moveTrailOn(trail);
  }
  const head = trailPoint(trail, trail.count - 1);
  head.x = scene.x;
  head.alt = scene.alt;
  head.level = ringLevel(state.combo);
  head.cos = Math.cos(scene.pitch);
  head.sin = Math.sin(scene.pitch);
}

export function drawTrail(ctx: Ctx, scene: FlightScene): void {
  if (scene.trail.count < 3) return;
  ctx.lineCap = ctx.lineJoin = "round";
  drawRibbon(ctx, scene, gliderTips.far, 0.32, 0.45, 0);
  drawRibbon(ctx, scene, gliderTips.near, 0.4, 0.6, 0);
  drawRibbon(ctx, scene, tail, 0.55, 0.75, 2);
  drawRibbon(ctx, scene, tail, 0.18, 0.9, 3);
  ctx.globalAlpha = 1;
}

/**
 * Draws one stream of the trail where the multiplier's level was at least `fromLevel`. Only the broad stream at the
 * tail takes the level's colour.
 */
function drawRibbon(
  ctx: Ctx,
  scene: FlightScene,
  anchor: Point,
  width: number,
  alpha: number,
  fromLevel: number,
): void {
  const { trail, size, layout, column, x } = scene;
  // The loop below computes screen positions without calling `screenX` and `screenY`, which would leave garbage.
  const { ppx, ppu } = layout;
  const forward = anchor[0] * size;
  const across = anchor[1] * size;
  const baseY = screenY(scene, 0);
  for (let k = 1; k <= segments; k++) {
    const first = Math.floor(((k - 1) / segments) * (trail.count - 1));
    const last = Math.floor((k / segments) * (trail.count - 1));
    const { level } = trailPoint(trail, last);
    if (last <= first || level < fromLevel) continue;
    ctx.strokeStyle = fromLevel === 2 ? flightComboColour(level) : hudPalette.white;
    ctx.globalAlpha = (alpha * k) / segments;
    ctx.lineWidth = Math.max(0.6, width * ppu * (0.3 + (0.9 * k) / segments));
    ctx.beginPath();
    for (let i = first; i <= last; i++) {
      const point = trailPoint(trail, i);
      ctx.lineTo(
        column + (point.x - x) * ppx + forward * point.cos - across * point.sin,
        baseY - point.alt * ppu + forward * point.sin + across * point.cos,
      );
    }
    ctx.stroke();
  }
}
