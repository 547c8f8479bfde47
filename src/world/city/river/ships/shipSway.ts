export interface ShipSway {
  /** How far the ship is lifted, in metres. */
  dy: number;
  roll: number;
  pitch: number;
}

/** Waves and wakes move a ship, small ones more and faster. Fills `out`. */
export function shipSway(
  timeS: number,
  phase: number,
  large = true,
  out: ShipSway = { dy: 0, roll: 0, pitch: 0 },
): ShipSway {
  out.dy = Math.sin(timeS * (large ? 0.54 : 1.26) + phase) * (large ? 0.05 : 0.08);
  out.roll = Math.sin(timeS * (large ? 0.49 : 1.05) + 1.7 * phase) * (large ? 0.0042 : 0.03);
  out.pitch = Math.sin(timeS * (large ? 0.3 : 0.65) + 0.6 * phase) * (large ? 0.0021 : 0.018);
  return out;
}
