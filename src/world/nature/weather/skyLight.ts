import { Color, FogExp2, Mesh, type Object3D, Scene, type WebGLRenderer } from "three";
import type { Sky } from "three/addons/objects/Sky.js";
import { clamp } from "../../../core/numbers";
import type { ThemePreset } from "../../records";
import { SceneEnvironment } from "../../shaders/sceneEnvironment";
import { dryFloor, patchSunShadows, wetFloor } from "../../shaders/sunShadowChunk";
import { atmosphereFor, setAtmosphere } from "../air/atmosphere";
import { colorGradeFor } from "../air/colorGrade";
import { hazeInShadow } from "../air/earthShadow";
import { installToneMapping } from "../air/toneMapping";
import type { WeatherSkyDome } from "../sky/dome/weatherSkyDome";
import { scaleSkyDome } from "../sky/skyPhoto";
import { directionFromAngles } from "./directionFromAngles";
import type { WeatherLighting } from "./records";
import { defaultSkyTrim } from "./themeWeather";
import type { LightBinding } from "./worldWeather";

interface SkyLightOptions { theme: ThemePreset; rich: boolean; dome?: WeatherSkyDome }

/** Gives a world the light of its weather: a trim for the theme's own sky, or everything from the weather's. */
export class SkyLight {
  #renderer: WebGLRenderer | undefined;
  readonly #environment: SceneEnvironment;
  #restoreShadows = () => {};

  constructor(private readonly scene: Scene, private readonly lighting: WeatherLighting, private readonly options: SkyLightOptions) {
    this.#environment = new SceneEnvironment(scene);
  }

  bind(binding: LightBinding): void {
    const { lighting, options: { theme, rich } } = this;
    const { renderer, sun, exposure, lamps } = binding;
    this.#renderer = renderer;
    lamps?.setGlow(lighting.lampGlow);
    installToneMapping(colorGradeFor(theme.id, lighting));
    setAtmosphere({ ...atmosphereFor(lighting, theme.id, rich), shadowTint: lighting.replaceSky ? hazeInShadow(lighting) : undefined });
    const { weather } = lighting;
    this.#restoreShadows();
    this.#restoreShadows = patchSunShadows(weather === "rain" || weather === "snow" || weather === "fog" ? wetFloor : dryFloor);
    sun.shadow.intensity = lighting.shadowStrength;
    if (lighting.replaceSky) {
      this.#replaceSky(binding);
      return;
    }
    const trim = defaultSkyTrim(theme.id);
    renderer.toneMappingExposure = exposure * trim.exposure;
    this.#trimSky(trim.horizon);
  }

  /** Photos look brighter above a landscape than they were. */
  #trimSky(factor: number): void {
    const { scene } = this;
    if (!scaleSkyDome(scene, factor)) scene.backgroundIntensity *= factor;
    forComputedSkies(scene, (sky) => {
      const { uSkyScale } = sky.material.uniforms;
      if (uSkyScale) uSkyScale.value *= factor;
    });
    if (scene.fog instanceof FogExp2) scene.fog.color.multiplyScalar(factor);
  }

  #replaceSky({ renderer, sun, hemi, sunDir, exposure }: LightBinding): void {
    const { scene, lighting } = this;
    forComputedSkies(scene, (sky) => { sky.visible = false; });
    scene.traverse((object) => { if (object.name === "sky-dome") object.visible = false; });
    scene.background = null;
    directionFromAngles(lighting.lightElev, lighting.lightAzim, sunDir);

    const storm = clamp(lighting.storm, 0, 1);
    sun.color.set(lighting.sunColor);
    sun.intensity = lighting.sunIntensity * 1.2 * (1 - 0.6 * storm);
    hemi.color.set(lighting.hemiSky).lerp(new Color(0x6A7A96), 0.5 * storm);
    hemi.groundColor.set(lighting.hemiGround).multiplyScalar(1 - 0.3 * storm);
    // The hard contrast of a storm would turn wet land black, by day even darker than on a clear night.
    const fill = 1 + (lighting.time === "night" ? 0.5 : 2) * storm;
    hemi.intensity = lighting.hemiIntensity * (1 - 0.2 * storm) * fill;
    renderer.toneMappingExposure = exposure * lighting.exposure * (1 - 0.14 * storm);
    try {
      this.renewEnvironment();
      scene.environmentIntensity = 0.22 * lighting.envIntensity * (this.options.theme.atmosphere.envGain ?? 1) * (1 - 0.25 * storm);
    } catch (error) {
      console.warn("The sky gives no light of its own.", error);
      hemi.intensity = Math.max(hemi.intensity, 0.8);
    }
    if (!(scene.fog instanceof FogExp2)) return;
    scene.fog.color.set(lighting.fogColor).multiplyScalar(lighting.sky.gain);
    scene.fog.density *= lighting.fogDensity;
  }

  renewEnvironment(): void {
    const { dome } = this.options;
    if (!dome || !this.#renderer) return;
    const sky = new Scene().add(new Mesh(dome.mesh.geometry, dome.material));
    this.#environment.renew(this.#renderer, (generator) => generator.fromScene(sky as Scene, 0.04, 1, 9000));
  }

  dispose(): void {
    this.#restoreShadows();
    this.#environment.dispose();
  }
}

function forComputedSkies(scene: Scene, change: (sky: Sky) => void): void {
  scene.traverse((object: Object3D & { isSky?: boolean }) => { if (object.isSky) change(object as Sky); });
}
