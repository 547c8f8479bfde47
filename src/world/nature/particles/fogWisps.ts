import { type Color, PlaneGeometry, type Texture, Vector2, Vector3 } from "three";
import { tunnel } from "../../shaders/tunnelLight";
import { LandBelow, type SurfaceAt } from "../air/landBelow";
import { approach, SeededMesh } from "./seededMesh";
import { wispFragmentShader, wispVertexShader } from "./wispShader";

/** Height of roads above their land. */
const roadM = 0.3;

/** Low banks of fog that drift over the ground, and through which riders ride. */
export class FogWisps {
  readonly #inputs;
  readonly #field;
  readonly #land: LandBelow;
  #count = 0;
  #shown = 0;
  #clock = 0;

  constructor(most: number, color: Color, noise: Texture, seed: number, surfaceAt: SurfaceAt) {
    this.#inputs = {
      ...tunnel,
      uTime: { value: 0 },
      uCam: { value: new Vector3() },
      uDrift: { value: new Vector2() },
      uShown: { value: 0 },
      uColor: { value: color.clone() },
      uOpacity: { value: 0.32 },
      uNoise: { value: noise },
    };
    this.#field = new SeededMesh({
      name: "wisps",
      most,
      seed,
      shape: new PlaneGeometry(),
      renderOrder: 2,
      uniforms: this.#inputs,
      // Width and height of a bank, and how high above the ground its middle floats.
      extra: {
        name: "aSize",
        itemSize: 3,
        draw: (random) => [14 + 22 * random(), 3 + 3.5 * random(), 0.6 + 1.6 * random()],
      },
      vertexShader: wispVertexShader,
      fragmentShader: wispFragmentShader,
      transparent: true,
      depthWrite: false,
      fog: true,
    });
    // Places and speeds of the banks, as the shader computes them.
    const { aSeed, aSize } = this.mesh.geometry.attributes;
    const places = new Float32Array(3 * aSeed.count);
    const paces = new Float32Array(aSeed.count);
    for (let i = 0; i < aSeed.count; i++) {
      places[3 * i] = 75 * (2 * aSeed.getX(i) - 1);
      places[3 * i + 2] = 75 * (2 * aSeed.getY(i) - 1);
      paces[i] = 0.7 + 0.6 * aSeed.getW(i);
    }
    this.#land = new LandBelow({
      places,
      paces,
      sizes: aSize.array as Float32Array,
      reachM: 75,
      baseY: 0,
      surfaceAt: (x, z) => surfaceAt(x, z) + roadM,
    });
    this.mesh.geometry.setAttribute("aLand", this.#land.planes);
  }

  get mesh() {
    return this.#field.mesh;
  }
  get count(): number {
    return this.#count;
  }

  setCount(count: number): void {
    this.#count = this.#field.possible(count);
  }

  /** `drift` in metres per second over the ground. */
  update(stepS: number, camera: Vector3, drift: Vector2): void {
    const { uTime, uCam, uDrift, uShown } = this.#inputs;
    const { most } = this.#field;
    this.#clock = (this.#clock + stepS) % 2000;
    uTime.value = this.#clock;
    uCam.value.copy(camera);
    if (uDrift.value.addScaledVector(drift, stepS).length() > 10_000) uDrift.value.setScalar(0);
    this.#land.follow(camera, uDrift.value);
    this.#shown = approach(this.#shown, this.#count, 0.3 * most * stepS, 0.9 * most * stepS);
    uShown.value = this.#shown;
    this.#field.draw(this.#shown);
  }

  dispose(): void {
    this.#field.dispose();
  }
}
