import { stat } from "node:fs/promises";
import { extname, join } from "node:path";

export interface SiteFile {
  /** Path below the site's folder, with forward slashes. */
  name: string;
  path: string;
  sizeBytes: number;
  changedMs: number;
}

/** The file that an address means, or "folder" if the address of a folder lacks its last slash. */
export async function findFile(folder: string, address: string): Promise<SiteFile | "folder" | undefined> {
  const name = fileName(address);
  if (name === undefined) return undefined;
  return (
    (await fileAt(folder, name)) ??
    (await fileAt(folder, `${name}.html`)) ??
    ((await fileAt(folder, `${name}/index.html`)) && "folder")
  );
}

export async function fileAt(folder: string, name: string): Promise<SiteFile | undefined> {
  const path = join(folder, name);
  const facts = await stat(path).catch(() => undefined);
  return facts?.isFile() ? { name, path, sizeBytes: facts.size, changedMs: facts.mtimeMs } : undefined;
}

/**
 * Whether an address is an invitation to a ride or from a friend. The program opens there too, and reads the code from
 * the address.
 */
export function isInvitation(address: string): boolean {
  return /^\/[gf]\/[A-Za-z\d-]{6,12}\/?$/.test(address);
}

export function isPage(address: string): boolean {
  return ["", ".html"].includes(extname(address));
}

/**
 * Name of the file below the site's folder. Undefined when the address leads out of it, to a hidden file, or nowhere on
 * any system.
 */
function fileName(address: string): string | undefined {
  if (isInvitation(address)) return "app/index.html";
  try {
    const parts = address.replace(/\/$/, "/index.html").split("/").map(decodeURIComponent);
    const harmless = parts.shift() === "" && parts.every((part) => /^[^./\\:\p{Cc}][^/\\:\p{Cc}]*$/u.test(part));
    return harmless ? parts.join("/") : undefined;
  } catch {
    return undefined;
  }
}
