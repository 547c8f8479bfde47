import { Color } from "three";
import { keptParticle } from "../effects/particles/particleBuffer";
import { ParticleSprites } from "../effects/particles/particleSprites";

const glow = 5;
const spark = keptParticle({ grav: 6 });

/** Sparks that fly where something was taken. */
export class SparkBursts {
  readonly #sprites = new ParticleSprites({ cap: 240, size: 0.16, look: "spark" });

  constructor(private readonly random: () => number = Math.random) {}

  get points() { return this.#sprites.points; }

  spawn(x: number, y: number, z: number, colour: number, count = 40): void {
    const { r, g, b } = new Color(colour).multiplyScalar(glow);
    for (let k = 0; k < count; k++) {
      const azimuth = 2 * Math.PI * this.random();
      const elevation = Math.PI * (this.random() - 0.5);
      const speed = 2 + 4 * this.random();
      const level = Math.cos(elevation) * speed;
      const life = 0.6 + 0.4 * this.random();
      this.#sprites.core.emit(Object.assign(spark, { x, y, z, r, g, b, life, vx: Math.cos(azimuth) * level, vy: Math.sin(elevation) * speed + 1.5, vz: Math.sin(azimuth) * level }));
    }
  }

  update(dt: number): void {
    this.#sprites.update(dt, 0);
  }

  dispose(): void {
    this.#sprites.dispose();
  }
}
