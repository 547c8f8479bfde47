import type { SectionPlacer } from "./sectionPlacer";

/** Steepest ground that gets fences, as rise by length. */
const steepest = 0.5;

/** Factor by which the pieces of a fence may be stretched, so that it needs fewer of them. */
const stretched = 1.3;

/** Returns about how long the pieces of a fence are. Undefined for fences that the world doesn't have. */
export function fencePieceM({ shelf }: Pick<SectionPlacer, "shelf">, name: string): number | undefined {
  const span = shelf.span(name);
  return span && stretched * span.len;
}

/**
 * Puts one piece of a fence, hedge or barrier on the ground below both of its ends. It lies along (cos yaw, −sin yaw).
 */
export function putFence(
  placer: SectionPlacer,
  name: string,
  x: number,
  z: number,
  yaw: number,
  lengthM: number,
  aboveM = 0,
  isFar = false,
): boolean {
  const span = placer.shelf.span(name);
  if (!span) return false;
  const [endX, endZ] = [(Math.cos(yaw) * lengthM) / 2, (-Math.sin(yaw) * lengthM) / 2];
  const from = placer.groundAt(x - endX, z - endZ);
  const to = placer.groundAt(x + endX, z + endZ);
  const rise = (to - from) / lengthM;
  if (Math.abs(rise) > steepest) return false;
  const stretch = lengthM / span.len;
  // A model that lies along its z axis can't climb.
  return span.turn === 0
    ? placer.put(name, x, z, yaw, [stretch, 1, 1], aboveM, (from + to) / 2, { rise, isFar })
    : placer.put(name, x, z, yaw + span.turn, [1, 1, stretch], aboveM, Math.min(from, to), { isFar });
}
