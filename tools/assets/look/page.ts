import type { Sheet } from "./tiles";

const sheets = import.meta.glob<Sheet>("../*/sheet.ts", { import: "sheet" });

/** Fills the page with one family. */
export async function show(family: string, files: readonly string[]): Promise<void> {
  const load = sheets[`../${family}/sheet.ts`];
  if (!load) throw new Error(`tools/assets/${family}/sheet.ts is missing: it says how the family is shown.`);
  await (await load())(files);
}

Object.assign(window, { show });
