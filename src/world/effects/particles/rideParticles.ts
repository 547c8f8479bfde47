import { Group, type PerspectiveCamera, Vector3 } from "three";
import { linearColour } from "../../../core/colour";
import { Disposer } from "../../../core/disposer";
import { particleCaps } from "./palettes";
import { keptParticle } from "./particleBuffer";
import { rocketLight } from "./particleMaterials";
import { ParticleSprites } from "./particleSprites";
import { Rockets } from "./rockets";
import { SnowLayer } from "./snowLayer";
import { fireCannon, throwConfetti, throwHalo, throwSparks } from "./thrown";
import { WheelTrail } from "./wheelTrail";

export interface RideParticlesOptions {
  quality: 0 | 1 | 2;
  /** Colour of the ground beside the asphalt, 0xRRGGBB. */
  dustColour: number;
  /** Whether snow lies beside the asphalt. */
  isSnow: boolean;
  random?: () => number;
}

/** Light on the road around a celebration: warm white, and only seen at night. */
const lamp = keptParticle({ r: 0.12, g: 0.11, b: 0.09, life: 3.5 });

/** The road below the rider: a point, the direction of travel on the map, and percent uphill. */
export interface RoadBelow {
  x: number;
  y: number;
  z: number;
  dirX: number;
  dirZ: number;
  grade: number;
}

/** Everything that flies in a ride. Whoever celebrates says what, where and how much. */
export class RideParticles {
  /** Has to be in the scene before its shaders are prepared. */
  readonly group = new Group();
  readonly rockets: Rockets;
  readonly snow: SnowLayer;
  readonly #owned = new Disposer();
  readonly #random: () => number;
  readonly #confetti;
  readonly #glow;
  readonly #light;
  readonly #layers: readonly ParticleSprites[];
  readonly #trail;
  readonly #look = new Vector3();

  constructor({ quality, dustColour, isSnow, random = Math.random }: RideParticlesOptions) {
    this.#random = random;
    const { confetti, glow, sky, soft, snow } = particleCaps[quality];
    const layer = (look: ConstructorParameters<typeof ParticleSprites>[0]["look"], cap: number, size: number) =>
      this.#owned.own(new ParticleSprites({ look, cap, size }));
    this.#confetti = layer("paper", confetti, 0.22);
    this.#glow = layer("spark", glow, 0.45);
    const stars = layer("firework", sky, 1.4);
    const dust = layer("dust", soft, 0.55);
    const drops = layer("drop", soft, 0.07);
    const light = (this.#light = layer("pool", 6, 17));
    this.#layers = [light, this.#confetti, dust, drops, stars, this.#glow];
    this.snow = this.#owned.own(new SnowLayer(snow, random));
    this.group.add(...this.#layers.map(({ points }) => points), this.snow.points);
    this.rockets = new Rockets(this.#glow.core, stars.core, light.core, random);
    this.#trail = new WheelTrail(dust.core, drops.core, linearColour(dustColour), isSnow, random);
  }

  /**
   * Throws sparks in all directions. `vx` and `vz` are the speed of a rider whom they accompany; `size` makes up for a
   * long way to them.
   */
  sparks(
    x: number,
    y: number,
    z: number,
    colour: number,
    count: number,
    speedMs: number,
    radiusM = 0,
    vx = 0,
    vz = 0,
    size = 1,
  ): void {
    throwSparks(this.#glow.core, this.#random, x, y, z, colour, count, speedMs, radiusM, vx, vz, size);
  }

  /** Throws a halo around a rider, who rides on towards (`dirX`, `dirZ`). */
  halo(
    x: number,
    y: number,
    z: number,
    colour: number,
    count: number,
    dirX: number,
    dirZ: number,
    speedMs: number,
  ): void {
    throwHalo(this.#glow.core, this.#random, x, y, z, colour, count, dirX, dirZ, speedMs);
  }

  /** Lets confetti fall over the road. `strength` 1 takes a little more than half of all confetti. */
  confettiBurst(
    x: number,
    y: number,
    z: number,
    dirX: number,
    dirZ: number,
    forwardMs: number,
    widthM: number,
    strength: number,
  ): void {
    throwConfetti(this.#confetti.core, this.#random, x, y, z, dirX, dirZ, forwardMs, widthM, strength);
  }

  /** Lights a place on the road for a few seconds, and all that flies: in the dark, nobody would see confetti. */
  light(x: number, y: number, z: number): void {
    lamp.x = x;
    lamp.y = y;
    lamp.z = z;
    this.#light.core.emit(lamp);
  }

  /** Shoots confetti upwards and to where (`dirX`, `dirZ`) points. */
  cannon(x: number, y: number, z: number, dirX: number, dirZ: number, count: number): void {
    fireCannon(this.#confetti.core, this.#random, x, y, z, dirX, dirZ, count);
  }

  /** Lifts dust, snow or spray behind the rider's wheel. Has to run once a frame. */
  trails(dt: number, { x, y, z, dirX, dirZ }: RoadBelow, speedMs: number, isLoose: boolean, wetness: number): void {
    this.#trail.update(dt, x, y, z, dirX, dirZ, speedMs, isLoose, wetness);
  }

  /** Has to run once a frame, whatever the ride does. */
  update(
    dt: number,
    time: number,
    camera: PerspectiveCamera,
    { x, y, z, dirX, dirZ, grade }: RoadBelow,
    speedMs: number,
  ): void {
    const { x: camX, y: camY, z: camZ } = camera.position;
    const look = camera.getWorldDirection(this.#look);
    const level = Math.hypot(look.x, look.z) || 1;
    this.rockets.follow(dirX * speedMs, dirZ * speedMs);
    this.rockets.update(time, camX, camY, camZ, look.x / level, look.z / level, look.y / level, x, y, z);
    this.snow.update(dt, time, camX, camY, camZ, dirX, dirZ, speedMs);
    this.#shine();
    this.#glow.move.set(dirX * speedMs, 0, dirZ * speedMs);
    for (const layer of this.#layers) {
      if (layer.isIdle) continue;
      layer.setGround(x, y, z, (dirX * grade) / 100, (dirZ * grade) / 100);
      layer.update(dt, time);
    }
  }

  /** Gives confetti and dust the colour of the rockets above them. */
  #shine(): void {
    const { used, rgba } = this.#light.core;
    const { value } = rocketLight.uFlare;
    value.setRGB(0, 0, 0);
    for (let i = 0; i < 4 * used; i += 4) {
      const share = 1.1 * rgba[i + 3];
      value.r += share * rgba[i];
      value.g += share * rgba[i + 1];
      value.b += share * rgba[i + 2];
    }
  }

  dispose(): void {
    this.group.removeFromParent();
    this.#owned.dispose();
  }
}
