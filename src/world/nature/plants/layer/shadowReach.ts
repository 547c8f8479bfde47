import { type Box3, type BufferGeometry, type InstancedMesh, type OrthographicCamera, Vector3 } from "three";

/** How many of a mesh's instances cast a shadow, and how many of them into the sharp map around the rider. They stand first in its lists, the latter before the others. */
export interface Casting {
  mesh: InstancedMesh;
  casting: number;
  sharp: number;
}

/** Which plants may be seen in the sharp shadow map around the rider. It is small, and drawn in each frame. */
export class ShadowReach {
  /** Of the narrowest map so far. */
  #sharp: OrthographicCamera | undefined;
  /** Where that map was when `touches` began to answer. */
  readonly #askedAt = new Vector3();
  readonly #box: Box3;

  /** `marginM` is how far the map may move before the answer is asked for again. */
  constructor(
    geometry: BufferGeometry,
    private readonly marginM: number,
  ) {
    geometry.computeBoundingBox();
    this.#box = geometry.boundingBox!;
  }

  /** Before all plants are asked for anew. */
  ask(): void {
    if (this.#sharp) this.#askedAt.copy(this.#sharp.position);
  }

  /** Takes a plant from its tile's list. Before any map was drawn, everything may. */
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
      // The map may have jumped since, or moved on for many slow frames: then nobody knows what it sees.
      const isKnown = camera === this.#sharp && camera.position.distanceToSquared(this.#askedAt) <= this.marginM ** 2;
      mesh.count = isKnown ? of.sharp : of.casting;
    };
    mesh.onAfterShadow = () => {
      mesh.count = shown;
    };
  }
}
