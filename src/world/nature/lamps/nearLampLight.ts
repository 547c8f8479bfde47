import { type Camera, Group, PointLight, type Scene, Vector3, Vector4 } from "three";
import { approach } from "../../../core/easing";
import { findLamps } from "../weather/nearLamps";

const most = 4;
/** Warm white: anything deeper would turn asphalt and bark to terracotta. */
const colour = 0xffcb89;
const strength = 10;
const reachM = 20;
/**
 * How fast the light gets weaker with distance. It is slower than in reality, or walls right beside a lamp would glare
 * while those across the road stay dark.
 */
const decay = 1.3;
/** Distance ahead of the camera around which lamps are looked for. */
const aheadM = 30;
const searchM = 65;
const searchEveryS = 0.5;

/**
 * Lets the street lamps that one rides towards also light walls, trees and riders. The number of these lights never
 * changes, since materials are compiled for it; only the whole group may be hidden.
 */
export class NearLampLight {
  readonly group = new Group();
  readonly #lights = Array.from({ length: most }, () => new PointLight(colour, 0, reachM, decay));
  /** Brightness to which each light rises while its lamp is among the nearest. */
  readonly #strengths = Array.from({ length: most }, () => 0);
  /** Whether the lamp of each light is still among the nearest. */
  readonly #isKept = Array.from({ length: most }, () => false);
  readonly #slots = Array.from({ length: most }, () => new Vector4());
  readonly #centre = new Vector3();
  #searchInS = 0;

  constructor(
    private readonly scene: Scene,
    private readonly glow: number,
  ) {
    this.group.add(...this.#lights);
  }

  /** Without `isLit` the lights go out, as gently as those of lamps that one has passed. */
  update(stepS: number, camera: Camera, isLit = true): void {
    if (!this.group.visible) return;
    this.#searchInS -= stepS;
    if (this.#searchInS <= 0) {
      this.#searchInS = searchEveryS;
      camera.getWorldDirection(this.#centre).setY(0).multiplyScalar(aheadM).add(camera.position);
      findLamps(this.scene, this.#centre, this.#slots, this.glow, searchM);
      this.#share();
    }
    for (let i = 0; i < most; i++) {
      const light = this.#lights[i];
      light.intensity = approach(light.intensity, isLit && this.#isKept[i] ? this.#strengths[i] : 0, stepS, 0.25);
    }
  }

  /** Gives lights to the nearest lamps. A light stays with its lamp, and goes out before it moves to another. */
  #share(): void {
    for (let i = 0; i < most; i++) this.#isKept[i] = this.#slots.some((slot) => this.#isAt(i, slot));
    for (const slot of this.#slots) {
      if (slot.w === 0 || this.#lights.some((_, i) => this.#isAt(i, slot))) continue;
      const free = this.#lights.findIndex(({ intensity }, i) => !this.#isKept[i] && intensity < 0.1);
      if (free < 0) continue;
      const light = this.#lights[free];
      light.position.set(slot.x, slot.y, slot.z);
      // A larger lamp hangs higher, and the ground below it has to be as bright.
      const size = slot.w / this.glow;
      light.distance = size * reachM;
      this.#strengths[free] = strength * this.glow * size ** decay;
      this.#isKept[free] = true;
    }
  }

  #isAt(i: number, { x, z, w }: Vector4): boolean {
    const { position } = this.#lights[i];
    return w > 0 && position.x === x && position.z === z;
  }
}
