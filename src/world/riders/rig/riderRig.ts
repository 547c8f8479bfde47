import {
  type Bone,
  BufferAttribute,
  type BufferGeometry,
  DetachedBindMode,
  type Material,
  Matrix4,
  type MeshStandardMaterial,
  Object3D,
  type ShaderMaterial,
  SkinnedMesh,
  Sphere,
  Vector3,
} from "three";
import { Disposer } from "../../../core/disposer";
import { joinGeometries } from "../../mesh/joinGeometries";
import type { BodyMesh, RiderBodyModel } from "../body/riderBodyModel";
import { fadingShadow } from "../figure/seeThrough";
import { bindCanonical } from "./bindCanonical";
import { PosedBody } from "./posedBody";

export interface RigOptions {
  /** Material of the skin and of what is worn on it. */
  material: Material;
  /** Whether this is one's own figure, which is seen from near by for hours. */
  isFine?: boolean;
  isSlim?: boolean;
  /** Whether one sees through the figure. It has no shadow then. */
  isGhost?: boolean;
}

/**
 * Bounds that are wide enough for every pose. Otherwise three.js would work them out only once, from the first pose.
 */
const bounds = new Sphere(new Vector3(0, 0.95, 0), 1.3);
/**
 * Shadow materials: one for bodies, whose form can change, and one for gear. With the one that other shadows share,
 * three.js would look for another shader before and after each rider, in every frame.
 */
const [bodyShadow, gearShadow] = [fadingShadow(), fadingShadow()];

/**
 * Frees the shadow materials after a ride. They serve the next one too, but would otherwise keep this ride's renderer
 * in memory.
 */
export function releaseRiderShadows(): void {
  for (const material of [bodyShadow, gearShadow]) material.dispose();
  bodyShadow.map = null;
}

/** The figure of one rider: a body from a model with all that hangs on it, moved by bones of its own. */
export class RiderRig extends PosedBody {
  readonly object = new Object3D();
  readonly mesh: SkinnedMesh;
  readonly #owned = new Disposer();
  readonly #isGhost: boolean;
  readonly #near: BodyMesh;
  readonly #form: 0 | 1;
  /** Gear that `wear` will join into one mesh for each material. */
  readonly #gear = new Map<Material, BufferGeometry[]>();

  constructor(model: RiderBodyModel, { material, isFine = false, isSlim = false, isGhost = false }: RigOptions) {
    super(model);
    // The shadow's material has the mesh's texture from the start: otherwise three.js would add it in the first frame,
    // and link another shader.
    if (!isGhost) bodyShadow.map ??= (material as MeshStandardMaterial).map;
    this.#isGhost = isGhost;
    this.#near = isFine ? model.hd : model.low;
    this.#form = isSlim ? 1 : 0;
    this.mesh = this.#show(
      this.#near.geos[this.#form],
      isGhost ? this.#owned.own(twinOf(material as ShaderMaterial)) : material,
    );
    this.#owned.own(this.bones.skeleton);
  }

  override setScale(size: number): void {
    super.setScale(size);
    this.object.scale.setScalar(size);
  }

  /** Draws a plainer body from afar. Its face and build stay. */
  useFarBody(isFar: boolean): void {
    const { mesh } = this;
    const geometry = (isFar ? this.model.far : this.#near).geos[this.#form];
    if (mesh.geometry === geometry) return;
    const { morphTargetDictionary: before = {}, morphTargetInfluences: weights = [] } = mesh;
    mesh.geometry = geometry;
    mesh.updateMorphTargets();
    for (const [name, i] of Object.entries(mesh.morphTargetDictionary ?? {}))
      mesh.morphTargetInfluences![i] = weights[before[name]] ?? 0;
  }

  /**
   * Hangs something rigid on a bone, made to fit the resting body, with a normal and a colour for each vertex. All that
   * has one material becomes one mesh. What has a pivot can swing about it: turn the node that comes back.
   */
  attachPivot(boneName: string, geometry: BufferGeometry, material: Material, pivot?: Vector3): Bone {
    const { bone } = this.bones.info(boneName);
    const node = pivot ? this.bones.grow(boneName, pivot) : bone;
    const number = this.bones.skeleton.bones.indexOf(node);
    geometry.applyMatrix4(pivot ? new Matrix4().makeTranslation(pivot.clone().negate()) : this.model.toBind[number]);
    const { count } = geometry.attributes.position;
    const bones = new Uint8Array(4 * count);
    const weights = new Uint8Array(4 * count);
    for (let vertex = 0; vertex < count; vertex++) {
      bones[4 * vertex] = number;
      weights[4 * vertex] = 255;
    }
    geometry
      .setAttribute("skinIndex", new BufferAttribute(bones, 4))
      .setAttribute("skinWeight", new BufferAttribute(weights, 4, true));
    if (!geometry.index) geometry.setIndex(Array.from({ length: count }, (_, vertex) => vertex));
    this.#gear.set(material, [...(this.#gear.get(material) ?? []), geometry]);
    return node;
  }

  /** Lays something on the skin that moves with it, such as a zip. `places` are those on the resting body. */
  wearOnSkin(geometry: BufferGeometry, places: ArrayLike<number>, material: Material): SkinnedMesh {
    bindCanonical(geometry, places, this.model.toBind);
    const mesh = this.#show(this.#owned.own(geometry), material);
    mesh.castShadow = false;
    return mesh;
  }

  /** Puts on what has been attached. */
  wear(): SkinnedMesh[] {
    const meshes = [...this.#gear].map(([material, parts]) => {
      const joined = joinGeometries(parts);
      if (!joined) throw new Error("Parts of a rider's gear don't match.");
      for (const part of parts) part.dispose();
      return this.#show(this.#owned.own(joined), material);
    });
    this.#gear.clear();
    return meshes;
  }

  dispose(): void {
    this.#owned.dispose();
  }

  #show(geometry: BufferGeometry, material: Material): SkinnedMesh {
    const mesh = new SkinnedMesh(geometry, material);
    mesh.bindMode = DetachedBindMode;
    mesh.bind(this.bones.skeleton, new Matrix4());
    mesh.boundingSphere = bounds;
    mesh.castShadow = mesh.receiveShadow = !this.#isGhost;
    if (this.#isGhost) {
      mesh.renderOrder = 5;
      this.#hideInside(mesh, material);
    } else mesh.customDepthMaterial = geometry.morphAttributes.position ? bodyShadow : gearShadow;
    this.object.add(mesh);
    return mesh;
  }

  /**
   * Draws the depth of a ghost's mesh first, without colour, so that only its surface is seen. Otherwise thighs and
   * sleeves would glow inside the body.
   */
  #hideInside(mesh: SkinnedMesh, material: Material): void {
    const depth = mesh.clone();
    depth.material = this.#owned.own(
      Object.assign(twinOf(material as ShaderMaterial), { colorWrite: false, depthWrite: true }),
    );
    depth.renderOrder = 4;
    this.object.add(depth);
  }
}

/**
 * Copies a ghost's material. The copy shares its uniforms, so that both always look the same. The body has the copy,
 * gear and bike the original: with one for all, three.js would look for two shaders in every frame.
 */
function twinOf(material: ShaderMaterial): ShaderMaterial {
  const twin = material.clone();
  twin.uniforms = material.uniforms;
  return twin;
}
