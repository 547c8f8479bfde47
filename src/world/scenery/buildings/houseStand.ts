import type { HeightAt } from "../../landscape/buildSite";
import type { VillageHouse } from "../../records";

export interface HouseStand {
  /** Altitude of the floor. */
  y: number;
  /** Lowest ground at its walls, down to which its plinth has to reach. */
  lowest: number;
  /** Its front looks along (sin yaw, cos yaw). */
  yaw: number;
}

/** Metres that a house is sunk into a hillside at most, however far the ground falls away on its other side. */
const sunkM = 0.5;

/**
 * Direction of the front of a house that the program builds: of its two gable sides, the one that looks more towards
 * the road.
 */
export function frontYaw(
  { x, z, rot }: Pick<VillageHouse, "x" | "z" | "rot">,
  faceRoad: (x: number, z: number) => number,
): number {
  return Math.cos(faceRoad(x, z) - rot) < 0 ? rot + Math.PI : rot;
}

/** How a house stands on its plot. */
export function houseStand(
  house: Pick<VillageHouse, "x" | "z" | "rot" | "w" | "d">,
  groundAt: HeightAt,
  faceRoad: (x: number, z: number) => number,
): HouseStand {
  const { x, z, rot, w, d } = house;
  const ground: number[] = [];
  for (const i of [-1, 0, 1]) {
    for (const k of [-1, 0, 1])
      ground.push(
        groundAt(
          x + (Math.cos(rot) * i * w) / 2 + (Math.sin(rot) * k * d) / 2,
          z - (Math.sin(rot) * i * w) / 2 + (Math.cos(rot) * k * d) / 2,
        ),
      );
  }
  const lowest = Math.min(...ground);
  return { y: Math.max(lowest, Math.max(...ground) - sunkM), lowest, yaw: frontYaw(house, faceRoad) };
}
