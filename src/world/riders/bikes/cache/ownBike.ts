import type { Object3D } from "three";
import { disposeBikeInstance } from "../bikeParts";
import type { BikeLook, BikeParts } from "../bikeRecords";
import { buildBikeNow } from "../models/buildBike";
import { markSlenderParts } from "../slenderParts";

/** The bike of whoever sits in front of the screen: always with all its details, so it has no levels to choose from. */
export class OwnBike {
  readonly level = undefined;
  readonly active: BikeParts;

  constructor({ type, ...look }: BikeLook, parent: Object3D) {
    this.active = buildBikeNow(type, { ...look, detail: "high" });
    markSlenderParts(this.active.root);
    for (const part of this.active.root.children) part.castShadow = true;
    parent.add(this.active.root);
  }

  show(): undefined { return undefined; }

  dispose(): void {
    this.active.root.removeFromParent();
    disposeBikeInstance(this.active);
  }
}
