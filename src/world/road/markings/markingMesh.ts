import { BufferGeometry, Color, Float32BufferAttribute } from "three";
import type { RoutePath, RoutePoint } from "../../records";
import { roadHalfWidthM, roadProfileHeight } from "../../routes/roadProfile";
import { roadImageLengthM } from "../bakes/roadImage";
import type { SectionStart } from "../section/extrude";

/** Paint lies this far above the asphalt. */
export const markingLiftM = 0.006;

export interface Band {
  /** Route distances, ascending. */
  stations: readonly number[];
  /** Places across the road from left to right, and their u in the mask of the paint. */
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

  /** For the paint's material. Undefined when nothing is painted. */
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
