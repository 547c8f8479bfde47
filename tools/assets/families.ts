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

/** Loads all families that can be read: a fault in one leaves the others usable. */
export async function loadFamilies(
  bundles: string,
  onFault: (family: string, fault: unknown) => void,
): Promise<Family[]> {
  const families = await Promise.all(
    familyNames().map((name) =>
      loadFamily(name, bundles).catch((error: unknown) => {
        onFault(name, error);
      }),
    ),
  );
  return families.filter((family) => family !== undefined);
}

/** Bundles one family into a folder of its own: Node can't read TypeScript itself. */
export async function loadFamily(name: string, bundles: string): Promise<Family> {
  if (!familyNames().includes(name)) throw new Error(`There is no family "${name}", but ${familyNames().join(", ")}.`);
  await build({
    configFile: false,
    logLevel: "silent",
    publicDir: false,
    build: { ssr: join(sources, name, "recipes.ts"), target: "node20", outDir: join(bundles, name) },
  });
  const module = pathToFileURL(resolve(bundles, name, "recipes.js")).href;
  return { name, module, recipes: await readRecipes(module) };
}

function familyNames(): string[] {
  return readdirSync(sources).filter((folder) => existsSync(join(sources, folder, "recipes.ts")));
}

export async function readRecipes(module: string): Promise<Recipes> {
  return ((await import(module)) as { recipes: Recipes }).recipes;
}
