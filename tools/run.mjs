// Every npm command of this project starts here: it sets up what is missing, then does its work.
import { spawn } from "node:child_process";
import { readFileSync, rmSync } from "node:fs";
import { basename, join, resolve } from "node:path";
import { pathToFileURL } from "node:url";
import { ensurePackages } from "./packages.mjs";

// Comes before anything that an older version of Node doesn't know.
needNode("Tarnwell", 20, 19);

// All paths below count from the project's own folder.
process.chdir(join(import.meta.dirname, ".."));
// Vite takes the "#" for the end of a file's name.
if (process.cwd().includes("#"))
  fail(`Nothing can be built in ${process.cwd()}: rename the folder that has a "#" in its name.`);
const [name = "", ...args] = process.argv.slice(2);
/**
 * Environment of the commands that we start, copied before anything is built here: building a tool sets NODE_ENV to
 * "production" in this process, which would give what the tool draws a React without its checks.
 */
const env = { ...process.env };

/** @type {Record<string, () => Promise<unknown>>} */
const commands = {
  async start() {
    await ensureBuilds("site", "server");
    await import(pathToFileURL(resolve("dist/server/main.js")).href);
  },
  dev: () => tool("dev"),
  build: () => ensureBuilds("site", "server", "--always"),
  async check() {
    await packageCommand("oxfmt", ["--check"], { advice: "Run `npm run format`." });
    const linted = packageCommand("oxlint", ["--type-aware", "--type-check"]);
    const { importFaults, readSources } = await import("./imports.mjs");
    const faults = importFaults(readSources());
    // Told last: below them, the linter would say that there are no errors.
    await linted;
    if (faults.length > 0) fail(faults.join("\n"));
  },
  format: () => packageCommand("oxfmt", args),
  async test() {
    const { ensureChromium } = await import("./chromium.mjs");
    if (!ensureChromium()) process.exit(1);
    await Promise.all([commands.check(), ensureBuilds("site", "server")]);
    await packageCommand("vitest", ["run", ...args]);
  },
  async desktop() {
    // The installer of Electron needs this version.
    needNode("The desktop program", 22, 12);
    await ensureBuilds("host", "desktop");
    await packageCommand("electron", ["desktop", ...args]);
  },
  async "desktop:setup"() {
    await ensurePackages("desktop");
    await ensureBuilds("host", "desktop");
    await packageCommand(
      "electron-builder",
      ["--projectDir", "desktop", "--config", "setup/config.mjs", "--win", ...args],
      { owner: "desktop" },
    );
  },
  async android() {
    await ensureBuilds("host");
    await tool("android/fill");
  },
  bench: () => packageCommand("vitest", ["run", "--config", "tools/bench.config.ts", ...args]),
  pictures: () => tool("pictures"),
  look: () => tool("look"),
  record: () => tool(args[0] === "together" ? "recordTogether" : "record"),
  photograph: () => tool("photographs/photograph"),
  routes: () => tool("routes"),
  listen: () => tool("listen"),
  assets: () => tool("assets/make"),
  "assets:look": () => tool("assets/look"),
};

/**
 * Builds in a process of its own: that takes up to a gigabyte of memory, which would stay taken while people ride.
 * @param {string[]} options
 */
const ensureBuilds = (...options) => nodeCommand(["tools/builds.mjs", ...options]);

/** Runs a tool that is written in TypeScript, which Node 20 can't read itself. @param {string} tool */
async function tool(tool) {
  const { build } = await import("vite");
  // The same tool may be running already.
  const outDir = `dist/tools/${tool}-${process.pid}`;
  process.once("exit", () => {
    rmSync(outDir, { recursive: true, force: true });
  });
  await build({
    configFile: false,
    logLevel: "warn",
    publicDir: false,
    envPrefix: ["VITE_", "TARNWELL_STRAVA_URL"],
    build: { ssr: `tools/${tool}.ts`, target: "node20", outDir },
  });
  await nodeCommand([`${outDir}/${basename(tool)}.js`, ...args]);
}

/**
 * Runs the command that a package brings.
 * @param {string} packageName
 * @param {string[]} options
 * @param {{ owner?: string, advice?: string }} [more] `owner`: folder whose package it is; `advice`: printed when the command fails
 */
function packageCommand(packageName, options, { owner = ".", advice } = {}) {
  const folder = join(owner, "node_modules", packageName);
  const { bin } = JSON.parse(readFileSync(join(folder, "package.json"), "utf8"));
  return nodeCommand([join(folder, typeof bin === "string" ? bin : bin[packageName]), ...options], advice);
}

/**
 * Runs a script in a Node process of its own. If that fails, this command ends too, and the process ends whenever this
 * command does.
 * @param {string[]} options
 * @param {string} [advice]
 * @returns {Promise<void>}
 */
function nodeCommand(options, advice) {
  return new Promise((done) => {
    const other = spawn(process.execPath, options, { env, stdio: "inherit" }).on("exit", (code, signal) => {
      if (code === 0) done();
      else fail(signal ? `Ended by the system (${signal}). Perhaps there is too little memory.` : advice);
    });
    process.once("exit", () => {
      other.kill();
    });
  });
}

/** @param {string} what @param {number} wantedMajor @param {number} wantedMinor */
function needNode(what, wantedMajor, wantedMinor) {
  const [major, minor] = process.versions.node.split(".").map(Number);
  if (major > wantedMajor || (major === wantedMajor && minor >= wantedMinor)) return;
  fail(`${what} needs Node ${wantedMajor}.${wantedMinor} or newer, and this is ${process.versions.node}.`);
}

/** @param {string} [why] @returns {never} */
function fail(why) {
  if (why) console.error(why);
  process.exit(1);
}

if (!(name in commands)) fail(`Unknown command "${name}". There are: ${Object.keys(commands).join(", ")}.`);
await ensurePackages();
await commands[name]();
