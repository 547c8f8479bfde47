import type { BufferGeometry } from "three";
import { smoothStep } from "../../../core/easing";
import type { Side } from "../../records";
import { valueNoise } from "../../space/valueNoise";
import { dryM, groundMix } from "../../terrain/tiles/groundMix";
import { setGroundMix } from "../../terrain/tiles/tileGeometry";
import type { RoadKit } from "../roadKit";
import { extrudeAlongRoute } from "./extrude";
import type { Profile } from "./profiles";
import type { RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";

/** Least upward part (y) of a normal on packed snow, 0 to 1. */
const packed = 0.87;

/**
 * Turns a vertex's normal upwards where it is steep. The ground's shader lets snow slide off steep land, but packed
 * snow stays.
 */
export function packSnow(normal: BufferGeometry["attributes"][string], vertex: number): void {
  const upwards = normal.getY(vertex);
  if (upwards >= packed) return;
  const level = Math.sqrt((1 - packed ** 2) / Math.max(1 - upwards ** 2, 1e-6));
  normal.setXYZ(vertex, level * normal.getX(vertex), packed, level * normal.getZ(vertex));
}

export interface WallTop {
  a: number;
  b: number;
  side: Side;
  /** Distance of the wall's middle from the road's, without a sign. */
  lat: number;
  halfM: number;
  /** Height above the road. */
  highM: number;
  /** Whether the snow also hangs over at `a` and `b`, as on a post. */
  isAlone?: boolean;
}

/** Adds snow as it lies on a wall: a soft loaf that hangs over both edges a little. */
export function addSnowCap(
  { route, start, world: { def } }: RoadSection,
  kit: RoadKit,
  meshes: SectionMeshes,
  { a, b, side, lat, halfM, highM, isAlone = false }: WallTop,
): void {
  const loaf: Profile = [
    [-halfM - 0.05, -0.07],
    [-halfM - 0.04, 0.06],
    [-0.6 * halfM, 0.15],
    [0, 0.18],
    [0.6 * halfM, 0.15],
    [halfM + 0.04, 0.06],
    [halfM + 0.05, -0.07],
  ].map(([across, up]) => [side * lat + across, highM + up] as const);
  const cap = extrudeAlongRoute(
    route,
    a,
    b,
    loaf,
    {
      step: isAlone ? 0.13 : 1.1,
      vScale: 6,
      move(vertex) {
        const up = vertex.h - highM;
        if (up <= 0) return;
        // Snow on a post hangs over at both ends as well.
        const whole = isAlone
          ? 1.4 * smoothStep(0, 0.2, Math.min(vertex.distanceM - a, b - vertex.distanceM)) - 0.4
          : 1;
        vertex.y += up * (whole * (1 + 0.4 * valueNoise(vertex.x / 1.7, vertex.z / 1.7, def.seed + 93)) - 1);
      },
    },
    start,
  );
  const { position, normal } = cap.attributes;
  const mix = groundMix(position.count);
  for (let vertex = 0; vertex < position.count; vertex++) {
    mix.aMix[4 * vertex + 3] = 1;
    mix.aTint[vertex] = 0.5;
    mix.aWl[vertex] = dryM;
    mix.aRoad[vertex] = lat;
    packSnow(normal, vertex);
  }
  setGroundMix(cap, mix);
  meshes.add(cap, kit.terrainMat, false);
}
