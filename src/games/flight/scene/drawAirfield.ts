import { drawSprite } from "../../kit/sprites";
import { hash01, moveToward } from "../../kit/numbers";
import type { Ctx } from "../../kit/paint";
import { hudPalette } from "../../kit/palette";
import { airfieldAbove } from "../art/airfield";
import { flightBackdrop } from "../art/flightBackdrop";
import { flightCoral, flightGold } from "../art/flightPalettes";
import { cruiseSpeed, zoneAt, type FlightState } from "../flightState";
import { screenX, type FlightScene } from "./flightScene";
import { coastS } from "./landing";

const seenS = 14;
const stepS = 0.1;

/** Where the glider will stand once the time is up: winds change its speed on the way. */
function standsAtX(state: FlightState): number {
  let { x, speed } = state;
  for (let left = state.p.duration - state.t; left > 0; left -= stepS) {
    const dt = Math.min(stepS, left);
    speed = moveToward(speed, cruiseSpeed(state.p, zoneAt(state, x)), 6, dt);
    x += speed * dt;
  }
  return x + speed * coastS;
}

/** Draws the airfield and the people who wave there, once the flight is about to end. */
export function drawAirfield(ctx: Ctx, scene: FlightScene, state: FlightState): void {
  const {
    layout: { w, h, groundY },
    size,
  } = scene;
  const picture = flightBackdrop.current?.airfield;
  if (!picture || state.p.duration - state.t > seenS) return;
  const x = screenX(scene, standsAtX(state)) - 0.05 * w;
  if (x > w) return;
  const far = groundY + 0.08 * (h - groundY);
  drawSprite(ctx, picture, x, far - airfieldAbove * size, picture.w, picture.h);
  for (let k = 0; k < 9; k++)
    drawPerson(ctx, scene, x + w * (k < 4 ? 0.12 + 0.03 * k : 0.39 + 0.028 * k), far + 0.3 * size * hash01(k), k);
}

const shirts = [flightCoral, hudPalette.teal, flightGold, hudPalette.white, hudPalette.violet] as const;
const skins = ["#e0a987", "#8a5a3c", "#f0c3a0"] as const;

function drawPerson(
  ctx: Ctx,
  { size, time, landing: { cheer } }: FlightScene,
  x: number,
  foot: number,
  k: number,
): void {
  const s = size * (0.8 + 0.25 * hash01(3.1 * k));
  const y = foot - Math.abs(Math.sin(6 * time + 2 * k)) * 0.5 * s * cheer;
  const wave = Math.sin(7 * time + 1.7 * k);
  ctx.lineCap = "round";
  ctx.strokeStyle = "#2a3044";
  ctx.lineWidth = 0.3 * s;
  ctx.beginPath();
  ctx.moveTo(x - 0.22 * s, y);
  ctx.lineTo(x, y - 1.1 * s);
  ctx.lineTo(x + 0.22 * s, y);
  ctx.stroke();
  ctx.strokeStyle = skins[k % 3];
  ctx.lineWidth = 0.2 * s;
  ctx.beginPath();
  ctx.moveTo(x - (0.8 + 0.25 * wave) * s, y - 2.9 * s);
  ctx.lineTo(x, y - 1.95 * s);
  ctx.lineTo(x + (0.8 - 0.25 * wave) * s, y - 2.9 * s);
  ctx.stroke();
  ctx.strokeStyle = shirts[k % 5];
  ctx.lineWidth = 0.62 * s;
  ctx.beginPath();
  ctx.moveTo(x, y - 1.2 * s);
  ctx.lineTo(x, y - 1.8 * s);
  ctx.stroke();
  ctx.fillStyle = skins[k % 3];
  ctx.beginPath();
  ctx.arc(x, y - 2.55 * s, 0.3 * s, 0, 2 * Math.PI);
  ctx.fill();
}
