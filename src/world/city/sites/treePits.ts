/** Square of open earth around a tree that stands in paving. (`dx`, `dz`) is the direction of one of its sides. */
export interface Pit {
  x: number;
  z: number;
  dx: number;
  dz: number;
  sizeM: number;
}

export const pitM = { street: 1.4, square: 3 } as const;

/** Whether somebody at a spot would stand in the earth. `feetM` is the room that their feet need. */
export function isInPit({ x, z, dx, dz, sizeM }: Pit, spot: { x: number; z: number }, feetM: number): boolean {
  const [px, pz] = [spot.x - x, spot.z - z];
  return Math.max(Math.abs(px * dx + pz * dz), Math.abs(pz * dx - px * dz)) < sizeM / 2 + feetM;
}
