import { BufferAttribute, BufferGeometry, Group, Mesh, MeshStandardMaterial } from "three";
import { Disposer } from "../../../core/disposer";
import type { WorldLayout } from "../../records";
import type { WaterView } from "../providers";

const cellM = 16;
const reachM = 1500;

/** Flat water wherever the ground says that there is some, so that shores can be judged. */
export class PlainWater implements WaterView {
  readonly group = new Group();
  readonly #world: WorldLayout;
  readonly #owned = new Disposer();
  readonly #material: MeshStandardMaterial;
  #around?: { x: number; z: number; free: () => void };

  constructor(world: WorldLayout) {
    this.#world = world;
    const { deep, ice } = world.theme.water;
    this.#material = this.#owned.own(new MeshStandardMaterial({ color: deep, roughness: ice ? 0.4 : 0.08 }));
    for (let river = 0; river < world.field.riverCount; river++)
      this.#owned.defer(this.#add(riverSurface(world, river)));
  }

  /** Covers the surroundings of a place. */
  stream(x: number, z: number): void {
    if (this.#around && Math.hypot(x - this.#around.x, z - this.#around.z) < 300) return;
    this.#around?.free();
    this.#around = { x, z, free: this.#add(stillWater(this.#world, x, z)) };
  }

  update(): void {}
  setLighting(): void {}
  setReflections(): void {}

  dispose(): void {
    this.#around?.free();
    this.#owned.dispose();
  }

  /**
   * Adds triangles to the picture, and returns a function that removes them. Their vertices are measured from the first
   * one.
   */
  #add(places: readonly number[]): () => void {
    const [x0 = 0, , z0 = 0] = places;
    const geometry = new BufferGeometry()
      .setAttribute(
        "position",
        new BufferAttribute(
          Float32Array.from(places, (value, i) => value - [x0, 0, z0][i % 3]),
          3,
        ),
      )
      .setAttribute(
        "normal",
        new BufferAttribute(
          Float32Array.from(places, (_, i) => (i % 3 === 1 ? 1 : 0)),
          3,
        ),
      );
    const mesh = new Mesh(geometry, this.#material);
    mesh.position.set(x0, 0, z0);
    this.group.add(mesh);
    return () => {
      mesh.removeFromParent();
      geometry.dispose();
    };
  }
}

/** Lakes, ponds and the sea: squares that reach a little under the shore. */
function stillWater({ field }: WorldLayout, x: number, z: number): number[] {
  const places: number[] = [];
  const [x0, z0] = [x, z].map((at) => Math.floor((at - reachM) / cellM) * cellM);
  for (let ax = x0; ax < x + reachM; ax += cellM) {
    for (let az = z0; az < z + reachM; az += cellM) {
      const level = field.waterAt(ax + cellM / 2, az + cellM / 2);
      if (level === undefined) continue;
      const [bx, bz] = [ax + cellM, az + cellM];
      places.push(ax, level, az, ax, level, bz, bx, level, bz, ax, level, az, bx, level, bz, bx, level, az);
    }
  }
  return places;
}

/** A ribbon along the river that reaches a little under its banks. */
function riverSurface({ field }: WorldLayout, river: number): number[] {
  const { xs, zs, alts } = field.riverPath(river);
  const half = field.riverWidth(river) / 2 + 6;
  const bank = (k: number, side: number) => {
    const [from, to] = [Math.max(0, k - 1), Math.min(xs.length - 1, k + 1)];
    const [dx, dz] = [xs[to] - xs[from], zs[to] - zs[from]];
    const share = (side * half) / Math.hypot(dx, dz);
    return [xs[k] - dz * share, alts[k], zs[k] + dx * share];
  };
  return Array.from(xs)
    .slice(1)
    .flatMap((_, k) => {
      const [left, right, leftNext, rightNext] = [bank(k, -1), bank(k, 1), bank(k + 1, -1), bank(k + 1, 1)];
      return [...left, ...right, ...rightNext, ...left, ...rightNext, ...leftNext];
    });
}
