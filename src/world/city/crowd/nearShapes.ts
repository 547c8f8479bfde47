import { BufferAttribute, BufferGeometry } from "three";
import { srgbToLinear } from "../../../core/colour";
import { loadWorldModel } from "../../files/models/worldModels";
import type { Tier } from "../../quality/tiers";
import { type BakedStyle } from "../../riders/crowd/bake/bakeStyle";
import { bakedStyles } from "../../riders/crowd/bake/bakedStyles";
import { simpleSlot } from "../../riders/crowd/bake/personMesh";
import { boneSize } from "../../riders/crowd/bake/skinning";
import type { ClipName } from "../../riders/crowd/records";
import { pedestrianStyles, tintSlots } from "../../riders/crowd/styles";
import { modelledTree } from "../farTree";
import { personKeys } from "../street/props/people";

/**
 * Fine forms of what stands beside a street. People who stand there have the same bodies as those who walk, so that
 * nobody can tell them apart.
 */
export interface NearShapes {
  person: BufferGeometry;
  coat: BufferGeometry;
  sitter: BufferGeometry;
  tree: BufferGeometry;
}

const forms = {
  person: ["man_sleeves", "Idle"],
  coat: ["woman_jacket", "Idle"],
  sitter: ["woman_casual", "Sit"],
} as const satisfies Record<Exclude<keyof NearShapes, "tree">, readonly [string, ClipName]>;

const marks: Readonly<Partial<Record<number, number>>> = {
  [tintSlots.top]: personKeys.shirt,
  [tintSlots.coat]: personKeys.shirt,
  [tintSlots.bottom]: personKeys.trousers,
  [tintSlots.skin]: personKeys.skin,
  [tintSlots.hair]: personKeys.hair,
};

/** Loads the forms, without those that have no model. Only strong machines show fine trees. */
export async function loadNearShapes(tier: Tier): Promise<Partial<NearShapes>> {
  const level = tier === "low" ? "low" : "both";
  const people = Object.entries(forms).map(async ([name, [id, clip]]) => {
    const baked = await bakedStyles.get(
      pedestrianStyles.find((style) => style.id === id)!,
      level,
    );
    return [name, baked && stillForm(baked, clip)] as const;
  });
  const tree = async () => {
    const model = tier === "high" || tier === "ultra" ? await loadWorldModel("tl_linde") : undefined;
    return ["tree", model && modelledTree(model, false)] as const;
  };
  return Object.fromEntries((await Promise.all([...people, tree()])).filter(([, shape]) => shape));
}

/** Builds the simple form in the first pose of a clip, with the colours that mark clothes, skin and hair. */
export function stillForm({ mesh, poses, clips }: BakedStyle, clip: ClipName): BufferGeometry | undefined {
  const { start } = clips[clip] ?? {};
  if (start === undefined) return undefined;
  const bones = poses.subarray(start * boneSize * mesh.bones.length);
  const hasBoth = mesh.full.count > 0 && mesh.full.count < mesh.count;
  const first = hasBoth ? mesh.full.count : 0;
  const count = mesh.count - first;
  const [positions, colours] = [new Float32Array(3 * count), new Float32Array(3 * count)];
  const normals = new Int8Array(4 * count);
  for (let i = 0; i < count; i++) {
    const vertex = first + i;
    const rest = 3 * vertex;
    const place = [0, 0, 0];
    const normal = [0, 0, 0];
    for (let k = 4 * vertex; k < 4 * vertex + 4; k++) {
      const weight = mesh.weights[k];
      const b = boneSize * mesh.joints[k];
      for (let axis = 0; axis < 3 && weight > 0; axis++) {
        const turned = (from: Float32Array) =>
          bones[b + axis] * from[rest] + bones[b + 3 + axis] * from[rest + 1] + bones[b + 6 + axis] * from[rest + 2];
        place[axis] += weight * (turned(mesh.positions) + bones[b + 9 + axis]);
        normal[axis] += weight * turned(mesh.normals);
      }
    }
    const length = Math.hypot(...normal) || 1;
    const mark = marks[mesh.slots[vertex] % simpleSlot];
    for (let axis = 0; axis < 3; axis++) {
      positions[3 * i + axis] = place[axis];
      normals[4 * i + axis] = Math.round((127 * normal[axis]) / length);
      colours[3 * i + axis] =
        mark === undefined
          ? mesh.colours[rest + axis] * mesh.means[rest + axis]
          : srgbToLinear(((mark >> (16 - 8 * axis)) & 255) / 255);
    }
  }
  const from = hasBoth ? mesh.full.index : 0;
  const shape = new BufferGeometry()
    .setAttribute("position", new BufferAttribute(positions, 3))
    .setAttribute("normal", new BufferAttribute(normals, 4, true))
    .setAttribute("color", new BufferAttribute(colours, 3))
    .setIndex(mesh.index.slice(from).map((vertex) => vertex - first));
  shape.computeBoundingSphere();
  return shape;
}
