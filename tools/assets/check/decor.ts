import { modelBox } from "../../../src/world/scenery/catalog/modelBoxes";
import { modelSpec } from "../../../src/world/scenery/catalog/modelSpec";
import { lookupCatalogEntry } from "../../../src/world/scenery/catalog/sceneryCatalog";
import type { Contract } from "../contract";
import { modelFile } from "../kit/modelRecipes";
import { formFaults, type ModelFacts, readModel } from "./model";

interface DecorNeeds {
  /** Most triangles allowed in the full and in the simple form. */
  triangles: (name: string) => readonly [full: number, low: number];
  /** Finds faults in what else the program reads from a full form, such as hubs, bulbs and muzzles. */
  more?: (name: string, facts: ModelFacts) => string[];
  cheapest?: string;
}

/**
 * Makes the contract of things that decorate the worlds. The program's tables say how large they are, and which of them
 * have a simple form.
 */
export function decorContract(names: readonly string[], { triangles, more, cheapest }: DecorNeeds): Contract {
  const fullOf = new Map(
    names.flatMap((name) => {
      const low = lookupCatalogEntry(name)?.lowName;
      return low ? [[modelFile(low), name] as const] : [];
    }),
  );
  return {
    files: [...names.map(modelFile), ...fullOf.keys()],
    cheapest: cheapest && modelFile(cheapest),
    async faultsOf(file) {
      const facts = await readModel(file);
      const fullName = fullOf.get(file);
      if (fullName)
        return formFaults(facts, {
          triangles: [0, triangles(fullName)[1]],
          full: { ...(await readModel(modelFile(fullName))), name: `${fullName}.glb` },
        });
      const name = file.replace(/^.*\/|\.glb$/g, "");
      const faults = [
        ...formFaults(facts, { triangles: [0, triangles(name)[0]] }),
        ...sizeFaults(name, facts),
        ...(more?.(name, facts) ?? []),
      ];
      if (facts.materials.length > 8) faults.push(`${facts.materials.length} materials, not at most 8`);
      return faults;
    },
  };
}

function sizeFaults(name: string, { size }: ModelFacts): string[] {
  const spec = modelSpec(name);
  if (!spec) return ["is in none of the program's tables"];
  const [widthM, depthM, ownHeightM] = modelBox(name) ?? [];
  const wanted = [
    ["wide", spec.len ?? widthM, size[0]],
    ["tall", spec.h ?? ownHeightM, size[1]],
    ["deep", depthM, size[2]],
  ] as const;
  return wanted.flatMap(([way, metres, found]) =>
    metres && Math.abs(found - metres) > 0.04 * metres + 0.08 ? [`is ${found.toFixed(2)} m ${way}, not ${metres}`] : [],
  );
}
