import type { Circle, WorldLayout } from "../../records";
import { villageHomes } from "./homes";
import { landmarkGround } from "./landmarkGround";

/** Where landmarks stand in a village, and its well or fountain. */
export function takenGround(world: WorldLayout, village: number): Circle[] {
  const { square } = villageHomes(world, village);
  return [...landmarkGround(world, village), ...square ? [square] : []];
}
