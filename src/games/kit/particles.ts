import type { Ctx } from "./paint";

/** Shapes of particles. Games may have more of their own. */
export const particleShapes = { dot: 0, streak: 1, ring: 2, fullDot: 3 } as const;

export interface Particle {
  x: number;
  y: number;
  vx: number;
  vy: number;
  /** Seconds left, and at birth. */
  life: number;
  max: number;
  size: number;
  color: string;
  gravity: number;
  /** How quickly it slows down, per second. */
  drag: number;
  shape: number;
}

export interface BurstOptions {
  n: number;
  speed: number;
  life: number;
  size: number;
  colors: readonly string[];
  gravity?: number;
  drag?: number;
  shape?: number;
  /** Direction in radians; particles fly in all directions if it is left out. */
  dir?: number;
  spread?: number;
}

/** Particles that fly and fade. A full pool forgets its oldest ones. */
export class ParticlePool {
  readonly list: Particle[] = [];
  /** Particles that have burnt out. They are used again, because new ones would leave garbage. */
  readonly #spent: Particle[] = [];

  constructor(readonly cap = 400) {}

  /**
   * Assigns each field by itself: with `Object.assign`, a frame of the avalanche game leaves twenty times as much
   * garbage.
   */
  add({ x, y, vx, vy, life, max, size, color, gravity, drag, shape }: Readonly<Particle>): void {
    const particle = this.#spent.pop() ?? { x, y, vx, vy, life, max, size, color, gravity, drag, shape };
    particle.x = x;
    particle.y = y;
    particle.vx = vx;
    particle.vy = vy;
    particle.life = life;
    particle.max = max;
    particle.size = size;
    particle.color = color;
    particle.gravity = gravity;
    particle.drag = drag;
    particle.shape = shape;
    if (this.list.length >= this.cap) this.list.shift();
    this.list.push(particle);
  }

  burst(
    x: number,
    y: number,
    { n, speed, life, size, colors, gravity = 0, drag = 1.5, shape = 0, dir, spread = 1 }: BurstOptions,
    random: () => number = Math.random,
  ): void {
    for (let i = 0; i < n; i++) {
      const angle = dir === undefined ? random() * 2 * Math.PI : dir + (random() - 0.5) * spread;
      const fast = speed * (0.35 + 0.65 * random());
      const lasts = life * (0.6 + 0.4 * random());
      const large = size * (0.6 + 0.6 * random());
      const color = colors[Math.floor(random() * colors.length) % colors.length];
      this.add({
        x,
        y,
        vx: Math.cos(angle) * fast,
        vy: Math.sin(angle) * fast,
        life: lasts,
        max: lasts,
        size: large,
        color,
        gravity,
        drag,
        shape,
      });
    }
  }

  update(dt: number): void {
    const { list } = this;
    let kept = 0;
    for (const particle of list) {
      particle.life -= dt;
      if (particle.life <= 0) {
        if (this.#spent.length < this.cap) this.#spent.push(particle);
        continue;
      }
      const slows = Math.exp(-particle.drag * dt);
      particle.vx *= slows;
      particle.vy = particle.vy * slows + particle.gravity * dt;
      particle.x += particle.vx * dt;
      particle.y += particle.vy * dt;
      list[kept++] = particle;
    }
    list.length = kept;
  }

  clear(): void {
    this.list.length = 0;
  }
}

export function drawParticles(
  ctx: Ctx,
  pool: ParticlePool,
  mapX: (x: number) => number,
  mapY: (y: number) => number,
  scale: number,
): void {
  for (const { x, y, vx, vy, life, max, size, color, shape } of pool.list) {
    const alpha = Math.min(1, Math.max(0, life / max));
    const [sx, sy, c] = [mapX(x), mapY(y), size * scale];
    ctx.globalAlpha = alpha;
    ctx.fillStyle = ctx.strokeStyle = color;
    ctx.beginPath();
    if (shape === particleShapes.streak) {
      ctx.lineCap = "round";
      ctx.lineWidth = Math.max(1, 0.45 * c);
      ctx.moveTo(sx, sy);
      ctx.lineTo(sx - vx * scale * 0.05, sy - (mapY(y + vy) - mapY(y)) * 0.05);
      ctx.stroke();
    } else if (shape === particleShapes.ring) {
      ctx.lineWidth = Math.max(1, 0.25 * c * alpha);
      ctx.arc(sx, sy, c * (2.2 - 1.6 * alpha), 0, 2 * Math.PI);
      ctx.stroke();
    } else {
      ctx.arc(sx, sy, Math.max(0.6, c * (shape === particleShapes.fullDot ? 1 : 0.5 + 0.5 * alpha)), 0, 2 * Math.PI);
      ctx.fill();
    }
  }
  ctx.globalAlpha = 1;
}
