import { Mesh, Scene, type WebGLRenderer } from "three";
import type { LinearColour } from "../../../core/colour";
import type { LampKit } from "../../landscape/buildSite";
import type { ThemePreset } from "../../records";
import { SceneEnvironment } from "../../shaders/sceneEnvironment";
import { installWorldTexts } from "../air/worldTexts";
import { atDaylight } from "../light/atDaylight";
import { lightOf } from "../light/lightOf";
import type { LightRecord } from "../light/records";
import type { SceneLight } from "../light/sceneLight";
import { hazeRise } from "../light/themeLight";
import type { WeatherSkyDome } from "../sky/dome/weatherSkyDome";
import { clearSky } from "../sky/readSky";
import type { WeatherLighting } from "./records";

interface SkyLightOptions { theme: ThemePreset; baseY: number; isRich: boolean; dome?: WeatherSkyDome }

/** Gives a world the light of its weather. */
export class SkyLight {
  #renderer: WebGLRenderer | undefined;
  readonly #environment: SceneEnvironment;
  #restoreTexts: (() => void) | undefined;

  constructor(scene: Scene, private readonly lighting: WeatherLighting, private readonly options: SkyLightOptions) {
    this.#environment = new SceneEnvironment(scene);
  }

  bind(light: SceneLight, lamps?: Pick<LampKit, "setGlow">): void {
    const { lighting, options } = this;
    this.#renderer = light.renderer;
    lamps?.setGlow(lighting.lampGlow);
    const record = lightOf(light.own, lighting);
    this.#restoreTexts ??= installWorldTexts({ ...options, lighting, sunDir: record.sun.dir, hazeRise: this.#hazeRise(light, record) });
    light.apply(record);
    try {
      this.renewEnvironment();
    } catch (error) {
      console.warn("The sky gives no light of its own.", error);
      const { hemi } = record;
      light.apply({
        ...record, hemi: { ...hemi, intensity: Math.max(hemi.intensity, 0.8) }, environment: atDaylight(light.own, lighting.daylight).environment,
      });
    }
  }

  renewEnvironment(): void {
    const sky = this.#domeScene();
    if (sky && this.#renderer) this.#environment.renew(this.#renderer, (generator) => generator.fromScene(sky, 0.04, 1, 9000));
  }

  #hazeRise({ own, renderer }: SceneLight, { fog }: LightRecord): Readonly<LinearColour> | undefined {
    const sky = this.#domeScene();
    if (!sky) return own.hazeRise;
    const clear = clearSky(renderer, sky);
    return clear && hazeRise(fog.colour, clear);
  }

  #domeScene(): Scene | undefined {
    const { dome } = this.options;
    return dome && new Scene().add(new Mesh(dome.mesh.geometry, dome.material)) as Scene;
  }

  dispose(): void {
    this.#restoreTexts?.();
    this.#environment.dispose();
  }
}
