import type { BufferGeometry, InstancedMesh, Material } from "three";
import type { PlacedAnimal } from "../placement/placed";
import type { ModelTemplate } from "./modelTemplate";

/** How animals stand while they stand still. */
export interface StillForm {
  geometry: BufferGeometry;
  /** Clip at whose beginning they stand; at rest without one. */
  clip?: string;
}

/** Where herds get their shapes from. */
export interface HerdKit {
  /** Makes one mesh for `count` animals that stand still in the same way. */
  many: (geometry: BufferGeometry, count: number) => InstancedMesh;
  readonly actorMaterial: Material;
  /** `draw`, from 0 to 1, is the animal's own. */
  stillForm: (animal: PlacedAnimal, draw: number) => StillForm | undefined;
  /** Undefined where there is no file. */
  template: (name: string) => Promise<ModelTemplate | undefined>;
}
