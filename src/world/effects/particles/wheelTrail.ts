import type { LinearColour } from "../../../core/colour";
import { keptParticle, type ParticleBuffer } from "./particleBuffer";
import { setColour } from "./thrown";

const behindM = 0.6;
const driestSpray = 0.15;
const standingMs = 1.5;

const cloud = keptParticle({ drag: 1.8 });
const drop = keptParticle({ r: 0.82, g: 0.86, b: 0.9, grav: 9, drag: 0.8 });

/** Number of particles that a wheel lifts each second. */
export const trailRate = (speedMs: number, perMs: number, most: number): number =>
  speedMs < standingMs ? 0 : Math.min(most, (speedMs - standingMs) * perMs);

/**
 * What the rear wheel lifts: water where it is wet, otherwise dust on gravel and off the road. Snow flies as snow,
 * however wet it is.
 */
export class WheelTrail {
  #dust = 0;
  #spray = 0;

  /** `soft` takes dust and powder snow, `fine` takes water. */
  constructor(
    private readonly soft: ParticleBuffer,
    private readonly fine: ParticleBuffer,
    private readonly colour: Readonly<LinearColour>,
    private readonly isSnow: boolean,
    private readonly random: () => number,
  ) {}

  /**
   * `x`, `y`, `z` is where the rider's wheels stand, `isLoose` whether on gravel or off the road, `wetness` from 0 to
   * 1.
   */
  update(
    stepS: number,
    x: number,
    y: number,
    z: number,
    dirX: number,
    dirZ: number,
    speedMs: number,
    isLoose: boolean,
    wetness: number,
  ): void {
    const isWet = wetness > driestSpray && !(isLoose && this.isSnow);
    this.#dust =
      isLoose && !isWet
        ? this.#dust + stepS * (this.isSnow ? trailRate(speedMs, 12, 110) : trailRate(speedMs, 4, 40))
        : 0;
    this.#spray = isWet ? this.#spray + stepS * trailRate(speedMs, 14 * wetness, 120) : 0;
    // Spreads particles over the way since the last frame: from one place, slow machines would throw lumps.
    const wayM = speedMs * stepS;
    for (; this.#dust >= 1; this.#dust--) {
      const backM = behindM + wayM * this.random();
      this.#liftDust(x - backM * dirX, y, z - backM * dirZ, dirX, dirZ, speedMs);
    }
    for (; this.#spray >= 1; this.#spray--) {
      const backM = behindM + wayM * this.random();
      this.#liftWater(x - backM * dirX, y, z - backM * dirZ, dirX, dirZ, speedMs, wetness);
    }
  }

  #liftDust(x: number, y: number, z: number, dirX: number, dirZ: number, speedMs: number): void {
    const { random, isSnow } = this;
    cloud.x = x + 0.3 * random() - 0.15;
    cloud.y = y + 0.08;
    cloud.z = z + 0.3 * random() - 0.15;
    cloud.vx = -0.15 * speedMs * dirX + 1.2 * random() - 0.6;
    cloud.vy = 0.4 + 0.9 * random();
    cloud.vz = -0.15 * speedMs * dirZ + 1.2 * random() - 0.6;
    cloud.life = isSnow ? 0.5 + 0.5 * random() : 0.9 + 0.8 * random();
    cloud.a = isSnow ? 0.75 : 0.32;
    cloud.grav = isSnow ? 2.5 : 0.3;
    cloud.scale = (isSnow ? 0.5 : 0.9) * (0.6 + 0.8 * random());
    setColour(cloud, this.colour, 1);
    this.soft.emit(cloud);
  }

  #liftWater(x: number, y: number, z: number, dirX: number, dirZ: number, speedMs: number, wetness: number): void {
    const { random } = this;
    const backMs = 0.8 + 0.18 * speedMs;
    drop.x = x + 0.12 * random() - 0.06;
    drop.y = y + 0.3;
    drop.z = z + 0.12 * random() - 0.06;
    drop.vx = -backMs * dirX + 0.5 * random() - 0.25;
    drop.vy = 1.2 + 1.4 * random();
    drop.vz = -backMs * dirZ + 0.5 * random() - 0.25;
    drop.life = 0.45 + 0.3 * random();
    drop.a = Math.min(1, wetness);
    drop.scale = 0.4 + 0.7 * random();
    this.fine.emit(drop);
  }
}
