import { chromium, type Browser } from "playwright";
import { findChromium } from "../../tools/chromium.mjs";

/** On a busy machine, each start of the program takes its time. */
const patienceMs = 120_000;

/**
 * A Chromium of one's own, for tests that need several pages, a network or a crash. Worlds need the arguments of
 * `tools/chromium.mjs`.
 */
export async function launchBrowser(args: string[] = []): Promise<Browser> {
  const browser = await chromium.launch({ executablePath: findChromium(), args, timeout: patienceMs });
  return browser.on("context", (context) => context.setDefaultTimeout(patienceMs));
}
