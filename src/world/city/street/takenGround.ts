import type { Circle } from "../../records";

type Spot = Pick<Circle, "x" | "z">;

interface Taken extends Spot {
  cos: number;
  sin: number;
  halfX: number;
  halfZ: number;
  reachM: number;
}

/** Ground on which something stands in a street already: nothing else may stand there, and nobody walk. */
export class TakenGround {
  readonly #list: Taken[] = [];

  /** Takes a rectangle around a spot. `yaw` turns its x axis as it does in a builder's frame. */
  take({ x, z }: Spot, yaw: number, wide: number, deep = wide): void {
    this.#list.push({
      x,
      z,
      cos: Math.cos(yaw),
      sin: Math.sin(yaw),
      halfX: wide / 2,
      halfZ: deep / 2,
      reachM: Math.hypot(wide, deep) / 2,
    });
  }

  /** Frees the ground that was taken around exactly this spot. */
  leave({ x, z }: Spot): void {
    const i = this.#list.findIndex((taken) => taken.x === x && taken.z === z);
    if (i >= 0) this.#list.splice(i, 1);
  }

  /** Returns the taken ground that reaches into a circle. */
  within({ x, z }: Spot, radius: number): TakenGround {
    const near = new TakenGround();
    for (const taken of this.#list)
      if ((x - taken.x) ** 2 + (z - taken.z) ** 2 < (taken.reachM + radius) ** 2) near.#list.push(taken);
    return near;
  }

  /** Whether something round has room there. */
  hasRoom({ x, z }: Spot, radius: number): boolean {
    for (const taken of this.#list) {
      const dx = x - taken.x;
      const dz = z - taken.z;
      const reachM = taken.reachM + radius;
      if (dx * dx + dz * dz >= reachM * reachM) continue;
      const outX = Math.max(0, Math.abs(dx * taken.cos + dz * taken.sin) - taken.halfX);
      const outZ = Math.max(0, Math.abs(dz * taken.cos - dx * taken.sin) - taken.halfZ);
      if (outX * outX + outZ * outZ < radius * radius) return false;
    }
    return true;
  }
}
