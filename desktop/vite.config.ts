import { readFileSync } from "node:fs";
import { join } from "node:path";
import { defineConfig, type Plugin } from "vite";

const root = import.meta.dirname;
const named = {
  "picker/index.html": "picker/index.html",
  "picker/page.js": "picker/page.js",
  "res/icon.png": "../assets/icons/icon-512.png",
};

/**
 * Builds the desktop program's main process, and the preload scripts by which its pages talk to it. Each is one file,
 * since a page's sandbox loads no second one.
 */
export default defineConfig({
  root,
  envDir: "..",
  publicDir: false,
  envPrefix: ["VITE_", "TARNWELL_STRAVA_URL"],
  plugins: [namedFiles(), wholeBridges()],
  build: {
    ssr: true,
    target: "node22",
    outDir: "../dist/desktop",
    emptyOutDir: true,
    rolldownOptions: {
      input: {
        main: join(root, "main.ts"),
        vaultBridge: join(root, "vaultBridge.ts"),
        "picker/bridge": join(root, "picker/bridge.ts"),
      },
      external: ["electron"],
      output: { format: "cjs", entryFileNames: "[name].cjs" },
    },
  },
});

function namedFiles(): Plugin {
  return {
    name: "named-files",
    generateBundle() {
      for (const [fileName, source] of Object.entries(named))
        this.emitFile({ type: "asset", fileName, source: readFileSync(join(root, source)) });
    },
  };
}

/** Stops the build if a preload script needs a second file. Otherwise, only riders on Windows would notice. */
function wholeBridges(): Plugin {
  return {
    name: "whole-bridges",
    generateBundle(_options, bundle) {
      for (const part of Object.values(bundle)) {
        if (part.type !== "chunk" || !part.isEntry || part.name === "main") continue;
        const others = part.imports.filter((name) => name !== "electron");
        if (others.length > 0)
          this.error(
            `${part.fileName} loads ${others.join(" and ")}, which a page's sandbox doesn't let it. It may share only types.`,
          );
      }
    },
  };
}
