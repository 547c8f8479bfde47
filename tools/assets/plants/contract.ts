import type { Contract } from "../contract";
import { readModel } from "../check/model";
import { standingContract } from "../check/standing";
import { standingRows } from "../check/rows";
import { modelFile } from "../kit/modelRecipes";
import { names } from "./recipes";

const standing = standingContract(names, "nb_kaktus_saeule_low");

export const contract: Contract = {
  ...standing,
  faultsOf: async (file) => [...(await standing.faultsOf(file)), ...(await tileFaults(file))],
};

/**
 * Length of a block's sides, once the program has scaled it to its height: vineyards are laid out on a grid of whole
 * metres.
 */
const block = { name: "fa_vineyard_block", sideM: 12 };

async function tileFaults(file: string): Promise<string[]> {
  if (file !== modelFile(block.name)) return [];
  const {
    size: [width, height, depth],
  } = await readModel(file);
  const sideM = (Math.max(width, depth) * standingRows.get(block.name)!.heightM) / height;
  return Math.abs(sideM - block.sideM) > 0.3 ? [`covers ${sideM.toFixed(1)} m, not ${block.sideM}`] : [];
}
