import { hash3 } from "../../space/random";
import { propModels } from "../catalog/propModels";
import { placeBeside } from "../placement/housePlot";
import { layFlat } from "../placement/layFlat";
import type { SectionPlacer } from "../placement/sectionPlacer";

/** Distance between two logs, as a share of their thickness: they lie a little into each other's bark. */
const closeness = 0.95;
const raised = 0.84;

/** A few logs side by side, and the others in the gaps between them. They lie along (cos yaw, −sin yaw). */
export function stackLogs(placer: SectionPlacer, x: number, z: number, yaw: number, count: number): void {
  const { name } = propModels.log;
  const size = placer.shelf.size(name);
  if (!size) return;
  const below = Math.ceil((count + 1) / 2);
  const thickM = closeness * size.z;
  for (let k = 0; k < count; k++) {
    const isAbove = k >= below;
    const row = isAbove ? k - below - (below - 2) / 2 : k - (below - 1) / 2;
    const shiftM = 0.3 * (hash3(Math.round(x), Math.round(z), k) - 0.5);
    layFlat(placer, name, ...placeBeside({ x, z, yaw }, shiftM, row * thickM), yaw, 1, isAbove ? raised * size.y : 0);
  }
}
