import {
  type Camera,
  type Color,
  InstancedBufferAttribute,
  InstancedBufferGeometry,
  Mesh,
  PlaneGeometry,
  ShaderMaterial,
  type Texture,
  Vector2,
  Vector3,
} from "three";
import { Disposer } from "../../../../core/disposer";
import { clamp } from "../../../../core/numbers";
import { evenHazeM } from "../../air/fogChunks";
import { LandBelow, type SurfaceAt } from "../../air/landBelow";
import type { CloudStyle } from "../../weather/records";
import { placePuffs, type PuffPlaces, wrapM } from "./placePuffs";
import { puffFragmentShader, puffVertexShader } from "./puffShader";

export interface CloudPuffOptions extends PuffPlaces {
  lit: Color;
  shade: Color;
  /** The fog's own `Color` object, so that clouds follow its changes. */
  haze: Color;
  lightDir: Vector3;
  /** Metres per second over the ground. */
  wind: Vector2;
  opacity?: number;
  /** Density of the fog per metre, asked in every frame. Fog hides banks on the ground. */
  fogDensity?: () => number;
  /** Whether the weather is fog. Banks then fade over `evenHazeM`, in place of `fogDensity`. */
  isFog?: boolean;
  /** Height of land or water. If missing, all of it is level at `baseY`. */
  surfaceAt?: SurfaceAt;
}

const styles: Record<CloudStyle, { define: number; opacity: number; haze: number }> = {
  peaks: { define: 0, opacity: 0.95, haze: 0.3 },
  seafog: { define: 1, opacity: 0.6, haze: 0.25 },
  mist: { define: 2, opacity: 0.55, haze: 0.25 },
};

/** Clouds that stand in the world, drawn in one call: on the highest peaks, over the sea or low over the fields. */
export class CloudPuffs {
  readonly mesh: Mesh<InstancedBufferGeometry, ShaderMaterial>;
  readonly #owned = new Disposer();
  readonly #lightDir: Vector3;
  readonly #most: number;
  readonly #fogDensity: () => number;
  readonly #land: LandBelow | undefined;
  readonly #drift = new Vector2();

  constructor(
    {
      lightDir,
      opacity = 1,
      fogDensity = () => 0,
      isFog = false,
      surfaceAt = () => options.baseY,
      ...options
    }: CloudPuffOptions,
    most: number,
    noise: Texture,
    seed: number,
  ) {
    const style = styles[options.style];
    this.#lightDir = lightDir;
    this.#most = most;
    this.#fogDensity = fogDensity;
    const { places, sizes } = placePuffs(options, Math.max(1, most), seed);
    const geometry = this.#owned.own(new InstancedBufferGeometry());
    geometry.copy(new PlaneGeometry() as unknown as InstancedBufferGeometry);
    geometry.setAttribute("aPos", new InstancedBufferAttribute(places, 3));
    geometry.setAttribute("aSize", new InstancedBufferAttribute(sizes, 3));
    geometry.instanceCount = most;
    if (options.style !== "peaks") {
      this.#land = new LandBelow({ places, sizes, reachM: wrapM(options.style), baseY: options.baseY, surfaceAt });
      geometry.setAttribute("aLand", this.#land.planes);
    }
    const material = this.#owned.own(
      new ShaderMaterial({
        defines: { STYLE: style.define, ...(isFog && { EVEN_HAZE_M: evenHazeM.toFixed(1) }) },
        uniforms: {
          uTime: { value: 0 },
          uCam: { value: new Vector3() },
          uWind: { value: options.wind },
          uWrap: { value: wrapM(options.style) },
          uBaseY: { value: options.baseY },
          uFogDensity: { value: 0 },
          uNoise: { value: noise },
          uLit: { value: options.lit },
          uShade: { value: options.shade },
          uHaze: { value: options.haze },
          uHazeK: { value: style.haze },
          uLightView: { value: new Vector3() },
          uOpacity: { value: style.opacity * opacity },
        },
        vertexShader: puffVertexShader,
        fragmentShader: puffFragmentShader,
        transparent: true,
        depthWrite: false,
        fog: false,
      }),
    );
    this.mesh = new Mesh(geometry, material);
    this.mesh.name = `weather-${options.style}`;
    this.mesh.frustumCulled = false;
    this.mesh.renderOrder = 1;
    this.mesh.visible = most > 0;
  }

  get count(): number {
    return this.mesh.geometry.instanceCount;
  }

  setCount(count: number): void {
    this.mesh.geometry.instanceCount = clamp(Math.round(count), 0, this.#most);
  }

  update(stepS: number, camera: Camera): void {
    const { uTime, uCam, uWind, uLightView, uFogDensity } = this.mesh.material.uniforms;
    uTime.value += stepS;
    uFogDensity.value = this.#fogDensity();
    const eye = (uCam.value as Vector3).setFromMatrixPosition(camera.matrixWorld);
    this.#land?.follow(eye, this.#drift.copy(uWind.value as Vector2).multiplyScalar(uTime.value as number));
    (uLightView.value as Vector3).copy(this.#lightDir).transformDirection(camera.matrixWorldInverse);
  }

  dispose(): void {
    this.#owned.dispose();
  }
}
