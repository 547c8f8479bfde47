import { bakedStyles } from "./bake/bakedStyles";
import { formsFor } from "./createCrowd";
import { joggerStyles } from "./joggerCrowd";
import type { CrowdScene } from "./records";
import { pedestrianStyles } from "./styles";

/** Bakes all who may be seen in such a world, joggers included, so that the ride finds their figures ready. */
export async function bakePeople(scene: CrowdScene): Promise<void> {
  for (const style of pedestrianStyles) {
    if (style.scenes.includes(scene) || joggerStyles.includes(style.id)) await bakedStyles.get(style, formsFor("high"));
  }
}
