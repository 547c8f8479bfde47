import type { IUniform, Material } from "three";
import type { TerrainChunk } from "./terrainChunk";

/** So long it takes. */
export const arrivalS = 3;

/** Land that is built during a ride, mountains among it, comes out of the haze: at once, whole peaks would stand there from one frame to the next. */
export class LandArrival {
  readonly #chunks: TerrainChunk[] = [];

  /** `material` is the ground's own but for its `arrivedS`. Both clocks run in seconds. */
  constructor(readonly material: Material, private readonly arrivedS: IUniform<number>, private readonly time: IUniform<number>) {}

  get isBusy(): boolean { return this.#chunks.length > 0; }

  /** Shows a chunk that nobody has seen yet, unless others are on their way. */
  show(chunk: TerrainChunk): void {
    const sinceS = this.time.value - this.arrivedS.value;
    if (this.isBusy && sinceS > 0) return;
    this.arrivedS.value = this.time.value;
    this.#chunks.push(chunk);
    chunk.arrive(this.material);
  }

  /** Once they are there, chunks look like all other land. */
  update(): void {
    if (!this.isBusy || this.time.value - this.arrivedS.value < arrivalS) return;
    for (const chunk of this.#chunks) chunk.arrive();
    this.#chunks.length = 0;
  }
}
