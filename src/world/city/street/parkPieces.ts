import { oncePer } from "../../../core/oncePer";
import { isClearOf } from "../../landscape/groundUse";
import type { Circle, Side, WorldLayout, WorldSection } from "../../records";
import { villageCircles } from "../../routes/villageReach";
import { cityReserves } from "../sites/cityReserves";
import { cityRowAt } from "../sites/cityRowAt";
import { isRiverside } from "./riverside";
import { sideFrame, spotAt } from "./streetLifeContext";

/** A stretch of road without houses on one side, with a path along a lawn. */
export interface ParkPiece {
  /** Route distance at which it begins, and its number, counted from the route's start. */
  d: number;
  k: number;
  side: Side;
  /** Whether there is a vegetable garden behind the path. */
  isGarden: boolean;
}

export const parkPieceM = 14;
/** Inner and outer edge of the path, as distances from the road's middle. The land has no grass there. */
export const parkPathM = [19.4, 22.8] as const;
/** Distance from the road's middle to the middle of a garden, and half of its depth. */
export const gardenM = { out: 35, halfDepth: 8 } as const;
const sides = [1, -1] as const;
/** Number of pieces in a row of gardens. */
const gardenRow = 9;
const gardenRadiusM = 10.5;

const takenPlaces = oncePer((world: WorldLayout): readonly Circle[] => [
  ...cityReserves(world),
  ...world.scenery.citySites().filter(({ r }) => r > 0),
  ...villageCircles(world, 30),
]);

/** Finds the pieces of park that begin in a section. */
export function parkPieces(world: WorldLayout, { a, b }: Pick<WorldSection, "a" | "b">): ParkPiece[] {
  const { def, route, bridges, grid, field } = world;
  if (!def.city) return [];
  const { rows } = def.city;
  const taken = takenPlaces(world);
  const pieces: ParkPiece[] = [];
  for (let k = Math.ceil(a / parkPieceM); k * parkPieceM < b && (k + 1) * parkPieceM < route.length; k++) {
    const d = k * parkPieceM;
    if (bridges.spansIn(d - 60, d + 60).length > 0) continue;
    for (const side of sides) {
      const frame = sideFrame(world, d + parkPieceM / 2, side);
      if (
        [d, d + parkPieceM].some((at) => cityRowAt(rows, at / route.length, side)) ||
        isRiverside({ w: world }, frame)
      )
        continue;
      /** Whether nothing else is there, neither another road nor the inside of this one's bend. */
      const isOpen = (outM: number, halfM: number) =>
        [-7, 0, 7].every((along) => {
          const { x, z } = spotAt(frame, outM, along);
          return (
            grid.dRoadAt(x, z) > outM - 3 &&
            field.riverClear(x, z) > halfM + 8 &&
            [-halfM, halfM].every((by) => {
              const edge = spotAt(frame, outM + by, along);
              return field.waterAt(edge.x, edge.z) === undefined;
            }) &&
            isClearOf(taken, { x, z }, halfM)
          );
        });
      if (!isOpen(21, 3)) continue;
      pieces.push({
        d,
        k,
        side,
        isGarden: Math.floor(k / gardenRow) % 3 === (side > 0 ? 1 : 2) && isOpen(gardenM.out, gardenM.halfDepth),
      });
    }
  }
  return pieces;
}

/** Circles that keep the land's own trees off paths and gardens. */
export const parkKeepouts = (world: WorldLayout, section: Pick<WorldSection, "a" | "b">): Circle[] =>
  parkPieces(world, section).flatMap(({ d, side, isGarden }) => {
    const frame = sideFrame(world, d + parkPieceM / 2, side);
    const path = [-4.7, 0, 4.7].map((along) => ({ ...spotAt(frame, 21.1, along), r: 3 }));
    return isGarden ? [...path, { ...spotAt(frame, gardenM.out), r: gardenRadiusM }] : path;
  });
