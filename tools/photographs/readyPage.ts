import type { BrowserContext, Page } from "playwright";

/** Opens a page that names itself "ready" when it is. */
export async function readyPage(context: BrowserContext, address: string, patienceMs: number): Promise<Page> {
  const page = await context.newPage();
  page.setDefaultTimeout(patienceMs);
  await page.goto(address);
  await page.waitForFunction(() => document.title === "ready");
  return page;
}
