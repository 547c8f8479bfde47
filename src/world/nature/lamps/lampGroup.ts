import { BufferAttribute, BufferGeometry, Group, InstancedMesh, Matrix4, Mesh } from "three";
import { Disposer } from "../../../core/disposer";
import type { Steps } from "../../../core/steps";
import type { HeightAt } from "../../landscape/buildSite";
import { unmirroredLayer } from "../../shaders/mirrors";
import type { LampLights } from "./lampLights";
import type { LampSpot } from "./lampSpots";

const bulbBelowM = 0.12;
const haloBelowM = 0.15;
const poolReachM = 6.5;
const poolAboveM = 0.05;
/** Lamps that stand higher above the ground are on something built. */
const deckM = 1;
/** Where the ground is thought to be a little higher than the lamp's foot, the foot is right: light above it would cut through the post. */
const sunkM = 0.04;
/** Points along each side of a pool. */
const side = 9;

export interface LampGroup {
  /** Its first child are the bulbs, whose matrices only move them: rain and snow find their light by that. */
  group: Group;
  count: number;
  dispose: () => void;
}

/** Lets lamp heads shine, and the ground below them. Pauses after each lamp: asking for the ground takes its time. */
export function* buildLampGroup(lights: LampLights, spots: readonly LampSpot[], groundAt: HeightAt): Steps<LampGroup> {
  const group = new Group();
  group.name = "lamps";
  const owned = new Disposer();
  if (spots.length > 0) {
    const poolGeo = yield* poolGeometry(spots, groundAt);
    const place = new Matrix4();
    const atHeads = (geometry: BufferGeometry, material: LampLights["bulbMat"] | LampLights["haloMat"], belowM: number) => {
      const mesh = owned.own(new InstancedMesh(geometry, material, spots.length));
      spots.forEach(({ head: { x, y, z } }, i) => { mesh.setMatrixAt(i, place.makeTranslation(x, y - belowM, z)); });
      mesh.computeBoundingSphere();
      return mesh;
    };
    const bulbs = atHeads(lights.bulbGeo, lights.bulbMat, bulbBelowM);
    const halos = atHeads(lights.haloGeo, lights.haloMat, haloBelowM);
    const pools = new Mesh(owned.own(poolGeo), lights.poolMat);
    pools.matrixAutoUpdate = false;
    pools.layers.set(unmirroredLayer);
    pools.renderOrder = 2;
    halos.renderOrder = 3;
    group.add(bulbs, halos, pools);
  }
  return { group, count: spots.length, dispose: () => owned.dispose() };
}

/** A square below each lamp that follows what the lamp stands on: the ground, a pavement above it, or a deck. */
function* poolGeometry(spots: readonly LampSpot[], groundAt: HeightAt): Steps<BufferGeometry> {
  const positions = new Float32Array(3 * side * side * spots.length);
  const across = new Float32Array(2 * side * side * spots.length);
  const corners: number[] = [];
  let n = 0;
  for (const { head, foot } of spots) {
    // Its arm may reach over a road that lies lower.
    const aboveM = foot.y - groundAt(foot.x, foot.z);
    const standsM = aboveM < -sunkM ? 0 : aboveM;
    const surfaceAt: HeightAt = standsM > deckM ? () => foot.y : (x, z) => groundAt(x, z) + standsM;
    for (let j = 0; j < side; j++) {
      for (let i = 0; i < side; i++, n++) {
        const u = 2 * i / (side - 1) - 1;
        const v = 2 * j / (side - 1) - 1;
        const x = head.x + u * poolReachM;
        const z = head.z + v * poolReachM;
        positions.set([x, surfaceAt(x, z) + poolAboveM, z], 3 * n);
        across.set([u, v], 2 * n);
        if (i < side - 1 && j < side - 1) corners.push(n, n + side, n + 1, n + 1, n + side, n + side + 1);
      }
    }
    yield;
  }
  const geometry = new BufferGeometry();
  geometry.setAttribute("position", new BufferAttribute(positions, 3));
  geometry.setAttribute("aPool", new BufferAttribute(across, 2));
  geometry.setIndex(corners);
  geometry.computeBoundingSphere();
  return geometry;
}
