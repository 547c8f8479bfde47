// Installs the packages when they are missing or differ from the lock file. Runs before any package exists.
import { exec, execFile, spawnSync } from "node:child_process";
import { existsSync, readFileSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { promisify } from "node:util";
import { takeTurn } from "./turns.mjs";

const notesFile = "node_modules/.package-lock.json";
/** What a process gets on Ctrl+C, when somebody else ends it, and when its terminal is closed. */
const stopSignals = ["SIGINT", "SIGTERM", "SIGHUP"];

/** @typedef {{ packages: Record<string, { version?: string, optional?: boolean }> }} Lock */

/** Installs the project's own packages, or those of one of its folders. */
export async function ensurePackages(folder = ".") {
  if (areInstalled(folder)) return;
  const endTurn = takeTurn();
  if (!areInstalled(folder)) await installPackages(folder);
  endTurn();
}

/** @param {string} folder */
function areInstalled(folder) {
  const installed = readNotes(folder);
  return installed !== undefined && isComplete(installed, readLock(join(folder, "package-lock.json")));
}

/** @param {string} folder */
async function installPackages(folder) {
  console.log("Installing packages ...");
  const npm = process.env.npm_execpath;
  // Some machines have npm leave these out, as with NODE_ENV "production", and builds need them.
  const args = ["ci", "--include=dev", "--include=optional", "--loglevel=warn"];
  const running = npm
    ? promisify(execFile)(process.execPath, [npm, ...args], { cwd: folder })
    : promisify(exec)(`npm ${args.join(" ")}`, { cwd: folder });
  // After Ctrl+C, npm would go on in the background and then remove all packages, also those that the next start has
  // installed meanwhile.
  const stop = () => {
    running.child.kill("SIGKILL");
    process.exit(1);
  };
  for (const signal of stopSignals) process.on(signal, stop);
  // Where npm fails, the error also has what it printed.
  const done = await running.catch((error) => error);
  for (const signal of stopSignals) process.off(signal, stop);
  // On a full disk, npm only warns, and may note down packages that are cut off.
  const [noSpace] = /ENOSPC: .*/.exec(done.stderr) ?? [];
  if (noSpace && readNotes(folder)) writeFileSync(join(folder, notesFile), "");
  // Without a connection, the npm that comes with Node 20 also ends as if all were well, but leaves no notes.
  if (!(done instanceof Error) && readNotes(folder)) return waitForLinter(folder);
  console.error(
    `${noSpace ?? done.stdout + done.stderr.replace(/^npm warn.*\n/gim, "")}\nThe packages could not be installed.`,
  );
  process.exit(1);
}

/**
 * Right after npm has written a program, systems may refuse to start it ("text file busy"). The first that is needed is
 * the linter.
 * @param {string} folder
 */
function waitForLinter(folder) {
  const linter = join(folder, "node_modules/oxlint-tsgolint/bin/tsgolint.js");
  const clock = new Int32Array(new SharedArrayBuffer(4));
  for (let i = 0; i < 20 && existsSync(linter) && spawnSync(process.execPath, [linter, "--help"]).status !== 0; i++)
    Atomics.wait(clock, 0, 0, 250);
}

/**
 * What npm notes down about each package that it has installed. After a power cut, and while npm is writing, they can't
 * be read.
 * @param {string} folder
 */
function readNotes(folder) {
  try {
    return readLock(join(folder, notesFile));
  } catch {
    return undefined;
  }
}

/** @param {string} file @returns {Lock} */
const readLock = (file) => JSON.parse(readFileSync(file, "utf8"));

/**
 * Packages for other systems than this one are optional and may be missing.
 * @param {Lock} have @param {Lock} want
 */
export function isComplete(have, want) {
  return Object.entries(want.packages).every(
    ([path, { version, optional }]) =>
      path === "" || (have.packages[path] ? have.packages[path].version === version : optional === true),
  );
}
