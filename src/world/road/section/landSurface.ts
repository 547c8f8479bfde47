import { BufferGeometry, Float32BufferAttribute } from "three";
import type { Steps } from "../../../core/steps";
import { groundMix, sampleGroundMix } from "../../terrain/tiles/groundMix";
import { setGroundMix } from "../../terrain/tiles/tileGeometry";
import type { RoadSection } from "./roadSection";

/** A point of land that the road's builders add to the ground. */
export interface LandPoint {
  x: number;
  z: number;
  /** Altitude of the surface that the point forms together with the land. */
  y: number;
  /** Metres by which the point is drawn below that surface, where only the land should be seen. */
  buriedM: number;
  /** How much of the ground is bare rock, 0 to 1. A little snow stays in its cracks. */
  bare: number;
  /** Whether snow and grass hold on to the rock however steep it is, as on ledges. */
  hasLedges: boolean;
}

/**
 * Joins rows of points into a mesh, and covers it like the land beside it. Each row has `across` points from left to
 * right. `coverOf` may name another point whose ground cover a point takes.
 */
export function* landSurface(
  { world, start }: RoadSection,
  points: readonly LandPoint[],
  across: number,
  coverOf = (i: number): LandPoint => points[i],
): Steps<BufferGeometry> {
  const index: number[] = [];
  for (let here = 0; here + across < points.length; here++) {
    const next = here + across;
    if (here % across < across - 1) index.push(here, here + 1, next + 1, here, next + 1, next);
  }
  const geometry = new BufferGeometry()
    .setAttribute(
      "position",
      new Float32BufferAttribute(
        points.flatMap(({ x, y, z }) => [x - start.x, y, z - start.z]),
        3,
      ),
    )
    .setIndex(index);
  geometry.computeVertexNormals();

  // Normals and cover are worked out before points are buried: they are those of the whole surface.
  const { position, normal } = geometry.attributes;
  const mix = groundMix(points.length);
  for (const [i, { y, buriedM, bare, hasLedges }] of points.entries()) {
    const cover = coverOf(i);
    sampleGroundMix(world, cover.x, cover.z, y, hasLedges ? 1 : normal.getY(i), i, mix);
    // No grass between rock and snow, and some snow in the cracks.
    mix.aMix[4 * i] = Math.max(mix.aMix[4 * i], Math.min(1, 2 * bare));
    mix.aMix[4 * i + 3] *= 1 - 0.7 * bare;
    position.setY(i, y - buriedM);
    if (i % across === across - 1) yield;
  }
  setGroundMix(geometry, mix);
  return geometry;
}
