import { clamp } from "../../../core/numbers";
import type { Ctx } from "../../kit/paint";
import { particleShapes, type BurstOptions } from "../../kit/particles";
import { diamondPath } from "../art/shapes";
import { hopHeight, type AvalancheState } from "../avalancheState";
import { screenX, screenY, type AvalancheScene } from "./avalancheScene";
import { addDebris } from "./debris";

const up = Math.PI / 2;
const mist: BurstOptions = {
  n: 1,
  speed: 6,
  life: 1.2,
  size: 0.3,
  colors: ["rgba(255,255,255,0.8)", "rgba(228,236,250,0.7)", "rgba(200,212,238,0.6)"],
  gravity: -1.5,
  drag: 1,
  dir: 0.35,
  spread: 1.2,
};
const puffs: BurstOptions = {
  n: 5,
  speed: 2.2,
  life: 0.8,
  size: 0.12,
  colors: ["#ffffff"],
  gravity: -3,
  drag: 2,
  dir: up,
  spread: 1.4,
};
const collapse: BurstOptions = {
  n: 50,
  speed: 7,
  life: 1.8,
  size: 0.4,
  colors: ["rgba(255,255,255,0.7)", "rgba(225,233,248,0.6)"],
  gravity: 0.5,
  drag: 1.4,
};
const wheelSpray: BurstOptions = {
  n: 1,
  speed: 1.5,
  life: 0.55,
  size: 0.09,
  colors: ["#ffffff", "#eef3fc", "#dbe6f5"],
  gravity: -6,
  drag: 1.5,
  dir: 0.82 * Math.PI,
  spread: 0.6,
};

/** What the avalanche and the wheels throw up in this frame. */
export function throwSnow(scene: AvalancheScene, state: AvalancheState): void {
  if (scene.dt <= 0) return;
  const { particles, random, threat, frontAtM, dt, isLive } = scene;
  if (state.avStarted && state.freezeT <= 0 && !state.result && !state.over) {
    if (random() < 0.5 + 0.5 * threat) {
      mist.speed = 6 + 6 * threat;
      for (let n = 1 + Math.round(2 * threat); n > 0; n--)
        particles.burst(frontAtM - 2 * random(), 0.5 + 10 * random(), mist, random);
    }
    if (scene.isFrontSeen && random() < dt * (0.8 + 3 * threat)) throwLump(scene, state);
    if (threat > 0.25 && random() < dt * 6 * threat) particles.burst(frontAtM + 3 + 10 * random(), 0, puffs, random);
  }
  if (state.result === "summit" && !scene.hasCollapsed && scene.frontX > -3 * scene.ppm) {
    scene.hasCollapsed = true;
    particles.burst(frontAtM - 1, 4, collapse, random);
  }
  if (isLive && !state.result && state.v > 2 && hopHeight(scene.hopT) === 0 && random() < clamp(state.v / 10, 0, 0.9)) {
    wheelSpray.speed = 1.5 + 0.25 * state.v;
    particles.burst(scene.x - 0.55, 0.05, wheelSpray, random);
  }
}

function throwLump(scene: AvalancheScene, { avV }: AvalancheState): void {
  const { random, frontAtM } = scene;
  const isRock = random() < 0.18;
  addDebris(scene, {
    x: frontAtM - 1.5,
    y: 3 + 6 * random(),
    d: 0,
    vx: avV + 0.8 + 2.2 * random(),
    vy: 1 + 4 * random(),
    rot: 0,
    vr: 8 * random() - 4,
    r: isRock ? 0.22 + 0.22 * random() : 0.3 + 0.45 * random(),
    kind: isRock ? "rock" : "snow",
    life: 1.4,
    seed: Math.floor(90 * random()),
  });
}

/** Size in metres from which snow is drawn as a soft puff, not as a crystal. */
const mistM = 0.15;

export function drawWorldParticles(ctx: Ctx, scene: AvalancheScene, state: AvalancheState): void {
  const { ppm, backdrop } = scene;
  ctx.lineCap = "round";
  for (const { x, y, vx, vy, life, max, size, color, shape } of scene.particles.list) {
    const alpha = clamp(life / max, 0, 1);
    const px = screenX(scene, x);
    const py = screenY(scene, state, x) - y * ppm;
    ctx.globalAlpha = alpha;
    ctx.beginPath();
    if (shape === 0 && size >= mistM) {
      const r = 2 * size * ppm;
      ctx.globalAlpha = 0.6 * alpha;
      if (backdrop) ctx.drawImage(backdrop.puffs[Math.floor(8 * max) % 3].image, px - r, py - r, 2 * r, 2 * r);
      continue;
    }
    if (shape === 0) {
      diamondPath(ctx, px, py, Math.max(1, 0.5 * size * ppm));
      ctx.fillStyle = color;
      ctx.fill();
      continue;
    }
    ctx.strokeStyle = color;
    if (shape === particleShapes.ring) {
      ctx.lineWidth = 2;
      ctx.arc(px, py, size * (2.4 - 1.6 * alpha) * ppm, 0, 2 * Math.PI);
    } else {
      ctx.lineWidth = 0.6 * size * ppm;
      ctx.moveTo(px, py);
      ctx.lineTo(px - 0.04 * vx * ppm, py + 0.04 * vy * ppm);
    }
    ctx.stroke();
  }
  ctx.globalAlpha = 1;
}
