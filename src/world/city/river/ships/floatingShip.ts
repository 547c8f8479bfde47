import type { Group } from "three";
import { riverSinkM } from "../../../nature/water/surfaces/riverRibbon";
import type { LanePlace } from "./shipLane";
import { type ShipSway, shipSway } from "./shipSway";

const sway: ShipSway = { dy: 0, roll: 0, pitch: 0 };

/**
 * Puts a ship on the water, where it sways. Moored ships roll less and don't pitch, or a whole row of them would tilt
 * like one board.
 */
export function floatShip(
  ship: Group,
  { x, z, alt, kurs, steigung }: LanePlace,
  timeS: number,
  phase: number,
  large = true,
  isMoored = false,
): void {
  shipSway(timeS, phase, large, sway);
  const cos = Math.cos(kurs);
  const sin = Math.sin(kurs);
  const roll = isMoored ? sway.roll / 2 : sway.roll;
  const pitch = isMoored ? steigung : sway.pitch + steigung;
  // Such small angles are their own sines. Written at once, the matrix leaves no garbage.
  ship.matrix.set(
    cos,
    -pitch * cos - roll * sin,
    -sin,
    x,
    pitch,
    1,
    -roll,
    alt - riverSinkM + sway.dy,
    sin,
    -pitch * sin + roll * cos,
    cos,
    z,
    0,
    0,
    0,
    1,
  );
  ship.matrixAutoUpdate = false;
  ship.matrixWorldNeedsUpdate = true;
}
