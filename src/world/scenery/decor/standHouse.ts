import { houseStand } from "../buildings/houseStand";
import type { SectionPlacer } from "../placement/sectionPlacer";
import type { EggSink } from "./eggSink";
import { plinth } from "./plinth";

const sunkM = 0.15;

/** Puts the model of a building on its plot, on masonry where the land falls away below it. */
export function standHouse(
  placer: SectionPlacer,
  { still, group }: Pick<EggSink, "still" | "group">,
  name: string,
  x: number,
  z: number,
  yaw: number,
  scale = 1,
): boolean {
  const size = placer.shelf.size(name);
  if (!size) return false;
  const stand = houseStand(
    { x, z, rot: yaw, w: size.x * scale - 1, d: size.z * scale - 1 },
    placer.groundAt,
    () => yaw,
  );
  if (!placer.put(name, x, z, yaw, scale, -sunkM, stand.y)) return false;
  const below = plinth({ ...stand, y: stand.y - 0.1 }, x, z, size, scale, group.position);
  if (below) still.push(below);
  return true;
}
