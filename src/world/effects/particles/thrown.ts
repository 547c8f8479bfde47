import { type LinearColour, linearColour } from "../../../core/colour";
import { keptParticle, type ParticleBuffer } from "./particleBuffer";
import { confettiPalette } from "./palettes";

type Random = () => number;

const spark = keptParticle();
const ember = keptParticle({ drag: 0.6 });
const paper = keptParticle();
/** How far a halo reaches round towards the rider's back and front, in radians. */
const haloReach = 0.95;

/**
 * Throws sparks in all directions from a disc of `radiusM`. `vx` and `vz` are the speed of a rider whom they accompany.
 * `size` 2 is for twice as far away: larger, faster and longer.
 */
export function throwSparks(
  glow: ParticleBuffer,
  random: Random,
  x: number,
  y: number,
  z: number,
  colour: number,
  count: number,
  speedMs: number,
  radiusM: number,
  vx: number,
  vz: number,
  size: number,
): void {
  const isMoving = vx !== 0 || vz !== 0;
  setColour(spark, linearColour(colour), isMoving ? 1.8 : 4);
  spark.drag = isMoving ? 0.1 : 1.2;
  spark.grav = 7 / size;
  for (let i = 0; i < Math.round(count); i++) {
    const beside = radiusM * Math.sqrt(random());
    const from = 2 * Math.PI * random();
    const rise = 2 * random() - 1;
    const to = 2 * Math.PI * random();
    const speed = size * speedMs * (0.4 + 0.6 * random());
    const level = Math.sqrt(1 - rise * rise) * speed;
    spark.x = x + beside * Math.cos(from);
    spark.y = y;
    spark.z = z + beside * Math.sin(from);
    spark.vx = vx + level * Math.cos(to);
    spark.vy = 2 * size + rise * speed;
    spark.vz = vz + level * Math.sin(to);
    spark.life = size * (0.6 + 0.6 * random());
    spark.scale = size * (0.5 + 0.6 * random());
    glow.emit(spark);
  }
}

/**
 * Throws a wreath that rises on both sides of a rider and opens: from behind, it never covers them. (`dirX`, `dirZ`) is
 * where they ride.
 */
export function throwHalo(
  glow: ParticleBuffer,
  random: Random,
  x: number,
  y: number,
  z: number,
  colour: number,
  count: number,
  dirX: number,
  dirZ: number,
  speedMs: number,
): void {
  setColour(ember, linearColour(colour), 3);
  const all = Math.round(count);
  for (let i = 0; i < all; i++) {
    const side = i % 2 ? 1 : -1;
    const angle = haloReach * ((2 * (i + 0.5)) / all - 1);
    const radius = 1.1 + 0.3 * random();
    const beside = side * Math.cos(angle);
    const ahead = Math.sin(angle);
    const turnsMs = 1.2 * Math.sign(ahead);
    const besideMs = side * (Math.abs(ahead * turnsMs) + 0.9 * random());
    const aheadMs = speedMs - turnsMs * Math.abs(beside);
    ember.x = x + radius * (dirX * ahead - dirZ * beside);
    ember.y = y + 0.2 + 0.4 * random();
    ember.z = z + radius * (dirZ * ahead + dirX * beside);
    ember.vx = dirX * aheadMs - dirZ * besideMs;
    ember.vy = 1.6 + 1.6 * random();
    ember.vz = dirZ * aheadMs + dirX * besideMs;
    ember.life = 1.2 + 0.8 * random();
    ember.scale = 0.5 + 0.6 * random();
    glow.emit(ember);
  }
}

/** Lets confetti fall from over the road, in a row that is `widthM` wide across it. */
export function throwConfetti(
  confetti: ParticleBuffer,
  random: Random,
  x: number,
  y: number,
  z: number,
  dirX: number,
  dirZ: number,
  forwardMs: number,
  widthM: number,
  strength: number,
): void {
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
export function fireCannon(
  confetti: ParticleBuffer,
  random: Random,
  x: number,
  y: number,
  z: number,
  dirX: number,
  dirZ: number,
  count: number,
): void {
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

export function setColour(
  particle: { r: number; g: number; b: number },
  [r, g, b]: Readonly<LinearColour>,
  gain: number,
): void {
  particle.r = r * gain;
  particle.g = g * gain;
  particle.b = b * gain;
}
