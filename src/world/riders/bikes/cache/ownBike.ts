import type { Object3D } from "three";
import type { Steps } from "../../../../core/steps";
import { disposeBikeInstance } from "../bikeParts";
import type { BikeLook, BikeParts } from "../bikeRecords";
import { buildBikeSteps } from "../models/buildBike";
import { markSlenderParts } from "../slenderParts";

/** The bike of whoever sits in front of the screen: always with all its details, so it has no levels to choose from. */
export class OwnBike {
  readonly level = undefined;

  private constructor(
    readonly active: BikeParts,
    parent: Object3D,
  ) {
    markSlenderParts(active.root);
    for (const part of active.root.children) part.castShadow = true;
    parent.add(active.root);
  }

  static *steps({ type, ...look }: BikeLook, parent: Object3D): Steps<OwnBike> {
    return new OwnBike(yield* buildBikeSteps(type, { ...look, detail: "high" }), parent);
  }

  show(): undefined {
    return undefined;
  }

  dispose(): void {
    this.active.root.removeFromParent();
    disposeBikeInstance(this.active);
  }
}
