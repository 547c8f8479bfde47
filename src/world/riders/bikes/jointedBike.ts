import {
  Bone,
  BufferAttribute,
  BufferGeometry,
  DetachedBindMode,
  InstancedMesh,
  type Material,
  Matrix4,
  Mesh,
  Object3D,
  PlaneGeometry,
  Skeleton,
  SkinnedMesh,
  Sphere,
  Vector3,
} from "three";
import type { Steps } from "../../../core/steps";
import { joinGeometries } from "../../mesh/joinGeometries";
import { fadingShadow } from "../figure/seeThrough";
import { disposeBikeInstance } from "./bikeParts";
import { type BikeParts, copyBikeAnchors } from "./bikeRecords";
import { tintGeometry } from "./tubes";

/** Something rigid on a bike. */
export interface BikePiece {
  /** In the bike's space, as it stands at rest. */
  geometry: BufferGeometry;
  material: Material;
  /** The node that it moves with. */
  joint: Object3D;
}

type Nodes = Pick<BikeParts, "root" | "wheelF" | "wheelR" | "crank" | "pedalL" | "pedalR" | "steer">;

/**
 * Depth material for the shadows of all bikes. With the one that other shadows share, three.js would look for another
 * shader before and after the bikes, in every frame.
 */
const shadowMaterial = fadingShadow();
const bounds = new Sphere(new Vector3(0, 0.6, 0), 1.25);

/**
 * Skeleton whose nodes aren't in the scene but in the bike's own space: far out in a world, numbers on the graphics
 * card are too coarse for spokes.
 */
class BikeSkeleton extends Skeleton {
  override update(): void {
    this.bones[0].updateMatrixWorld();
    super.update();
  }
}

/** Joins the pieces into one mesh for each material; the nodes move them like bones. */
export function* jointedBike(
  pieces: readonly BikePiece[],
  { root, ...moving }: Nodes,
  anchors: BikeParts["anchors"],
): Steps<BikeParts> {
  root.updateMatrixWorld(true);
  const joints = [root, ...Object.values(moving)] as Bone[];
  const skeleton = new BikeSkeleton(
    joints,
    joints.map(({ matrixWorld }) => matrixWorld.clone().invert()),
  );
  const meshes: SkinnedMesh[] = [];
  for (const material of new Set(pieces.map((piece) => piece.material))) {
    yield;
    const group = pieces.filter((piece) => piece.material === material);
    const geometry = joinGeometries(group.map((piece) => piece.geometry));
    if (!geometry) throw new Error("Radmodell: Verschmelzen fehlgeschlagen");
    const moved = new Uint8Array(geometry.attributes.position.count);
    let first = 0;
    for (const piece of group)
      moved.fill(joints.indexOf(piece.joint as Bone), first, (first += piece.geometry.attributes.position.count));
    moveWith(geometry, moved);
    meshes.push(meshOn(skeleton, geometry, material));
  }
  const triangles = pieces.reduce((sum, { geometry }) => sum + geometry.index!.count / 3, 0);
  return { ...moving, root: bikeOf(meshes, root.userData), anchors, triangles };
}

/** Joins a bike that was built of many meshes. They are used up. */
export function* joinMeshes({
  root,
  anchors,
  wheelF,
  wheelR,
  crank,
  pedalL,
  pedalR,
  steer,
}: BikeParts): Steps<BikeParts> {
  root.updateMatrixWorld(true);
  const pieces: BikePiece[] = [];
  const meshes: Mesh<BufferGeometry, Material>[] = [];
  root.traverse((part) => {
    if (part instanceof Mesh) meshes.push(part as Mesh<BufferGeometry, Material>);
  });
  for (const mesh of meshes) {
    yield;
    const joint = mesh.parent!;
    mesh.removeFromParent();
    const geometry = mesh instanceof InstancedMesh ? copiesOf(mesh) : mesh.geometry;
    pieces.push({ geometry: geometry.applyMatrix4(mesh.matrixWorld), material: mesh.material, joint });
  }
  return yield* jointedBike(pieces, { root, wheelF, wheelR, crank, pedalL, pedalR, steer }, anchors);
}

/** Copies a bike: the same geometries on nodes of their own. */
export function cloneBikeParts({ root, anchors, triangles }: BikeParts): BikeParts {
  const meshes = meshesOf(root);
  const { bones, boneInverses } = meshes[0].skeleton;
  const tree = bones[0].clone();
  const named = (name: string): Bone => {
    const node = tree.getObjectByName(name);
    if (!node) throw new Error(`Rad ohne ${name}`);
    return node as Bone;
  };
  const skeleton = new BikeSkeleton(
    bones.map(({ name }) => named(name)),
    boneInverses,
  );
  return {
    root: bikeOf(
      meshes.map(({ geometry, material }) => meshOn(skeleton, geometry, material)),
      root.userData,
    ),
    wheelF: named("bike-wheel-front"),
    wheelR: named("bike-wheel-rear"),
    crank: named("bike-crank"),
    pedalL: named("bike-pedal-left"),
    pedalR: named("bike-pedal-right"),
    steer: named("bike-steer"),
    anchors: copyBikeAnchors(anchors),
    triangles,
  };
}

/** Frees a copy, but not the shapes that it shares. */
export function disposeBikeCopy({ root }: BikeParts): void {
  meshesOf(root)[0].skeleton.dispose();
}

/** Copies a bike for the distance: its pedals turn with the cranks, and nothing else moves. */
export function buildFarLevel(near: BikeParts): BikeParts {
  const bike = cloneBikeParts(near);
  const [
    {
      skeleton: { bones },
    },
  ] = meshesOf(near.root);
  const turning = new Set([near.crank, near.pedalL, near.pedalR].map((node) => bones.indexOf(node as Bone)));
  for (const mesh of meshesOf(bike.root)) {
    const {
      attributes: { skinIndex, ...attributes },
      index,
      boundingSphere,
    } = mesh.geometry;
    const geometry = (mesh.geometry = new BufferGeometry());
    // The copy has attributes of its own on the same arrays, so that it frees only its own buffers on the graphics
    // card.
    for (const [name, { array, itemSize, normalized }] of Object.entries(attributes))
      geometry.setAttribute(name, new BufferAttribute(array, itemSize, normalized));
    geometry.setIndex(new BufferAttribute(index!.array, 1)).boundingSphere = boundingSphere;
    const crank = bones.indexOf(near.crank as Bone);
    moveWith(
      geometry,
      Uint8Array.from({ length: skinIndex.count }, (_, vertex) => (turning.has(skinIndex.getX(vertex)) ? crank : 0)),
    );
  }
  return bike;
}

/**
 * Creates one small mesh of each material. Hidden in a scene, it has the shaders of all bikes prepared before anybody
 * rides one.
 */
export function bikeSamples(materials: readonly Material[]): { root: Object3D; dispose: () => void } {
  const joint = new Bone();
  const skeleton = new BikeSkeleton([joint], [new Matrix4()]);
  const geometry = moveWith(tintGeometry(new PlaneGeometry(), 0), [0, 0, 0, 0]);
  const root = bikeOf(materials.map((material) => meshOn(skeleton, geometry, material)));
  for (const mesh of root.children) mesh.castShadow = true;
  root.visible = false;
  return {
    root,
    dispose() {
      disposeBikeInstance({ root });
      // The materials serve the next ride too. Undisposed, they would keep this ride's renderer in memory.
      for (const material of [...materials, shadowMaterial]) material.dispose();
    },
  };
}

const meshesOf = (root: Object3D) => root.children as SkinnedMesh<BufferGeometry, Material>[];

function bikeOf(meshes: readonly SkinnedMesh[], userData: Object3D["userData"] = {}): Object3D {
  const root = new Object3D().add(...meshes);
  root.name = "bike";
  root.userData = { ...userData };
  return root;
}

function meshOn(skeleton: Skeleton, geometry: BufferGeometry, material: Material): SkinnedMesh {
  const mesh = new SkinnedMesh(geometry, material);
  mesh.name = `bike-${material.name}`;
  mesh.bindMode = DetachedBindMode;
  mesh.bind(skeleton, new Matrix4());
  mesh.boundingSphere = bounds;
  mesh.customDepthMaterial = shadowMaterial;
  return mesh;
}

/** Hangs each vertex on one joint. */
function moveWith(geometry: BufferGeometry, joints: ArrayLike<number>): BufferGeometry {
  const bones = new Uint8Array(4 * joints.length);
  const weights = new Uint8Array(4 * joints.length);
  for (let vertex = 0; vertex < joints.length; vertex++) {
    bones[4 * vertex] = joints[vertex];
    weights[4 * vertex] = 255;
  }
  return geometry
    .setAttribute("skinIndex", new BufferAttribute(bones, 4))
    .setAttribute("skinWeight", new BufferAttribute(weights, 4, true));
}

/** Joins the copies of an instanced mesh, such as a chain's links, into one geometry. */
function copiesOf({ geometry, count, instanceMatrix }: InstancedMesh): BufferGeometry {
  const place = new Matrix4();
  const link = geometry.setIndex(Array.from({ length: geometry.attributes.position.count }, (_, vertex) => vertex));
  return joinGeometries(
    Array.from({ length: count }, (_, i) => link.clone().applyMatrix4(place.fromArray(instanceMatrix.array, 16 * i))),
  )!;
}
