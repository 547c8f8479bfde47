import { Vector3 } from "three";

/**
 * Finds a point on the surface of a road helmet around a head. Angles are radians: `lateral` runs to the side,
 * `elevation` from the crown to the brow, and behind the crown it is negative.
 */
export function helmetShellPoint(lateral: number, elevation: number, scale: number, head: Vector3): Vector3 {
  const forward = Math.cos(lateral) * Math.sin(elevation);
  // Behind the head the shell narrows and is drawn out.
  const tail = Math.max(0, -forward) ** 3;
  return new Vector3(
    head.x + Math.sin(lateral) * 0.1 * scale * (1 - 0.3 * tail),
    head.y + 0.012 + Math.cos(lateral) * Math.cos(elevation) * 0.118 * scale + 0.014 * tail,
    head.z - 0.008 + forward * 0.122 * scale - 0.06 * tail,
  );
}

/** Vents in the shell, in degrees to the side and from back to front. */
export const helmetVents = [
  { side: [8.44, 16.89], along: [-100, 62] },
  { side: [25.33, 33.78], along: [-88, 54] },
  { side: [42.22, 50.67], along: [-64, 38] },
] as const;

/**
 * Whether a place on the shell lies in a vent. All angles are degrees; a margin leaves out what is that near to a
 * vent's border.
 */
export function inHelmetVent(lateral: number, along: number, sideMargin = 0, alongMargin = 0): boolean {
  const away = Math.abs(lateral);
  const vent = helmetVents.findIndex(
    ({ side: [inner, outer], along: [back, front] }) =>
      away > inner + sideMargin &&
      away < outer - sideMargin &&
      along > back + alongMargin &&
      along < front - alongMargin,
  );
  // A bridge holds the two middle ribs together.
  return vent > 0 || (vent === 0 && !(along > -15 && along < -5));
}
