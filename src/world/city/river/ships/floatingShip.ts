import type { Group } from "three";
import type { LanePlace } from "./shipLane";
import { type ShipSway, shipSway } from "./shipSway";

/** Loaded ships lie a little deeper than they are drawn. */
const draughtM = 0.15;
const sway: ShipSway = { dy: 0, roll: 0, pitch: 0 };

/** Puts a ship on the water, where it sways. Those at their moorings roll less: `calm` is the share that is left. */
export function floatShip({ position, rotation }: Group, { x, z, alt, kurs, steigung }: LanePlace, timeS: number, phase: number, large = true, calm = 1): void {
  shipSway(timeS, phase, large, sway);
  position.set(x, alt - draughtM + sway.dy, z);
  rotation.set(sway.roll * calm, -kurs, sway.pitch * calm + Math.atan(steigung), "YXZ");
}
