import type { BufferGeometry, InstancedMesh, Material } from "three";
import type { PlacedAnimal } from "../placement/placed";
import type { ModelTemplate } from "./modelTemplate";

/** How animals stand while they stand still. */
export interface StillForm {
  geometry: BufferGeometry;
  /** At the beginning of which clip; at rest without. */
  clip?: string;
}

/** Where herds get their shapes from. */
export interface HerdKit {
  /** One mesh for so many that stand still in the same way. */
  many: (geometry: BufferGeometry, count: number) => InstancedMesh;
  readonly actorMaterial: Material;
  /** `draw`, from 0 to 1, is the animal's own. */
  stillForm: (animal: PlacedAnimal, draw: number) => StillForm | undefined;
  /** Undefined where there is no file. */
  template: (name: string) => Promise<ModelTemplate | undefined>;
}
