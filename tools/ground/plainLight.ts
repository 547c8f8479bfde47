import { Color, DirectionalLight, FogExp2, HemisphereLight, type Scene, Vector3 } from "three";
import { luminance } from "../../src/core/colour";
import { Disposer } from "../../src/core/disposer";
import { loadEnvMap, settleWithin } from "../../src/world/assets";
import type { EnvironmentMap } from "../../src/world/environmentMap";
import type { QualityPreset } from "../../src/world/quality/preset";
import type { ThemePreset } from "../../src/world/records";
import { fitSunHeight } from "../../src/world/view/light/sunHeight";

/** The sun and the haze of a theme. Its sky follows when it has loaded, and then tells where the sun stands. */
export class PlainLight {
  /** The sky has come, or never will. */
  isThere = false;
  readonly #sun: DirectionalLight;
  readonly #sky: HemisphereLight;
  readonly #towardsSun = new Vector3();
  readonly #owned = new Disposer();

  constructor(private readonly scene: Scene, private readonly theme: ThemePreset, { shadowMapSize }: QualityPreset) {
    const { sky, light, fog, atmosphere } = theme;
    const [up, around] = [sky.sunElev, sky.sunAzim].map((degrees) => degrees * Math.PI / 180);
    this.#towardsSun.set(Math.cos(up) * Math.sin(around), Math.sin(up), Math.cos(up) * Math.cos(around));
    this.#sky = this.#owned.own(new HemisphereLight(light.hemiSky, light.hemiGround, light.hemi));
    this.#sun = this.#owned.own(new DirectionalLight(light.sun, light.sunIntensity * 1.2));
    this.#sun.castShadow = shadowMapSize > 0;
    this.#sun.shadow.mapSize.setScalar(Math.max(1, shadowMapSize));
    this.#sun.shadow.normalBias = 0.1;
    Object.assign(this.#sun.shadow.camera, { left: -60, right: 60, top: 60, bottom: -60, far: 600 });
    scene.add(this.#sky, this.#sun, this.#sun.target);
    scene.fog = new FogExp2(fog, atmosphere.fogDensity);
    scene.background = new Color(fog);
    void settleWithin(loadEnvMap(atmosphere.hdri), 20_000).then((map) => {
      if (map) this.#shine(map);
      this.isThere = true;
    });
  }

  /** Keeps the shadows around a place. */
  follow(place: Vector3): void {
    this.#sun.target.position.copy(place);
    this.#sun.position.copy(place).addScaledVector(this.#towardsSun, 300);
  }

  dispose(): void {
    this.#owned.dispose();
  }

  #shine({ texture, background, horizon, sunDir }: EnvironmentMap): void {
    const toWhite = 1 / luminance(horizon);
    this.#sky.intensity = 0;
    this.#towardsSun.copy(sunDir);
    fitSunHeight(this.#towardsSun, this.theme.atmosphere.sunMin);
    this.scene.environment = texture;
    this.scene.environmentIntensity = 0.22 * toWhite * (this.theme.atmosphere.envGain ?? 1);
    this.scene.background = background;
    this.scene.backgroundIntensity = toWhite;
    this.scene.fog = new FogExp2(new Color(...horizon).multiplyScalar(toWhite), this.theme.atmosphere.fogDensity);
    // The sky is shared with later worlds; only this renderer's copy goes.
    this.#owned.defer(() => texture.dispose());
  }
}
