import type { BufferGeometry, Color, Vector3 } from "three";

/**
 * A prop whose textures are baked into the colours of its vertices, so that thousands share one material. It stands on
 * y = 0, with the middle of its box at x = z = 0. Shared by many: never change it.
 */
export interface WorldModel {
  name: string;
  /** One for each material, never empty. */
  parts: readonly ModelPart[];
  /** Width, height and depth in metres. */
  size: Vector3;
}

export interface ModelPart {
  /** Triangles without an index: `position`, `normal`, and linear `color`. */
  geometry: BufferGeometry;
  /** Mean of the vertex colours. */
  color: Color;
  /** The material's name; tells foliage and surface. */
  name: string;
}
