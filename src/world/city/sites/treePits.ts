/** Square earth around a tree that stands in paving, and which way one of its sides goes. */
export interface Pit {
  x: number;
  z: number;
  dx: number;
  dz: number;
  sizeM: number;
}

export const pitM = { street: 1.4, square: 3 } as const;

/** Whether somebody there, who needs so much room for their feet, would stand in the earth. */
export function isInPit({ x, z, dx, dz, sizeM }: Pit, spot: { x: number; z: number }, feetM: number): boolean {
  const [px, pz] = [spot.x - x, spot.z - z];
  return Math.max(Math.abs(px * dx + pz * dz), Math.abs(pz * dx - px * dz)) < sizeM / 2 + feetM;
}
