import { type Material, MeshPhysicalMaterial, MeshStandardMaterial } from "three";
import { applyRiderFill } from "../figure/riderFill";
import { applySlenderParts } from "./slenderParts";
import { standOnRoad } from "./standingTyres";

/** Shared by all bikes for as long as the program runs. Bikes that are built coarsely have only `low`. */
export const bikeMaterials = {
  paint: new MeshPhysicalMaterial({
    vertexColors: true,
    roughness: 0.36,
    metalness: 0.22,
    clearcoat: 1,
    clearcoatRoughness: 0.07,
  }),
  carbon: new MeshStandardMaterial({ vertexColors: true, roughness: 0.38, metalness: 0.12 }),
  metal: new MeshStandardMaterial({ vertexColors: true, roughness: 0.26, metalness: 0.88 }),
  rubber: new MeshStandardMaterial({ vertexColors: true, roughness: 0.82, metalness: 0 }),
  low: new MeshStandardMaterial({ vertexColors: true, roughness: 0.45, metalness: 0.15 }),
};

for (const [name, material] of Object.entries(bikeMaterials) as [string, Material][]) {
  material.name = name;
  // All are patched from the start: a bike with an unpatched one would need shaders of its own.
  applyRiderFill(material);
  applySlenderParts(material);
  standOnRoad(material);
}

export type BikeMaterials = typeof bikeMaterials;
