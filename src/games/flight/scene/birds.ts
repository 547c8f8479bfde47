import { fract } from "../../../core/numbers";
import type { Ctx } from "../../kit/paint";
import type { FlightScene } from "./flightScene";

/** Wings like a flat "m". */
function traceBird(ctx: Ctx, x: number, y: number, span: number, flap: number): void {
  const lift = span * (0.42 + 0.2 * flap);
  ctx.moveTo(x - span, y - lift);
  ctx.quadraticCurveTo(x - 0.45 * span, y - 1.25 * lift, x, y);
  ctx.quadraticCurveTo(x + 0.45 * span, y - 1.25 * lift, x + span, y - lift);
}

/** Birds that let warm air carry them, round and round. */
export function drawCirclingBirds(ctx: Ctx, { layout: { ppu }, time, dark }: FlightScene, x: number, y: number): void {
  ctx.strokeStyle = dark ? "rgba(150,190,215,0.7)" : "rgba(58,46,84,0.75)";
  ctx.lineWidth = 0.45 * ppu;
  ctx.beginPath();
  for (let k = 0; k < 5; k++) {
    const angle = 0.9 * time + 1.26 * k;
    traceBird(
      ctx,
      x + 9 * ppu * Math.cos(angle),
      y + 2.6 * ppu * Math.sin(angle) - 3.4 * ppu * k,
      ppu * (1.8 + 0.5 * Math.sin(angle)),
      0.3 * Math.sin(2 * time + k),
    );
  }
  ctx.stroke();
}

/** Draws birds that fly in a V. They come round again after they have left the picture. */
function drawFlock(
  ctx: Ctx,
  { x, time, layout: { w, ppu } }: FlightScene,
  count: number,
  startsAt: number,
  y: number,
  gap: number,
  span: number,
  beat: number,
  parallax: number,
  drift: number,
): void {
  const period = 1.6 * w;
  const lead = fract(startsAt - (parallax * x * ppu + drift * time) / period) * period - 0.2 * w;
  ctx.beginPath();
  for (let i = 0; i < count; i++) {
    const place = Math.ceil(i / 2);
    traceBird(
      ctx,
      lead + place * gap,
      y + place * gap * (i % 2 === 0 ? 0.5 : -0.5),
      span,
      Math.sin(beat * time + 1.3 * i),
    );
  }
  ctx.stroke();
}

export function drawFarBirds(ctx: Ctx, scene: FlightScene): void {
  const {
    layout: { u, bandTop, groundY },
    dark,
    follow,
  } = scene;
  ctx.strokeStyle = dark ? "rgba(150,190,215,0.45)" : "rgba(58,46,84,0.6)";
  ctx.lineWidth = 0.11 * u;
  ctx.lineCap = "round";
  for (let k = 0; k < 2; k++)
    drawFlock(
      ctx,
      scene,
      6,
      0.2 + 0.55 * k,
      bandTop + (groundY - bandTop) * (0.15 + 0.3 * k) + 0.25 * follow,
      0.9 * u,
      0.45 * u,
      9,
      0.22,
      1.5 * u,
    );
}

export function drawNearBirds(ctx: Ctx, scene: FlightScene): void {
  const {
    layout: { u, bandTop, groundY },
    dark,
    follow,
  } = scene;
  ctx.strokeStyle = dark ? "rgba(112,146,172,0.6)" : "rgba(62,48,86,0.65)";
  ctx.lineWidth = 0.15 * u;
  ctx.lineCap = "round";
  drawFlock(ctx, scene, 4, 0.7, bandTop + 0.06 * (groundY - bandTop) + follow, 1.8 * u, 0.75 * u, 7, 0.75, 5 * u);
}
