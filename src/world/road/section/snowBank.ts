import { smoothStep } from "../../../core/easing";
import { clamp } from "../../../core/numbers";
import type { Steps } from "../../../core/steps";
import type { Side, Span } from "../../records";
import { fbmNoise, valueNoise } from "../../space/valueNoise";
import { dryM, type GroundMix, groundMix } from "../../terrain/tiles/groundMix";
import { setGroundMix } from "../../terrain/tiles/tileGeometry";
import type { RoadKit } from "../roadKit";
import { extrudeAlongRoute, stationsOf } from "./extrude";
import { onSide, type Profile, roadsideHeight } from "./profiles";
import type { RoadSection } from "./roadSection";
import type { SectionMeshes } from "./sectionMeshes";

/**
 * What a plough has pushed aside: metres from the middle of the road, and how high the snow lies there on what is below it. Slush, the face that
 * the blade has cut, and clods on top. No corner is sharp, or it would get a point of its own for each side.
 */
const bank: Profile = [[4.42, -0.07], [4.58, 0.02], [4.8, 0.06], [4.84, 0.1], [4.98, 0.32], [5.08, 0.36], [5.6, 0.34], [6.2, 0.18], [6.9, -0.15]];
const stepM = 1.5;
/** Without snow it lies below the ground. */
const buriedM = 0.3;
/** At the least, so much does its light come from above, 0 to 1. */
const packed = 0.87;
/** It runs out before bridges, tunnels and forks. */
const endM = 7;
/** Weights of snow on the land at which it begins and is whole: in between, it would be shards. */
const [leastSnow, fullSnow] = [0.6, 0.95];

/** A bank of snow along the asphalt, dirty at its foot, where snow lies on the land beside the verge from `a` to `b`. */
export function* addSnowBank({ route, start, from, to, world: { def: { seed } } }: RoadSection, kit: RoadKit, meshes: SectionMeshes, [a, b]: Span, side: Side, land: GroundMix): Steps {
  const last = land.aTint.length - 1;
  const snow = Float32Array.from({ length: last + 1 }, (_, k) => smoothStep(leastSnow, fullSnow, land.aMix[4 * k + 3]));
  if (snow.every((share) => share === 0)) return;
  const [opensAt, closesAt] = [a > from + 1e-3 ? a : -Infinity, b < to - 1e-3 ? b : Infinity];
  const stationAt = (d: number) => Math.round(clamp((d - a) / (b - a), 0, 1) * last);
  const shape = onSide(bank, side);
  const strip = extrudeAlongRoute(route, a, b, shape, {
    step: stepM, vScale: 6,
    move(vertex) {
      const { x, z, lat, h, distanceM } = vertex;
      const there = snow[stationAt(distanceM)] * smoothStep(0, endM, Math.min(distanceM - opensAt, closesAt - distanceM));
      const size = 1 + 0.4 * valueNoise(x / 11, z / 11, seed + 83);
      // Its foot hardly wanders: it hides the asphalt's edge and stays off the line beside it.
      const lumps = (0.03 + 0.1 * smoothStep(4.84, 5.1, Math.abs(lat))) * valueNoise(x / 2.7, z / 2.7, seed + 85);
      vertex.y += roadsideHeight(lat) + Math.max(0, h) * (size * there - 1) + lumps - buriedM * (1 - there);
    },
  }, start);
  meshes.add(strip, kit.terrainMat, false);
  yield;

  const { position, normal } = strip.attributes;
  const mix = groundMix(position.count);
  const stations = stationsOf(a, b, stepM);
  for (let vertex = 0; vertex < position.count; vertex++) {
    const beside = Math.abs(shape[vertex % shape.length][0]);
    const dirt = fbmNoise((position.getX(vertex) + start.x) / 3, (position.getZ(vertex) + start.z) / 3, seed + 87, 2);
    // Wheels throw pale grit on its foot, and there it melts first. Dark rock would look like soot.
    mix.aMix[4 * vertex + 1] = 1;
    mix.aMix[4 * vertex + 3] = clamp(0.54 + 0.46 * smoothStep(4.7, 4.95, beside) + 0.12 * dirt, 0, 1);
    // The face sees little of the sky: without that, snow on snow has no shape.
    mix.aShade[vertex] = 0.65 * smoothStep(4.6, 4.84, beside) * (1 - smoothStep(4.9, 5.08, beside));
    // From steep walls, snow slides off: what is packed here stays.
    const upwards = normal.getY(vertex);
    if (upwards < packed) {
      const level = Math.sqrt((1 - packed ** 2) / Math.max(1 - upwards ** 2, 1e-6));
      normal.setXYZ(vertex, level * normal.getX(vertex), packed, level * normal.getZ(vertex));
    }
    mix.aTint[vertex] = land.aTint[stationAt(stations[Math.floor(vertex / shape.length)])];
    mix.aWl[vertex] = dryM;
    mix.aRoad[vertex] = beside;
    if (vertex % 512 === 511) yield;
  }
  setGroundMix(strip, mix);
}
