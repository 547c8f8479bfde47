import { spawn, spawnSync } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, readFileSync, rmSync, utimesSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, it, onTestFinished } from "vitest";

const turnsFile = JSON.stringify(new URL("turns.mjs", import.meta.url).href);

function emptyFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "turns-"));
  onTestFinished(() => {
    rmSync(folder, { recursive: true });
  });
  return folder;
}

it("lets commands that start together go one after the other, also after one that was stopped in its turn", async () => {
  const folder = emptyFolder();
  const [turn, log] = [join(folder, "turn.txt"), join(folder, "log.txt")];
  writeFileSync(turn, `${spawnSync(process.execPath, ["--version"]).pid}`);
  const script = `
    import { appendFileSync } from "node:fs";
    import { setTimeout } from "node:timers/promises";
    import { takeTurn } from ${turnsFile};
    const end = takeTurn(${JSON.stringify(turn)});
    appendFileSync(${JSON.stringify(log)}, "(");
    await setTimeout(50);
    appendFileSync(${JSON.stringify(log)}, ")");
    end();`;
  const commands = Array.from({ length: 4 }, () =>
    spawn(process.execPath, ["--input-type=module", "--eval", script], { stdio: "inherit" }),
  );
  expect((await Promise.all(commands.map((command) => once(command, "exit")))).map(([code]) => code)).toEqual([
    0, 0, 0, 0,
  ]);
  expect(readFileSync(log, "utf8")).toBe("()()()()");
});

it("waits for nobody from before the machine's start, whose number another program may have now", () => {
  const folder = emptyFolder();
  const turn = join(folder, "turn.txt");
  writeFileSync(turn, `${process.pid}`);
  utimesSync(turn, 0, 0);
  const script = `import { takeTurn } from ${turnsFile}; takeTurn("turn.txt")();`;
  expect(
    spawnSync(process.execPath, ["--input-type=module", "--eval", script], { cwd: folder, timeout: 60_000 }).status,
  ).toBe(0);
});

it("doesn't wait for itself after one that was stopped and had its own number", () => {
  const script = `
    import { writeFileSync } from "node:fs";
    import { takeTurn } from ${turnsFile};
    writeFileSync("turn.txt", String(process.pid));
    takeTurn("turn.txt")();`;
  expect(
    spawnSync(process.execPath, ["--input-type=module", "--eval", script], { cwd: emptyFolder(), timeout: 60_000 })
      .status,
  ).toBe(0);
});
