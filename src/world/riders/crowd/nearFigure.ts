import { BackSide, BufferAttribute, BufferGeometry, DetachedBindMode, Matrix4, MeshDepthMaterial, type Object3D, Skeleton, SkinnedMesh, Sphere, Vector3 } from "three";
import { clone } from "three/addons/utils/SkeletonUtils.js";
import type { BakedStyle } from "./bake/bakeStyle";
import { partsFor, personMesh } from "./bake/personMesh";
import { Poser } from "./bake/poser";
import { NearMaterial } from "./crowdMaterial";
import { peopleOnCard } from "./onCard";
import type { Person } from "./person";

const geometries = new WeakMap<BakedStyle, BufferGeometry>();
let shadow: MeshDepthMaterial | undefined;

/** Somebody close by, moved by bones: baked places are coarse, and faces would tremble. */
export class NearFigure {
  readonly mesh: SkinnedMesh;
  person: Person | undefined;
  readonly #material: NearMaterial;
  readonly #poser: Poser;
  readonly #place = new Matrix4();
  readonly #skeleton: Skeleton;

  constructor(private readonly baked: BakedStyle, castsShadows: boolean) {
    // Its bones stand beside the scene, in its own space: far out in a world, numbers on the graphics card are too coarse for faces.
    const figure = clone(baked.template);
    const { bones, geometry } = nearGeometry(baked, figure);
    this.#poser = new Poser(figure, baked.animations);
    this.#material = new NearMaterial(baked.map);
    this.mesh = new SkinnedMesh(geometry, this.#material.material);
    this.mesh.bindMode = DetachedBindMode;
    this.#skeleton = new Skeleton(bones.map(({ bone }) => bone), bones.map(({ inverse }) => inverse));
    this.mesh.bind(this.#skeleton, new Matrix4());
    this.mesh.boundingSphere = new Sphere(new Vector3(), Infinity);
    this.mesh.customDepthMaterial = shadow ??= peopleOnCard.keep(new MeshDepthMaterial({ side: BackSide }));
    this.mesh.frustumCulled = this.mesh.matrixAutoUpdate = this.mesh.visible = false;
    this.mesh.castShadow = castsShadows;
    this.mesh.receiveShadow = true;
  }

  take(person: Person): void {
    this.person = person;
    person.figure = this;
    this.#material.tint(person.tints);
    this.mesh.visible = true;
  }

  release(): void {
    if (this.person) this.person.figure = undefined;
    this.person = undefined;
    this.mesh.visible = false;
  }

  pose({ x, y, z, dirRad, scale, clip, phase }: Person): void {
    this.#poser.pose(clip, phase);
    this.#place.makeRotationY(dirRad).scale(size.setScalar(scale)).setPosition(x, y, z);
    this.mesh.matrix.multiplyMatrices(this.#place, this.baked.fit);
    this.mesh.matrixWorldNeedsUpdate = true;
  }

  dispose(): void {
    this.release();
    this.#poser.dispose();
    this.#material.dispose();
    this.#skeleton.dispose();
  }
}

const size = new Vector3();

function nearGeometry(baked: BakedStyle, figure: Object3D) {
  const mesh = personMesh(partsFor(figure, "hi"));
  let geometry = geometries.get(baked);
  if (!geometry) {
    const vids = new Float32Array(2 * mesh.count);
    for (let i = 0; i < mesh.count; i++) vids[2 * i + 1] = mesh.slots[i];
    geometry = new BufferGeometry()
      .setAttribute("position", new BufferAttribute(mesh.positions, 3))
      .setAttribute("normal", new BufferAttribute(mesh.normals, 3))
      .setAttribute("uv", new BufferAttribute(mesh.uvs, 2))
      .setAttribute("color", new BufferAttribute(mesh.colours, 3))
      .setAttribute("aMean", new BufferAttribute(mesh.means, 3))
      .setAttribute("aVid", new BufferAttribute(vids, 2))
      .setAttribute("skinIndex", new BufferAttribute(mesh.joints, 4))
      .setAttribute("skinWeight", new BufferAttribute(mesh.weights, 4))
      .setIndex(mesh.index);
    geometries.set(baked, peopleOnCard.keep(geometry));
  }
  return { bones: mesh.bones, geometry };
}
