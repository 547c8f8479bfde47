import { existsSync, readdirSync } from "node:fs";
import { join, resolve } from "node:path";
import { pathToFileURL } from "node:url";
import { build } from "vite";
import type { Recipes } from "./recipes";

export interface Family {
  name: string;
  recipes: Recipes;
  /** Address of its bundle, for workers. */
  module: string;
}

const sources = "tools/assets";

/** Bundles each family for itself, so that a fault in one leaves the others usable. Node can't read TypeScript itself. */
export async function loadFamilies(bundles: string, onFault: (family: string, fault: unknown) => void): Promise<Family[]> {
  const names = readdirSync(sources).filter((folder) => existsSync(join(sources, folder, "recipes.ts")));
  const families = await Promise.all(names.map(async (name) => {
    try {
      await build({
        configFile: false,
        logLevel: "silent",
        publicDir: false,
        build: { ssr: join(sources, name, "recipes.ts"), target: "node20", outDir: join(bundles, name) },
      });
      const module = pathToFileURL(resolve(bundles, name, "recipes.js")).href;
      return [{ name, module, recipes: await readRecipes(module) }];
    } catch (error) {
      onFault(name, error);
      return [];
    }
  }));
  return families.flat();
}

export async function readRecipes(module: string): Promise<Recipes> {
  return (await import(module) as { recipes: Recipes }).recipes;
}
