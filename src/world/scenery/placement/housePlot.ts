import type { Place, VillageHouse } from "../../records";
import { frontYaw } from "../buildings/houseStand";
import { houseModel, plotScale } from "./houseModel";
import type { SectionPlacer } from "./sectionPlacer";

/**
 * The ground that a house really covers, whether it is a model or built by the program. Its front looks along (sin yaw,
 * cos yaw).
 */
export interface HousePlot {
  x: number;
  z: number;
  yaw: number;
  w: number;
  d: number;
}

export function housePlot(placer: SectionPlacer, house: VillageHouse): HousePlot {
  const {
    world: { theme },
    shelf,
  } = placer;
  const { x, z, w, d } = house;
  const model = houseModel(shelf, theme, house);
  const size = model && shelf.size(model);
  if (!size) return { x, z, yaw: frontYaw(house, (atX, atZ) => placer.ground.faceRoad(atX, atZ)), w, d };
  const scale = plotScale(house, Math.max(size.x, size.z));
  return { x, z, yaw: placer.ground.faceRoad(x, z), w: size.x * scale, d: size.z * scale };
}

/** A place beside something: `alongM` metres along its x axis and `aheadM` to its front. */
export function placeBeside({ x, z, yaw }: Pick<HousePlot, "x" | "z" | "yaw">, alongM: number, aheadM: number): Place {
  return [x + Math.cos(yaw) * alongM + Math.sin(yaw) * aheadM, z - Math.sin(yaw) * alongM + Math.cos(yaw) * aheadM];
}

export function isOnPlot({ x, z, yaw, w, d }: HousePlot, [atX, atZ]: Place, marginM: number): boolean {
  const [awayX, awayZ] = [atX - x, atZ - z];
  return (
    Math.abs(awayX * Math.cos(yaw) - awayZ * Math.sin(yaw)) < w / 2 + marginM &&
    Math.abs(awayX * Math.sin(yaw) + awayZ * Math.cos(yaw)) < d / 2 + marginM
  );
}
