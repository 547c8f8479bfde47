import axe, { type AxeResults } from "axe-core";
import type { Page } from "playwright";

/** Everything on a page as it stands that breaks a rule of the web's own standard, for riders who hear it or see little. */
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
