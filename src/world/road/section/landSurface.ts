import { BufferGeometry, Float32BufferAttribute } from "three";
import type { Steps } from "../../../core/steps";
import { groundMix, sampleGroundMix } from "../../terrain/tiles/groundMix";
import { setGroundMix } from "../../terrain/tiles/tileGeometry";
import type { RoadSection } from "./roadSection";

/** A point of land that the road's builders add to the ground. */
export interface LandPoint {
  x: number;
  z: number;
  /** Of the surface that it forms together with the land. */
  y: number;
  /** So far below it the surface goes on, where only the land is to be seen. */
  buriedM: number;
  /** From 0 to 1, how much naked rock there is: with ledges on which snow and grass hold. */
  bare: number;
  /** Whether those ledges are there, however steep the rock. */
  hasLedges: boolean;
}

/** Joins rows of points, each `across` long and from left to right, and covers them as the land beside them. `coverOf` may name another point that a point looks like. */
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

  // Light and cover are those of the whole surface, also where it dips below the land.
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
