import { BufferAttribute, BufferGeometry, type InterleavedBufferAttribute, type SkinnedMesh } from "three";
import { smoothStep } from "../../../core/easing";
import { mapCanonical } from "./canonical";
import type { BodyFrame, BodyMesh } from "./riderBodyModel";

/** All numbers of an attribute, however a file packed them. */
export function numbersOf(attribute: BufferAttribute | InterleavedBufferAttribute): Float32Array {
  const { count, itemSize } = attribute;
  return Float32Array.from({ length: count * itemSize }, (_, i) =>
    attribute.getComponent(Math.floor(i / itemSize), i % itemSize),
  );
}

/** Prepares a mesh of a body. Undefined when it lacks the places in the T-pose, as reduced meshes may. */
export function bodyMesh(
  { name, geometry, morphTargetDictionary = {} }: SkinnedMesh,
  frame: BodyFrame,
): BodyMesh | undefined {
  const atRest = geometry.getAttribute("_tpose") as BufferAttribute | undefined;
  if (!atRest) return undefined;
  geometry.setAttribute("tpose", atRest).deleteAttribute("_tpose");
  geometry.computeBoundingBox();
  geometry.computeBoundingSphere();
  const canon = mapCanonical(frame, numbersOf(atRest), true);
  const morphs = Object.entries(morphTargetDictionary)
    .sort(([, a], [, b]) => a - b)
    .map(([morph]) => morph);
  for (const [kind, targets] of Object.entries(geometry.morphAttributes)) {
    if (kind === "position" || kind === "normal")
      targets.forEach((target, i) => {
        target.name = morphs[i] ?? String(i);
      });
  }
  return { name, geos: [geometry, slimmer(geometry, canon)], canon, morphs };
}

/** How far the skin of a slim rider lies below that of others. Hands, feet and head stay. */
function insetM(outM: number, upM: number): number {
  if (outM > 0.2 && upM > 1.2) return 0.003 * (1 - smoothStep(0.6, 0.67, outM));
  return 0.005 * smoothStep(0.14, 0.24, upM) * (1 - smoothStep(1.5, 1.56, upM));
}

function slimmer(geometry: BufferGeometry, canon: Float32Array): BufferGeometry {
  const slim = new BufferGeometry().setIndex(geometry.index);
  for (const [name, attribute] of Object.entries(geometry.attributes)) slim.setAttribute(name, attribute);
  slim.morphAttributes = geometry.morphAttributes;
  slim.morphTargetsRelative = geometry.morphTargetsRelative;
  slim.boundingBox = geometry.boundingBox;
  slim.boundingSphere = geometry.boundingSphere;
  const [positions, normals] = [numbersOf(geometry.attributes.position), numbersOf(geometry.attributes.normal)];
  const inset = (vertex: number) => insetM(Math.abs(canon[3 * vertex]), canon[3 * vertex + 1]);
  return slim.setAttribute(
    "position",
    new BufferAttribute(
      positions.map((value, i) => value - normals[i] * inset(Math.floor(i / 3))),
      3,
    ),
  );
}

/** Gives a mesh exactly these shapes; it may lack some. */
export function setMorphs(
  { morphTargetDictionary = {}, morphTargetInfluences }: SkinnedMesh,
  weights: Readonly<Record<string, number>>,
): void {
  for (const [name, i] of Object.entries(morphTargetDictionary))
    if (morphTargetInfluences) morphTargetInfluences[i] = weights[name] ?? 0;
}
