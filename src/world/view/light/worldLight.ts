import { Scene, type Vector3, type Mesh, type WebGLRenderer } from "three";
import type { Sky } from "three/addons/objects/Sky.js";
import { Disposer } from "../../../core/disposer";
import { clamp } from "../../../core/numbers";
import { settleWithin } from "../../../core/settleWithin";
import { loadEnvMap } from "../../files/assets";
import type { EnvironmentMap } from "../../files/environmentMap";
import { hazeGlow } from "../../nature/air/worldTexts";
import { atDaylight } from "../../nature/light/atDaylight";
import { groundGlow } from "../../nature/light/groundGlow";
import { SceneLight } from "../../nature/light/sceneLight";
import { photoLight, skyScale, themeLight } from "../../nature/light/themeLight";
import { createSky, themeSkies } from "../../nature/sky/createSky";
import { clearSky, skyHorizon } from "../../nature/sky/readSky";
import { loadSkyPhoto, type SkyPhotoDome } from "../../nature/sky/skyPhoto";
import type { WorldWeather } from "../../nature/weather/worldWeather";
import type { QualityPreset } from "../../quality/preset";
import type { ThemePreset } from "../../records";
import { SceneEnvironment } from "../../shaders/sceneEnvironment";
import { shadowCascadeSpec } from "../shadows/cascadeSpec";
import { SunShadowCascades } from "../shadows/sunShadowCascades";

/** The light of a ride's world: first that of the theme's own sky, then what the ride's weather makes of it. */
export class WorldLight extends SceneLight {
  readonly shadows: SunShadowCascades;
  /** Daylight, from 0 at night to 1. */
  daylight = 1;
  readonly #owned = new Disposer();
  readonly #environment: SceneEnvironment;
  #map: EnvironmentMap | undefined;
  #sky: Sky | undefined;
  #skyScale = 1;
  #dome: SkyPhotoDome | undefined;
  #weather: WorldWeather | undefined;
  #isDisposed = false;

  /** `compile` prepares a mesh for being drawn, within its own time limit. */
  constructor(
    renderer: WebGLRenderer,
    scene: Scene,
    private readonly theme: ThemePreset,
    private readonly compile: (mesh: Mesh) => Promise<unknown>,
  ) {
    super(renderer, scene, theme);
    this.#environment = this.#owned.own(new SceneEnvironment(scene));
    this.shadows = this.#owned.own(new SunShadowCascades(this.sun));
    // After the sun, which has to be the first light in every shader.
    scene.add(this.shadows.far, this.shadows.far.target);
  }

  /**
   * Shows the theme's own sky, from its photo or computed. `isReplaced` says that the weather will show another one:
   * then only its colours are needed.
   */
  async setup(isHighResolution: boolean, isReplaced = false): Promise<void> {
    const map = await settleWithin(loadEnvMap(this.theme.atmosphere.hdri), 20_000);
    if (this.#isDisposed) return;
    if (!map) this.#useComputedSky();
    else if (isReplaced) this.useOwn(photoLight(this.theme, map));
    else await this.#usePhoto(map, isHighResolution);
  }

  /** Lets the weather change the light. Call it before the world's first material is compiled. */
  bindWeather(weather: WorldWeather): void {
    const { replaceSky, daylight } = weather.lighting;
    if (replaceSky) this.setDaylight(daylight);
    weather.bindLighting(this);
    this.#weather = weather;
  }

  /** Sets up the shadows and lamps that the quality allows. All materials are compiled for them. */
  fit(preset: QualityPreset): void {
    const shadows = shadowCascadeSpec(preset);
    this.shadows.configure(shadows);
    this.renderer.shadowMap.enabled = shadows !== undefined;
    this.#weather?.showLampLight(preset.legacy >= 2);
  }

  setDaylight(value: number): void {
    this.daylight = clamp(value, 0, 1);
    this.apply(atDaylight(this.own, this.daylight));
  }

  /** How much of the sun's colour the haze has, 0 to 1. */
  get sunGlow(): number {
    return this.#weather ? hazeGlow(this.#weather.lighting) : 1;
  }

  /** Keeps the sky around the camera. */
  follow({ x, y, z }: Vector3, time: number): void {
    this.#dome?.mesh.position.set(x, y, z);
    if (!this.#sky) return;
    this.#sky.position.set(x, y, z);
    const clock = this.#sky.material.uniforms.time;
    if (clock) clock.value = time;
  }

  /** Draws the light of the sky again, after the graphics card forgot it. */
  renew(): void {
    if (this.#weather?.lighting.replaceSky) this.#weather.renewEnvironment();
    else if (this.#map) this.#lightFrom(this.#map);
    else if (this.#sky) this.#lightFromSky();
  }

  dispose(): void {
    this.#isDisposed = true;
    this.#dome?.dispose();
    this.#sky?.geometry.dispose();
    this.#sky?.material.dispose();
    // The map is shared with other rides: this only takes it off this graphics card.
    this.#map?.texture.dispose();
    this.#owned.dispose();
  }

  async #usePhoto(map: EnvironmentMap, isHighResolution: boolean): Promise<void> {
    const { theme } = this;
    this.#map = map;
    this.useOwn(photoLight(theme, map));
    this.#lightFrom(map);
    const loading = loadSkyPhoto(theme.atmosphere.hdri, isHighResolution, 1);
    const inTime = await settleWithin(loading, 6000);
    if (inTime) this.#showDome(inTime);
    else {
      this.showBackground(map.background, skyScale(map.horizon));
      void loading.then((dome) => this.#attachLate(dome));
    }
  }

  #lightFrom({ texture }: EnvironmentMap): void {
    this.#environment.renewFromPhoto(this.renderer, texture, groundGlow(this.own, this.own));
  }

  #useComputedSky(): void {
    const { theme } = this;
    const sky = (this.#sky = createSky(themeSkies[theme.id], this.sunDir));
    const [horizon, clear] = this.#inScratchScene(
      (scratch) => [skyHorizon(this.renderer, scratch), clearSky(this.renderer, scratch)],
      1,
    );
    this.#skyScale = horizon ? skyScale(horizon) : 0.25;
    sky.material.uniforms.uSkyScale.value = this.#skyScale;
    this.showSky(sky, sky.material.uniforms.uSkyScale);
    this.useOwn(themeLight(theme, horizon, clear));
    this.#lightFromSky();
  }

  #lightFromSky(): void {
    this.#inScratchScene(
      (scratch) =>
        this.#environment.renewFromScene(this.renderer, scratch, groundGlow(this.own, this.own), { farM: 2000 }),
      this.#skyScale,
    );
  }

  /** Runs `use` with a scene that holds nothing but a second sky, near enough for any camera. */
  #inScratchScene<T>(use: (scratch: Scene) => T, scale: number): T {
    const sky = createSky(themeSkies[this.theme.id], this.sunDir);
    sky.scale.setScalar(1000);
    sky.material.uniforms.uSkyScale.value = scale;
    try {
      return use(new Scene().add(sky) as Scene);
    } finally {
      sky.geometry.dispose();
      sky.material.dispose();
    }
  }

  #showDome(dome: SkyPhotoDome): void {
    if (this.#isDisposed) {
      dome.dispose();
      return;
    }
    this.#dome = dome;
    this.showSky(dome.mesh, dome.intensity);
  }

  /** Shows a photo of the sky that came late, unless the weather has replaced the theme's own sky. */
  async #attachLate(dome: SkyPhotoDome | undefined): Promise<void> {
    if (!dome) return;
    if (!this.#isDisposed) await this.compile(dome.mesh);
    if (this.#isDisposed || this.#weather?.lighting.replaceSky) {
      dome.dispose();
      return;
    }
    // What is added during a ride stays hidden until the graphics card has its photo. Until then, the plain background
    // is needed.
    dome.mesh.onAfterRender = () => {
      dome.mesh.onAfterRender = () => {};
      this.hideBackground();
    };
    this.#showDome(dome);
  }
}
