import { type Box3, type BufferGeometry, type InstancedMesh, type OrthographicCamera, Vector3 } from "three";

/**
 * How many of a mesh's instances cast a shadow, and how many of those into the sharp map around the rider. They stand
 * first in the mesh's lists, those for the sharp map before the others.
 */
export interface Casting {
  mesh: InstancedMesh;
  casting: number;
  sharp: number;
}

/** Which plants may be seen in the sharp shadow map around the rider. It is small, and drawn in each frame. */
export class ShadowReach {
  /** Camera of the narrowest shadow map so far, which is the sharp one. */
  #sharp: OrthographicCamera | undefined;
  /** Where that camera was at the last `ask`; the answers of `touches` are for that place. */
  readonly #askedAt = new Vector3();
  readonly #box: Box3;

  /** `marginM` is how far the map may move before the answers of `touches` no longer hold. */
  constructor(
    geometry: BufferGeometry,
    private readonly marginM: number,
  ) {
    geometry.computeBoundingBox();
    this.#box = geometry.boundingBox!;
  }

  /** Notes where the sharp map is, before `touches` is called for all plants. */
  ask(): void {
    if (this.#sharp) this.#askedAt.copy(this.#sharp.position);
  }

  /** Whether a plant of a tile's list may be seen in the sharp map. Before any map was drawn, all may. */
  touches(items: Float32Array, at: number): boolean {
    if (!this.#sharp) return true;
    const x = items[at];
    const y = items[at + 1];
    const z = items[at + 2];
    const scale = items[at + 4];
    const {
      right,
      top,
      matrixWorldInverse: { elements: e },
    } = this.#sharp;
    const { min, max } = this.#box;
    const aroundM = Math.max(max.x, -min.x, max.z, -min.z) * scale + this.marginM;
    const across = e[0] * x + e[4] * y + e[8] * z + e[12];
    const along = e[1] * x + e[5] * y + e[9] * z + e[13];
    return Math.abs(across) < right + aroundM && along < top + aroundM && along + e[5] * max.y * scale > -top - aroundM;
  }

  /** Lets a mesh draw into each shadow map only what belongs there. */
  bind(of: Casting): void {
    const { mesh } = of;
    let shown = 0;
    mesh.onBeforeShadow = (_renderer, _scene, _camera, map) => {
      const camera = map as OrthographicCamera;
      if (!this.#sharp || camera.right < this.#sharp.right) this.#sharp = camera;
      shown = mesh.count;
      // The map may have jumped since `ask`, or moved on for many slow frames. Nobody knows what it sees then, so all
      // that cast a shadow are drawn.
      const isKnown = camera === this.#sharp && camera.position.distanceToSquared(this.#askedAt) <= this.marginM ** 2;
      mesh.count = isKnown ? of.sharp : of.casting;
    };
    mesh.onAfterShadow = () => {
      mesh.count = shown;
    };
  }
}
