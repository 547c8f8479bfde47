import {
  Box3,
  BufferAttribute,
  BufferGeometry,
  Color,
  type Material,
  type Mesh,
  type MeshStandardMaterial,
  type Object3D,
  Texture,
  Vector2,
  Vector3,
} from "three";
import { mergeGeometries } from "three/addons/utils/BufferGeometryUtils.js";
import { readTexture, type TextureColours, triangleColour } from "./textureColours";
import type { ModelPart, WorldModel } from "./worldModel";

type SurfaceMaterial = Partial<Pick<MeshStandardMaterial, "color" | "map">> & Material;
type Range = Pick<BufferGeometry["groups"][number], "start" | "count" | "materialIndex">;

/** Gives one piece of a mesh further attributes. `vertices` lists the mesh's vertices of which it was made. */
export type AddToPiece = (piece: BufferGeometry, mesh: Mesh, vertices: readonly number[]) => void;

/** Bakes a loaded scene and frees it. Undefined when it shows nothing. */
export function bakedModel(name: string, scene: Object3D): WorldModel | undefined {
  const { parts, size } = bakedParts(scene) ?? {};
  return parts && size && { name, parts, size };
}

/** Bakes a loaded scene as `bakedModel` does. `foot` is the place in the scene that became the origin. */
export function bakedParts(
  scene: Object3D,
  add?: AddToPiece,
): { parts: readonly ModelPart[]; size: Vector3; foot: Vector3 } | undefined {
  scene.updateMatrixWorld(true);
  const byMaterial = new Map<SurfaceMaterial | undefined, BufferGeometry[]>();
  const textures = new Map<Texture, TextureColours>();
  try {
    scene.traverse((object) => {
      const mesh = object as Mesh;
      if (!mesh.isMesh) return;
      for (const range of rangesOf(mesh)) {
        const material = [mesh.material].flat()[range.materialIndex ?? 0] as SurfaceMaterial | undefined;
        const pieces = byMaterial.get(material) ?? [];
        byMaterial.set(material, pieces);
        pieces.push(bakedRange(mesh, range, material, textures, add));
      }
    });
  } finally {
    free(scene);
  }
  const parts = [...byMaterial].flatMap(([material, pieces]) => {
    const geometry = mergeGeometries(pieces) as BufferGeometry | null;
    return geometry ? [{ geometry, color: meanColour(geometry), name: material?.name ?? "" } satisfies ModelPart] : [];
  });
  return parts.length > 0 ? { parts, ...standOnFoot(parts) } : undefined;
}

function rangesOf({ geometry, material }: Mesh): Range[] {
  if (Array.isArray(material) && geometry.groups.length > 0) return geometry.groups;
  return [{ start: 0, count: geometry.index?.count ?? geometry.attributes.position.count, materialIndex: 0 }];
}

/** One draw range as plain triangles in the model's frame. Colours stored in the file are left aside. */
function bakedRange(
  mesh: Mesh,
  { start, count }: Range,
  material: SurfaceMaterial | undefined,
  textures: Map<Texture, TextureColours>,
  add?: AddToPiece,
): BufferGeometry {
  const source = mesh.geometry;
  if (!source.attributes.normal) source.computeVertexNormals();
  // Turns round the triangles of a mirrored mesh, which would otherwise be seen from its inside only.
  const order = mesh.matrixWorld.determinant() < 0 ? [0, 1, -1] : [0, 0, 0];
  const vertices = Array.from({ length: count }, (_, i) => i + order[i % 3] + start).map(
    (at) => source.index?.getX(at) ?? at,
  );
  const plain = (attribute: string) => {
    const packed = source.attributes[attribute];
    const result = new BufferAttribute(new Float32Array(count * 3), 3);
    vertices.forEach((vertex, i) => result.setXYZ(i, packed.getX(vertex), packed.getY(vertex), packed.getZ(vertex)));
    return result;
  };
  const piece = new BufferGeometry()
    .setAttribute("position", plain("position"))
    .setAttribute("normal", plain("normal"))
    .applyMatrix4(mesh.matrixWorld)
    .setAttribute("color", new BufferAttribute(colours(source, vertices, material, textures), 3));
  add?.(piece, mesh, vertices);
  return piece;
}

/** Finds the colours of the vertices: one for each triangle. */
function colours(
  source: BufferGeometry,
  vertices: readonly number[],
  material: SurfaceMaterial | undefined,
  textures: Map<Texture, TextureColours>,
): Float32Array {
  const result = new Float32Array(vertices.length * 3);
  const base = material?.color ?? new Color(1, 1, 1);
  const texture = material?.map;
  const seen = texture && (textures.get(texture) ?? readTexture(texture));
  if (texture && seen) textures.set(texture, seen);
  const coordinates = texture && source.attributes[texture.channel > 0 ? `uv${texture.channel}` : "uv"];
  if (!texture || !seen || !coordinates) {
    const colour = seen ? base.clone().multiply(seen.mean) : base;
    vertices.forEach((_, i) => colour.toArray(result, i * 3));
    return result;
  }
  texture.updateMatrix();
  for (let i = 0; i + 2 < vertices.length; i += 3) {
    const corners = vertices
      .slice(i, i + 3)
      .map((vertex) => new Vector2(coordinates.getX(vertex), coordinates.getY(vertex)));
    const colour = triangleColour(seen, texture, corners).multiply(base);
    for (let corner = 0; corner < 3; corner++) colour.toArray(result, (i + corner) * 3);
  }
  return result;
}

function meanColour({ attributes: { color } }: BufferGeometry): Color {
  const sum = new Color(0, 0, 0);
  for (let i = 0; i < color.count; i++) {
    sum.r += color.getX(i);
    sum.g += color.getY(i);
    sum.b += color.getZ(i);
  }
  return sum.multiplyScalar(1 / Math.max(1, color.count));
}

/** Moves the middle of the bottom of the common box to the origin. */
function standOnFoot(parts: readonly ModelPart[]): { size: Vector3; foot: Vector3 } {
  const box = new Box3();
  for (const { geometry } of parts) {
    geometry.computeBoundingBox();
    box.union(geometry.boundingBox!);
  }
  const middle = box.getCenter(new Vector3());
  for (const { geometry } of parts) {
    geometry.translate(-middle.x, -box.min.y, -middle.z);
    geometry.computeBoundingBox();
  }
  return { size: box.getSize(new Vector3()), foot: middle.setY(box.min.y) };
}

function free(scene: Object3D): void {
  scene.traverse((object) => {
    const mesh = object as Mesh;
    if (!mesh.isMesh) return;
    mesh.geometry.dispose();
    for (const material of [mesh.material].flat()) {
      for (const value of Object.values(material)) {
        if (!(value instanceof Texture)) continue;
        value.dispose();
        // The loader's own pictures stay in memory until somebody closes them.
        if (value.image instanceof ImageBitmap) value.image.close();
      }
      material.dispose();
    }
  });
}
