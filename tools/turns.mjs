// Commands that start at the same moment set the project up one after the other: two that install or build into one
// folder break each other.
import { mkdirSync, readFileSync, statSync, unlinkSync, writeFileSync } from "node:fs";
import { uptime } from "node:os";
import { dirname } from "node:path";

/**
 * Waits while another process has its turn, then takes it and returns a function that ends it.
 * @param {string} [file] names whose turn it is
 */
export function takeTurn(file = "dist/setting-up.txt") {
  const clock = new Int32Array(new SharedArrayBuffer(4));
  mkdirSync(dirname(file), { recursive: true });
  let isTold = false;
  while (!claim(file)) {
    if (isOwned(file)) {
      if (!isTold)
        console.log(`Waiting for another command that sets the project up. If there is none, delete ${file}.`);
      isTold = true;
      Atomics.wait(clock, 0, 0, 250);
      continue;
    }
    // A process that was stopped in the middle leaves the file behind. Those that wait look again and remove it one at
    // a time: otherwise the second would remove what the first has just written.
    const endClearing = takeTurn(`${file}.left`);
    if (!isOwned(file)) remove(file);
    endClearing();
  }
  const end = () => {
    remove(file);
  };
  process.once("exit", end);
  return () => {
    process.off("exit", end);
    end();
  };
}

/**
 * Removes a file if it is there. Not with rmSync: on Windows, some versions of Node 23 and 24 remove nothing below a
 * folder like "Jörg", and don't say so.
 * @param {string} file
 */
function remove(file) {
  try {
    unlinkSync(file);
  } catch (error) {
    if (/** @type {NodeJS.ErrnoException} */ (error).code !== "ENOENT") throw error;
  }
}

/** @param {string} file */
function claim(file) {
  try {
    writeFileSync(file, `${process.pid}`, { flag: "wx" });
    return true;
  } catch (error) {
    const { code, syscall } = /** @type {NodeJS.ErrnoException} */ (error);
    if (code === "EEXIST") return false;
    // On a full disk the file is there, but stays empty: everybody would wait for it.
    if (syscall === "write") remove(file);
    throw error;
  }
}

/**
 * After a power cut the file may be empty, or its number belong to another program: what is older than the machine's
 * start is nobody's.
 * @param {string} file
 */
function isOwned(file) {
  const facts = statSync(file, { throwIfNoEntry: false });
  const isLeft = facts !== undefined && facts.mtimeMs < Date.now() - 1000 * uptime();
  return !isLeft && isRunning(owner(file));
}

/** Process id in the file; 0 while the other process is still writing it, or has just ended. @param {string} file */
function owner(file) {
  try {
    return Number(readFileSync(file, "utf8"));
  } catch {
    return 0;
  }
}

/** @param {number} pid 0 is this process's own group, which runs. */
function isRunning(pid) {
  // A process that was stopped had the same number: in a container, each start may give it again.
  if (pid === process.pid) return false;
  try {
    return process.kill(pid, 0);
  } catch (error) {
    // The process runs, but belongs to somebody else.
    return /** @type {NodeJS.ErrnoException} */ (error).code === "EPERM";
  }
}
