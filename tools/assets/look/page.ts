import type { Sheet } from "./tiles";

const sheets = import.meta.glob<Sheet>("../*/sheet.ts", { import: "sheet" });

/** Fills the page with one family. */
export async function show(family: string, files: readonly string[]): Promise<void> {
  const load = sheets[`../${family}/sheet.ts`];
  if (!load) throw new Error(`tools/assets/${family}/sheet.ts is missing: it says how the family is shown.`);
  await (
    await load()
  )(files);
}

/**
 * Most pixels that a page may be high. In taller screenshots the lower part is missing: they start again from their
 * top.
 */
const mostPx = 12_000;

/** Spreads the tiles over pages, and returns how many pages there are. */
export function paginate(): number {
  let [page, startPx] = [0, 0];
  for (const figure of document.querySelectorAll("figure")) {
    const { top, bottom } = figure.getBoundingClientRect();
    if (bottom - startPx > mostPx && top > startPx) [page, startPx] = [page + 1, top];
    figure.dataset.page = String(page);
  }
  return page + 1;
}

export function turnTo(page: number): void {
  for (const figure of document.querySelectorAll("figure")) figure.hidden = figure.dataset.page !== String(page);
}

Object.assign(window, { show, paginate, turnTo });
