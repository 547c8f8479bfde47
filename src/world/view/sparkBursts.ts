import { linearColour } from "../../core/colour";
import { keptParticle } from "../effects/particles/particleBuffer";
import { ParticleSprites } from "../effects/particles/particleSprites";
import { setColour } from "../effects/particles/thrown";

const spark = keptParticle({ grav: 6 });
const glow = 5;

/** Sparks that fly where something was taken. */
export class SparkBursts {
  readonly #sparks = new ParticleSprites({ look: "spark", cap: 240, size: 0.4 });
  #time = 0;

  constructor(private readonly random: () => number = Math.random) {}

  get points() {
    return this.#sparks.points;
  }

  spawn(x: number, y: number, z: number, colour: number, count = 40): void {
    const { random } = this;
    setColour(spark, linearColour(colour), glow);
    spark.x = x;
    spark.y = y;
    spark.z = z;
    for (let i = 0; i < count; i++) {
      const azimuth = 2 * Math.PI * random();
      const elevation = Math.PI * (random() - 0.5);
      const speed = 2 + 4 * random();
      const level = Math.cos(elevation) * speed;
      spark.vx = Math.cos(azimuth) * level;
      spark.vy = Math.sin(elevation) * speed + 1.5;
      spark.vz = Math.sin(azimuth) * level;
      spark.life = 0.6 + 0.4 * random();
      this.#sparks.core.emit(spark);
    }
  }

  update(dt: number): void {
    this.#time += dt;
    this.#sparks.update(dt, this.#time);
  }

  dispose(): void {
    this.#sparks.dispose();
  }
}
