import { chromium, type Browser } from "playwright";
import { findChromium } from "../../tools/chromium.mjs";

/** A Chromium of one's own, for tests that need several pages, a network or a crash. */
export const launchBrowser = (): Promise<Browser> => chromium.launch({ executablePath: findChromium() });
