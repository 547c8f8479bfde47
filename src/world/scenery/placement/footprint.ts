import type { HousePlot } from "./housePlot";
import type { ModelSize } from "./modelShelf";
import type { Placed } from "./placed";

/** The ground below a thing. */
export function footprintOf({ x, z, yaw, scale }: Pick<Placed, "x" | "z" | "yaw" | "scale">, size: ModelSize): HousePlot {
  const [sx, , sz] = typeof scale === "number" ? [scale, scale, scale] : scale;
  return { x, z, yaw, w: size.x * sx, d: size.z * sz };
}

/** How deep two rectangles reach into each other, in metres; negative where at least so much lies between them. */
export function overlapM(a: HousePlot, b: HousePlot): number {
  const [awayX, awayZ] = [b.x - a.x, b.z - a.z];
  let least = Infinity;
  for (const yaw of [a.yaw, a.yaw + Math.PI / 2, b.yaw, b.yaw + Math.PI / 2]) {
    const [axisX, axisZ] = [Math.sin(yaw), Math.cos(yaw)];
    least = Math.min(least, halfAlong(a, yaw) + halfAlong(b, yaw) - Math.abs(awayX * axisX + awayZ * axisZ));
  }
  return least;
}

function halfAlong({ yaw, w, d }: HousePlot, direction: number): number {
  return (Math.abs(Math.sin(direction - yaw)) * w + Math.abs(Math.cos(direction - yaw)) * d) / 2;
}
