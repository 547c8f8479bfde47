import { Color, Float32BufferAttribute, MeshLambertMaterial, RingGeometry } from "three";
import type { HeightAt, SightData } from "../../../landscape/buildSite";
import { unmirroredLayer } from "../../../shaders/mirrors";
import { isLowVegetation } from "../radii";
import { itemSize, VegetationLayer } from "./vegetationLayer";

const reachM = 70;
/** Metres from a road up to which plants have dark feet: further away, nobody sees what a trunk stands on. */
const besideRoadM = 45;
const aboveM = 0.05;
const sides = 7;
/** Opacity of the dark disc in its middle, where the plant ends, and twice as far out. */
const darkness = [0.7, 0.7, 0];

/**
 * Makes dark discs below trunks, bushes and stones, where the ground sees less of the sky. Without them, plants look
 * pasted on where no shadow falls.
 */
export function plantFeetLayer(ground: HeightAt): VegetationLayer {
  const disc = new RingGeometry(0, 2, sides, 2).rotateX(-Math.PI / 2).toNonIndexed();
  const { position } = disc.attributes;
  disc.setAttribute(
    "color",
    new Float32BufferAttribute(
      Array.from({ length: position.count }, (_, i) => [
        0,
        0,
        0,
        darkness[Math.round(Math.hypot(position.getX(i), position.getZ(i)))],
      ]).flat(),
      4,
    ),
  );
  // Lambert has no gloss: a shiny disc would glare towards a low sun, even in the shadow of what stands there.
  const material = new MeshLambertMaterial({
    vertexColors: true,
    transparent: true,
    depthWrite: false,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -4,
  });
  const layer = new VegetationLayer({
    near: disc,
    material,
    palette: [new Color(0, 0, 0)],
    nearR: reachM,
    farR: reachM,
    nearCapacity: 2000,
    farCapacity: 0,
  });
  // The layer draws copies of this material, one for each stage.
  material.dispose();
  const { near } = layer;
  near.castShadow = near.receiveShadow = false;
  near.layers.set(unmirroredLayer);
  (near.userData as SightData).sight = null;
  // On the plainest machines, only houses and other built things darken the ground below them.
  layer.radii = (profile) => (isLowVegetation(profile) ? [0, 0] : [reachM, reachM]);
  return Object.assign(layer, { ground });
}

/** Appends the feet of a tile's plants, but not of rocks that sank into a slope. `footM` is the radius at scale 1. */
export function addFeet(
  feet: number[],
  items: Float32Array,
  footM: number,
  groundAt: HeightAt,
  dRoadAt: HeightAt,
): void {
  if (footM === 0) return;
  for (let at = 0; at < items.length; at += itemSize) {
    const [x, y, z] = [items[at], items[at + 1], items[at + 2]];
    const radius = footM * items[at + 4];
    if (dRoadAt(x, z) > besideRoadM) continue;
    const ground = groundAt(x, z);
    if (ground - y < radius) feet.push(x, ground + aboveM, z, 0, radius, 0);
  }
}
