import { BufferAttribute, BufferGeometry, Group, InstancedMesh, Matrix4, Mesh, Vector3 } from "three";
import { Disposer } from "../../../core/disposer";
import type { Steps } from "../../../core/steps";
import type { HeightAt } from "../../landscape/buildSite";
import { unmirroredLayer } from "../../shaders/mirrors";
import { bulbHalfM } from "./bulbShape";
import type { LampLights } from "./lampLights";
import type { LampSpot } from "./lampSpots";

const bulbBelowM = 0.12;
const haloBelowM = 0.15;
const poolReachM = 6.5;
/** Height of a street lamp's head above the ground. Those of higher lamps are brighter, and light a wider circle. */
const usualHeightM = 5.7;
const poolAboveM = 0.05;
/** Height above the ground beyond which lamps stand on something built, such as a bridge. */
const deckM = 1;
/** Difference in height up to which a deck belongs to the road beside it: the deck rises and falls with that road. */
const besideRoadM = 0.5;
/**
 * Up to this height above a lamp's foot, computed ground is taken for an error: light that lay on it would cut through
 * the post.
 */
const sunkM = 0.04;
const shortestArmM = 0.3;
const behindLampM = 0.4;
/** Points along each side of a pool. */
const side = 9;

/** What the bulbs' mesh holds in its `userData`: how much larger each lamp is than one of a street. */
export interface BulbData {
  lampSizes?: readonly number[];
}

export interface LampGroup {
  /** Its first child holds the bulbs: rain and snow find their light by the places in that mesh's matrices. */
  group: Group;
  count: number;
  dispose: () => void;
}

/** Size of a lamp: 1 for those of a street, more for those of a wide bridge. */
const sizeOf = ({ head, foot }: LampSpot): number => Math.max(1, (head.y - foot.y) / usualHeightM);

/**
 * Lets lamp heads shine, and the ground below them. Pauses after each lamp: asking for the ground takes its time.
 * `roadAt` is NaN away from roads.
 */
export function* buildLampGroup(
  lights: LampLights,
  spots: readonly LampSpot[],
  groundAt: HeightAt,
  roadAt?: HeightAt,
): Steps<LampGroup> {
  const group = new Group();
  group.name = "lamps";
  const owned = new Disposer();
  if (spots.length > 0) {
    const poolGeo = yield* poolGeometry(spots, groundAt, roadAt);
    const place = new Matrix4();
    const middle = new Vector3();
    const toGlass = new Matrix4().makeScale(...bulbHalfM).invert();
    const atHeads = (
      geometry: BufferGeometry,
      material: LampLights["bulbMat"] | LampLights["haloMat"],
      belowM: number,
    ) => {
      const mesh = owned.own(new InstancedMesh(geometry, material, spots.length));
      spots.forEach(({ head, glass }, i) => {
        if (glass) middle.setFromMatrixPosition(glass);
        else middle.copy(head).y -= belowM;
        mesh.setMatrixAt(
          i,
          glass && geometry === lights.bulbGeo ? place.multiplyMatrices(glass, toGlass) : place.makeTranslation(middle),
        );
      });
      mesh.computeBoundingSphere();
      return mesh;
    };
    const bulbs = atHeads(lights.bulbGeo, lights.bulbMat, bulbBelowM);
    (bulbs.userData as BulbData).lampSizes = spots.map(sizeOf);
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

/** Builds a square below each lamp that follows what the lamp stands on: the ground, a pavement above it, or a deck. */
function* poolGeometry(
  spots: readonly LampSpot[],
  groundAt: HeightAt,
  roadAt: HeightAt = () => NaN,
): Steps<BufferGeometry> {
  const positions = new Float32Array(3 * side * side * spots.length);
  const across = new Float32Array(2 * side * side * spots.length);
  const corners: number[] = [];
  let n = 0;
  for (const spot of spots) {
    const { head, foot } = spot;
    const reachM = poolReachM * sizeOf(spot) ** 1.5;
    // Measured at the lamp's foot, as its arm may reach over a road that lies lower.
    const aboveM = foot.y - groundAt(foot.x, foot.z);
    const standsM = aboveM < -sunkM ? 0 : aboveM;
    const roadM = roadAt(foot.x, foot.z);
    const deckAt: HeightAt =
      Math.abs(foot.y - roadM) < besideRoadM ? (x, z) => foot.y + (roadAt(x, z) - roadM || 0) : () => foot.y;
    const isOnDeck = standsM > deckM;
    const surfaceAt: HeightAt = isOnDeck ? deckAt : (x, z) => groundAt(x, z) + standsM;
    // Behind a lamp whose arm reaches over a deck, the deck ends, and light beyond its edge would hang in the air.
    const [outX, outZ] = [foot.x - head.x, foot.z - head.z];
    const armM = Math.hypot(outX, outZ);
    const endM = isOnDeck && armM > shortestArmM ? armM + behindLampM : Infinity;
    for (let j = 0; j < side; j++) {
      for (let i = 0; i < side; i++, n++) {
        let u = (2 * i) / (side - 1) - 1;
        let v = (2 * j) / (side - 1) - 1;
        const beyondM = ((u * outX + v * outZ) / armM) * reachM - endM;
        if (beyondM > 0) {
          u -= (beyondM * outX) / armM / reachM;
          v -= (beyondM * outZ) / armM / reachM;
        }
        const x = head.x + u * reachM;
        const z = head.z + v * reachM;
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
