import { spawn } from "node:child_process";
import { mkdtempSync } from "node:fs";
import { rm } from "node:fs/promises";
import { tmpdir } from "node:os";
import { join } from "node:path";
import type { Readable } from "node:stream";

export interface Program {
  /** The landing site's address; the program is at `/app/`. */
  url: string;
  /** Folder to which it writes its mails instead of sending them. */
  mailFolder: string;
  stdout: Readable;
  /** Ends the service and deletes its data folder. */
  stop(): Promise<void>;
}

/** Starts what `npm start` runs, on a free port and with an empty database. */
export async function startProgram(): Promise<Program> {
  const dataFolder = mkdtempSync(join(tmpdir(), "tarnwell-"));
  const service = spawn(process.execPath, ["dist/server/main.js"], {
    env: { ...process.env, TARNWELL_PORT: "0", TARNWELL_DATA: dataFolder },
    stdio: ["ignore", "pipe", "inherit"],
  });
  const ended = new Promise<void>((resolve) => {
    service.once("exit", () => resolve());
  });
  const url = await new Promise<string>((resolve, reject) => {
    let said = "";
    service.stdout.setEncoding("utf8").on("data", (text: string) => {
      said += text;
      const address = /(http:\S+)\/app\//.exec(said);
      if (address) resolve(address[1]);
    });
    void ended.then(() =>
      reject(new Error(`The program ended at once. Is it built (npm run build)? It said: ${said}`)),
    );
  });
  return {
    url,
    mailFolder: join(dataFolder, "mails"),
    stdout: service.stdout,
    async stop() {
      service.kill();
      await ended;
      await rm(dataFolder, { recursive: true, force: true });
    },
  };
}
