import { isDryAndLevel } from "../../landscape/groundUse";
import type { Place } from "../../records";
import { putFence } from "../placement/fence";
import type { SectionPlacer } from "../placement/sectionPlacer";

export interface PenFence {
  name: string;
  lengthM: number;
}
interface PenPiece {
  place: Place;
  yaw: number;
}

const fromRoadM = 7.6;
const sunkM = 0.05;
const steepest = 0.45;

/** A square of fences around a place, closed at its corners. Undefined where something is in the way. */
export function penPieces(
  placer: SectionPlacer,
  [x, z]: Place,
  angle: number,
  halfM: number,
  { lengthM }: PenFence,
): PenPiece[] | undefined {
  const count = Math.ceil((2 * halfM) / lengthM - 0.5);
  const edgeM = (count * lengthM) / 2;
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)];
  const pieces: PenPiece[] = [];
  for (let i = 0; i < count; i++) {
    const along = -edgeM + (i + 0.5) * lengthM;
    for (const side of [-edgeM, edgeM]) {
      // One after the other around the square: pieces have a post at one end only, and each corner needs one.
      const turn = side < 0 ? 0 : Math.PI;
      pieces.push(
        { place: [x + along * cos - side * sin, z + along * sin + side * cos], yaw: turn - angle },
        { place: [x + side * cos - along * sin, z + side * sin + along * cos], yaw: turn + Math.PI / 2 - angle },
      );
    }
  }
  return pieces.every((piece) => canStand(placer, piece, lengthM)) ? pieces : undefined;
}

export function putPen(placer: SectionPlacer, pieces: readonly PenPiece[], { name, lengthM }: PenFence): void {
  for (const {
    place: [x, z],
    yaw,
  } of pieces)
    putFence(placer, name, x, z, yaw, lengthM, -sunkM);
}

function canStand(placer: SectionPlacer, { place: [x, z], yaw }: PenPiece, lengthM: number): boolean {
  const {
    world,
    ground: { road },
    groundAt,
  } = placer;
  if (
    world.grid.dRoadAt(x, z) < fromRoadM ||
    placer.ground.isTaken(x, z, 0.3) ||
    road.has(x, z, lengthM / 2, lengthM / 2) ||
    !isDryAndLevel(world, x, z, { aboveWaterM: 0 }, groundAt)
  )
    return false;
  const [endX, endZ] = [(Math.cos(yaw) * lengthM) / 2, (-Math.sin(yaw) * lengthM) / 2];
  return Math.abs(groundAt(x + endX, z + endZ) - groundAt(x - endX, z - endZ)) < steepest * lengthM;
}
