import { BackSide, Color, Mesh, ShaderMaterial, SphereGeometry, type Texture, type Vector3 } from "three";
import { luminance } from "../../../../core/colour";
import { Disposer } from "../../../../core/disposer";
import type { QualityLevel } from "../../../quality/tiers";
import { hash3 } from "../../../space/random";
import type { WeatherLighting } from "../../weather/records";
import { declareInputs, type DomeInputs, domeInputs } from "./domeInputs";
import { domeFragmentShader, domeVertexShader } from "./domeShader";

/** Keeps an offset of the clouds small: after 20 repeats of their noise, every scale of it has come round. */
const wrap = (value: number): number => value - 20 * Math.floor(value / 20);

/** The sky of a chosen time and weather, around the camera. */
export class WeatherSkyDome {
  readonly mesh: Mesh<SphereGeometry, ShaderMaterial>;
  readonly #owned = new Disposer();
  readonly #inputs: DomeInputs;
  /**
   * Offset of the clouds, in repeats of their noise. It differs by route: many start at the same place, and would
   * otherwise have the same clouds there.
   */
  readonly #cloudsFrom: readonly [x: number, z: number];

  constructor(
    private readonly light: WeatherLighting,
    noise: Texture,
    quality: QualityLevel,
    { city = false, seed = 0 } = {},
  ) {
    this.#inputs = domeInputs(light, noise, city);
    this.#cloudsFrom = [20 * hash3(seed, 1, 634), 20 * hash3(seed, 2, 634)];
    const material = this.#owned.own(
      new ShaderMaterial({
        defines: { DETAIL: quality },
        uniforms: this.#inputs,
        vertexShader: domeVertexShader,
        fragmentShader: domeFragmentShader(declareInputs(this.#inputs)),
        side: BackSide,
        depthTest: false,
        depthWrite: false,
        fog: false,
      }),
    );
    this.mesh = new Mesh(this.#owned.own(new SphereGeometry(6000, 48, 24)), material);
    this.mesh.name = "weather-sky";
    this.mesh.frustumCulled = false;
    this.mesh.renderOrder = -10;
  }

  get material(): ShaderMaterial {
    return this.mesh.material;
  }

  /** Brightness of lightning, 0 to 1. */
  get flash(): { value: number } {
    return this.#inputs.uFlash;
  }

  /**
   * While `draw` runs, the sky is as pale as the light that it gives. On a screen it needs a deeper blue, which would
   * turn roads purple.
   */
  paintLight(draw: () => void): void {
    const { uZenith } = this.#inputs;
    const shown = uZenith.value;
    const light = luminance([shown.r, shown.g, shown.b]);
    uZenith.value = shown.clone().lerp(new Color(0.84, 1, 1.2).multiplyScalar(light), 0.6);
    try {
      draw();
    } finally {
      uZenith.value = shown;
    }
  }

  update(time: number, camera: Vector3): void {
    const { uTime, uStorm, uCamL, uCamH } = this.#inputs;
    uTime.value = time;
    uStorm.value = this.light.storm;
    this.mesh.position.copy(camera);
    // Clouds slide past as the rider travels, the high ones more slowly.
    const [x, z] = this.#cloudsFrom;
    uCamL.value.set(wrap(x + camera.x / 2200), wrap(z + camera.z / 2200));
    uCamH.value.set(wrap(x + camera.x / 9000), wrap(z + camera.z / 9000));
  }

  dispose(): void {
    this.#owned.dispose();
  }
}
