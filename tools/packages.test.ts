import { spawn, spawnSync } from "node:child_process";
import { once } from "node:events";
import { mkdirSync, mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { createServer, type AddressInfo, type Socket } from "node:net";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { text } from "node:stream/consumers";
import { expect, it, onTestFinished } from "vitest";
import { isComplete } from "./packages.mjs";

const lock = {
  packages: {
    "": {},
    "node_modules/three": { version: "0.187.0" },
    "node_modules/@libsql/win32-x64-msvc": { version: "0.5.29", optional: true },
  },
};

it.each<{ installed: string; packages: Record<string, { version: string }>; complete: boolean }>([
  {
    installed: "everything for this system",
    packages: { "node_modules/three": { version: "0.187.0" } },
    complete: true,
  },
  { installed: "an older version", packages: { "node_modules/three": { version: "0.186.0" } }, complete: false },
  { installed: "nothing", packages: {}, complete: false },
])("with $installed in place, the packages are complete: $complete", ({ packages, complete }) => {
  expect(isComplete({ packages }, lock)).toBe(complete);
});

/** Makes a project without packages, whose npm is this script, and returns its folder and what installs them. */
function bareProject(npm: string) {
  const folder = mkdtempSync(join(tmpdir(), "packages-"));
  onTestFinished(() => {
    rmSync(folder, { recursive: true });
  });
  mkdirSync(join(folder, "node_modules"));
  writeFileSync(join(folder, "node_modules/.package-lock.json"), "");
  writeFileSync(join(folder, "package-lock.json"), JSON.stringify(lock));
  writeFileSync(join(folder, "npm.cjs"), `const fs = require("node:fs"); ${npm}`);
  const script = `import { ensurePackages } from ${JSON.stringify(new URL("packages.mjs", import.meta.url).href)}; await ensurePackages();`;
  const options = { cwd: folder, env: { ...process.env, npm_execpath: join(folder, "npm.cjs") } };
  const install = [process.execPath, ["--input-type=module", "--eval", script], options] as const;
  return { folder, install };
}

it.each([
  { fault: "leaves no notes", npm: "" },
  {
    fault: "notes down packages that a full disk has cut off",
    npm: `fs.copyFileSync("package-lock.json", "node_modules/.package-lock.json"); console.error("npm warn tar TAR_ENTRY_ERROR ENOSPC: no space left on device, write");`,
  },
])(
  "installs them again when a power cut has left npm's notes empty, and doesn't believe an npm that $fault",
  ({ npm }) => {
    const { folder, install } = bareProject(`fs.writeFileSync("asked.txt", process.argv[2]); ${npm}`);
    expect(spawnSync(...install).status).toBe(1);
    expect(readFileSync(join(folder, "asked.txt"), "utf8")).toBe("ci");
    expect(readFileSync(join(folder, "node_modules/.package-lock.json"), "utf8")).toBe("");
  },
);

// On Windows, a test can't press Ctrl+C for another process.
it.skipIf(process.platform === "win32")("stops npm too when it is stopped itself", async () => {
  // A connection ends with the process that holds it, however that ends.
  const server = createServer().listen(0, "127.0.0.1");
  onTestFinished(() => {
    server.close();
  });
  await once(server, "listening");
  const { install } = bareProject(`
    const connection = require("node:net").connect(${(server.address() as AddressInfo).port}, "127.0.0.1");
    setTimeout(() => connection.end("went on"), 10_000);`);
  const command = spawn(...install);
  const ended = once(command, "exit");
  // An installer that ends before npm begins fails the test at once.
  const [connection] = (await Promise.race([once(server, "connection"), ended])) as [Socket];
  command.kill("SIGINT");
  expect(await text(connection)).toBe("");
  await ended;
});
