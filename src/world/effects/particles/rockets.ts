import { linearColour } from "../../../core/colour";
import { clamp } from "../../../core/numbers";
import { momentColours, rocketPalette } from "./palettes";
import { keptParticle, type ParticleBuffer } from "./particleBuffer";
import { setColour } from "./thrown";

interface Rocket {
  launch: number;
  explode: number;
  ahead: number;
  lat: number;
  high: number;
  x: number;
  z: number;
  y0: number;
  y1: number;
  color: number;
  launched: boolean;
}

const white = linearColour(momentColours.white);
const burstShare = 0.2;
/** Number of stars at the highest quality. Where there are fewer, each is larger. */
const allStars = 1100;
const star = keptParticle({ grav: 3, drag: 1.6 });
const tail = keptParticle({ vy: -1, life: 0.35, r: 3, g: 2.2, b: 1.2, grav: 2, scale: 0.8 });
const flash = keptParticle({ r: 1, g: 1, b: 1, life: 0.3 });
const pool = keptParticle({ life: 1.3 });
/** Distance from the rider, in the direction of the camera's view, at which a rocket's light falls on the road. */
const poolAheadM = 11;

/** Rockets that rise before the camera and burst. */
export class Rockets {
  /** Called when a rocket leaves the ground, with the seconds until it bursts. */
  onLaunch = (_burstInS: number): void => {};
  readonly #waiting: Rocket[] = [];
  /** Speed of the rider, in metres per second on the map. */
  #vx = 0;
  #vz = 0;
  #lastTime = 0;

  /** `light` takes the light that falls on the road. */
  constructor(
    private readonly glow: ParticleBuffer,
    private readonly sky: ParticleBuffer,
    private readonly light: ParticleBuffer,
    private readonly random: () => number,
  ) {}

  add(launch: number, color = rocketPalette[Math.floor(this.random() * rocketPalette.length)]): void {
    const { random } = this;
    this.#waiting.push({
      launch,
      explode: launch + 0.9 + 0.4 * random(),
      ahead: 26 + 16 * random(),
      lat: 26 * random() - 13,
      high: 3 + 5 * random(),
      x: 0,
      z: 0,
      y0: 0,
      y1: 0,
      color,
      launched: false,
    });
  }

  /**
   * Makes rockets move along with the rider, who rolls on after the finish line. Otherwise they would soon be dots in
   * the distance.
   */
  follow(vx: number, vz: number): void {
    this.#vx = vx;
    this.#vz = vz;
  }

  /** `lookX` and `lookZ` are the camera's direction on the map, along which its look rises by `slope`. */
  update(
    time: number,
    camX: number,
    camY: number,
    camZ: number,
    lookX: number,
    lookZ: number,
    slope: number,
    roadX: number,
    roadY: number,
    roadZ: number,
  ): void {
    const waiting = this.#waiting;
    const stepS = clamp(time - this.#lastTime, 0, 0.1);
    this.#lastTime = time;
    for (let i = waiting.length - 1; i >= 0; i--) {
      const rocket = waiting[i];
      if (time < rocket.launch) continue;
      rocket.x += this.#vx * stepS;
      rocket.z += this.#vz * stepS;
      // After the finish line the camera turns round to the rider: rockets that it would leave behind it start again in
      // its view.
      if (!rocket.launched || !isSeen(rocket.x - camX, rocket.z - camZ, lookX, lookZ)) {
        rocket.x = camX + lookX * rocket.ahead - lookZ * rocket.lat;
        rocket.z = camZ + lookZ * rocket.ahead + lookX * rocket.lat;
        rocket.y0 = camY - 3;
        // Lower when the camera looks down at the rider: panels cover the sky then.
        rocket.y1 = camY + rocket.high + 0.25 * slope * rocket.ahead;
      }
      if (!rocket.launched) {
        rocket.launched = true;
        this.onLaunch(rocket.explode - time);
      }
      if (time < rocket.explode) this.#rise(rocket, time);
      else {
        this.#burst(rocket, roadX + poolAheadM * lookX, roadY, roadZ + poolAheadM * lookZ);
        waiting.splice(i, 1);
      }
    }
  }

  #rise({ launch, explode, x, y0, y1, z }: Rocket, time: number): void {
    const left = 1 - (time - launch) / (explode - launch);
    tail.x = x;
    tail.y = y0 + (y1 - y0) * (1 - left * left);
    tail.z = z;
    tail.vx = this.#vx;
    tail.vz = this.#vz;
    this.glow.emit(tail);
  }

  #burst({ x, y1, z, color }: Rocket, lightX: number, lightY: number, lightZ: number): void {
    const { random, sky } = this;
    const hue = linearColour(color);
    const size = clamp(Math.sqrt(allStars / sky.cap), 1, 1.7);
    star.x = flash.x = x;
    star.y = flash.y = y1;
    star.z = flash.z = z;
    for (let i = Math.round(burstShare * sky.cap); i > 0; i--) {
      const rise = 2 * random() - 1;
      const to = 2 * Math.PI * random();
      const speed = i % 7 === 0 ? 5 + 3 * random() : 10 + 4 * random();
      const level = Math.sqrt(1 - rise * rise) * speed;
      star.vx = this.#vx + level * Math.cos(to);
      star.vy = rise * speed;
      star.vz = this.#vz + level * Math.sin(to);
      star.life = 1.3 + 0.9 * random();
      star.scale = size * (0.6 + 0.7 * random());
      setColour(star, i % 7 === 0 ? white : hue, 2.5);
      sky.emit(star);
    }
    flash.vx = this.#vx;
    flash.vz = this.#vz;
    flash.scale = 15;
    setColour(flash, hue, 3);
    sky.emit(flash);
    pool.x = lightX;
    pool.y = lightY;
    pool.z = lightZ;
    setColour(pool, hue, 0.13);
    this.light.emit(pool);
  }
}

/** Whether a place lies within about 30° of the direction on the map. */
function isSeen(toX: number, toZ: number, lookX: number, lookZ: number): boolean {
  return Math.abs(toZ * lookX - toX * lookZ) < 0.6 * (toX * lookX + toZ * lookZ);
}
