import { AdditiveBlending, BufferAttribute, BufferGeometry, Color, DynamicDrawUsage, Points, PointsMaterial } from "three";
import { Disposer } from "../../core/disposer";

const capacity = 240;
const glow = 5;

/** Sparks that fly where something was taken. */
export class SparkBursts {
  readonly points: Points;
  readonly #owned = new Disposer();
  readonly #positions = new Float32Array(3 * capacity);
  readonly #colours = new Float32Array(3 * capacity);
  readonly #velocities = new Float32Array(3 * capacity);
  readonly #lifeS = new Float32Array(capacity);
  #next = 0;
  #living = false;

  constructor(private readonly random: () => number = Math.random) {
    const geometry = this.#owned.own(new BufferGeometry());
    geometry.setAttribute("position", new BufferAttribute(this.#positions, 3).setUsage(DynamicDrawUsage));
    geometry.setAttribute("color", new BufferAttribute(this.#colours, 3).setUsage(DynamicDrawUsage));
    const material = this.#owned.own(new PointsMaterial({ size: 0.16, vertexColors: true, blending: AdditiveBlending, depthWrite: false, transparent: true }));
    this.points = new Points(geometry, material);
    this.points.frustumCulled = false;
    this.points.visible = false;
  }

  spawn(x: number, y: number, z: number, colour: number, count = 40): void {
    const { r, g, b } = new Color(colour).multiplyScalar(glow);
    for (let k = 0; k < count; k++) {
      const i = this.#next;
      this.#next = (i + 1) % capacity;
      const azimuth = 2 * Math.PI * this.random();
      const elevation = Math.PI * (this.random() - 0.5);
      const speed = 2 + 4 * this.random();
      const level = Math.cos(elevation) * speed;
      this.#positions.set([x, y, z], 3 * i);
      this.#velocities.set([Math.cos(azimuth) * level, Math.sin(elevation) * speed + 1.5, Math.sin(azimuth) * level], 3 * i);
      this.#colours.set([r, g, b], 3 * i);
      this.#lifeS[i] = 0.6 + 0.4 * this.random();
    }
    this.#living = true;
  }

  update(dt: number): void {
    if (!this.#living) return;
    this.#living = false;
    for (let i = 0; i < capacity; i++) {
      if (this.#lifeS[i] <= 0) continue;
      this.#lifeS[i] -= dt;
      const isAlive = this.#lifeS[i] > 0;
      this.#living ||= isAlive;
      this.#velocities[3 * i + 1] -= 6 * dt;
      const fade = isAlive ? Math.max(0, 1 - 1.6 * dt) : 0;
      for (let k = 3 * i; k < 3 * i + 3; k++) {
        this.#positions[k] += this.#velocities[k] * dt;
        this.#colours[k] *= fade;
      }
    }
    const { attributes } = this.points.geometry;
    attributes.position.needsUpdate = attributes.color.needsUpdate = true;
    this.points.visible = this.#living;
  }

  dispose(): void {
    this.#owned.dispose();
  }
}
