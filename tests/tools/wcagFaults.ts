import axe, { type AxeResults } from "axe-core";
import type { Page } from "playwright";

/**
 * What breaks the WCAG, the web's rules of accessibility, on a page, as far as axe can tell. Riders who use a screen
 * reader or see little depend on them.
 */
export async function wcagFaults(page: Page): Promise<string[]> {
  if (!(await page.evaluate("'axe' in window"))) await page.evaluate(axe.source);
  const { violations } = await page.evaluate<AxeResults>(
    "axe.run({ runOnly: ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'], resultTypes: ['violations'] })",
  );
  return violations.flatMap(({ id, nodes }) =>
    nodes.map(
      ({ target, failureSummary }) => `${id} ${target.join(" ")} ${failureSummary?.split("\n").slice(1).join(", ")}`,
    ),
  );
}
