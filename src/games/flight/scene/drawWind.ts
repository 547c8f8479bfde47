import { fract } from "../../../core/numbers";
import { hash01 } from "../../kit/numbers";
import { makeSprite, type Sprite } from "../../kit/sprites";
import type { Ctx } from "../art/shapes";
import type { FlightState, WindZone } from "../flightState";
import { screenX, type FlightScene } from "./flightScene";

const rgb = { head: "255,122,92", thermal: "45,212,191" } as const;
const tints: Partial<Record<WindZone["kind"], Sprite | null>> = {};

const tint = (kind: WindZone["kind"]) => tints[kind] ??= makeSprite(256, 1, (ctx, w) => {
  const fade = ctx.createLinearGradient(0, 0, w, 0);
  for (const [at, alpha] of [[0, 0], [0.12, 0.15], [0.88, 0.15], [1, 0]]) fade.addColorStop(at, `rgba(${rgb[kind]},${alpha})`);
  ctx.fillStyle = fade;
  ctx.fillRect(0, 0, w, 1);
});

/** Wind is seen by what it carries: gusts against the glider, warm air that rises. */
export function drawWindZones(ctx: Ctx, scene: FlightScene, { zones }: FlightState): void {
  const { layout: { w, groundY, ppu }, follow } = scene;
  for (const { x0, x1, kind } of zones) {
    const [left, right] = [screenX(scene, x0), screenX(scene, x1)];
    if (right < 0 || left > w) continue;
    const column = tint(kind);
    if (column) ctx.drawImage(column.image, left, -Math.abs(follow) - 20, right - left, groundY + Math.abs(follow) + 20);
    ctx.lineCap = ctx.lineJoin = "round";
    ctx.lineWidth = Math.max(1.4, 0.32 * ppu);
    const streaks = Math.round((right - left) / (6 * ppu));
    for (let k = 0; k < streaks; k++) {
      if (kind === "head") drawGust(ctx, scene, left, right, k, x0);
      else drawWisp(ctx, scene, left, right, k, x0);
    }
    ctx.globalAlpha = 1;
  }
}

function drawGust(ctx: Ctx, { layout: { w, bandTop, groundY, ppu }, time }: FlightScene, left: number, right: number, k: number, seed: number): void {
  const [width, length] = [right - left, ppu * (5 + 6 * hash01(4.7 * k + seed))];
  const x = right - fract(hash01(k + seed) + (70 + 40 * hash01(2.1 * k)) * ppu * time / width) * width;
  if (x < -length || x > w + length) return;
  const y = bandTop + (groundY - bandTop) * hash01(3.3 * k + seed);
  ctx.beginPath();
  ctx.moveTo(x, y);
  ctx.quadraticCurveTo(x + 0.5 * length, y - 0.16 * length, x + length, y + 0.04 * length);
  ctx.globalAlpha = (0.3 + 0.4 * hash01(5.1 * k)) * edgeFade(x, left, right);
  ctx.strokeStyle = "rgb(255,122,92)";
  ctx.lineWidth *= 2;
  ctx.stroke();
  ctx.strokeStyle = "#ffffff";
  ctx.lineWidth /= 2;
  ctx.stroke();
}

function drawWisp(ctx: Ctx, { layout: { w, bandTop, groundY, ppu }, time }: FlightScene, left: number, right: number, k: number, seed: number): void {
  const height = groundY - bandTop;
  const length = ppu * (6 + 5 * hash01(4.7 * k + seed));
  const x = left + (right - left) * hash01(k + seed) + 1.5 * ppu * Math.sin(1.7 * time + k);
  if (x < -length || x > w + length) return;
  const risen = fract(hash01(3.3 * k + seed) + (20 + 14 * hash01(2.1 * k)) * ppu * time / height);
  const [y, aside] = [groundY - risen * height, 0.28 * length];
  ctx.globalAlpha = (0.3 + 0.4 * hash01(5.1 * k)) * edgeFade(x, left, right) * Math.min(1, 5 * risen, 5 * (1 - risen));
  ctx.strokeStyle = "#a8fff0";
  ctx.beginPath();
  ctx.moveTo(x, y + length);
  ctx.bezierCurveTo(x + aside, y + 0.66 * length, x - aside, y + 0.33 * length, x, y);
  ctx.moveTo(x - 0.7 * ppu, y + ppu);
  ctx.lineTo(x, y);
  ctx.lineTo(x + 0.7 * ppu, y + ppu);
  ctx.stroke();
}

const edgeFade = (x: number, left: number, right: number) => Math.min(1, Math.max(0, (x - left) / (0.12 * (right - left))), Math.max(0, (right - x) / (0.12 * (right - left))));
