import { lookupCatalogEntry } from "../../../src/world/scenery/catalog/sceneryCatalog";
import type { Recipes } from "../recipes";
import { glb } from "./glb";
import { boxOf, fitted } from "./mesh";
import type { Model } from "./model";
import { fullAndLow, fullOnly, modelFile, type PartsBuilder } from "./modelRecipes";

/** Things that stand still beside the road. The program's catalog says which of them have a simple form. */
export function decorRecipes(builders: Readonly<Record<string, PartsBuilder>>): Recipes {
  return Object.assign(
    {},
    ...Object.entries(builders).map(([name, build]) => {
      const lowName = lookupCatalogEntry(name)?.lowName;
      return lowName ? fullAndLow(name, build, lowName) : fullOnly(name, build);
    }),
  ) as Recipes;
}

/** Recipes of a figure that moves. Its simple form stands still, and fills the same box as the full one. */
export function figureRecipes(name: string, build: (isLow: boolean) => Model): Recipes {
  const lowName = lookupCatalogEntry(name)?.lowName;
  return {
    [modelFile(name)]: () => glb(build(false)),
    ...(lowName && {
      [modelFile(lowName)]: () => {
        const [low, full] = [build(true), build(false)].map(({ meshes }) => meshes[0].parts);
        const [from, to] = [low, full].map((parts) => boxOf(parts.map(({ mesh }) => mesh)));
        return glb({ meshes: [{ name, parts: low.map((part) => ({ ...part, mesh: fitted(part.mesh, from, to) })) }] });
      },
    }),
  };
}
