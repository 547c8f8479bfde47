import { Mesh, Scene } from "three";
import { type LinearColour, mixColours } from "../../../core/colour";
import type { LampKit } from "../../landscape/buildSite";
import type { ThemePreset } from "../../records";
import { SceneEnvironment } from "../../shaders/sceneEnvironment";
import { installWorldTexts } from "../air/worldTexts";
import { atDaylight } from "../light/atDaylight";
import { betweenHouses } from "../light/betweenHouses";
import { groundGlow } from "../light/groundGlow";
import { lightOf } from "../light/lightOf";
import type { LightRecord } from "../light/records";
import type { SceneLight } from "../light/sceneLight";
import { hazeRise } from "../light/themeLight";
import { underClearSky, withShadowsOnGround } from "../light/underClearSky";
import type { WeatherSkyDome } from "../sky/dome/weatherSkyDome";
import { clearSky } from "../sky/readSky";
import type { WeatherLighting } from "./records";

const lightning: LinearColour = [0.78, 0.86, 1];

interface SkyLightOptions {
  theme: ThemePreset;
  baseY: number;
  isRich: boolean;
  city: boolean;
  dome?: WeatherSkyDome;
}

/** Gives a world the light of its weather. */
export class SkyLight {
  #bound: { light: SceneLight; record: LightRecord; onLand: LightRecord["sun"] } | undefined;
  #isFlashing = false;
  readonly #environment: SceneEnvironment;
  #restoreTexts: (() => void) | undefined;

  constructor(
    scene: Scene,
    private readonly lighting: WeatherLighting,
    private readonly options: SkyLightOptions,
  ) {
    this.#environment = new SceneEnvironment(scene);
  }

  bind(light: SceneLight, lamps?: Pick<LampKit, "setGlow">): void {
    const { lighting, options } = this;
    lamps?.setGlow(lighting.lampGlow);
    let record = lightOf(light.own, lighting);
    // Sunlight that the ground throws back: that of the sun before `underClearSky` lifts and brightens it. Below a low
    // sun, shadows cover most land, however gold the rest is.
    const onLand = record.sun;
    if (!options.city) record = underClearSky(record, lighting);
    else if (lighting.daylight > 0) record = betweenHouses(withShadowsOnGround(record, lighting));
    this.#restoreTexts ??= installWorldTexts({
      ...options,
      lighting,
      sunDir: record.sun.dir,
      hazeRise: this.#hazeRise(light, record),
    });
    light.apply(record);
    this.#bound = { light, record, onLand };
    try {
      this.renewEnvironment();
    } catch (error) {
      console.warn("The sky gives no light of its own.", error);
      const { hemi } = record;
      record = {
        ...record,
        hemi: { ...hemi, intensity: Math.max(hemi.intensity, 0.8) },
        environment: atDaylight(light.own, lighting.daylight).environment,
      };
      light.apply(record);
    }
    this.#bound = { light, record, onLand };
  }

  /** Lights the land with lightning, from 0 to 1. It shows most at night. */
  flash(amount: number): void {
    if (!this.#bound) return;
    const {
      light,
      record,
      record: { hemi, environment },
    } = this.#bound;
    const isFlashing = amount > 0.002;
    if (isFlashing) {
      const more = amount * 2.6 * (1 - 0.8 * this.lighting.daylight);
      const intensity = hemi.intensity + more;
      light.apply({
        ...record,
        environment: environment * (1 + 2 * amount),
        hemi: { ...hemi, sky: mixColours(hemi.sky, lightning, more / intensity), intensity },
      });
    } else if (this.#isFlashing) {
      light.apply(record);
    }
    this.#isFlashing = isFlashing;
  }

  renewEnvironment(): void {
    const sky = this.#domeScene();
    if (!sky || !this.#bound) return;
    const {
      light,
      record: { environment },
      onLand,
    } = this.#bound;
    this.options.dome?.paintLight(() =>
      this.#environment.renewFromScene(light.renderer, sky, groundGlow(light.own, { sun: onLand, environment }), {
        blur: 0.04,
        farM: 9000,
      }),
    );
  }

  #hazeRise({ own, renderer }: SceneLight, { fog }: LightRecord): Readonly<LinearColour> | undefined {
    const sky = this.#domeScene();
    if (!sky) return own.hazeRise;
    const clear = clearSky(renderer, sky);
    return clear && hazeRise(fog.colour, clear);
  }

  #domeScene(): Scene | undefined {
    const { dome } = this.options;
    return dome && (new Scene().add(new Mesh(dome.mesh.geometry, dome.material)) as Scene);
  }

  dispose(): void {
    this.#restoreTexts?.();
    this.#environment.dispose();
  }
}
