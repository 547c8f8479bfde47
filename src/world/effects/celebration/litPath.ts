import { BufferAttribute, BufferGeometry, DynamicDrawUsage, Points, PointsMaterial } from "three";
import { Disposer } from "../../../core/disposer";
import { smoothStep } from "../../../core/easing";
import { dotLight, isPathOver } from "./cheerLight";
import { dimAtNight, dotTexture, lightOnRoad } from "./cheerMaterials";
import { type PathPoint, resamplePath } from "./resamplePath";

const aboveM = 0.4;
/** Brightness of the dots, enough for roads in the sun. */
const glow = 1.8;
/** Distance ahead of the rider from which dots begin to go out: close to the lens they would be balls. */
const takenM = 6;

/** Dots that light up a way ahead, one after the other. */
export class LitPath {
  readonly points: Points<BufferGeometry, PointsMaterial>;
  readonly #owned = new Disposer();
  readonly #places: BufferAttribute;
  readonly #colours: BufferAttribute;
  #count = 0;
  #startS = 0;
  #isOn = false;

  constructor(most: number, sizeM: number) {
    this.#places = new BufferAttribute(new Float32Array(3 * most), 3).setUsage(DynamicDrawUsage);
    this.#colours = new BufferAttribute(new Float32Array(4 * most), 4).setUsage(DynamicDrawUsage);
    const geometry = this.#owned
      .own(new BufferGeometry())
      .setAttribute("position", this.#places)
      .setAttribute("color", this.#colours);
    const material = this.#owned.own(
      new PointsMaterial({
        ...lightOnRoad,
        size: sizeM,
        sizeAttenuation: true,
        map: this.#owned.own(dotTexture()),
        vertexColors: true,
      }),
    );
    this.points = Object.assign(new Points(geometry, material), {
      frustumCulled: false,
      visible: false,
      renderOrder: 2,
    });
    dimAtNight(this.points, () => 1);
  }

  show(way: readonly PathPoint[], colour: number, time: number): void {
    const count = resamplePath(way, this.#places.count, this.#places.array, aboveM);
    if (count === 0) return;
    this.#count = count;
    this.#startS = time;
    this.#isOn = true;
    this.#places.needsUpdate = true;
    this.points.material.color.set(colour).multiplyScalar(glow);
    this.points.geometry.setDrawRange(0, count);
  }

  /** Lights the dots for the moment. `x` and `z` are where the rider is, `dirX` and `dirZ` their direction. */
  update(time: number, x: number, z: number, dirX: number, dirZ: number): void {
    if (!this.#isOn) return;
    const ageS = time - this.#startS;
    this.#isOn = this.points.visible = !isPathOver(ageS);
    if (!this.#isOn) return;
    for (let i = 0; i < this.#count; i++) {
      const aheadM = (this.#places.getX(i) - x) * dirX + (this.#places.getZ(i) - z) * dirZ;
      const alpha = dotLight(ageS, i, this.#count) * smoothStep(0.5, takenM, aheadM);
      const white = 1 + 0.6 * alpha;
      this.#colours.setXYZW(i, white, white, white, alpha);
    }
    this.#colours.needsUpdate = true;
  }

  dispose(): void {
    this.#owned.dispose();
  }
}
