import {
  type Bone,
  Color,
  Matrix4,
  type MeshStandardMaterial,
  type Object3D,
  type SkinnedMesh,
  type Texture,
  Vector3,
} from "three";
import { tintSlotOf } from "../styles";

/** Added to the tint slots of the simple form's vertices, where both forms stand in one list. */
export const simpleSlot = 8;

/** Every part of a person as one list of vertices, moved by one list of bones. */
export interface PersonMesh {
  count: number;
  positions: Float32Array;
  normals: Float32Array;
  uvs: Float32Array;
  /** Linear colours of the materials. */
  colours: Float32Array;
  /** Mean colour that the texture shows in the vertex's part. */
  means: Float32Array;
  slots: Uint8Array;
  /** Four bones for each vertex, and their shares. */
  joints: Uint16Array;
  weights: Float32Array;
  index: number[];
  bones: readonly { bone: Bone; inverse: Matrix4 }[];
  map: Texture | undefined;
  /** How many of `count` and `index` belong to the full form, which comes first. */
  full: { count: number; index: number };
}

export type BakeLevel = "hi" | "low" | "both";

/** The model's parts that a level needs. Those of the simple form stand below a node named "…_low". */
export function partsFor(
  scene: Object3D,
  level: BakeLevel,
): { full: SkinnedMesh[]; simple: SkinnedMesh[]; isBoth: boolean } {
  const [full, simple]: SkinnedMesh[][] = [[], []];
  scene.traverse((object) => {
    if ((object as SkinnedMesh).isSkinnedMesh) (isBelowLow(object) ? simple : full).push(object as SkinnedMesh);
  });
  if (level === "both" && full.length > 0 && simple.length > 0) return { full, simple, isBoth: true };
  const isSimple = (level === "low" && simple.length > 0) || full.length === 0;
  return { full: isSimple ? [] : full, simple: isSimple ? simple : [], isBoth: false };
}

function isBelowLow({ parent }: Object3D): boolean {
  return parent !== null && (parent.name.endsWith("_low") || isBelowLow(parent));
}

export function personMesh({ full, simple, isBoth }: ReturnType<typeof partsFor>): PersonMesh {
  const parts = [...full, ...simple];
  const count = parts.reduce((sum, { geometry }) => sum + geometry.attributes.position.count, 0);
  const [positions, normals, colours, means] = [0, 1, 2, 3].map(() => new Float32Array(3 * count));
  const uvs = new Float32Array(2 * count);
  const slots = new Uint8Array(count);
  const joints = new Uint16Array(4 * count);
  const weights = new Float32Array(4 * count);
  const index: number[] = [];
  const bones: { bone: Bone; inverse: Matrix4 }[] = [];
  const bonesOf = new Map<SkinnedMesh["skeleton"], number>();
  const vector = new Vector3();
  let map: Texture | undefined;
  let first = 0;
  const ends = { count: 0, index: 0 };
  for (const part of parts) {
    const {
      geometry,
      geometry: { attributes },
      skeleton,
      bindMatrix,
    } = part;
    const material = [part.material].flat()[0] as MeshStandardMaterial;
    const [colour, mean] = [material.color ?? new Color(1, 1, 1), meanOf(material)];
    const slot = tintSlotOf(material.name) + (isBoth && simple.includes(part) ? simpleSlot : 0);
    map ??= material.map ?? undefined;
    if (!bonesOf.has(skeleton)) {
      bonesOf.set(skeleton, bones.length);
      bones.push(...skeleton.bones.map((bone, i) => ({ bone, inverse: skeleton.boneInverses[i] })));
    }
    const firstBone = bonesOf.get(skeleton)!;
    if (!attributes.normal) geometry.computeVertexNormals();
    for (let i = 0; i < attributes.position.count; i++) {
      const at = first + i;
      vector
        .fromBufferAttribute(attributes.position, i)
        .applyMatrix4(bindMatrix)
        .toArray(positions, 3 * at);
      vector
        .fromBufferAttribute(attributes.normal, i)
        .transformDirection(bindMatrix)
        .toArray(normals, 3 * at);
      if (attributes.uv) uvs.set([attributes.uv.getX(i), attributes.uv.getY(i)], 2 * at);
      colour.toArray(colours, 3 * at);
      means.set(mean, 3 * at);
      slots[at] = slot;
      for (let k = 0; k < 4; k++) {
        joints[4 * at + k] = firstBone + attributes.skinIndex.getComponent(i, k);
        weights[4 * at + k] = attributes.skinWeight.getComponent(i, k);
      }
    }
    const corners = geometry.index?.count ?? attributes.position.count;
    for (let i = 0; i < corners; i++) index.push(first + (geometry.index?.getX(i) ?? i));
    first += attributes.position.count;
    if (full.includes(part)) Object.assign(ends, { count: first, index: index.length });
  }
  return { count, positions, normals, uvs, colours, means, slots, joints, weights, index, bones, map, full: ends };
}

function meanOf({ map, userData }: MeshStandardMaterial): readonly number[] {
  const { mean } = userData as { mean?: unknown };
  const isMean =
    map && Array.isArray(mean) && mean.length === 3 && mean.every((value) => Number.isFinite(value) && value > 0);
  return isMean ? (mean as number[]) : [1, 1, 1];
}
