import type { Recipes } from "../recipes";
import { glb } from "./glb";
import { boxOf, fitted } from "./mesh";
import type { Part } from "./model";

/**
 * Builds a plant, a rock or another thing that stands still. The name is the seed of its random numbers, so that the
 * full and the simple form look alike.
 */
export type PartsBuilder = (name: string, isLow: boolean) => Part[];

/** Makes a builder for each row of a table of measures. */
export function builders<Form>(
  forms: Readonly<Record<string, Form>>,
  build: (name: string, form: Form, isLow: boolean) => Part[],
): Record<string, PartsBuilder> {
  return Object.fromEntries(
    Object.entries(forms).map(([name, form]) => [name, (own: string, isLow: boolean) => build(own, form, isLow)]),
  );
}

/** Makes recipes for things with a simple form for the distance, and for things with one form for all distances. */
export function modelRecipes(
  withLow: Readonly<Record<string, PartsBuilder>>,
  plain: Readonly<Record<string, PartsBuilder>>,
): Recipes {
  return Object.assign(
    {},
    ...Object.entries(withLow).map(([name, build]) => fullAndLow(name, build)),
    ...Object.entries(plain).map(([name, build]) => fullOnly(name, build)),
  ) as Recipes;
}

export const modelFile = (name: string): string => `world/models/${name}.glb`;

/**
 * Makes recipes for the full form and for the simple one that stands in the distance. The simple one is stretched into
 * the box of the full one: otherwise it would jump when one replaces the other.
 */
export function fullAndLow(name: string, build: PartsBuilder, lowName = `${name}_low`): Recipes {
  return {
    ...fullOnly(name, build),
    [modelFile(lowName)]: () => {
      const [low, full] = [standing(build(name, true)), standing(build(name, false))];
      const [from, to] = [low, full].map((parts) => boxOf(parts.map(({ mesh }) => mesh)));
      return glb({ meshes: [{ name, parts: low.map((part) => ({ ...part, mesh: fitted(part.mesh, from, to) })) }] });
    },
  };
}

export function fullOnly(name: string, build: PartsBuilder): Recipes {
  return { [modelFile(name)]: () => glb({ meshes: [{ name, parts: standing(build(name, false)) }] }) };
}

/** Sets parts on the ground: what reaches below it lies flat on it, and what hovers comes down. */
function standing(parts: readonly Part[]): Part[] {
  const lowest = Math.max(0, boxOf(parts.map(({ mesh }) => mesh)).min[1]);
  return parts.map((part) => ({
    ...part,
    mesh: {
      ...part.mesh,
      positions: part.mesh.positions.map((value, i) => (i % 3 === 1 ? Math.max(0, value - lowest) : value)),
    },
  }));
}
