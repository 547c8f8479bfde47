import type { BufferGeometry } from "three";
import { lerp, smoothStep } from "../../../core/easing";
import type { Steps } from "../../../core/steps";
import { fbmNoise } from "../../space/valueNoise";
import { besideRoute } from "../../routes/besideRoute";
import { type GroundMix, groundMix, sampleGroundMix } from "../../terrain/tiles/groundMix";
import { setGroundMix } from "../../terrain/tiles/tileGeometry";
import { stationsOf } from "./extrude";
import { type Profile, roadsideHeight } from "./profiles";
import type { RoadSection } from "./roadSection";

/** Weights of rock, shore, forest floor and snow. */
export type Cover = readonly [rock: number, shore: number, floor: number, snow: number];

/** What covers the ground close to the asphalt. */
export type EdgeCover = (x: number, z: number, besideM: number) => Cover;

const snow: Cover = [0, 0, 0.1, 1];
const grass: Cover = [0, 0, 0.6, 0];
export const snowCover: EdgeCover = () => snow;
export const grassCover: EdgeCover = () => grass;

/** Sand with tufts of grass and bare rock. */
export function sandCover(seed: number): EdgeCover {
  return (x, z, besideM) => {
    const fine = fbmNoise(x / 5, z / 5, seed + 71, 2);
    const coarse = fbmNoise(x / 13, z / 13, seed + 73, 2);
    const tufts = 0.85 * smoothStep(0.08, 0.38, coarse) * smoothStep(4.9, 5.7, besideM);
    const soil = smoothStep(0.05, 0.4, fine);
    return [0.65 * smoothStep(0.12, 0.4, -coarse), (0.95 - 0.45 * soil) * (1 - tufts), 0.15 + 0.5 * soil, 0];
  };
}

/** The land's own cover at each station of a strip, `lat` metres to the right of the road's middle. */
export function* landBeside(
  { world, route }: RoadSection,
  a: number,
  b: number,
  step: number,
  lat: number,
): Steps<GroundMix> {
  const stations = stationsOf(a, b, step);
  const land = groundMix(stations.length);
  for (const [k, d] of stations.entries()) {
    const { x, z, alt } = besideRoute(route, d, lat);
    yield* world.scenery.canopySteps(x, z);
    sampleGroundMix(world, x, z, alt + roadsideHeight(lat), 1, k, land);
    if (k % 4 === 3) yield;
  }
  return land;
}

/**
 * Lets a strip pass from the cover at the asphalt to that of the land: `blend` tells how far it has come. Rock and snow
 * of the land stay.
 */
export function* vergeGroundMix(
  geometry: BufferGeometry,
  profile: Profile,
  { start }: RoadSection,
  land: GroundMix,
  edge: EdgeCover,
  blend: (besideM: number, x: number, z: number) => number = () => 0,
  shadeAt: (station: number, besideM: number) => number = () => 0,
): Steps {
  const { position } = geometry.attributes;
  const mix = groundMix(position.count);
  for (let vertex = 0; vertex < position.count; vertex++) {
    const station = Math.floor(vertex / profile.length);
    const beside = Math.abs(profile[vertex % profile.length][0]);
    const x = position.getX(vertex) + start.x;
    const z = position.getZ(vertex) + start.z;
    const cover = edge(x, z, beside);
    const share = blend(beside, x, z);
    for (let k = 0; k < 4; k++) {
      const own = land.aMix[4 * station + k];
      const mixed = lerp(cover[k], own, share);
      mix.aMix[4 * vertex + k] = k === 0 || k === 3 ? Math.max(mixed, own) : mixed;
    }
    mix.aTint[vertex] = land.aTint[station];
    mix.aWl[vertex] = land.aWl[station];
    mix.aWood[vertex] = Math.max(land.aWood[station], shadeAt(station, beside));
    mix.aRoad[vertex] = beside;
    if (vertex % 256 === 255) yield;
  }
  setGroundMix(geometry, mix);
}
