import { type Color, PlaneGeometry, type Texture, Vector2, Vector3 } from "three";
import { approach, SeededMesh } from "./seededMesh";
import { wispFragmentShader, wispVertexShader } from "./wispShader";

/** Low banks of fog that drift over the ground, and through which riders ride. */
export class FogWisps {
  readonly #inputs;
  readonly #field;
  #count = 0;
  #shown = 0;
  #clock = 0;

  constructor(most: number, color: Color, noise: Texture, seed: number) {
    this.#inputs = {
      uTime: { value: 0 }, uCam: { value: new Vector3() }, uDrift: { value: new Vector2() }, uGround: { value: 0 }, uShown: { value: 0 },
      uColor: { value: color.clone() }, uOpacity: { value: 0.32 }, uNoise: { value: noise },
    };
    this.#field = new SeededMesh({
      name: "wisps", most, seed, shape: new PlaneGeometry(), renderOrder: 2, uniforms: this.#inputs,
      // Width, height, and how high above the ground its middle floats.
      extra: { name: "aSize", itemSize: 3, draw: (random) => [14 + 22 * random(), 3 + 3.5 * random(), 0.6 + 1.6 * random()] },
      vertexShader: wispVertexShader, fragmentShader: wispFragmentShader, transparent: true, depthWrite: false, fog: true,
    });
  }

  get mesh() { return this.#field.mesh; }
  get count(): number { return this.#count; }

  setCount(count: number): void { this.#count = this.#field.possible(count); }

  /** `drift` in metres per second over the ground. */
  update(stepS: number, camera: Vector3, groundY: number, drift: Vector2): void {
    const { uTime, uCam, uDrift, uGround, uShown } = this.#inputs;
    const { most } = this.#field;
    this.#clock = (this.#clock + stepS) % 2000;
    uTime.value = this.#clock;
    uCam.value.copy(camera);
    if (uDrift.value.addScaledVector(drift, stepS).length() > 10_000) uDrift.value.setScalar(0);
    uGround.value = groundY;
    this.#shown = approach(this.#shown, this.#count, 0.3 * most * stepS, 0.9 * most * stepS);
    uShown.value = this.#shown;
    this.#field.draw(this.#shown);
  }

  dispose(): void { this.#field.dispose(); }
}
