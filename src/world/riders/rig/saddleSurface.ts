import { BackSide, type BufferGeometry, DoubleSide, type Material, Mesh, Vector3 } from "three";
import type { BikeType } from "../../../core/settings";
import { disposeBikeInstance } from "../bikes/bikeParts";
import { type BikeAnchors, type BikeParts, copyBikeAnchors } from "../bikes/bikeRecords";
import { buildBikeNow } from "../bikes/models/buildBike";

const stepM = 0.01;
/** Rows along the saddle and columns across, in each half of the grid. */
const [along, across] = [17, 9];
const columns = 2 * across + 1;
const thickM = 0.04;
const nearM = 0.000_001;

/** The top of a saddle, centimetre by centimetre, as heights above its anchor; NaN where there is nothing. */
export interface SaddleSurface {
  /** Rows from the rear, each from the right. */
  grid: Float32Array;
  /** Mean height where the sit bones rest. */
  top: number;
  /** Anchors of the bike that the saddle was measured on. */
  anchors: BikeAnchors;
}

const surfaces = new Map<string, SaddleSurface | undefined>();

/**
 * Measures the saddle of a type of bike. Builds a whole bike for the first one who asks. Undefined when nobody could
 * sit on it.
 */
export function saddleSurface(type: BikeType = "road", detail = "low"): SaddleSurface | undefined {
  const key = `${type}:${detail}`;
  if (!surfaces.has(key)) {
    const bike = buildBikeNow(type, { color: 0x808080, detail });
    surfaces.set(key, surfaceOf(bike));
    disposeBikeInstance(bike);
  }
  return surfaces.get(key);
}

export function saddleSurfaceAt({ grid }: SaddleSurface, x: number, z: number): number {
  const [column, row] = [Math.round(x / stepM), Math.round(z / stepM)];
  return Math.abs(column) > across || Math.abs(row) > along ? NaN : grid[(row + along) * columns + column + across];
}

export function surfaceOf({ root, anchors }: Pick<BikeParts, "root" | "anchors">): SaddleSurface | undefined {
  const grid = new Float32Array(columns * (2 * along + 1)).fill(NaN);
  root.updateMatrixWorld(true);
  root.traverse((part) => {
    if (part instanceof Mesh) drop(part as Mesh<BufferGeometry, Material>, anchors.saddle, grid);
  });
  let [sum, count] = [0, 0];
  for (const [i, height] of grid.entries()) {
    if (Math.abs(height) >= thickM) grid[i] = NaN;
    const [x, z] = [((i % columns) - across) * stepM, (Math.floor(i / columns) - along) * stepM];
    if (Number.isNaN(grid[i]) || Math.abs(x) > 0.04 + nearM || z < -0.13 - nearM || z > -0.07 + nearM) continue;
    sum += height;
    count++;
  }
  return count === 0 ? undefined : { grid, top: sum / count, anchors: copyBikeAnchors(anchors) };
}

/** Raises the grid to the height of every triangle that is seen from above. */
function drop(
  {
    geometry: {
      attributes: { position },
      index,
    },
    matrixWorld,
    material,
  }: Mesh<BufferGeometry, Material>,
  saddle: Vector3,
  grid: Float32Array,
): void {
  const corners = [new Vector3(), new Vector3(), new Vector3()];
  for (let k = 0; k < (index ?? position).count; k += 3) {
    for (const [i, corner] of corners.entries())
      corner
        .fromBufferAttribute(position, index ? index.getX(k + i) : k + i)
        .applyMatrix4(matrixWorld)
        .sub(saddle);
    const [a, b, c] = corners;
    if (Math.min(a.y, b.y, c.y) > 0.1 || Math.max(a.y, b.y, c.y) < -0.05) continue;
    const area = (b.z - a.z) * (c.x - a.x) - (b.x - a.x) * (c.z - a.z);
    const isSeen = material.side === DoubleSide ? area !== 0 : material.side === BackSide ? area < 0 : area > 0;
    if (!isSeen) continue;
    const first = (low: number, half: number) => Math.max(-half, Math.ceil(low / stepM));
    const last = (high: number, half: number) => Math.min(half, Math.floor(high / stepM));
    for (let row = first(Math.min(a.z, b.z, c.z), along); row <= last(Math.max(a.z, b.z, c.z), along); row++) {
      for (
        let column = first(Math.min(a.x, b.x, c.x), across);
        column <= last(Math.max(a.x, b.x, c.x), across);
        column++
      ) {
        const [x, z] = [column * stepM, row * stepM];
        const v = ((z - a.z) * (c.x - a.x) - (x - a.x) * (c.z - a.z)) / area;
        const w = ((b.z - a.z) * (x - a.x) - (b.x - a.x) * (z - a.z)) / area;
        if (v < 0 || w < 0 || v + w > 1) continue;
        const height = a.y + v * (b.y - a.y) + w * (c.y - a.y);
        const at = (row + along) * columns + column + across;
        if (height <= 0.1 && !(grid[at] >= height)) grid[at] = height;
      }
    }
  }
}
