import { BoxGeometry, BufferAttribute, Color, Vector3 } from "three";
import type { WorldModel } from "../../src/world/files/models/worldModel";
import type { WorldModels } from "../../src/world/landscape/buildSite";
import { qualityPreset } from "../../src/world/quality/preset";
import type { Tier } from "../../src/world/quality/tiers";
import { modelBox, modelBoxes } from "../../src/world/scenery/catalog/modelBoxes";
import { modelSpec } from "../../src/world/scenery/catalog/modelSpec";
import { lookupCatalogEntry } from "../../src/world/scenery/catalog/sceneryCatalog";

const colours: Record<string, number> = {
  house: 0xd8b98c,
  farmhouse: 0xd8b98c,
  hut: 0xb98b6a,
  barn: 0xa8432e,
  church: 0xf4f1ea,
  fence: 0x8a6a48,
  lamp: 0x4a5560,
  bench: 0x9a6b47,
  boat: 0x4d6a85,
  vehicle: 0x3d6b4f,
  animal: 0xf0e4d0,
  landmark: 0x9a6ab0,
  windmill: 0xe0e4e8,
  crop: 0xd9b54a,
};

/**
 * A box in the size in which a model is placed. It stands for the model where its file doesn't matter, or isn't there
 * yet.
 */
export function boxModel(name: string): WorldModel {
  const [width, depth, heightM = modelSpec(name)!.h ?? 1] = modelBox(name)!;
  const geometry = new BoxGeometry(width, heightM, depth)
    .translate(0, heightM / 2, 0)
    .toNonIndexed()
    .deleteAttribute("uv");
  const color = new Color(colours[lookupCatalogEntry(name)?.category ?? ""] ?? 0x9aa0a6);
  const { count } = geometry.attributes.position;
  geometry.setAttribute("color", new BufferAttribute(new Float32Array(3 * count), 3));
  for (let i = 0; i < count; i++) geometry.attributes.color.setXYZ(i, color.r, color.g, color.b);
  return { name, size: new Vector3(width, heightM, depth), parts: [{ geometry, color, name: "" }] };
}

/** A box for each model that worlds may place. */
export const boxModels = (): WorldModels => new Map(Object.keys(modelBoxes).map((name) => [name, boxModel(name)]));

/** What decor needs of a world. */
export const boxSite = (models = boxModels(), tier: Tier = "high") => ({ models, preset: qualityPreset(tier, false) });
