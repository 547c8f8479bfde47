/** Distances to outlines, negative inside. All lengths are shares of a cell's width. */

export interface ArchShape {
  /** Where its middle stands. */
  x: number;
  halfWidth: number;
  /** Where the arch begins above its straight sides. */
  spring: number;
  sill: number;
}

/** A pointed arch of two arcs, each around the foot of the other. */
export function pointedArch(u: number, v: number, { x, halfWidth, spring, sill }: ArchShape): number {
  const beside = Math.abs(u - x);
  const rise = Math.max(0, v - spring);
  const outline = Math.max(Math.hypot(beside + halfWidth, rise) - 2 * halfWidth, beside - halfWidth);
  return Math.max(outline, sill - v);
}

export function roundArch(u: number, v: number, { x, halfWidth, spring, sill }: ArchShape): number {
  return Math.max(Math.hypot(u - x, Math.max(0, v - spring)) - halfWidth, sill - v);
}

/** Circles on a ring, as in tracery. */
export function foil(
  u: number,
  v: number,
  lobes: number,
  ringRadius: number,
  lobeRadius: number,
  startRad: number,
): number {
  let nearest = Infinity;
  for (let i = 0; i < lobes; i++) {
    const angle = startRad + (i * 2 * Math.PI) / lobes;
    nearest = Math.min(nearest, Math.hypot(u - ringRadius * Math.cos(angle), v - ringRadius * Math.sin(angle)));
  }
  return nearest - lobeRadius;
}
