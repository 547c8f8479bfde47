import { InstancedMesh, type Scene, type Vector3, type Vector4 } from "three";
import type { BulbData } from "../lamps/lampGroup";
import { noLamp } from "../particles/weatherParticles";

const usualReachM = 45;

/**
 * Puts the nearest street lamps that shine into the slots, as x, y, z and brightness. Those of wide bridges are
 * brighter.
 */
export function findLamps(
  scene: Scene,
  centre: Vector3,
  slots: readonly Vector4[],
  brightness: number,
  reachM = usualReachM,
): void {
  for (const slot of slots) slot.copy(noLamp);
  for (const group of scene.children) {
    // The first child of a group of lamps holds their bulbs.
    const bulbs = group.children[0];
    if (group.name !== "lamps" || !group.visible || !(bulbs instanceof InstancedMesh)) continue;
    const places = bulbs.instanceMatrix.array;
    const { lampSizes } = bulbs.userData as BulbData;
    for (let i = 0; i < bulbs.count; i++) {
      const x = places[16 * i + 12];
      const z = places[16 * i + 14];
      const away = squared(x - centre.x, z - centre.z);
      if (away <= reachM * reachM)
        slotFor(centre, slots, away)?.set(x, places[16 * i + 13], z, brightness * (lampSizes?.[i] ?? 1));
    }
  }
}

/** Squared distance. `Math.hypot` leaves garbage, and a town has hundreds of lamps. */
const squared = (x: number, z: number) => x * x + z * z;

/** Returns a free slot, or else that of the farthest lamp if it lies beyond `away`, which is squared. */
function slotFor({ x, z }: Vector3, slots: readonly Vector4[], away: number): Vector4 | undefined {
  let farthest: Vector4 | undefined;
  let most = away;
  for (const slot of slots) {
    if (slot.w === 0) return slot;
    const slotAway = squared(slot.x - x, slot.z - z);
    if (slotAway <= most) continue;
    farthest = slot;
    most = slotAway;
  }
  return farthest;
}
