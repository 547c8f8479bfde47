import type { BufferGeometry, Vector3 } from "three";
import type { RiderFigure } from "../../../core/settings";

/** How a helmet or glasses fit a head: how much larger they are than for the fixed figure's, and how far they move. */
export interface HeadFit {
  scale: number;
  offset: readonly [x: number, y: number, z: number];
}

export const headFits: Readonly<Record<RiderFigure, { helmet: HeadFit; glasses: HeadFit }>> = {
  m: { helmet: { scale: 1.02, offset: [0, 0.004, 0.012] }, glasses: { scale: 1, offset: [0, 0.004, 0.008] } },
  w: { helmet: { scale: 1, offset: [0, 0.004, 0.008] }, glasses: { scale: 1, offset: [0, 0.004, 0.004] } },
};

export function fitToHead(geometry: BufferGeometry, { x, y, z }: Vector3, fit: HeadFit | undefined): BufferGeometry {
  if (!fit) return geometry;
  const {
    scale,
    offset: [right, up, ahead],
  } = fit;
  return geometry
    .translate(-x, -y, -z)
    .scale(scale, scale, scale)
    .translate(x + right, y + up, z + ahead);
}
