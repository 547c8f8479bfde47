import type { BufferGeometry } from "three";

/** Metres between the vertices of each level of detail. */
export const terrainLevelSteps = [4, 8, 16] as const;
export const terrainLevels = [0, 1, 2] as const;
export type TerrainLevel = (typeof terrainLevels)[number];

export interface TileLevel {
  geometry: BufferGeometry;
  /** Of the surface's vertices, row by row. */
  heights: Float32Array;
  /** Which of them are drawn level, if any. */
  tops: Uint8Array | undefined;
}
