import { personRoles } from "../../../src/world/scenery/people/personRoles";
import { decorContract } from "../check/decor";
import type { ModelFacts } from "../check/model";
import { names } from "./recipes";

export const contract = decorContract(names, {
  triangles: () => [3000, 300],
  more: personFaults,
  cheapest: "pp_fan_stand_f",
});

function personFaults(name: string, { document, materials }: ModelFacts): string[] {
  const { clips, kind } = personRoles[name];
  const found = document
    .getRoot()
    .listAnimations()
    .map((clip) => clip.getName());
  const missing = clips.filter((clip) => !found.includes(clip));
  // Materials that the program recolours, by exact names.
  const unnamed =
    kind === "prop" ? [] : ["skin", "hair", "top", "bottom", "shoes"].filter((part) => !materials.includes(part));
  return [
    ...(missing.length > 0 ? [`can't ${missing.join(", ")}`] : []),
    ...(unnamed.length > 0 ? [`has no material named ${unnamed.join(", ")}`] : []),
  ];
}
