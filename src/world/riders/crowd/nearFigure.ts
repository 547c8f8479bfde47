import {
  BackSide,
  Bone,
  BufferAttribute,
  BufferGeometry,
  DetachedBindMode,
  Matrix4,
  MeshDepthMaterial,
  Skeleton,
  SkinnedMesh,
  Sphere,
  type Texture,
  Vector3,
} from "three";
import type { BakedStyle } from "./bake/bakeStyle";
import { boneSize } from "./bake/skinning";
import { NearMaterial } from "./crowdMaterial";
import { peopleOnCard } from "./onCard";
import { type Person, writeStand } from "./person";

const geometries = new WeakMap<BakedStyle, BufferGeometry>();
/**
 * Shadow materials by whether a figure has a map. three.js hands that map to the shadow, which then needs another
 * shader: each is prepared as it will be drawn.
 */
const shadows = new Map<boolean, MeshDepthMaterial>();

/** Skeleton that moves by the baked poses. Its bones only tell how many there are. */
class BakedSkeleton extends Skeleton {
  constructor(private readonly baked: BakedStyle) {
    const bones = baked.mesh.bones.map(() => new Bone());
    super(
      bones,
      bones.map(() => new Matrix4()),
    );
  }

  /** Mixes two baked frames, as the shader of the crowd does it. */
  stand({ shown }: Person): void {
    const {
      boneMatrices,
      baked: { poses },
      bones: { length },
    } = this;
    const start = shown[0];
    const frames = shown[1];
    const at = shown[2] * frames;
    const first = Math.floor(at) % frames;
    const share = at - Math.floor(at);
    const a = (start + first) * length * boneSize;
    const b = (start + ((first + 1) % frames)) * length * boneSize;
    for (let from = 0, to = 0; from < length * boneSize; from += 3, to += 4) {
      for (let row = 0; row < 3; row++)
        boneMatrices![to + row] = poses[a + from + row] * (1 - share) + poses[b + from + row] * share;
      // Only the last column, the bone's place, ends in 1.
      boneMatrices![to + 3] = to % 16 === 12 ? 1 : 0;
    }
    if (this.boneTexture) this.boneTexture.needsUpdate = true;
  }

  override update(): void {}
}

/** Somebody close by, with a body of their own: with a crowd's coarse places, faces would tremble. */
export class NearFigure {
  readonly mesh: SkinnedMesh;
  person: Person | undefined;
  readonly #material: NearMaterial;
  readonly #skeleton: BakedSkeleton;

  constructor(baked: BakedStyle, castsShadows: boolean) {
    this.#material = new NearMaterial(baked);
    const mesh = (this.mesh = new SkinnedMesh(geometryOf(baked), this.#material.material));
    this.#skeleton = new BakedSkeleton(baked);
    mesh.bindMode = DetachedBindMode;
    mesh.bind(this.#skeleton, new Matrix4());
    // Without a bounding sphere, three.js poses every vertex for one in the first frame.
    mesh.boundingSphere = new Sphere(new Vector3(0, baked.style.heightM / 2, 0), baked.style.heightM);
    mesh.customDepthMaterial = shadowOf(baked.map);
    mesh.frustumCulled = mesh.matrixAutoUpdate = mesh.visible = false;
    mesh.castShadow = castsShadows;
    mesh.receiveShadow = true;
  }

  take(person: Person): void {
    this.person = person;
    person.figure = this;
    this.#material.dress(person);
    this.mesh.visible = true;
  }

  release(): void {
    if (this.person) this.person.figure = undefined;
    this.person = undefined;
    this.mesh.visible = false;
  }

  pose(person: Person): void {
    writeStand(this.mesh.matrix.elements, 0, person, person.scale);
    this.mesh.matrixWorldNeedsUpdate = true;
    this.#skeleton.stand(person);
  }

  dispose(): void {
    this.release();
    this.#material.dispose();
    this.#skeleton.dispose();
  }
}

/** Geometry of the full form alone. */
function geometryOf(baked: BakedStyle): BufferGeometry {
  const known = geometries.get(baked);
  if (known) return known;
  const { positions, normals, uvs, colours, means, joints, weights, index, full } = baked.mesh;
  const part = (array: Float32Array | Uint16Array, size: number) =>
    new BufferAttribute(array.subarray(0, size * full.count), size);
  const geometry = new BufferGeometry()
    .setAttribute("position", part(positions, 3))
    .setAttribute("normal", part(normals, 3))
    .setAttribute("uv", part(uvs, 2))
    .setAttribute("color", part(colours, 3))
    .setAttribute("aMean", part(means, 3))
    .setAttribute(
      "aVid",
      new BufferAttribute((baked.geometry.attributes.aVid.array as Float32Array).subarray(0, 4 * full.count), 4),
    )
    .setAttribute("skinIndex", part(joints, 4))
    .setAttribute("skinWeight", part(weights, 4))
    .setIndex(index.slice(0, full.index));
  geometries.set(baked, peopleOnCard.keep(geometry));
  return geometry;
}

function shadowOf(map: Texture | undefined): MeshDepthMaterial {
  const hasMap = map !== undefined;
  let shadow = shadows.get(hasMap);
  if (!shadow)
    shadows.set(hasMap, (shadow = peopleOnCard.keep(new MeshDepthMaterial({ side: BackSide, map: map ?? null }))));
  return shadow;
}
