// Finds the browser that tests and pictures use, and installs one where there is none.
import { spawnSync } from "node:child_process";
import { existsSync } from "node:fs";
import { delimiter, join } from "node:path";
import { chromium } from "playwright";

const commands =
  process.platform === "win32"
    ? ["chrome.exe", "msedge.exe"]
    : ["chromium", "chromium-browser", "google-chrome-stable", "google-chrome", "microsoft-edge-stable"];
const elsewhere = {
  darwin: [
    "/Applications/Google Chrome.app/Contents/MacOS/Google Chrome",
    "/Applications/Chromium.app/Contents/MacOS/Chromium",
  ],
  win32: ["ProgramFiles", "ProgramFiles(x86)", "LOCALAPPDATA"].flatMap((folder) =>
    ["Google\\Chrome\\Application\\chrome.exe", "Microsoft\\Edge\\Application\\msedge.exe"].map((file) =>
      join(process.env[folder] ?? "", file),
    ),
  ),
};

/**
 * On Linux, WebGL through Mesa's software renderer where there is no graphics card, and Web Bluetooth, which is hidden
 * there.
 */
export const chromiumArgs = [
  "--ignore-gpu-blocklist",
  ...(process.platform === "linux" ? ["--use-angle=gl-egl", "--enable-features=WebBluetooth"] : []),
];

/**
 * For tests of pages: without a graphics card they take far less work this way. WebGL still works, but drawing a whole
 * world takes three times as long.
 */
export const pageArgs = [...chromiumArgs, "--disable-gpu-compositing"];

/**
 * The browser's path: the setting CHROMIUM, else the one that Playwright has installed, else the first known browser on
 * this machine.
 */
export function findChromium() {
  const onPath = (process.env.PATH ?? "")
    .split(delimiter)
    .flatMap((folder) => commands.map((command) => join(folder, command)));
  const known = elsewhere[/** @type {keyof typeof elsewhere} */ (process.platform)] ?? [];
  return process.env.CHROMIUM || [chromium.executablePath(), ...onPath, ...known].find((file) => existsSync(file));
}

/**
 * Finds Chromium, or installs it: Debian's as root, otherwise Playwright's. Where that fails, one sentence says what to
 * do, and undefined comes back.
 */
export function ensureChromium() {
  if (process.env.CHROMIUM || isReady()) return findChromium();
  console.log("Installing Chromium for the browser tests ...");
  // Ubuntu has this file too, but no such package.
  const isDebianRoot = process.getuid?.() === 0 && existsSync("/etc/debian_version");
  const why = isDebianRoot ? installPackages() : "";
  if (!isReady())
    spawnSync(
      process.execPath,
      ["node_modules/playwright/cli.js", "install", "--no-shell", ...(isDebianRoot ? ["--with-deps"] : []), "chromium"],
      { stdio: "inherit" },
    );
  if (isReady()) return findChromium();
  console.error(`${why}No Chromium starts here: install Google Chrome, or name a browser in CHROMIUM.`);
  return undefined;
}

/** Returns what went wrong. WebGL needs the first package, whoever brings the browser. */
function installPackages() {
  const install = "apt-get install -y --no-install-recommends";
  const env = { ...process.env, DEBIAN_FRONTEND: "noninteractive" };
  return spawnSync(`apt-get update -q && ${install} libegl1 && ${install} chromium`, {
    shell: true,
    encoding: "utf8",
    env,
  }).stderr;
}

/**
 * On Ubuntu, `chromium-browser` may be a script that only asks for a snap. On Windows, a browser would open a window
 * instead of telling its version.
 */
function isReady() {
  const found = findChromium();
  return found !== undefined && (process.platform !== "linux" || spawnSync(found, ["--version"]).status === 0);
}
