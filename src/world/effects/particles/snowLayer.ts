import { Disposer } from "../../../core/disposer";
import { particleMesh, type ParticleMesh } from "./particleMesh";

const sizeM = 0.11;
const opacity = 0.9;

/** A little snow in the air around the camera. */
export class SnowLayer {
  static readonly HALF = 22;
  static readonly H = 16;
  readonly points: ParticleMesh;
  /** How much it snows, from 0 to 1. */
  amount = 0;
  readonly #owned = new Disposer();
  readonly #places: Float32Array;
  /** How fast each flake falls, and where in its swing it began. */
  readonly #own: Float32Array;

  constructor(count: number, random: () => number = Math.random) {
    const { HALF, H } = SnowLayer;
    const pos = (this.#places = new Float32Array(3 * count));
    this.#own = new Float32Array(2 * count);
    const rgba = new Float32Array(4 * count).fill(1);
    const form = new Float32Array(2 * count).fill(1);
    for (let i = 0; i < count; i++) {
      pos[3 * i] = HALF * (2 * random() - 1);
      pos[3 * i + 1] = H * random();
      pos[3 * i + 2] = HALF * (2 * random() - 1);
      const quick = (this.#own[2 * i] = 0.7 + 0.8 * random());
      this.#own[2 * i + 1] = 2 * Math.PI * random();
      form[2 * i + 1] = 0.4 + 0.4 * quick;
    }
    this.points = particleMesh("flake", sizeM, { pos, rgba, vel: new Float32Array(3 * count), form }, this.#owned).mesh;
    this.points.geometry.instanceCount = count;
  }

  /** Moves the flakes. The rider's way leaves them behind. */
  update(
    dt: number,
    time: number,
    camX: number,
    camY: number,
    camZ: number,
    dirX: number,
    dirZ: number,
    speed: number,
  ): void {
    const { points, amount } = this;
    points.visible = amount > 0.01;
    if (!points.visible) return;
    points.material.opacity = opacity * Math.min(1, amount);
    points.position.set(camX, camY - 0.45 * SnowLayer.H, camZ);
    const list = this.#places;
    for (let i = 0; i < list.length / 3; i++) {
      const quick = this.#own[2 * i];
      const phase = this.#own[2 * i + 1];
      list[3 * i] = around(
        list[3 * i] + (0.6 * Math.sin(0.9 * quick * time + phase) - dirX * speed) * dt,
        -SnowLayer.HALF,
        SnowLayer.HALF,
      );
      list[3 * i + 1] = around(list[3 * i + 1] - 1.1 * quick * dt, 0, SnowLayer.H);
      list[3 * i + 2] = around(
        list[3 * i + 2] + (0.6 * Math.cos(0.7 * quick * time + phase) - dirZ * speed) * dt,
        -SnowLayer.HALF,
        SnowLayer.HALF,
      );
    }
    points.geometry.attributes.aPlace.needsUpdate = true;
  }

  dispose(): void {
    this.#owned.dispose();
  }
}

/** Keeps a value in a range: whatever leaves on one side comes in on the other. */
function around(value: number, from: number, to: number): number {
  return value < from ? value + to - from : value > to ? value - to + from : value;
}
