import { Color, DirectionalLight, FogExp2, HemisphereLight, Scene, Vector3, type Mesh, type WebGLRenderer } from "three";
import type { Sky } from "three/addons/objects/Sky.js";
import { type LinearColour, luminance } from "../../../core/colour";
import { Disposer } from "../../../core/disposer";
import { clamp } from "../../../core/numbers";
import { loadEnvMap, settleWithin } from "../../files/assets";
import type { EnvironmentMap } from "../../files/environmentMap";
import { installFogChunks, restoreFogChunks } from "../../nature/air/fogChunks";
import { restoreToneMapping } from "../../nature/air/toneMapping";
import { createSky, themeSkies } from "../../nature/sky/createSky";
import { loadSkyPhoto, scaleSkyDome, type SkyPhotoDome } from "../../nature/sky/skyPhoto";
import { directionFromAngles } from "../../nature/weather/directionFromAngles";
import { defaultSkyTrim } from "../../nature/weather/themeWeather";
import type { WorldWeather } from "../../nature/weather/worldWeather";
import type { ThemePreset } from "../../records";
import { SceneEnvironment } from "../../shaders/sceneEnvironment";
import { SunShadowCascades } from "../shadows/sunShadowCascades";
import { type DaylightBase, daylightBase, dimWorld, skyBrightness } from "./daylight";
import { skyHorizon } from "./skyHorizon";
import { fitSunHeight } from "./sunHeight";

const envGain = 0.22;

/** Sun, sky and air of a world: first the theme's own, then what the ride's weather makes of them. */
export class WorldLight {
  readonly sun: DirectionalLight;
  readonly hemi: HemisphereLight;
  readonly shadows: SunShadowCascades;
  /** Towards the sun. */
  readonly sunDir: Vector3;
  /** From 0, night, to 1. */
  daylight = 1;
  readonly #owned = new Disposer();
  readonly #environment: SceneEnvironment;
  #base: DaylightBase | undefined;
  #map: EnvironmentMap | undefined;
  #sky: Sky | undefined;
  #dome: SkyPhotoDome | undefined;
  #weather: WorldWeather | undefined;
  #isDisposed = false;

  /** `compile` prepares a mesh for being drawn, within its own time limit. */
  constructor(
    private readonly renderer: WebGLRenderer, private readonly scene: Scene, private readonly theme: ThemePreset, private readonly baseY: number,
    private readonly compile: (mesh: Mesh) => Promise<unknown>,
  ) {
    const { sky, light } = theme;
    this.sunDir = directionFromAngles(sky.sunElev, sky.sunAzim);
    this.hemi = new HemisphereLight(light.hemiSky, light.hemiGround, 0.25 * light.hemi);
    this.sun = new DirectionalLight(light.sun, 1.2 * light.sunIntensity);
    this.#environment = this.#owned.own(new SceneEnvironment(scene));
    this.shadows = this.#owned.own(new SunShadowCascades(this.sun));
    // The sun before the far light: it has to be the first in every shader.
    scene.add(this.hemi, this.sun, this.sun.target, this.shadows.far, this.shadows.far.target);
  }

  /** The theme's own sky, from its photo or computed. */
  async setup(isHighResolution: boolean): Promise<void> {
    const { scene, theme: { atmosphere, fog: themeFog } } = this;
    const map = await settleWithin(loadEnvMap(atmosphere.hdri), 20_000);
    if (this.#isDisposed) return;
    const horizon = map ? await this.#usePhoto(map, isHighResolution) : this.#useComputedSky();
    if (this.#isDisposed) return;
    const fog = horizon ? new Color().setRGB(...horizon) : new Color(themeFog);
    if (atmosphere.hazeTint > 0) {
      const tint = new Color(themeFog);
      tint.multiplyScalar(luminance([fog.r, fog.g, fog.b]) / Math.max(1e-4, luminance([tint.r, tint.g, tint.b])));
      fog.lerp(tint, atmosphere.hazeTint);
    }
    scene.fog = new FogExp2(fog, atmosphere.fogDensity);
    this.#base = daylightBase(scene, this.sun, this.#sky?.material.uniforms.uSkyScale.value ?? 1);
  }

  /** Before the world's first material is compiled. */
  bindWeather(weather: WorldWeather): void {
    const { renderer, sun, hemi, sunDir, theme: { light: { exposure }, atmosphere } } = this;
    const { replaceSky, daylight } = weather.lighting;
    if (replaceSky) this.#setDaylight(daylight);
    weather.bindLighting({ renderer, sun, hemi, sunDir, exposure });
    this.#weather = weather;
    installFogChunks({
      baseY: this.baseY + atmosphere.fogBase, falloff: atmosphere.fogFalloff, edgeStart: 665, edgeEnd: 910, sunDir, sunGlow: this.sunGlow,
    });
  }

  /** How much of the sun's colour the haze has, 0 to 1. */
  get sunGlow(): number {
    const lighting = this.#weather?.lighting;
    return lighting?.replaceSky ? clamp(lighting.daylight, 0, 1) : 1;
  }

  /** The skies stay around the camera. */
  follow({ x, y, z }: Vector3, time: number): void {
    this.#dome?.mesh.position.set(x, y, z);
    if (!this.#sky) return;
    this.#sky.position.set(x, y, z);
    const clock = this.#sky.material.uniforms.time;
    if (clock) clock.value = time;
  }

  /** Draws the light of the sky again, after the graphics card forgot it. */
  renew(): void {
    if (this.#map) this.#lightFrom(this.#map);
    else if (this.#sky) this.#lightFromSky();
    if (this.#weather?.lighting.replaceSky) this.#weather.renewEnvironment();
  }

  dispose(): void {
    this.#isDisposed = true;
    this.#dome?.dispose();
    this.#sky?.geometry.dispose();
    this.#sky?.material.dispose();
    // Shared, so only taken off this graphics card.
    this.#map?.texture.dispose();
    this.#owned.dispose();
    restoreFogChunks();
    restoreToneMapping();
  }

  #setDaylight(value: number): void {
    this.daylight = clamp(value, 0, 1);
    if (!this.#base) return;
    dimWorld(this.scene, this.sun, this.#base, this.daylight);
    if (this.#dome) this.#dome.intensity.value = skyBrightness(this.daylight);
    if (this.#sky) this.#sky.material.uniforms.uSkyScale.value = this.#base.skyScale * skyBrightness(this.daylight);
  }

  async #usePhoto(map: EnvironmentMap, isHighResolution: boolean): Promise<LinearColour> {
    const { scene, theme: { atmosphere: { hdri, envGain: themeGain = 1, sunMin } } } = this;
    const scale = 1 / Math.max(0.0001, luminance(map.horizon));
    this.#map = map;
    scene.background = map.background;
    scene.backgroundIntensity = scale;
    this.#lightFrom(map);
    scene.environmentIntensity = scale * envGain * themeGain;
    this.hemi.intensity = 0;
    this.sunDir.copy(map.sunDir);
    fitSunHeight(this.sunDir, sunMin);

    const loading = loadSkyPhoto(hdri, isHighResolution, 1);
    const inTime = await settleWithin(loading, 6000);
    if (inTime) {
      this.#showDome(inTime);
      scene.background = null;
    } else void loading.then((dome) => this.#attachLate(dome));
    return map.horizon.map((channel) => channel * scale) as unknown as LinearColour;
  }

  #lightFrom({ texture }: EnvironmentMap): void {
    this.#environment.renew(this.renderer, (generator) => generator.fromEquirectangular(texture));
  }

  #useComputedSky(): LinearColour | undefined {
    const { scene, theme } = this;
    const sky = this.#sky = createSky(themeSkies[theme.id], this.sunDir);
    const horizon = this.#inScratchScene((scratch) => skyHorizon(this.renderer, scratch), 1);
    const scale = horizon ? 1 / Math.max(0.0001, luminance(horizon)) : 0.25;
    sky.material.uniforms.uSkyScale.value = scale;
    scene.add(sky);
    this.#lightFromSky();
    scene.environmentIntensity = envGain;
    return horizon?.map((channel) => channel * scale) as LinearColour | undefined;
  }

  #lightFromSky(): void {
    const scale = this.#base?.skyScale ?? this.#sky!.material.uniforms.uSkyScale.value as number;
    this.#inScratchScene((scratch) => this.#environment.renew(this.renderer, (generator) => generator.fromScene(scratch, 0, 0.1, 2000)), scale);
  }

  /** A second sky of its own, near enough for any camera. */
  #inScratchScene<T>(use: (scratch: Scene) => T, skyScale: number): T {
    const sky = createSky(themeSkies[this.theme.id], this.sunDir);
    sky.scale.setScalar(1000);
    sky.material.uniforms.uSkyScale.value = skyScale;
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
    this.scene.add(dome.mesh);
  }

  /** Only below the theme's own sky, and with the trim that the others got meanwhile. */
  async #attachLate(dome: SkyPhotoDome | undefined): Promise<void> {
    if (!dome) return;
    if (!this.#isDisposed) await this.compile(dome.mesh);
    if (this.#isDisposed || this.#weather?.lighting.replaceSky) {
      dome.dispose();
      return;
    }
    if (this.#weather) scaleSkyDome(dome.mesh, defaultSkyTrim(this.theme.id).horizon);
    // What comes during a ride is hidden until the graphics card has its photo.
    dome.mesh.onAfterRender = () => { this.scene.background = null; };
    this.#showDome(dome);
  }
}
