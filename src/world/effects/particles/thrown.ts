import { type LinearColour, linearColour } from "../../../core/colour";
import { keptParticle, type ParticleBuffer } from "./particleBuffer";
import { confettiPalette } from "./palettes";

type Random = () => number;

const spark = keptParticle({ grav: 7 });
const ember = keptParticle({ drag: 0.6 });
const paper = keptParticle();

/** From a disc of that radius, in all directions. `vx` and `vz` are the speed of a rider whom they accompany. */
export function throwSparks(glow: ParticleBuffer, random: Random, x: number, y: number, z: number, colour: number, count: number, speedMs: number, radiusM = 0, vx = 0, vz = 0): void {
  const isMoving = vx !== 0 || vz !== 0;
  setColour(spark, linearColour(colour), isMoving ? 1.8 : 4);
  spark.drag = isMoving ? 0.1 : 1.2;
  for (let i = 0; i < Math.round(count); i++) {
    const beside = radiusM * Math.sqrt(random());
    const from = 2 * Math.PI * random();
    const rise = 2 * random() - 1;
    const to = 2 * Math.PI * random();
    const speed = speedMs * (0.4 + 0.6 * random());
    const level = Math.sqrt(1 - rise * rise) * speed;
    spark.x = x + beside * Math.cos(from);
    spark.y = y;
    spark.z = z + beside * Math.sin(from);
    spark.vx = vx + level * Math.cos(to);
    spark.vy = 2 + rise * speed;
    spark.vz = vz + level * Math.sin(to);
    spark.life = 0.6 + 0.6 * random();
    spark.scale = 0.5 + 0.6 * random();
    glow.emit(spark);
  }
}

/** A ring around a rider that turns and rises. */
export function throwHalo(glow: ParticleBuffer, random: Random, x: number, y: number, z: number, colour: number, count: number, vx = 0, vz = 0): void {
  setColour(ember, linearColour(colour), 3);
  const all = Math.round(count);
  for (let i = 0; i < all; i++) {
    const angle = 2 * Math.PI * i / all;
    const radius = 1.1 + 0.3 * random();
    ember.x = x + radius * Math.cos(angle);
    ember.y = y + 0.2 + 0.4 * random();
    ember.z = z + radius * Math.sin(angle);
    ember.vx = vx - 1.2 * Math.sin(angle);
    ember.vy = 1.6 + 1.6 * random();
    ember.vz = vz + 1.2 * Math.cos(angle);
    ember.life = 1.2 + 0.8 * random();
    ember.scale = 0.5 + 0.6 * random();
    glow.emit(ember);
  }
}

/** Confetti that falls from over the road, in a row of that width across it. */
export function throwConfetti(confetti: ParticleBuffer, random: Random, x: number, y: number, z: number, dirX: number, dirZ: number, forwardMs: number, widthM: number, strength: number): void {
  const count = Math.round(0.55 * confetti.cap * strength);
  paper.drag = 1.4;
  for (let i = 0; i < count; i++) {
    const beside = (random() - 0.5) * widthM;
    // Some fly far and hang long, so that riders stay among them for a while.
    const ahead = forwardMs * (0.6 + 2.4 * random() ** 2);
    const aside = (random() - 0.5) * 3;
    paper.x = x - dirZ * beside;
    paper.y = y + 0.6 * random();
    paper.z = z + dirX * beside;
    paper.vx = dirX * ahead - dirZ * aside;
    paper.vy = 4 * random();
    paper.vz = dirZ * ahead + dirX * aside;
    paper.life = 3 + 2.5 * random();
    paper.grav = 1.8 + 2.2 * random();
    paper.flutter = 0.6 + 0.6 * random();
    throwPaper(confetti, random, i);
  }
}

/** Shoots confetti up and towards (`dirX`, `dirZ`). */
export function fireCannon(confetti: ParticleBuffer, random: Random, x: number, y: number, z: number, dirX: number, dirZ: number, count: number): void {
  paper.x = x;
  paper.y = y;
  paper.z = z;
  paper.grav = 5;
  paper.drag = 1.1;
  paper.flutter = 0.7;
  for (let i = 0; i < Math.round(count); i++) {
    const speed = 7 + 6 * random();
    paper.vx = dirX * speed * 0.55 + 2 * random() - 1;
    paper.vy = speed;
    paper.vz = dirZ * speed * 0.55 + 2 * random() - 1;
    paper.life = 3.5 + 2 * random();
    throwPaper(confetti, random, 3 * i);
  }
}

function throwPaper(confetti: ParticleBuffer, random: Random, colour: number): void {
  setColour(paper, confettiPalette[colour % confettiPalette.length], 1);
  paper.scale = 0.7 + 0.5 * random();
  confetti.emit(paper);
}

export function setColour(particle: { r: number; g: number; b: number }, [r, g, b]: Readonly<LinearColour>, gain: number): void {
  particle.r = r * gain;
  particle.g = g * gain;
  particle.b = b * gain;
}
