import type { Ctx } from "../../../kit/paint";
import { drawParticles, particleShapes, type ParticlePool } from "../../../kit/particles";
import { hudPalette } from "../../../kit/palette";
import type { SprintState } from "../../sprintState";
import { projectPoint, shown } from "../camera";
import { rushOf, type SprintScene } from "./sprintScene";

const boostColours = [hudPalette.orangeHi, "#ffc36b", hudPalette.white];
const dustColours = { day: ["rgba(255,226,180,0.55)"], night: ["rgba(140,230,215,0.45)"] };
const same = (at: number) => at;

/** Throws sparks during a boost, and dust at high speed. */
export function throwSparks(scene: SprintScene, state: SprintState): void {
  const { camera, at, aside, sparks, random, dark, dt } = scene;
  if (state.phase !== "race" || !projectPoint(camera, at[0], aside[0], 0.05)) return;
  const { x, y, k } = shown;
  // Gives every display the same number of particles per second, down to 20 frames a second.
  const share = Math.min(3, 60 * dt);
  if (state.boostT > 0) {
    const n = Math.floor(3 * share + random());
    sparks.burst(
      x,
      y,
      {
        n,
        speed: 4 * k,
        life: 0.5,
        size: Math.max(1.5, 0.03 * k),
        colors: boostColours,
        gravity: 6 * k,
        drag: 1.5,
        shape: particleShapes.streak,
        dir: Math.PI / 2,
        spread: 2.4,
      },
      random,
    );
    flyOff(sparks, n);
  } else if (state.racers[0].v > 9 && random() < rushOf(state) * share) {
    const colors = dark ? dustColours.night : dustColours.day;
    sparks.burst(
      x + (random() - 0.5) * 0.3 * k,
      y,
      { n: 1, speed: 1.2 * k, life: 0.6, size: Math.max(1, 0.025 * k), colors, drag: 2, dir: Math.PI / 2, spread: 2 },
      random,
    );
  }
}

/**
 * Moves new sparks a little on. They are drawn with a tail, which would show on the other side of the wheel otherwise.
 */
function flyOff({ list }: ParticlePool, n: number): void {
  for (let i = Math.max(0, list.length - n); i < list.length; i++) {
    list[i].x += 0.06 * list[i].vx;
    list[i].y += 0.06 * list[i].vy;
  }
}

export function drawSparks(ctx: Ctx, { sparks }: SprintScene): void {
  if (sparks.list.length === 0) return;
  ctx.globalCompositeOperation = "lighter";
  drawParticles(ctx, sparks, same, same, 1);
  ctx.globalCompositeOperation = "source-over";
}

export function drawConfetti(ctx: Ctx, { confetti }: SprintScene): void {
  if (confetti.list.length > 0) drawParticles(ctx, confetti, same, same, 1);
}
