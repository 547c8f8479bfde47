import { type Camera, Color, DoubleSide, PlaneGeometry, Vector2, Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import { tunnel } from "../../shaders/tunnelLight";
import { approach, SeededMesh } from "./seededMesh";
import { splashFragmentShader, splashVertexShader } from "./splashShader";

const aheadM = 4.6;
const highestM = 12;

/** Rings of drops that hit the road around the rider. */
export class RainSplashes {
  readonly #inputs;
  readonly #field;
  readonly #view = new Vector3();
  /** The camera's direction on the map. */
  readonly #ahead = new Vector2(0, 1);
  readonly #travel = new Vector2();
  #roadY = NaN;
  #slope = 0;
  #count = 0;
  #shown = 0;
  #clock = 0;

  constructor(most: number, color: Color, opacity: number, seed: number) {
    this.#inputs = {
      ...tunnel,
      uTime: { value: 0 },
      uCenter: { value: new Vector3() },
      uSlope: { value: new Vector2() },
      uDir: { value: new Vector2(0, 1) },
      uShown: { value: 0 },
      uColor: { value: color.clone() },
      uOpacity: { value: opacity },
    };
    this.#field = new SeededMesh({
      name: "splash",
      most,
      seed,
      shape: new PlaneGeometry(),
      renderOrder: 4,
      uniforms: this.#inputs,
      vertexShader: splashVertexShader,
      fragmentShader: splashFragmentShader,
      transparent: true,
      depthWrite: false,
      side: DoubleSide,
      fog: true,
    });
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
  setColor(color: Color): void {
    this.#inputs.uColor.value.copy(color);
  }

  /** `roadY` is the height of the road below the rider. */
  update(stepS: number, camera: Camera, roadY: number, velocity: Vector3): void {
    const { uTime, uCenter, uSlope, uDir, uShown } = this.#inputs;
    const { most, mesh } = this.#field;
    this.#clock = (this.#clock + stepS) % 1000;
    uTime.value = this.#clock;
    const view = camera.getWorldDirection(this.#view).setY(0);
    const level = view.length();
    if (level > 0.001) this.#ahead.set(view.x / level, view.z / level);

    const speedMs = this.#travel.set(velocity.x, velocity.z).length();
    if (!Number.isNaN(this.#roadY) && speedMs > 1 && stepS > 0) {
      const slope = clamp((roadY - this.#roadY) / (speedMs * stepS), -0.25, 0.25);
      this.#slope += (slope - this.#slope) * Math.min(1, 2 * stepS);
    }
    this.#roadY = roadY;
    const eye = camera.position;
    uCenter.value.set(eye.x + aheadM * this.#ahead.x, roadY, eye.z + aheadM * this.#ahead.y);
    uSlope.value.copy(this.#ahead).multiplyScalar(this.#slope);
    uDir.value.copy(this.#ahead);

    this.#shown = approach(this.#shown, this.#count, 0.5 * most * stepS, most * stepS);
    uShown.value = this.#shown;
    this.#field.draw(this.#shown);
    mesh.visible &&= eye.y - roadY < highestM;
  }

  dispose(): void {
    this.#field.dispose();
  }
}
