import { stat } from "node:fs/promises";
import type { SiteFile } from "./findFile";

/** File endings of compressed copies, the smallest first. */
const endings = { br: ".br", gzip: ".gz" };

export interface SentFile extends SiteFile {
  encoding?: keyof typeof endings;
}

/**
 * The smallest copy beside the file that this client can read, else the file itself. `accepted` is its
 * `Accept-Encoding`.
 */
export async function smallestCopy(file: SiteFile, accepted = ""): Promise<SentFile> {
  for (const [encoding, ending] of Object.entries(endings) as [keyof typeof endings, string][]) {
    const path = file.path + ending;
    const facts = accepts(accepted, encoding) ? await stat(path).catch(() => undefined) : undefined;
    // A copy that is older than the file is left out: somebody may have changed the file since.
    if (facts?.isFile() && facts.mtimeMs >= file.changedMs)
      return { ...file, path, sizeBytes: facts.size, changedMs: facts.mtimeMs, encoding };
  }
  return file;
}

export function accepts(header: string, encoding: "br" | "gzip"): boolean {
  return header
    .toLowerCase()
    .split(",")
    .some((entry) => {
      const [name, ...options] = entry.split(";").map((part) => part.trim());
      return name === encoding && !options.some((option) => /^q=0(\.0*)?$/.test(option));
    });
}
