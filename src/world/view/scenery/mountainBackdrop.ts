import type { FogExp2, Material, Mesh, Scene, Vector3 } from "three";
import { clamp } from "../../../core/numbers";
import { buildBackdrop } from "../../nature/backdrop/buildBackdrop";
import { coastBackdrop } from "../../nature/backdrop/coastBackdrop";
import type { RoutePath, WorldLayout } from "../../records";

const longRouteM = 15_000;
const kilometreM = 1000;

/** For each kilometre of a route, the lowest altitude within 3 km of it. */
export function lowestAround(route: RoutePath): number[] {
  return Array.from({ length: Math.ceil(route.length / kilometreM) + 1 }, (_, km) => {
    let lowest = Infinity;
    for (let d = (km - 3) * kilometreM; d <= (km + 3) * kilometreM; d += 100)
      lowest = Math.min(lowest, route.altAt(route.wrap(d)));
    return lowest;
  });
}

/** Distant mountains that come along with the camera. On a long climb they rise with the land. */
export class MountainBackdrop {
  readonly mesh: Mesh;
  readonly #lowest: readonly number[] | undefined;
  #y = 0;

  constructor(
    private readonly world: WorldLayout,
    scene: Scene,
    sunDir: Vector3,
    sunGlow: number,
    detail: 0 | 1,
  ) {
    const { theme, route } = world;
    this.mesh = buildBackdrop(
      theme,
      route.minAlt,
      (scene.fog as FogExp2).color,
      detail,
      sunDir,
      sunGlow,
      coastBackdrop(world),
    );
    this.#lowest = route.length > longRouteM ? lowestAround(route) : undefined;
    this.#y = this.#heightAt(0);
  }

  update(lapM: number, { x, z }: Vector3, stepS: number): void {
    this.#y += (this.#heightAt(lapM) - this.#y) * Math.min(1, 0.2 * stepS);
    this.mesh.position.set(x, this.#y, z);
  }

  dispose(): void {
    this.mesh.geometry.dispose();
    (this.mesh.material as Material).dispose();
  }

  #heightAt(lapM: number): number {
    const { route } = this.world;
    if (!this.#lowest) return 0;
    return this.#lowest[clamp(Math.round(route.wrap(lapM) / kilometreM), 0, this.#lowest.length - 1)] - route.minAlt;
  }
}
