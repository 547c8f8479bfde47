import { spawnSync } from "node:child_process";
import { mkdtempSync, readdirSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";

it("doesn't start with a site that isn't there, says so, and makes no database", () => {
  const folder = mkdtempSync(join(tmpdir(), "tarnwell-"));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  const { status, stderr } = spawnSync(process.execPath, ["dist/server/main.js"], {
    env: { ...process.env, TARNWELL_PORT: "0", TARNWELL_DATA: join(folder, "data"), TARNWELL_SITE: folder },
    encoding: "utf8",
    timeout: 60_000,
  });
  expect(status).toBe(1);
  // Not the whole output: with some settings, as in an editor's debug terminal, Node adds lines of its own.
  expect(stderr).toContain(
    `Tarnwell can't start. There is no site in "${folder}": build it, or set TARNWELL_SITE to its folder.\n`,
  );
  expect(readdirSync(folder)).toEqual([]);
});
