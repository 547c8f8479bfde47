import {
  BufferAttribute,
  BufferGeometry,
  Color,
  type Material,
  Matrix4,
  type Mesh,
  MeshStandardMaterial,
  type Object3D,
} from "three";
import { newIndex } from "../../../mesh/joinGeometries";
import type { BikeMaterials } from "../bikeMaterials";

/** Parts that move by themselves, by the names that model files use for their nodes. */
const partNodes = {
  pedal_l: "pedalL",
  pedal_r: "pedalR",
  kurbel: "crank",
  vorderrad: "wheelF",
  hinterrad: "wheelR",
  lenkung: "steer",
} as const;
const materialBins: Readonly<Record<string, keyof BikeMaterials>> = {
  rahmen: "paint",
  metall: "metal",
  gummi: "rubber",
  kunststoff: "carbon",
};

export type BikePartName = "fixed" | (typeof partNodes)[keyof typeof partNodes];

/** A range of a model's mesh with one material, in the bike's space. */
export interface ModelPiece {
  geometry: BufferGeometry;
  part: BikePartName;
  bin: keyof BikeMaterials;
  /** Its colours are multiplied by those of the rider's frame. */
  isFrame: boolean;
}

type Surface = Material | MeshStandardMaterial;

export function modelPartMap(root: Object3D): ModelPiece[] {
  root.updateWorldMatrix(true, true);
  const fromWorld = root.matrixWorld.clone().invert();
  return meshesBelow(root).flatMap((mesh) => {
    const part = partOf(mesh, root);
    const place = new Matrix4().multiplyMatrices(fromWorld, mesh.matrixWorld);
    return rangesOf(mesh).map(({ start, count, material }): ModelPiece => {
      const isFrame = material.name === "rahmen";
      return {
        geometry: extractGeometry(mesh.geometry, start, count, place, isFrame ? undefined : tintOf(material)),
        part,
        bin: materialBins[material.name] ?? "carbon",
        isFrame,
      };
    });
  });
}

export function meshesBelow(root: Object3D): Mesh[] {
  const meshes: Mesh[] = [];
  root.traverse((object) => {
    if ((object as Partial<Mesh>).isMesh) meshes.push(object as Mesh);
  });
  return meshes;
}

export const materialOf = ({ material }: Mesh): Surface => (Array.isArray(material) ? material[0] : material);

export const tintOf = (material: Surface): Color | undefined =>
  material instanceof MeshStandardMaterial ? material.color : undefined;

/** Part of a geometry with only the vertices that it needs. A tint is multiplied into its colours. */
export function extractGeometry(
  { attributes, index }: BufferGeometry,
  start: number,
  count: number,
  place: Matrix4,
  tint = new Color(1, 1, 1),
): BufferGeometry {
  const end = Math.min(index?.count ?? attributes.position.count, start + count);
  const numbers = new Map<number, number>();
  const corners: number[] = [];
  for (let i = start; i < end; i++) {
    const vertex = index ? index.getX(i) : i;
    if (!numbers.has(vertex)) numbers.set(vertex, numbers.size);
    corners.push(numbers.get(vertex)!);
  }
  const used = [...numbers.keys()];
  const copied = (name: string, [x, y, z]: readonly number[] = [1, 1, 1]) => {
    const values = new Float32Array(3 * used.length);
    const from = attributes[name];
    for (const [i, vertex] of used.entries())
      values.set(from ? [x * from.getX(vertex), y * from.getY(vertex), z * from.getZ(vertex)] : [x, y, z], 3 * i);
    return new BufferAttribute(values, 3);
  };
  const indices = newIndex(used.length, corners.length);
  indices.set(corners);
  const geometry = new BufferGeometry()
    .setIndex(new BufferAttribute(indices, 1))
    .setAttribute("position", copied("position"))
    .setAttribute("color", copied("color", tint.toArray()));
  if (attributes.normal) geometry.setAttribute("normal", copied("normal"));
  geometry.applyMatrix4(place);
  if (!attributes.normal) geometry.computeVertexNormals();
  return geometry;
}

/** Part that a mesh belongs to: that of the nearest moving node above it. */
function partOf({ parent }: Object3D, root: Object3D): BikePartName {
  for (let node = parent; node && node !== root; node = node.parent) {
    if (Object.hasOwn(partNodes, node.name)) return partNodes[node.name as keyof typeof partNodes];
  }
  return "fixed";
}

function rangesOf({ geometry, material }: Mesh): { start: number; count: number; material: Surface }[] {
  if (!Array.isArray(material) || geometry.groups.length === 0)
    return [{ start: 0, count: Infinity, material: [material].flat()[0] }];
  return geometry.groups.map(({ start, count, materialIndex = 0 }) => ({
    start,
    count,
    material: material[materialIndex],
  }));
}
