import type { Contract } from "../contract";
import { readModel, standingFaults } from "../check/model";
import { modelFile } from "../kit/modelRecipes";

const names = ["tn_fichte"];

export const contract: Contract = {
  files: names.flatMap((name) => [modelFile(name), modelFile(`${name}_low`)]),
  cheapest: modelFile("tn_fichte_low"),
  async faultsOf(file) {
    const facts = await readModel(file);
    if (!file.endsWith("_low.glb")) return standingFaults(facts, 5000);
    const full = file.replace("_low.glb", ".glb");
    return standingFaults(facts, 600, { ...await readModel(full), name: full.replace(/^.*\//, "") });
  },
};
