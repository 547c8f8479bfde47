import type { RoutePath } from "../../world/records";

export const mapSize = 120;
const margin = 18;
const mostPoints = 180;

/** Fits a route and its side roads into the small map. */
export class MapPathCache {
  readonly #paths = new WeakMap<RoutePath, string>();
  readonly #scale: number;
  readonly #left: number;
  readonly #top: number;

  constructor(route: RoutePath, roads: readonly RoutePath[]) {
    const boxes = [route, ...roads].map((path) => path.bounds());
    const minX = Math.min(...boxes.map((box) => box.minX));
    const minZ = Math.min(...boxes.map((box) => box.minZ));
    const width = Math.max(...boxes.map((box) => box.maxX)) - minX;
    const depth = Math.max(...boxes.map((box) => box.maxZ)) - minZ;
    this.#scale = Math.max(
      0.000001,
      Math.min((mapSize - margin) / Math.max(1, width), (mapSize - margin) / Math.max(1, depth)),
    );
    this.#left = mapSize / 2 - (minX + width / 2) * this.#scale;
    this.#top = mapSize / 2 - (minZ + depth / 2) * this.#scale;
  }

  x(worldX: number): number {
    return this.#left + worldX * this.#scale;
  }
  y(worldZ: number): number {
    return this.#top + worldZ * this.#scale;
  }

  path(route: RoutePath): string {
    const known = this.#paths.get(route);
    if (known !== undefined) return known;
    const step = Math.max(1, Math.ceil(route.count / mostPoints));
    const samples = Array.from({ length: Math.ceil(route.count / step) }, (_, i) => i * step);
    if (!route.loop && samples.at(-1) !== route.count - 1) samples.push(route.count - 1);
    const points = samples.map((i) => `${this.x(route.xs[i]).toFixed(1)} ${this.y(route.zs[i]).toFixed(1)}`);
    const made = `M${points.join("L")}${route.loop ? "Z" : ""}`;
    this.#paths.set(route, made);
    return made;
  }
}
