// Makes the files below assets/ that are missing or our own: npm run assets [family, or part of a name] ...
import { existsSync, mkdirSync, mkdtempSync, readdirSync, rmSync } from "node:fs";
import { isMainThread } from "node:worker_threads";
import { loadFamilies } from "./families";
import { StandIns } from "./standIns";
import { makeFiles, serveJobs } from "./workers";

const assets = "assets";

async function main(wanted: readonly string[]): Promise<void> {
  const startMs = performance.now();
  const fail = (what: string, why: unknown) => {
    console.error(`FAILED ${what}: ${why instanceof Error ? why.message : String(why)}`);
    process.exitCode = 1;
  };
  // Bundles go into a folder of their own: another run at the same time must not take them away.
  mkdirSync("dist", { recursive: true });
  const bundles = mkdtempSync("dist/assets-");
  process.once("exit", () => rmSync(bundles, { recursive: true, force: true }));
  const families = await loadFamilies(bundles, (name, error) => fail(`family ${name}`, error));

  const isWanted = (family: string, file: string) =>
    wanted.length === 0 || wanted.some((name) => name === family || file.includes(name));
  const jobs = families.flatMap(({ name: family, module, recipes }) =>
    Object.keys(recipes)
      .filter((file) => isWanted(family, file))
      .map((file) => ({ family, file, module })),
  );
  const counts: Record<string, number> = {};
  const report = (what: string, file: string) => {
    counts[what] = (counts[what] ?? 0) + 1;
    if (what !== "unchanged") console.log(`${what.padEnd(8)} ${file}`);
  };

  const familyOf = new Map(jobs.map(({ file, family }) => [file, new StandIns(assets, family)]));
  await makeFiles(jobs, (file, result) => {
    try {
      if ("fault" in result) fail(file, result.fault);
      else report(familyOf.get(file)!.put(file, result.bytes), file);
    } catch (error) {
      fail(file, error);
    }
  });

  // Only if all families could be read is it sure that a file has no recipe any more.
  const all = new Set(families.flatMap(({ recipes }) => Object.keys(recipes)));
  if (!process.exitCode) {
    for (const family of listedFamilies()) {
      const standIns = new StandIns(assets, family);
      for (const file of standIns.names()) {
        if (!all.has(file) && isWanted(family, file)) report(standIns.remove(file), file);
      }
    }
  }
  if (jobs.length === 0 && Object.keys(counts).length === 0) {
    fail(
      `"${wanted.join(" ")}"`,
      `no file has this in its name. There are the families ${families.map(({ name }) => name).join(", ")}.`,
    );
  }
  const summary = Object.entries(counts)
    .map(([what, count]) => `${count} ${what}`)
    .join(", ");
  console.log(`${summary || "Nothing made"} in ${((performance.now() - startMs) / 1000).toFixed(1)} s`);
}

function listedFamilies(): string[] {
  return existsSync(`${assets}/stand-ins`)
    ? readdirSync(`${assets}/stand-ins`).map((list) => list.replace(/\.json$/, ""))
    : [];
}

if (isMainThread) await main(process.argv.slice(2));
else serveJobs();
