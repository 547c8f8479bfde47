import {
  DirectionalLight,
  FogExp2,
  HemisphereLight,
  type IUniform,
  type Mesh,
  type Scene,
  type Texture,
  Vector3,
  type WebGLRenderer,
} from "three";
import type { ThemePreset } from "../../records";
import type { LightRecord, ThemeLight } from "./records";
import { themeLight } from "./themeLight";

interface OwnSky {
  mesh: Mesh;
  brightness: IUniform<number>;
  own: number;
}

/**
 * Sun, sky, air and exposure of a scene, and the only place that sets them. Whoever changes the light, be it for a
 * moment, makes a record from another and applies it; nothing is ever reckoned from what the scene holds.
 */
export class SceneLight {
  readonly sun = new DirectionalLight();
  readonly hemi = new HemisphereLight();
  /** Direction towards the sun. Others keep this object, as they keep the fog and its colour. */
  readonly sunDir = new Vector3();
  readonly #fog = new FogExp2(0);
  readonly #skies: OwnSky[] = [];
  #background: { picture: Texture; intensity: number } | undefined;
  #own: ThemeLight;
  #shown: LightRecord;

  constructor(
    readonly renderer: WebGLRenderer,
    protected readonly scene: Scene,
    theme: ThemePreset,
  ) {
    scene.add(this.hemi, this.sun, this.sun.target);
    scene.fog = this.#fog;
    this.#own = this.#shown = themeLight(theme);
    this.apply(this.#own);
  }

  /** Light of the theme's own sky, from which all other light is reckoned. */
  get own(): ThemeLight {
    return this.#own;
  }

  /** Takes the light of the theme's own sky, once it is known. */
  useOwn(light: ThemeLight): void {
    this.#own = light;
    this.apply(light);
  }

  /** Sets all light of the scene. The same record always gives the same light, however often it is applied. */
  apply(record: LightRecord): void {
    const { renderer, scene, sun, hemi } = this;
    this.#shown = record;
    this.sunDir.copy(record.sun.dir);
    sun.color.fromArray(record.sun.colour);
    sun.intensity = record.sun.intensity;
    sun.shadow.intensity = record.sun.shadow;
    hemi.color.fromArray(record.hemi.sky);
    hemi.groundColor.fromArray(record.hemi.ground);
    hemi.intensity = record.hemi.intensity;
    scene.environmentIntensity = record.environment;
    this.#fog.color.fromArray(record.fog.colour);
    this.#fog.density = record.fog.density;
    renderer.toneMappingExposure = record.exposure;
    this.#lightSkies();
  }

  /** Adds a part of the theme's own sky, whose brightness follows the light from now on. */
  showSky(mesh: Mesh, brightness: IUniform<number>): void {
    this.#skies.push({ mesh, brightness, own: brightness.value });
    this.scene.add(mesh);
    this.#lightSkies();
  }

  /** A coarse picture of the theme's own sky, for as long as there is no better one. */
  showBackground(picture: Texture, intensity: number): void {
    this.#background = { picture, intensity };
    this.#lightSkies();
  }

  hideBackground(): void {
    this.#background = undefined;
    this.#lightSkies();
  }

  #lightSkies(): void {
    const { scene } = this;
    const { sky } = this.#shown;
    for (const { mesh, brightness, own } of this.#skies) {
      mesh.visible = sky > 0;
      brightness.value = own * sky;
    }
    const background = sky > 0 ? this.#background : undefined;
    scene.background = background?.picture ?? null;
    scene.backgroundIntensity = (background?.intensity ?? 1) * sky;
  }
}
