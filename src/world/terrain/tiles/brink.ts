import type { Place, TerrainField } from "../../records";

const probeM = 5;

/**
 * Moves a node of the drawn ground sideways onto the upper edge of a sea cliff next to it. The edge crosses the grid at
 * a slant, and would otherwise look like a saw. Nodes on a tile's border only move along the border, so that the
 * neighbouring tile has them at the same place. Undefined for a node that stays.
 */
export function placeOnBrink(
  field: TerrainField,
  x: number,
  z: number,
  step: number,
  isFreeX: boolean,
  isFreeZ: boolean,
): Place | undefined {
  const { brinkS } = field.base(x, z);
  if (!(Math.abs(brinkS) < 0.5 * step)) return undefined;
  const slopeX = isFreeX ? (field.base(x + probeM, z).brinkS - field.base(x - probeM, z).brinkS) / (2 * probeM) : 0;
  const slopeZ = isFreeZ ? (field.base(x, z + probeM).brinkS - field.base(x, z - probeM).brinkS) / (2 * probeM) : 0;
  const way = -brinkS / (slopeX * slopeX + slopeZ * slopeZ);
  const moveX = way * slopeX;
  const moveZ = way * slopeZ;
  return Math.abs(moveX) + Math.abs(moveZ) < 0.8 * step ? [x + moveX, z + moveZ] : undefined;
}
