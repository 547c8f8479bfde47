// Finds the browser that tests and pictures use, and installs it where that is possible.
import { spawnSync } from "node:child_process";
import { existsSync } from "node:fs";
import { delimiter, join } from "node:path";

const commands = process.platform === "win32" ? ["chrome.exe", "msedge.exe"]
  : ["chromium", "chromium-browser", "google-chrome-stable", "google-chrome", "microsoft-edge-stable"];
const elsewhere = {
  darwin: ["/Applications/Google Chrome.app/Contents/MacOS/Google Chrome", "/Applications/Chromium.app/Contents/MacOS/Chromium"],
  win32: ["ProgramFiles", "ProgramFiles(x86)", "LOCALAPPDATA"].flatMap((folder) =>
    ["Google\\Chrome\\Application\\chrome.exe", "Microsoft\\Edge\\Application\\msedge.exe"].map((file) => join(process.env[folder] ?? "", file))),
};
const install = "apt-get install -y --no-install-recommends chromium libegl1";

/** WebGL through Mesa's software renderer where there is no graphics card, and Web Bluetooth, which Linux hides. */
export const chromiumArgs = ["--use-angle=gl-egl", "--ignore-gpu-blocklist", "--enable-features=WebBluetooth"];

/** For tests of pages, which take far less work so without a graphics card. WebGL still works, but drawing a whole world takes three times as long. */
export const pageArgs = [...chromiumArgs, "--disable-gpu-compositing"];

/** The browser's path: the setting CHROMIUM, else the first known browser on this machine. */
export function findChromium() {
  const onPath = (process.env.PATH ?? "").split(delimiter).flatMap((folder) => commands.map((command) => join(folder, command)));
  const known = elsewhere[/** @type {keyof typeof elsewhere} */ (process.platform)] ?? [];
  return process.env.CHROMIUM || [...onPath, ...known].find((file) => existsSync(file));
}

/** Finds Chromium; as root on Debian it is installed first. Elsewhere one sentence says what to do, and undefined comes back. */
export function ensureChromium() {
  const found = findChromium();
  if (found) return found;
  if (process.getuid?.() === 0 && existsSync("/etc/debian_version")) {
    console.log("Installing Chromium for the browser tests ...");
    const done = spawnSync(`apt-get update -q && DEBIAN_FRONTEND=noninteractive ${install}`, { shell: true, encoding: "utf8" });
    if (done.status === 0) return findChromium();
    console.error(done.stderr);
  }
  console.error(process.platform === "linux"
    ? `No Chromium found: install it with "sudo ${install}", or name a browser in CHROMIUM.`
    : "No Chromium found: install Google Chrome, or name a browser in CHROMIUM.");
  return undefined;
}
