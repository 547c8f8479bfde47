import { settleWithin } from "../../../core/settleWithin";
import { SharedFiles } from "../sharedFiles";
import { bakedModel } from "./bakedModel";
import { loadModelFile } from "./modelFile";
import type { WorldModel } from "./worldModel";

export const worldModelFiles = new SharedFiles<WorldModel>(async (name) =>
  bakedModel(name, (await loadModelFile(name)).scene),
);

/** A prop's model, the same for everybody; undefined when it is missing or can't be read: worlds go on without it. */
export function loadWorldModel(name: string): Promise<WorldModel | undefined> {
  return worldModelFiles.get(name);
}

/**
 * Loads all models that a world will need. After the time limit it gives those that are there; the rest still joins the
 * same map as it arrives.
 */
export async function preloadModels(
  names: readonly string[],
  limitMs: number,
  onProgress?: (done: number, total: number) => void,
): Promise<Map<string, WorldModel>> {
  const models = new Map<string, WorldModel>();
  let done = 0;
  const loads = names.map(async (name) => {
    const model = await loadWorldModel(name);
    if (model) models.set(name, model);
    onProgress?.(++done, names.length);
  });
  await settleWithin(Promise.all(loads), limitMs);
  return models;
}
