import { glb } from "../kit/glb";
import type { Part } from "../kit/model";
import { modelFile } from "../kit/modelRecipes";
import type { Recipes } from "../recipes";
import { helmet, plainHelmet } from "./helmet";
import { type Figure, rider, skinFile, skins } from "./rider";

const helmetFile = async (parts: readonly Part[]) =>
  glb({
    // Below an empty node named "helm", whose origin is the middle of the head.
    meshes: parts.map((part) => ({ name: part.material, below: "helm", parts: [part] })),
    plainPositions: true,
  });

const bodies = (["m", "w"] as const satisfies Figure[]).flatMap((figure): [string, Recipes[string]][] => [
  [modelFile(`rider_mh_${figure}`), async () => glb(await rider(figure))],
  ...skins(figure).flatMap(({ file, tone, person }): [string, Recipes[string]][] =>
    file ? [[`world/models/${file}`, () => skinFile(tone, person)]] : [],
  ),
]);

export const recipes: Recipes = {
  [modelFile("helmet_road")]: () => helmetFile(helmet()),
  [modelFile("helmet_road_lod1")]: () => helmetFile(plainHelmet()),
  ...Object.fromEntries(bodies),
};
