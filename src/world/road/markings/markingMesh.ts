import { BufferGeometry, Color, Float32BufferAttribute } from "three";
import type { RoutePath, RoutePoint } from "../../records";
import { roadHalfWidthM, roadProfileHeight } from "../../routes/roadProfile";
import { roadImageLengthM } from "../bakes/roadImage";
import type { SectionStart } from "../section/extrude";

/** Height of paint above the asphalt, unless a band has a height of its own. */
export const markingLiftM = 0.006;

export interface Band {
  /** Route distances, ascending. */
  stations: readonly number[];
  /** Metres from the road's middle, from left to right; `us` are their texture coordinates in the paint's mask. */
  lats: readonly number[];
  us: readonly number[];
  vOf: (distanceM: number) => number;
  color: number;
  liftM?: number;
}

/** Collects the painted strips of one section. */
export class MarkingMesh {
  readonly #positions: number[] = [];
  readonly #uvs: number[] = [];
  readonly #colours: number[] = [];
  readonly #grain: number[] = [];
  readonly #index: number[] = [];
  readonly #point: RoutePoint = { x: 0, z: 0, dirX: 0, dirZ: 0, alt: 0, grade: 0 };
  readonly #colour = new Color();

  constructor(
    readonly route: RoutePath,
    readonly start: SectionStart,
  ) {}

  band({ stations, lats, us, vOf, color, liftM = markingLiftM }: Band): void {
    const { r, g, b } = this.#colour.set(color);
    const first = this.#positions.length / 3;
    stations.forEach((d, k) => {
      const { x, z, dirX, dirZ, alt } = this.route.pointAt(d, this.#point);
      const v = vOf(d);
      lats.forEach((lat, i) => {
        this.#positions.push(
          x - lat * dirZ - this.start.x,
          alt + roadProfileHeight(lat) + liftM,
          z + lat * dirX - this.start.z,
        );
        this.#uvs.push(us[i], v);
        this.#colours.push(r, g, b);
        this.#grain.push((lat + roadHalfWidthM) / (2 * roadHalfWidthM), (d - this.start.uvM) / roadImageLengthM);
        if (k === 0 || i === 0) return;
        const here = first + k * lats.length + i;
        const behind = here - lats.length;
        this.#index.push(behind - 1, behind, here, behind - 1, here, here - 1);
      });
    });
  }

  /** Makes the geometry for the paint's material; undefined when nothing is painted. */
  geometry(): BufferGeometry | undefined {
    if (this.#index.length === 0) return undefined;
    const up = Array.from(this.#positions, (_, i) => (i % 3 === 1 ? 1 : 0));
    const geometry = new BufferGeometry()
      .setIndex(this.#index)
      .setAttribute("position", new Float32BufferAttribute(this.#positions, 3))
      .setAttribute("normal", new Float32BufferAttribute(up, 3))
      .setAttribute("uv", new Float32BufferAttribute(this.#uvs, 2))
      .setAttribute("color", new Float32BufferAttribute(this.#colours, 3))
      .setAttribute("aGrain", new Float32BufferAttribute(this.#grain, 2));
    geometry.computeBoundingSphere();
    return geometry;
  }
}
