import { availableParallelism, totalmem } from "node:os";
import { join } from "node:path";
import react from "@vitejs/plugin-react";
import { playwright } from "@vitest/browser-playwright";
import { defineConfig } from "vitest/config";
import * as bleCommands from "./tests/tools/bleCommands.ts";
import { findChromium, pageArgs } from "./tools/chromium.mjs";
import { readSources } from "./tools/imports.mjs";
import { LongestFirst } from "./tools/longestFirst.ts";

const sources = readSources();

/** All modules of three/addons that our sources name. */
const threeAddons = [
  ...new Set(Object.values(sources).flatMap((text) => text.match(/three\/addons\/[\w/]+\.js/g) ?? [])),
];

const everywhere = "{src,server,desktop,web,tools,tests}/**";

/**
 * Tests in Node that leave the process as they found it: neither globals nor what its optimiser has learned matter to
 * them.
 */
const modest = Object.keys(sources).filter(
  (file) =>
    file.endsWith(".test.ts") &&
    !file.endsWith(".browser.test.ts") &&
    !file.startsWith("desktop/") &&
    !/\b(vi|process|globalThis|bytesPerCall)\b|Math\.random =/.test(sources[file]),
);

/**
 * Browsers that work side by side, each through its own files one after another, because the simulated devices of a
 * browser are there for all its pages. One more takes what is left.
 */
const browsers = {
  devices: "{src/devices,tests/tools}/**/*.browser.test.*",
  world: "src/world/**/*.browser.test.*",
  rides: "src/{audio,games,ride}/**/*.browser.test.*",
};

/** Memory of this machine, or of the container around us if that has less. */
const memoryGB = Math.min(totalmem(), process.constrainedMemory() || Infinity) / 1e9;

export default defineConfig({
  plugins: [react()],
  test: {
    // With the browsers that their tests start, the processes for Node take about 1 GB of memory each, and some 3.
    maxWorkers: Math.max(1, Math.min(availableParallelism() - 1, Math.floor(memoryGB / 2))),
    // These timeouts only end what hangs: real browsers and services are slow on a busy machine.
    testTimeout: 900_000,
    hookTimeout: 300_000,
    browser: { connectTimeout: 300_000 },
    expect: { poll: { timeout: 120_000 } },
    sequence: { sequencer: LongestFirst },
    projects: [
      {
        extends: true,
        // The real package tries to download Electron when it is imported.
        resolve: { alias: { electron: join(import.meta.dirname, "tests/tools/electronShim.ts") } },
        test: {
          name: "node",
          // What one file leaves in a module must not decide whether another passes.
          isolate: true,
          include: [`${everywhere}/*.test.ts`],
          exclude: ["**/*.browser.test.*", "**/node_modules/**", ...modest],
        },
      },
      {
        extends: true,
        // For most files, the start of a process takes longer than their tests.
        test: { name: "modest", isolate: false, setupFiles: "tests/tools/freshModules.ts", include: modest },
      },
      {
        extends: true,
        // Packages that Vite finds only on the way reload the page in the middle of its test.
        optimizeDeps: {
          include: [
            "react",
            "react-dom",
            "react-dom/client",
            "react/jsx-dev-runtime",
            "@capacitor/core",
            "@capacitor/share",
            "@capacitor-community/bluetooth-le",
            "@garmin/fitsdk",
            "three",
            ...threeAddons,
          ],
        },
        test: {
          name: "browser",
          // Beside the tests in Node, these would take up to 11 GB. With little memory, they wait for them: then it is 7.
          sequence: { groupOrder: memoryGB < 20 ? 1 : 0 },
          // Shared modules are several times faster here: a test makes its own instances, or restores what it changed.
          isolate: false,
          browser: {
            enabled: true,
            headless: true,
            // Deprecated here. But outside of `browser`, it needs a `groupOrder` of its own, and browsers would wait
            // until all tests in Node are done.
            fileParallelism: false,
            screenshotFailures: false,
            commands: { ...bleCommands },
            instances: [
              ...Object.entries(browsers).map(([name, files]) => ({
                browser: "chromium" as const,
                name,
                include: [files],
              })),
              {
                browser: "chromium",
                name: "screens",
                include: [`${everywhere}/*.browser.test.*`],
                exclude: ["**/node_modules/**", ...Object.values(browsers)],
              },
            ],
            provider: playwright({
              launchOptions: { executablePath: findChromium(), args: pageArgs },
              actionTimeout: 120_000,
            }),
          },
        },
      },
    ],
  },
});
