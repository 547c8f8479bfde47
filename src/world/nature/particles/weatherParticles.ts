import { AdditiveBlending, Color, DoubleSide, NormalBlending, PlaneGeometry, Vector2, Vector3, Vector4 } from "three";
import { tunnel } from "../../shaders/tunnelLight";
import { particleFragmentShader, type ParticleKind, particleModes, particleVertexShader } from "./particleShader";
import { approach, SeededMesh } from "./seededMesh";

export type Triple = readonly [x: number, y: number, z: number];

export interface ParticleFieldOptions {
  /** Size of the box in metres, and where its middle lies from the point that it follows. */
  box: Triple;
  boxOffset: Triple;
  /** Size of a particle in metres; of rain, the width and the length of a streak. */
  size: readonly [width: number, height: number];
  /** Metres per second. */
  velocity: Vector3;
  color: Color;
  opacity: number;
  additive: boolean;
  /** Colours of leaves; rain and snow have none. */
  palette?: readonly Color[];
  /** Whether street lamps light them: rain and snow only. */
  lamps?: boolean;
  /** How much motes need light behind them to be seen, 0 to 1. */
  backlit?: number;
}

/** Stands for a missing lamp: dark, and so far below all drops that it lights none. */
export const noLamp = new Vector4(0, -100_000, 0, 0);

/** Rain, snow, leaves or motes in a box that travels with the camera. */
export class WeatherParticles {
  readonly #field: SeededMesh<ReturnType<typeof inputsOf>>;
  readonly #inputs: ReturnType<typeof inputsOf>;
  /** Velocity with which it was made; `setVelocity` doesn't change it. */
  readonly velocity: Vector3;
  #count = 0;
  #shown = 0;
  #clock = 0;

  constructor(kind: ParticleKind, most: number, options: ParticleFieldOptions, seed: number) {
    this.velocity = options.velocity.clone();
    this.#inputs = inputsOf(options);
    const hasLamps = options.lamps === true && (kind === "rain" || kind === "snow");
    this.#field = new SeededMesh({
      name: kind,
      most,
      seed,
      shape: new PlaneGeometry(),
      renderOrder: 5,
      defines: { MODE: particleModes[kind], LAMPS: hasLamps ? 1 : 0 },
      uniforms: this.#inputs,
      vertexShader: particleVertexShader,
      fragmentShader: particleFragmentShader,
      transparent: true,
      depthWrite: false,
      side: DoubleSide,
      blending: options.additive ? AdditiveBlending : NormalBlending,
      fog: kind !== "motes",
    });
  }

  get mesh() {
    return this.#field.mesh;
  }
  /** Number of particles that are wanted; it takes seconds until so many are there. */
  get count(): number {
    return this.#count;
  }
  get drawn(): number {
    return this.#field.drawn;
  }
  /** Where lamps hang and how bright they are. */
  get lamps(): readonly Vector4[] {
    return this.#inputs.uLamps.value;
  }

  setCount(count: number): void {
    this.#count = this.#field.possible(count);
  }
  setVelocity(velocity: Vector3): void {
    this.#inputs.uVel.value.copy(velocity);
  }
  setColor(color: Color): void {
    this.#inputs.uColor.value.copy(color);
  }
  setFlash(color: Color): void {
    this.#inputs.uFlashCol.value.copy(color);
  }

  setBacklight(towards: Vector3, color: Color): void {
    this.#inputs.uLightDir.value.copy(towards).normalize();
    this.#inputs.uBackCol.value.copy(color);
  }

  update(stepS: number, centre: Vector3, cameraVelocity: Vector3): void {
    const { uTime, uDrift, uVel, uCam, uCamVel, uShown, uRamp } = this.#inputs;
    const { most } = this.#field;
    this.#clock = (this.#clock + stepS) % 2000;
    uTime.value = this.#clock;
    // Far from zero, the shader's numbers are too coarse for small steps.
    if (uDrift.value.addScaledVector(uVel.value, stepS).length() > 20_000) uDrift.value.setScalar(0);
    uCam.value.copy(centre);
    uCamVel.value.copy(cameraVelocity);
    const ramp = Math.max(4, 0.15 * this.#shown);
    const goal = this.#count === 0 ? 0 : Math.min(most + ramp, 1.08 * this.#count + 2);
    this.#shown = approach(this.#shown, goal, 0.35 * most * stepS, 0.9 * most * stepS);
    uShown.value = this.#shown;
    uRamp.value = ramp;
    this.#field.draw(this.#shown);
  }

  dispose(): void {
    this.#field.dispose();
  }
}

function inputsOf({ box, boxOffset, size, velocity, color, opacity, palette, backlit = 0 }: ParticleFieldOptions) {
  const colours = palette?.length ? palette : [color];
  return {
    ...tunnel,
    uTime: { value: 0 },
    uCam: { value: new Vector3() },
    uCamVel: { value: new Vector3() },
    uBox: { value: new Vector3(...box) },
    uBoxOff: { value: new Vector3(...boxOffset) },
    uSize: { value: new Vector2(...size) },
    uVel: { value: velocity.clone() },
    uDrift: { value: new Vector3() },
    uColor: { value: color.clone() },
    uOpacity: { value: opacity },
    uPal: { value: [0, 1, 2, 3].map((i) => colours[i % colours.length].clone()) },
    uShown: { value: 0 },
    uRamp: { value: 4 },
    uLightDir: { value: new Vector3(0, 1, 0) },
    uBackCol: { value: new Color(0) },
    uFlashCol: { value: new Color(0) },
    uBacklit: { value: backlit },
    uLamps: { value: [0, 1, 2, 3].map(() => noLamp.clone()) },
    uLampCol: { value: new Color(1, 0.72, 0.42) },
  };
}
