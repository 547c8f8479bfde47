import type { BufferGeometry } from "three";

/** Metres between the vertices of each level of detail. */
export const terrainLevelSteps = [4, 8, 16] as const;
export const terrainLevels = [0, 1, 2] as const;
export type TerrainLevel = (typeof terrainLevels)[number];

export interface TileLevel {
  geometry: BufferGeometry;
  /** Heights of the surface's vertices, row by row. */
  heights: Float32Array;
  /** 1 for each vertex that is a level top; undefined when there are none. */
  tops: Uint8Array | undefined;
}
