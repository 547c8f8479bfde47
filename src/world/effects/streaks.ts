import { BufferAttribute, BufferGeometry, DoubleSide, DynamicDrawUsage, Mesh, MeshBasicMaterial } from "three";
import { Disposer } from "../../core/disposer";
import { dotTexture, lightOnRoad } from "./celebration/cheerMaterials";

const corners = 8;

/**
 * Thin light in the air, along the z axis. Each streak is two bands that cross, so that it is as wide from all sides;
 * it fades towards its ends.
 */
export class Streaks {
  readonly mesh: Mesh<BufferGeometry, MeshBasicMaterial>;
  readonly #owned = new Disposer();
  readonly #places: Float32Array;
  readonly #colours: Float32Array;

  constructor(
    count: number,
    private readonly widthM: number,
  ) {
    this.#places = new Float32Array(3 * corners * count);
    this.#colours = new Float32Array(3 * corners * count);
    const geometry = this.#owned.own(new BufferGeometry());
    geometry.setAttribute("position", new BufferAttribute(this.#places, 3).setUsage(DynamicDrawUsage));
    geometry.setAttribute("color", new BufferAttribute(this.#colours, 3).setUsage(DynamicDrawUsage));
    geometry.setAttribute(
      "uv",
      new BufferAttribute(
        Float32Array.from({ length: 2 * corners * count }, (_, i) => (i % 2 ? Math.floor(i / 4) % 2 : (i / 2) % 2)),
        2,
      ),
    );
    geometry.setIndex(
      Array.from({ length: 2 * count }, (_, band) => [0, 1, 2, 1, 3, 2].map((corner) => 4 * band + corner)).flat(),
    );
    const material = this.#owned.own(
      new MeshBasicMaterial({
        ...lightOnRoad,
        map: this.#owned.own(dotTexture()),
        vertexColors: true,
        side: DoubleSide,
        forceSinglePass: true,
      }),
    );
    this.mesh = Object.assign(new Mesh(geometry, material), { frustumCulled: false, visible: false, renderOrder: 2 });
  }

  /** Places a streak: its head, and its tail `lengthM` behind that. */
  put(i: number, x: number, y: number, z: number, lengthM: number): void {
    const half = this.widthM / 2;
    for (let k = 0; k < corners; k++) {
      const at = 3 * (corners * i + k);
      const aside = k % 2 ? half : -half;
      this.#places[at] = x + (k < 4 ? aside : 0);
      this.#places[at + 1] = y + (k < 4 ? 0 : aside);
      this.#places[at + 2] = z - (k % 4 < 2 ? 0 : lengthM);
    }
  }

  paintHead(i: number, r: number, g: number, b: number): void {
    this.#paint(i, 0, r, g, b);
  }
  paintTail(i: number, r: number, g: number, b: number): void {
    this.#paint(i, 2, r, g, b);
  }

  /** Shows the streaks. Call it after all of them have their places and colours. */
  show(): void {
    const { attributes } = this.mesh.geometry;
    attributes.position.needsUpdate = attributes.color.needsUpdate = true;
    this.mesh.visible = true;
  }

  dispose(): void {
    this.#owned.dispose();
  }

  #paint(i: number, from: number, r: number, g: number, b: number): void {
    for (let k = from; k < corners; k += 4) {
      for (let at = 3 * (corners * i + k), end = at + 6; at < end; at += 3) {
        this.#colours[at] = r;
        this.#colours[at + 1] = g;
        this.#colours[at + 2] = b;
      }
    }
  }
}
