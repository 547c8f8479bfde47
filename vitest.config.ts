import { join } from "node:path";
import react from "@vitejs/plugin-react";
import { playwright } from "@vitest/browser-playwright";
import { defineConfig } from "vitest/config";
import * as bleCommands from "./tests/tools/bleCommands.ts";
import { chromiumArgs, findChromium } from "./tools/chromium.mjs";
import { readSources } from "./tools/imports.mjs";

/** All that our sources name. */
const threeAddons = [...new Set(Object.values(readSources()).flatMap((text) => text.match(/three\/addons\/[\w/]+\.js/g) ?? []))];

const everywhere = "{src,server,desktop,web,tools,tests}/**";

export default defineConfig({
  plugins: [react()],
  test: {
    // Real browsers and services are slow on a busy machine.
    testTimeout: 90_000,
    hookTimeout: 60_000,
    projects: [
      {
        extends: true,
        // The real module tries to download the program when it is imported.
        resolve: { alias: { electron: join(import.meta.dirname, "tests/tools/electronShim.ts") } },
        test: {
          name: "node",
          // What one file leaves in a module must not decide whether another passes.
          isolate: true,
          include: [`${everywhere}/*.test.ts`],
          exclude: ["**/*.browser.test.*", "**/node_modules/**"],
        },
      },
      {
        extends: true,
        // What is only found on the way reloads the page in the middle of its test.
        optimizeDeps: {
          include: [
            "react", "react-dom", "react-dom/client", "react/jsx-dev-runtime", "@capacitor/core", "@capacitor/share", "@capacitor-community/bluetooth-le", "@garmin/fitsdk",
            "three", ...threeAddons,
          ],
        },
        test: {
          name: "browser",
          // Shared modules are several times faster here: a test makes its own instances, or restores what it changed.
          isolate: false,
          include: [`${everywhere}/*.browser.test.{ts,tsx}`],
          // One browser holds one set of simulated Bluetooth devices.
          fileParallelism: false,
          sequence: { groupOrder: 1 },
          browser: {
            enabled: true,
            headless: true,
            screenshotFailures: false,
            commands: { ...bleCommands },
            instances: [{ browser: "chromium" }],
            provider: playwright({ launchOptions: { executablePath: findChromium(), args: chromiumArgs } }),
          },
        },
      },
    ],
  },
});
