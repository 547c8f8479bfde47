import { Vector3 } from "three";
import type { RoutePath } from "../../records";
import type { TunnelLine } from "../../shaders/tunnelLight";

/** The tunnels of a route, of which the nearest one is lit. */
export class TunnelsAhead {
  readonly #lines: readonly TunnelLine[];

  constructor(route: RoutePath) {
    const placeAt = (distanceM: number) => {
      const { x, z, alt } = route.pointAt(distanceM);
      return new Vector3(x, alt, z);
    };
    this.#lines = route.tunnels.map(([from, to]) => ({ start: placeAt(from), end: placeAt(to) }));
  }

  nearest(x: number, z: number): TunnelLine | undefined {
    let nearest: TunnelLine | undefined;
    let leastM = Infinity;
    for (const line of this.#lines) {
      const { start, end } = line;
      const awayM = Math.min(Math.hypot(start.x - x, start.z - z), Math.hypot(end.x - x, end.z - z));
      if (awayM >= leastM) continue;
      leastM = awayM;
      nearest = line;
    }
    return nearest;
  }
}
