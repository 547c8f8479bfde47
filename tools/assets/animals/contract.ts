import { animalClips, animalHabitat } from "../../../src/world/scenery/catalog/animalTraits";
import { modelSpec } from "../../../src/world/scenery/catalog/modelSpec";
import { decorContract } from "../check/decor";
import type { ModelFacts } from "../check/model";
import { posedVertices } from "../check/vertices";
import { names } from "./recipes";

const isSmall = (name: string) =>
  animalHabitat(name) === "Himmel" || (modelSpec(name)?.h ?? 0) < 0.6 || name === "nb_hofgefluegel";

export const contract = decorContract(names, {
  triangles: (name) => [isSmall(name) ? 600 : 1500, 400],
  more: clipFaults,
  cheapest: "an_gull",
});

const eatsFromPaws = (name: string) => name === "an_marmot";

function clipFaults(name: string, { document }: ModelFacts): string[] {
  const wanted = animalClips.get(name) ?? [];
  const found = document
    .getRoot()
    .listAnimations()
    .map((clip) => clip.getName());
  const missing = wanted.filter((clip) => !found.includes(clip));
  const unknown = found.filter((clip) => !wanted.some((known) => known === clip));
  const grazes = found.includes("Eat") && animalHabitat(name) !== "Wasser" && !eatsFromPaws(name);
  return [
    ...(missing.length > 0 ? [`can't ${missing.join(", ")}`] : []),
    ...(unknown.length > 0 ? [`has ${unknown.join(", ")}, which nobody plays`] : []),
    ...(grazes ? grazingFaults(document) : []),
  ];
}

/** Checks that while an animal eats, its muzzle is in the grass and its hooves stay where they are. */
function grazingFaults(document: ModelFacts["document"]): string[] {
  const faults: string[] = [];
  const heights = [0, 0.25, 0.5, 0.75].map((share) =>
    Math.min(...posedVertices(document, "maul", "Eat", share).map(({ y }) => y)),
  );
  const [lowest, highest] = [Math.min(...heights), Math.max(...heights)];
  if (highest > 0.08) faults.push(`in Eat its muzzle hangs ${highest.toFixed(2)} m above the grass`);
  if (lowest < -0.03) faults.push(`in Eat its muzzle is ${(-lowest).toFixed(2)} m below the ground`);
  const feet = document
    .getRoot()
    .listMaterials()
    .some((material) => material.getName() === "flosse")
    ? "flosse"
    : "huf";
  const [before, after] = [0, 0.5].map((share) => posedVertices(document, feet, "Eat", share));
  const moved = Math.max(...before.map((place, i) => place.distanceTo(after[i])));
  if (before.length === 0) faults.push("has no material named huf");
  else if (moved > 0.01) faults.push(`in Eat its hooves slide ${moved.toFixed(2)} m`);
  return faults;
}
