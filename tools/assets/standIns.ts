import { createHash } from "node:crypto";
import { mkdirSync, readFileSync, renameSync, rmSync, writeFileSync } from "node:fs";
import { dirname, join } from "node:path";

/** "kept": the file is somebody's art, and stays. */
export type Outcome = "new" | "renewed" | "unchanged" | "kept";

/**
 * Files of one family that `npm run assets` itself has written, known by their hashes in the family's list. All other
 * files are somebody's art.
 */
export class StandIns {
  readonly #list: string;

  constructor(
    private readonly folder: string,
    family: string,
  ) {
    this.#list = `stand-ins/${family}.json`;
  }

  names(): string[] {
    return Object.keys(this.#hashes());
  }

  put(file: string, bytes: Uint8Array): Outcome {
    const old = this.#read(file);
    const hash = hashOf(bytes);
    // A run that broke off may have written this file without noting it: equal bytes are ours, whatever the list says.
    const isSame = old !== undefined && hashOf(old) === hash;
    if (old && !isSame && hashOf(old) !== this.#hashes()[file]) {
      this.#note(file, undefined);
      return "kept";
    }
    if (!isSame) this.#write(file, bytes);
    this.#note(file, hash);
    return isSame ? "unchanged" : old ? "renewed" : "new";
  }

  /** Removes a file that has no recipe any more, unless it is somebody's art. */
  remove(file: string): "removed" | "kept" {
    const old = this.#read(file);
    const isArt = old !== undefined && hashOf(old) !== this.#hashes()[file];
    if (!isArt) rmSync(join(this.folder, file), { force: true });
    this.#note(file, undefined);
    return isArt ? "kept" : "removed";
  }

  /** Reads the list again each time: another run may be noting its own files. */
  #hashes(): Record<string, string> {
    return JSON.parse(this.#read(this.#list)?.toString() ?? "{}") as Record<string, string>;
  }

  #note(file: string, hash: string | undefined): void {
    const hashes = this.#hashes();
    if (hashes[file] === hash) return;
    if (hash) hashes[file] = hash;
    else delete hashes[file];
    const sorted = Object.entries(hashes).sort(([a], [b]) => (a < b ? -1 : 1));
    this.#write(this.#list, Buffer.from(`${JSON.stringify(Object.fromEntries(sorted), null, 1)}\n`));
  }

  /** Never leaves half a file: it is written beside its place and moved there. */
  #write(file: string, bytes: Uint8Array): void {
    const path = join(this.folder, file);
    const beside = `${path}.${process.pid}.part`;
    mkdirSync(dirname(path), { recursive: true });
    try {
      writeFileSync(beside, bytes);
      renameSync(beside, path);
    } finally {
      rmSync(beside, { force: true });
    }
  }

  #read(file: string): Buffer | undefined {
    try {
      return readFileSync(join(this.folder, file));
    } catch (error) {
      if ((error as NodeJS.ErrnoException).code === "ENOENT") return undefined;
      throw error;
    }
  }
}

function hashOf(bytes: Uint8Array): string {
  return createHash("sha256").update(bytes).digest("hex").slice(0, 16);
}
