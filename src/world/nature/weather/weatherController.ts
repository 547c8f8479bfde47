import { type Camera, Color, type Group, type Scene, type Texture, Vector2, Vector3 } from "three";
import type { QualityLevel } from "../../quality/tiers";
import type { SurfaceAt } from "../air/landBelow";
import { FogWisps } from "../particles/fogWisps";
import { RainSplashes } from "../particles/rainSplashes";
import { WheelSpray } from "../particles/wheelSpray";
import type { WeatherSkyDome } from "../sky/dome/weatherSkyDome";
import { directionFromAngles } from "./directionFromAngles";
import { LightningStorm, stormChance } from "./lightning";
import { findLamps } from "./nearLamps";
import { particleCountsFor } from "./particleCounts";
import type { ParticleCounts, WeatherLighting } from "./records";
import { atLeast, farTimes, type WeatherParts, windVector } from "./weatherParts";
import { precipWave, Wind } from "./wind";

const splashes = 360;
const wisps = 26;
const spray = 240;
const lampsEveryS = 0.5;

interface Stage {
  scene: Scene;
  group: Group;
  parts: WeatherParts;
  noise: Texture;
  dome?: WeatherSkyDome;
  level: QualityLevel;
  seed: number;
  surfaceAt: SurfaceAt;
  /** Lights the land with lightning, 0 to 1. */
  flash: (amount: number) => void;
}

/** Lets a world's weather live: gusts, showers, lightning, drops on the road and light on them. */
export class WeatherController {
  readonly #wind: Wind;
  readonly #storm: LightningStorm;
  readonly #splashes: RainSplashes | undefined;
  readonly #spray: WheelSpray | undefined;
  readonly #wisps: FogWisps | undefined;
  readonly #windVector: Vector3;
  readonly #velocity = new Vector3();
  readonly #drift = new Vector2();
  readonly #flashColour = new Color();
  readonly #ringColour = new Color();
  readonly #litRings = new Color();
  #wanted: Readonly<ParticleCounts>;
  #level: QualityLevel;
  #lampsInS = 0;
  /** How much of a shower falls at the moment, 0 to 1. */
  #shower = 0;

  /** May raise `storm` in the lighting record, so create it before anything is lit by that record. */
  constructor(
    private readonly lighting: WeatherLighting,
    private readonly stage: Stage,
  ) {
    const { weather, time, sky, fogColor } = lighting;
    const {
      group,
      parts: { rain, snow, motes },
      level,
      seed,
      noise,
    } = stage;
    this.#level = level;
    this.#wanted = particleCountsFor(lighting, level);
    lighting.storm = Math.max(lighting.storm, stormChance(weather, time, seed));
    this.#storm = new LightningStorm(lighting.storm, seed + 11);
    this.#wind = new Wind(lighting, seed);
    this.#windVector = windVector(lighting);
    if (weather === "rain" && level === 2) {
      this.#ringColour = atLeast(
        new Color(sky.horizon).multiplyScalar(sky.gain * 0.9 * (1 - 0.35 * lighting.storm)),
        0.12,
      );
      this.#splashes = new RainSplashes(splashes, this.#ringColour, 0.75, seed + 21);
      this.#spray = new WheelSpray(spray, this.#ringColour, seed + 23);
      group.add(this.#splashes.mesh, this.#spray.mesh);
    }
    if (weather === "fog" && level === 2) {
      this.#wisps = new FogWisps(
        wisps,
        new Color(fogColor).multiplyScalar(sky.gain * 1.06),
        noise,
        seed + 22,
        stage.surfaceAt,
      );
      group.add(this.#wisps.mesh);
    }
    const towards = directionFromAngles(lighting.lightElev, lighting.lightAzim);
    const behind = new Color(lighting.sunColor).multiplyScalar(Math.min(2.2, 0.35 + 1.6 * lighting.sunIntensity));
    for (const field of rain) field.setBacklight(towards, behind);
    behind.multiplyScalar(0.35);
    for (const field of snow) field.setBacklight(towards, behind);
    for (const field of motes) field.setBacklight(towards, new Color(0));
  }

  /** Sets how many particles of each kind fall in the thickest shower. */
  setStage(counts: Readonly<ParticleCounts>, level: QualityLevel): void {
    this.#wanted = counts;
    this.#level = level;
  }

  /** `velocity` is the camera's. */
  update(stepS: number, time: number, camera: Camera, velocity: Vector3, roadY?: number): void {
    const wind = this.#wind;
    wind.update(stepS, time);
    this.#shower = precipWave(time, 1.3 * wind.phase);
    this.#blow();
    this.#strike(stepS);
    this.#lightDrops(stepS, camera.position);

    const isRich = this.#level === 2;
    this.#splashes?.setCount(isRich && roadY !== undefined ? splashes * (0.45 + 0.55 * this.#shower) : 0);
    if (roadY !== undefined) this.#splashes?.update(stepS, camera, roadY, velocity);
    this.#spray?.update(stepS, isRich ? 0.6 + 0.4 * this.#shower : 0);
    if (!this.#wisps) return;
    this.#wisps.setCount(isRich ? wisps : 0);
    this.#drift.set(this.#windVector.x, this.#windVector.z).multiplyScalar(0.5 + 2 * wind.strength);
    this.#wisps.update(stepS, camera.position, this.#drift);
  }

  dispose(): void {
    this.stage.flash(0);
    this.#splashes?.dispose();
    this.#spray?.dispose();
    this.#wisps?.dispose();
  }

  #blow(): void {
    const shower = this.#shower;
    const { gust, strength } = this.#wind;
    const { rain, snow, leaves } = this.stage.parts;
    if (rain.length > 0) this.#move("rain", 3.2 * strength, -9.5, this.#wanted.rain * (0.62 + 0.38 * shower));
    if (snow.length > 0)
      this.#move(
        "snow",
        0.5 + 2.4 * strength + 1.6 * gust * this.lighting.wind,
        -1.15 + 0.25 * gust,
        this.#wanted.snow * (0.75 + 0.25 * shower),
      );
    if (leaves.length > 0)
      this.#move("leaves", 1 + 4 * strength + 1.5 * gust, -0.8 + 0.5 * gust, this.#wanted.leaves * (0.55 + 0.9 * gust));
  }

  /**
   * Moves and counts the particles of one kind: `speedMs` is their speed with the wind, `count` their number in the
   * first field. The second field is as thick as on a machine that had this quality from the start.
   */
  #move(kind: "rain" | "snow" | "leaves", speedMs: number, upMs: number, count: number): void {
    this.#velocity.copy(this.#windVector).multiplyScalar(speedMs).setY(upMs);
    const fields = this.stage.parts[kind];
    for (const field of fields) {
      field.setVelocity(this.#velocity);
      field.setCount(
        Math.round(field === fields[0] || kind === "leaves" ? count : count * farTimes[kind][this.#level]),
      );
    }
  }

  #strike(stepS: number): void {
    const {
      parts: { rain, snow },
      dome,
      flash: light,
    } = this.stage;
    const flash = this.#storm.update(stepS);
    light(flash);
    this.#flashColour.setRGB(0.78, 0.86, 1).multiplyScalar(5 * flash);
    for (const field of rain) field.setFlash(this.#flashColour);
    for (const field of snow) field.setFlash(this.#flashColour);
    this.#litRings.copy(this.#ringColour).multiplyScalar(1 + 3 * flash);
    this.#splashes?.setColor(this.#litRings);
    this.#spray?.setColor(this.#litRings);
    if (dome) dome.flash.value = flash;
  }

  #lightDrops(stepS: number, eye: Vector3): void {
    const {
      scene,
      parts: { rain, snow },
    } = this.stage;
    const fields = rain.length > 0 ? rain : snow;
    if (fields.length === 0 || this.#level < 2 || this.lighting.lampGlow <= 0.05) return;
    this.#lampsInS -= stepS;
    if (this.#lampsInS > 0) return;
    this.#lampsInS = lampsEveryS;
    for (const field of fields) findLamps(scene, eye, field.lamps, 1.1 * this.lighting.lampGlow);
  }
}
