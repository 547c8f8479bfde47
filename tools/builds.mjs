// Builds what runs: the web site with the program in it, the local service, and the program as the apps carry it. What
// hasn't changed since the last build stays.
import { createHash } from "node:crypto";
import { readdirSync, readFileSync, statSync, writeFileSync } from "node:fs";
import { rm } from "node:fs/promises";
import { compressFiles } from "./compress.mjs";
import { takeTurn } from "./turns.mjs";

const shared = ["src", "package-lock.json", "tools/builds.mjs", "tools/compress.mjs"];
const program = [...shared, "index.html", "assets", "vite.config.ts", "tools/pictureCopies.ts"];

/** Each target: what it is, what it is made of, and the configs of its builds, one after the other. */
const targets = {
  site: {
    title: "the program and the site",
    sources: [...program, "web"],
    configs: ["web/vite.config.ts", "vite.config.ts"],
  },
  server: {
    title: "the local service",
    sources: [...shared, "server", "package.json"],
    configs: ["server/vite.config.ts"],
  },
  desktop: {
    title: "the desktop program's own part",
    sources: ["desktop", "src/core", "assets/icons", "package-lock.json", "tools/builds.mjs"],
    configs: ["desktop/vite.config.ts"],
  },
  host: { title: "the program for the apps", sources: program, configs: ["vite.config.ts"], mode: "host" },
};

/** @typedef {keyof typeof targets} Target */

const options = process.argv.slice(2);
const names = /** @type {Target[]} */ (options.filter((name) => name in targets));
/** @param {Target} name */
const stampOf = (name) => `dist/${name}.built`;
/** @param {Target} name */
const isDue = (name) =>
  options.includes("--always") || readIfThere(stampOf(name)) !== fingerprint(targets[name].sources);

if (names.some(isDue)) {
  const endTurn = takeTurn();
  await Promise.all(
    names.filter(isDue).map(async (name) => {
      /** @type {{ title: string, sources: string[], configs: string[], mode?: string }} */
      const { title, sources, configs, mode } = targets[name];
      const folder = `dist/${name}`;
      const print = fingerprint(sources);
      console.log(`Building ${title} ...`);
      await rm(stampOf(name), { force: true });
      await rm(folder, { recursive: true, force: true });
      const { build } = await import("vite");
      for (const config of configs) await build({ configFile: config, mode, logLevel: "warn" });
      if (name === "site") await compressFiles(folder);
      writeFileSync(stampOf(name), print);
    }),
  );
  endTurn();
}

/**
 * Changes with any name, size or time of any file below these paths, and with the settings that a build takes along.
 * @param {string[]} paths
 */
function fingerprint(paths) {
  const hash = createHash("sha256");
  /** @param {string} path */
  const add = (path) => {
    const facts = statSync(path, { throwIfNoEntry: false });
    if (path.endsWith("/node_modules")) return;
    if (facts?.isDirectory())
      readdirSync(path)
        .sort()
        .forEach((entry) => add(`${path}/${entry}`));
    else hash.update(`${path} ${facts?.size} ${facts?.mtimeMs}\n`);
  };
  [".env", ...paths].forEach(add);
  for (const [name, value] of Object.entries(process.env))
    if (/^(VITE|TARNWELL_STRAVA)_/.test(name)) hash.update(`${name}=${value}\n`);
  return hash.digest("hex");
}

/** @param {string} file */
function readIfThere(file) {
  try {
    return readFileSync(file, "utf8");
  } catch {
    return undefined;
  }
}
