import type { HousePlot } from "./housePlot";
import type { ModelSize } from "./modelShelf";
import type { Placed } from "./placed";
import { routePlace } from "../../routes/routePlace";
import type { SectionPlacer } from "./sectionPlacer";

const gapM = 0.1;
/** Metres beyond which two things never touch. */
const nearM = 30;

/** The ground below a thing. */
export function footprintOf(
  { x, z, yaw, scale }: Pick<Placed, "x" | "z" | "yaw" | "scale">,
  size: ModelSize,
): HousePlot {
  const [sx, , sz] = typeof scale === "number" ? [scale, scale, scale] : scale;
  return { x, z, yaw, w: size.x * sx, d: size.z * sz };
}

/**
 * How deep two rectangles reach into each other, in metres. Negative if they don't touch: then they are at least that
 * far apart.
 */
export function overlapM(a: HousePlot, b: HousePlot): number {
  const [awayX, awayZ] = [b.x - a.x, b.z - a.z];
  let least = Infinity;
  for (const yaw of [a.yaw, a.yaw + Math.PI / 2, b.yaw, b.yaw + Math.PI / 2]) {
    const [axisX, axisZ] = [Math.sin(yaw), Math.cos(yaw)];
    least = Math.min(least, halfAlong(a, yaw) + halfAlong(b, yaw) - Math.abs(awayX * axisX + awayZ * axisZ));
  }
  return least;
}

/** Whether a piece of ground reaches into a post, a wall or a fence of the road. */
export function isInRoadside(placer: SectionPlacer, ground: HousePlot, marginM = 0): boolean {
  const { x, z } = ground;
  const place = routePlace(placer.world, x, z);
  if (!place) return false;
  const along = placer.ground.roadYaw(place.d);
  return placer.ground.road.has(
    x,
    z,
    halfAlong(ground, along) + marginM,
    halfAlong(ground, along + Math.PI / 2) + marginM,
  );
}

/** Whether a piece of ground reaches into something that was placed, or lies closer to it than `gapM`. */
export function isInThings({ placed, shelf }: SectionPlacer, ground: HousePlot): boolean {
  return placed.some(
    (other) =>
      Math.abs(other.x - ground.x) + Math.abs(other.z - ground.z) < nearM &&
      overlapM(ground, footprintOf(other, shelf.size(other.name)!)) > -gapM,
  );
}

/** How far a rectangle reaches from its middle in a direction, which is given as a yaw. */
function halfAlong({ yaw, w, d }: HousePlot, direction: number): number {
  return (Math.abs(Math.sin(direction - yaw)) * w + Math.abs(Math.cos(direction - yaw)) * d) / 2;
}
