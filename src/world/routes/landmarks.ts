import type { CuriosityKind, LandmarkKind } from "../records";

/** Surprises that riders find on their way, and whether they stand on land or in water. */
const curiosities: Readonly<Record<CuriosityKind, "land" | "water">> = {
  duck: "water",
  snowmen: "land",
  gnome: "land",
  stoneCircle: "land",
  summitCross: "land",
  seaSerpent: "water",
  ufo: "land",
  dinoBones: "land",
  cropCircle: "land",
  strawMan: "land",
};

export const eggLandmarkKinds = Object.keys(curiosities) as readonly CuriosityKind[];
export const waterCuriosities = eggLandmarkKinds.filter((kind) => curiosities[kind] === "water");

export function isCuriosity(kind: LandmarkKind): kind is CuriosityKind {
  return kind in curiosities;
}
