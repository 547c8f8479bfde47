import { BufferAttribute, BufferGeometry, type Camera, type Color, DoubleSide, Vector3 } from "three";
import { birdFragmentShader, birdVertexShader } from "./birdShader";
import { SeededMesh } from "./seededMesh";

/**
 * Each wing has a broad part up to its bend and a pointed one beyond: from afar, that is what tells a bird from a
 * speck.
 */
const wing = (side: 1 | -1) => {
  const [nose, tail, front, back, tip] = [
    [0, 0, 0.2],
    [0, 0, -0.2],
    [0.2 * side, 0, 0.13],
    [0.2 * side, 0, -0.07],
    [0.53 * side, 0, -0.05],
  ];
  return [nose, front, tail, front, back, tail, front, tip, back].flat();
};
const bird = new BufferGeometry().setAttribute(
  "position",
  new BufferAttribute(new Float32Array([...wing(1), ...wing(-1)]), 3),
);

const aheadM = 108;
const aboveM = 38;
/** Distance to its goal beyond which the flock jumps there, as the rider was moved to another place. */
const farthestM = 700;

/** Birds that wheel ahead of the rider. */
export class BirdFlock {
  readonly #inputs;
  readonly #field;
  readonly #goal = new Vector3();
  /** Direction in which the rider has been going lately, level and at most 1 long. */
  readonly #heading = new Vector3();
  readonly #now = new Vector3();
  #isPlaced = false;
  #clock = 0;

  constructor(most: number, color: Color, seed: number) {
    this.#inputs = { uTime: { value: 0 }, uCenter: { value: new Vector3() }, uColor: { value: color.clone() } };
    this.#field = new SeededMesh({
      name: "birds",
      most,
      seed,
      shape: bird,
      uniforms: this.#inputs,
      vertexShader: birdVertexShader,
      fragmentShader: birdFragmentShader,
      side: DoubleSide,
      fog: true,
    });
    this.setCount(most);
  }

  get mesh() {
    return this.#field.mesh;
  }
  get count(): number {
    return this.#field.drawn;
  }

  setCount(count: number): void {
    this.#field.draw(this.#field.possible(count));
  }

  /** `velocity` is the camera's, in metres per second. */
  update(stepS: number, camera: Camera, velocity: Vector3): void {
    const { uTime, uCenter } = this.#inputs;
    this.#clock = (this.#clock + stepS) % 4000;
    uTime.value = this.#clock;
    const now = this.#now;
    if (!this.#isPlaced) this.#heading.copy(camera.getWorldDirection(now).setY(0).normalize());
    else if (now.copy(velocity).setY(0).length() > 1) this.#heading.lerp(now.normalize(), Math.min(1, 0.2 * stepS));
    const goal = this.#goal.copy(camera.position).addScaledVector(this.#heading, aheadM);
    goal.y += aboveM;
    if (this.#isPlaced && uCenter.value.distanceTo(goal) <= farthestM)
      uCenter.value.lerp(goal, Math.min(1, 0.06 * stepS));
    else uCenter.value.copy(goal);
    this.#isPlaced = true;
  }

  dispose(): void {
    this.#field.dispose();
  }
}
