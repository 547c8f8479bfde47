import { type Color, PlaneGeometry } from "three";
import { nearRiders } from "../../shaders/nearRiders";
import { tunnel } from "../../shaders/tunnelLight";
import { SeededMesh } from "./seededMesh";
import { sprayFragmentShader, sprayVertexShader } from "./sprayShader";

/** Fine water that the wheels of other riders near the camera lift off a wet road. */
export class WheelSpray {
  readonly #inputs;
  readonly #field;

  constructor(most: number, color: Color, seed: number) {
    this.#inputs = { ...tunnel, ...nearRiders, uTime: { value: 0 }, uColor: { value: color.clone() } };
    this.#field = new SeededMesh({
      name: "spray",
      most,
      seed,
      shape: new PlaneGeometry(),
      renderOrder: 4,
      uniforms: this.#inputs,
      vertexShader: sprayVertexShader,
      fragmentShader: sprayFragmentShader,
      transparent: true,
      depthWrite: false,
      fog: true,
    });
  }

  get mesh() {
    return this.#field.mesh;
  }

  setColor(color: Color): void {
    this.#inputs.uColor.value.copy(color);
  }

  /** `share`: how much of it there is, 0 to 1. */
  update(stepS: number, share: number): void {
    this.#inputs.uTime.value = (this.#inputs.uTime.value + stepS) % 1000;
    this.#field.draw(share * this.#field.most);
  }

  dispose(): void {
    this.#field.dispose();
  }
}
