import { chromium, type Browser } from "playwright";
import { findChromium } from "../../tools/chromium.mjs";

/** A Chromium of one's own, for tests that need several pages, a network or a crash. Worlds need the arguments of `tools/chromium.mjs`. */
export const launchBrowser = (args: string[] = []): Promise<Browser> => chromium.launch({ executablePath: findChromium(), args });
