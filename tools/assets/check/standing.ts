import type { Contract } from "../contract";
import { modelFile } from "../kit/modelRecipes";
import { readModel, standingFaults } from "./model";
import { standingRows } from "./rows";

/**
 * Makes the contract of plants, rocks and whatever else stands still. `names` are those of the program's tables; simple
 * forms are added.
 */
export function standingContract(names: readonly string[], cheapest: string): Contract {
  const rows = names.map((name) => {
    const row = standingRows.get(name);
    if (!row) throw new Error(`The program's tables have no ${name}.`);
    return row;
  });
  const fullOf = new Map(rows.flatMap(({ name, lowName }) => (lowName ? [[modelFile(lowName), name] as const] : [])));
  return {
    files: [
      ...new Set(rows.flatMap(({ name, lowName }) => [modelFile(name), ...(lowName ? [modelFile(lowName)] : [])])),
    ],
    cheapest: modelFile(cheapest),
    async faultsOf(file) {
      const facts = await readModel(file);
      const fullName = fullOf.get(file);
      const {
        triangles: [least, most, mostInLow],
      } = standingRows.get(fullName ?? file.replace(/^.*\/|\.glb$/g, ""))!;
      if (!fullName) return standingFaults(facts, { triangles: [least, most] });
      return standingFaults(facts, {
        triangles: [0, mostInLow],
        full: { ...(await readModel(modelFile(fullName))), name: `${fullName}.glb` },
      });
    },
  };
}
