import { BufferAttribute, type BufferGeometry } from "three";
import type { SurfaceKind } from "../../../files/models/surfaceKinds";

/** Lays the grain of a material over a shape that stands still. */
export function withSurface(shape: BufferGeometry, kind: SurfaceKind): BufferGeometry {
  return shape.setAttribute(
    "aSurf",
    new BufferAttribute(new Uint8Array(shape.attributes.position.count).fill(kind), 1),
  );
}
