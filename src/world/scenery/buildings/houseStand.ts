import type { HeightAt } from "../../landscape/buildSite";
import type { VillageHouse } from "../../records";

export interface HouseStand {
  /** Of the floor. */
  y: number;
  /** Lowest ground at its walls, down to which its plinth has to reach. */
  lowest: number;
  /** Its front looks along (sin yaw, cos yaw). */
  yaw: number;
}

/** Only so much of a house is in the hillside, whatever falls away below its other side. */
const sunkM = 0.5;

/** How a house stands on its plot, with its front to the road where that is on one of its two gable sides. */
export function houseStand({ x, z, rot, w, d }: VillageHouse, groundAt: HeightAt, faceRoad: (x: number, z: number) => number): HouseStand {
  const ground: number[] = [];
  for (const i of [-1, 0, 1]) {
    for (const k of [-1, 0, 1]) ground.push(groundAt(x + Math.cos(rot) * i * w / 2 + Math.sin(rot) * k * d / 2, z - Math.sin(rot) * i * w / 2 + Math.cos(rot) * k * d / 2));
  }
  const lowest = Math.min(...ground);
  return { y: Math.max(lowest, Math.max(...ground) - sunkM), lowest, yaw: Math.cos(faceRoad(x, z) - rot) < 0 ? rot + Math.PI : rot };
}
