import type { InstancedMesh } from "three";
import type { HeightAt, WorldModels } from "../../../landscape/buildSite";
import type { WorldLayout } from "../../../records";
import type { PlantUniforms } from "../materials/windSway";

export interface CoverOptions {
  world: WorldLayout;
  uniforms: PlantUniforms;
  /** What a foot stands on: beside the road the verge, which lies above the land. */
  groundAt: HeightAt;
  /** Metres; 0 is without any. */
  radius: number;
  models: WorldModels;
  /** Fewer and simpler. */
  low: boolean;
}

/** Grass, flowers and small stones around the rider. Nothing grows here yet. */
export class GroundCover {
  readonly meshes: readonly InstancedMesh[] = [];
  radius: number;
  low: boolean;

  constructor({ radius, low }: CoverOptions) {
    this.radius = radius;
    this.low = low;
  }

  /** Goes on building around a place. `force` finishes at once. */
  refresh(_x: number, _z: number, _force = false, _budgetMs = 1.5): void {}

  setLow(low: boolean): void {
    this.low = low;
  }

  setRadius(radius: number): void {
    this.radius = radius;
  }

  dispose(): void {}
}
