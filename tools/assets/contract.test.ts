import { existsSync } from "node:fs";
import { basename } from "node:path";
import { describe, expect, it } from "vitest";
import type { Contract } from "./contract";
import type { Recipes } from "./recipes";

const contracts = import.meta.glob<Contract>("./*/contract.ts", { import: "contract" });
const tables = import.meta.glob<Recipes>("./*/recipes.ts", { import: "recipes" });

describe.each(Object.keys(contracts).map((path) => path.split("/")[1]))("%s", (family) => {
  it("has every file that the program asks for, as it needs them", async () => {
    const { files, faultsOf } = await contracts[`./${family}/contract.ts`]();
    const faults = await Promise.all(
      files.map(async (file) => {
        const found = existsSync(`assets/${file}`)
          ? await faultsOf(file).catch((error: unknown) => [String(error)])
          : ["is missing"];
        return found.map((fault) => `${basename(file)}: ${fault}`);
      }),
    );
    expect(faults.flat()).toEqual([]);
  });

  it("makes the same bytes again", async ({ skip }) => {
    const { cheapest } = await contracts[`./${family}/contract.ts`]();
    if (!cheapest) return skip();
    const recipes = await tables[`./${family}/recipes.ts`]();
    const [first, second] = [await recipes[cheapest](), await recipes[cheapest]()];
    expect(Buffer.compare(first, second)).toBe(0);
  });
});
