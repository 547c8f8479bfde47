import type { CuriosityKind, LandmarkKind } from "../records";

/** What riders find on their way, as a surprise. */
export const eggLandmarkKinds: readonly CuriosityKind[] = [
  "duck", "snowmen", "gnome", "stoneCircle", "summitCross", "seaSerpent", "ufo", "dinoBones", "cropCircle", "strawMan",
];

/** They stand in the water. */
export const waterCuriosities: readonly CuriosityKind[] = ["duck", "seaSerpent"];

export function isCuriosity(kind: LandmarkKind): kind is CuriosityKind {
  return (eggLandmarkKinds as readonly LandmarkKind[]).includes(kind);
}
