import type { Ctx } from "../../kit/paint";
import { particleShapes } from "../../kit/particles";
import { hudPalette } from "../../kit/palette";
import { flightComboColour, flightCoral, flightGold } from "../art/flightPalettes";
import { ringLevel, type FlightState } from "../flightState";
import { traceDiamond } from "./drawRings";
import { screenX, screenY, type FlightScene } from "./flightScene";
import { puffSprite } from "./landing";

/** Shape of smoke, which is soft and dark; all other particles shine. */
export const smokeShape = particleShapes.fullDot;

const plain = [hudPalette.orange, flightCoral, flightGold, hudPalette.teal];

/** Adds sparks at the glider's tail, more of them the longer the row of rings. */
export function shedSparks(scene: FlightScene, state: FlightState, dt: number): void {
  const level = ringLevel(state.combo);
  scene.sparkS += dt;
  const everyS = level >= 3 ? 0.035 : 0.09;
  if (scene.sparkS < everyS) return;
  scene.sparkS = Math.min(scene.sparkS - everyS, everyS);
  const { random, layout, size } = scene;
  const away = (6.2 * size) / layout.ppx;
  const kind = Math.floor(4 * random());
  const color =
    level < 3 ? plain[kind] : kind === 0 ? flightGold : kind === 1 ? hudPalette.white : flightComboColour(level);
  scene.particles.add({
    x: scene.x - away * Math.cos(scene.pitch),
    y: scene.alt + (0.6 * size) / layout.ppu + away * Math.sin(scene.pitch) + 2.4 * (random() - 0.5),
    vx: -2 - 3 * random(),
    vy: 3 * (random() - 0.5),
    life: 1.2,
    max: 1.2,
    size: 0.2 + 0.5 * random() ** 2,
    color,
    gravity: -2,
    drag: 0.5,
    shape: particleShapes.dot,
  });
}

export function drawSmoke(ctx: Ctx, scene: FlightScene): void {
  const sprite = scene.particles.list.length > 0 ? puffSprite("smoke") : null;
  if (!sprite) return;
  for (const { x, y, life, max, size, shape } of scene.particles.list) {
    if (shape !== smokeShape) continue;
    const left = life / max;
    const radius = size * scene.layout.ppu * (2 - left);
    ctx.globalAlpha = left;
    ctx.drawImage(sprite.image, screenX(scene, x) - radius, screenY(scene, y) - radius, 2 * radius, 2 * radius);
  }
  ctx.globalAlpha = 1;
}

export function drawSparks(ctx: Ctx, scene: FlightScene): void {
  const {
    particles: { list },
    layout: { ppu, ppx },
  } = scene;
  if (list.length === 0) return;
  // In front of a bright sky, added colours would all look white.
  ctx.globalCompositeOperation = scene.dark ? "lighter" : "source-over";
  ctx.lineCap = "round";
  for (const { x, y, vx, vy, life, max, size, color, shape } of list) {
    if (shape === smokeShape) continue;
    const left = life / max;
    const atX = screenX(scene, x);
    const atY = screenY(scene, y);
    const radius = Math.max(1.2, size * ppu);
    ctx.globalAlpha = left;
    ctx.beginPath();
    if (shape === particleShapes.dot) {
      traceDiamond(ctx, atX, atY, radius * (0.4 + 0.6 * left));
      ctx.fillStyle = color;
      ctx.fill();
      continue;
    }
    ctx.strokeStyle = color;
    if (shape === particleShapes.ring) {
      ctx.lineWidth = Math.max(1, 0.16 * radius * left);
      ctx.arc(atX, atY, radius * (2.2 - 1.6 * left), 0, 2 * Math.PI);
    } else {
      const speed = Math.sqrt(vx * vx + vy * vy) || 1;
      const length = (Math.min(2.5, 0.08 * speed) * radius) / speed;
      ctx.lineWidth = Math.max(1, 0.5 * radius * left);
      ctx.moveTo(atX, atY);
      ctx.lineTo(atX - (vx * length * ppx) / ppu, atY + vy * length);
    }
    ctx.stroke();
  }
  ctx.globalCompositeOperation = "source-over";
  ctx.globalAlpha = 1;
}
