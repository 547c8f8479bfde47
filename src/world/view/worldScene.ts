import { InstancedMesh, type LOD, type Material, MeshDepthMaterial, Object3D, Scene } from "three";

/** An object's parent, rotation and scale when its place was last computed. */
class Placed {
  #x = NaN;
  #y = NaN;
  #z = NaN;
  #w = NaN;
  #wide = NaN;
  #high = NaN;
  #deep = NaN;

  constructor(readonly parent: Object3D) {}

  /** Whether an object's own matrix has to be computed again. Far less work than computing it. */
  hasChanged({ position: { x, y, z }, quaternion, scale, matrix: { elements } }: Object3D): boolean {
    if (
      x === elements[12] &&
      y === elements[13] &&
      z === elements[14] &&
      quaternion.x === this.#x &&
      quaternion.y === this.#y &&
      quaternion.z === this.#z &&
      quaternion.w === this.#w &&
      scale.x === this.#wide &&
      scale.y === this.#high &&
      scale.z === this.#deep
    )
      return false;
    this.#x = quaternion.x;
    this.#y = quaternion.y;
    this.#z = quaternion.z;
    this.#w = quaternion.w;
    this.#wide = scale.x;
    this.#high = scale.y;
    this.#deep = scale.z;
    return true;
  }
}

/**
 * A scene of many things that stand still or are hidden. It computes where something is only when that may have
 * changed, and only once it is shown. A thing that has `matrixAutoUpdate` off has to set `matrixWorldNeedsUpdate` when
 * it moves.
 */
export class WorldScene extends Scene {
  readonly #placed = new WeakMap<Object3D, Placed>();
  /** Shadow materials for instances, without and with colours of their own. */
  readonly #shadows = [new MeshDepthMaterial(), new MeshDepthMaterial()] as const;

  constructor() {
    super();
    // Otherwise three.js takes the scene itself for moved, and all that is in it, in every frame.
    this.matrixAutoUpdate = false;
  }

  override updateMatrixWorld(force = false): void {
    this.#placeChildren(this, force);
  }

  #placeChildren(parent: Object3D, hasMoved: boolean): void {
    const { children } = parent;
    // Which level of a thing is shown is only known while it is drawn.
    const hasLevels = (parent as Partial<LOD>).isLOD === true;
    for (let i = 0; i < children.length; i++) {
      const child = children[i];
      if (child.visible || hasLevels) this.#place(child, parent, hasMoved);
      // A hidden object follows once it is shown.
      else if (hasMoved) child.matrixWorldNeedsUpdate = true;
    }
  }

  #place(object: Object3D, parent: Object3D, hasParentMoved: boolean): void {
    let placed = this.#placed.get(object);
    const isNew = placed?.parent !== parent;
    if (!placed || isNew) {
      this.#placed.set(object, (placed = new Placed(parent)));
      if (object instanceof InstancedMesh) this.#shade(object);
    }
    if (object.updateMatrixWorld !== Object3D.prototype.updateMatrixWorld) {
      // What has bones computes more than its place.
      object.updateMatrixWorld(hasParentMoved || isNew);
      return;
    }
    if (object.matrixAutoUpdate && placed.hasChanged(object)) object.updateMatrix();
    const hasMoved = hasParentMoved || isNew || object.matrixWorldNeedsUpdate;
    if (hasMoved) {
      object.matrixWorld.multiplyMatrices(parent.matrixWorld, object.matrix);
      object.matrixWorldNeedsUpdate = false;
    }
    this.#placeChildren(object, hasMoved);
  }

  /**
   * Gives instances a shadow material of their own. three.js has only one for all plain shadows, and would look for
   * another shader wherever instances follow single things, several times a frame.
   */
  #shade(mesh: InstancedMesh): void {
    if (!mesh.customDepthMaterial && [mesh.material].flat().every(hasPlainShadow))
      mesh.customDepthMaterial = this.#shadows[mesh.instanceColor ? 1 : 0];
  }
}

/** Whether a material covers its whole shape: one with holes needs a shadow of its own. */
const hasPlainShadow = ({ alphaTest, alphaToCoverage, clipShadows }: Material) =>
  alphaTest === 0 && !alphaToCoverage && !clipShadows;
