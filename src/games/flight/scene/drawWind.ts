import { fract } from "../../../core/numbers";
import { hash01 } from "../../kit/numbers";
import { horizontalFade, verticalFade, type Ctx } from "../../kit/paint";
import { drawSprite, makeSprite, type Sprite } from "../../kit/sprites";
import { flightBackdrop } from "../art/flightBackdrop";
import type { FlightState, WindZone } from "../flightState";
import { drawCirclingBirds } from "./birds";
import { screenX, type FlightScene } from "./flightScene";

const rgb = { head: "255,122,92", thermal: "45,212,191" } as const;
const tints: Partial<Record<WindZone["kind"], Sprite | null>> = {};

const tint = (kind: WindZone["kind"]) =>
  (tints[kind] ??= makeSprite(256, 64, (ctx, w, h) => {
    const [clear, seen] = [`rgba(${rgb[kind]},0)`, `rgba(${rgb[kind]},0.15)`];
    ctx.fillStyle = horizontalFade(ctx, 0, w, [
      [0, clear],
      [0.12, seen],
      [0.88, seen],
      [1, clear],
    ]);
    ctx.fillRect(0, 0, w, h);
    ctx.globalCompositeOperation = "destination-out";
    ctx.fillStyle = verticalFade(ctx, 0.6 * h, h, [
      [0, "rgba(0,0,0,0)"],
      [1, "#000"],
    ]);
    ctx.fillRect(0, 0, w, h);
  }));

/** Draws each wind by what it carries along: gusts against the glider, or warm air that rises. */
export function drawWindZones(ctx: Ctx, scene: FlightScene, { zones }: FlightState): void {
  const {
    layout: { w, groundY, ppu },
    follow,
  } = scene;
  for (const { x0, x1, kind } of zones) {
    const left = screenX(scene, x0);
    const right = screenX(scene, x1);
    if (right < 0 || left > w) continue;
    const column = tint(kind);
    if (column)
      ctx.drawImage(column.image, left, -Math.abs(follow) - 20, right - left, groundY + Math.abs(follow) + 20);
    ctx.lineCap = ctx.lineJoin = "round";
    ctx.lineWidth = Math.max(1.4, 0.32 * ppu);
    if (kind === "head") drawGusts(ctx, scene, left, right, x0);
    else {
      drawWisps(ctx, scene, left, right, x0);
      drawThermalTop(ctx, scene, left, right);
    }
    ctx.globalAlpha = 1;
  }
}

/** Where warm air rises, clouds grow and birds circle. */
function drawThermalTop(ctx: Ctx, scene: FlightScene, left: number, right: number): void {
  const {
    layout: { w, bandTop, groundY },
  } = scene;
  const clouds = flightBackdrop.current?.clouds;
  const wide = (right - left) / 3;
  for (let k = 0; k < 3; k++) {
    const x = left + wide * (k + 0.5);
    if (x < -wide || x > w + wide) continue;
    ctx.globalAlpha = 0.9;
    if (clouds) drawSprite(ctx, clouds[k], x - 0.6 * wide, bandTop - 0.18 * wide, 1.2 * wide, 0.36 * wide);
    ctx.globalAlpha = 1;
    if (k !== 1) drawCirclingBirds(ctx, scene, x, bandTop + 0.42 * (groundY - bandTop));
  }
}

const streaksIn = (width: number, ppu: number) => Math.round(width / (6 * ppu));
/** Opacity of a streak: fades to 0 towards the edges of its zone. */
const edgeFade = (x: number, left: number, width: number) =>
  Math.min(1, Math.max(0, Math.min(x - left, left + width - x) / (0.12 * width)));

function drawGusts(
  ctx: Ctx,
  { layout: { w, bandTop, groundY, ppu }, time }: FlightScene,
  left: number,
  right: number,
  seed: number,
): void {
  const width = right - left;
  const thin = ctx.lineWidth;
  for (let k = streaksIn(width, ppu); k > 0; k--) {
    const length = ppu * (12 + 16 * hash01(4.7 * k + seed));
    const x = right - fract(hash01(k + seed) + ((70 + 40 * hash01(2.1 * k)) * ppu * time) / width) * width;
    if (x < -length || x > w + length) continue;
    const y = bandTop + (groundY - bandTop) * hash01(3.3 * k + seed);
    ctx.beginPath();
    ctx.moveTo(x, y);
    ctx.quadraticCurveTo(x + 0.4 * length, y - 0.05 * length, x + length, y);
    ctx.globalAlpha = (0.3 + 0.4 * hash01(5.1 * k)) * edgeFade(x, left, width);
    ctx.strokeStyle = "rgb(255,122,92)";
    ctx.lineWidth = 2 * thin;
    ctx.stroke();
    ctx.strokeStyle = "#ffffff";
    ctx.lineWidth = thin;
    ctx.stroke();
  }
}

function drawWisps(
  ctx: Ctx,
  { layout: { w, bandTop, groundY, ppu }, time }: FlightScene,
  left: number,
  right: number,
  seed: number,
): void {
  const width = right - left;
  const height = groundY - bandTop;
  ctx.strokeStyle = "#c8fff4";
  ctx.lineWidth *= 1.6;
  for (let k = streaksIn(width, ppu); k > 0; k--) {
    const length = ppu * (6 + 5 * hash01(4.7 * k + seed));
    const x = left + width * hash01(k + seed) + 1.5 * ppu * Math.sin(1.7 * time + k);
    if (x < -length || x > w + length) continue;
    const risen = fract(hash01(3.3 * k + seed) + ((20 + 14 * hash01(2.1 * k)) * ppu * time) / height);
    const y = groundY - risen * height;
    const aside = 0.28 * length;
    ctx.globalAlpha =
      (0.3 + 0.4 * hash01(5.1 * k)) * edgeFade(x, left, width) * Math.min(1, 5 * risen, 5 * (1 - risen));
    ctx.beginPath();
    ctx.moveTo(x, y + length);
    ctx.bezierCurveTo(x + aside, y + 0.66 * length, x - aside, y + 0.33 * length, x, y);
    ctx.moveTo(x - 1.4 * ppu, y + 1.8 * ppu);
    ctx.lineTo(x, y);
    ctx.lineTo(x + 1.4 * ppu, y + 1.8 * ppu);
    ctx.stroke();
  }
}
