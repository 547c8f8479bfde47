import { InstancedMesh, type Scene, type Vector3, type Vector4 } from "three";
import { noLamp } from "../particles/weatherParticles";

const reachM = 45;

/** Puts the nearest street lamps that shine into the slots, as x, y, z and brightness. */
export function findLamps(scene: Scene, centre: Vector3, slots: readonly Vector4[], brightness: number): void {
  for (const slot of slots) slot.copy(noLamp);
  for (const group of scene.children) {
    // Their first child are the bulbs, which are only moved.
    const bulbs = group.children[0];
    if (group.name !== "lamps" || !group.visible || !(bulbs instanceof InstancedMesh)) continue;
    const places = bulbs.instanceMatrix.array;
    for (let i = 0; i < bulbs.count; i++) {
      const [x, y, z] = [places[16 * i + 12], places[16 * i + 13], places[16 * i + 14]];
      const awayM = Math.hypot(x - centre.x, z - centre.z);
      if (awayM > reachM) continue;
      const slot = slotFor(centre, slots, awayM);
      slot?.set(x, y, z, brightness);
    }
  }
}

/** A free one, or that of a lamp farther away. */
function slotFor({ x, z }: Vector3, slots: readonly Vector4[], awayM: number): Vector4 | undefined {
  let farthest: Vector4 | undefined;
  let farthestM = awayM;
  for (const slot of slots) {
    if (slot.w === 0) return slot;
    const slotM = Math.hypot(slot.x - x, slot.z - z);
    if (slotM > farthestM) [farthest, farthestM] = [slot, slotM];
  }
  return farthest;
}
