import { readFile } from "node:fs/promises";
import { join, normalize, sep } from "node:path";
import { readRange } from "../src/core/byteRange";
import { contentType } from "../src/core/contentType";

/** Answers with a file of this folder, and with nothing that lies outside. Pages may do what the policy allows. */
export async function answerFile(folder: string, { url, headers }: Pick<Request, "url" | "headers">, policy: string): Promise<Response> {
  const { pathname } = new URL(url);
  const file = normalize(join(folder, pathname === "/" ? "index.html" : decodeURIComponent(pathname)));
  // Also reads what is packed into the program's archive.
  const content = file.startsWith(normalize(folder) + sep) ? await readFile(file).catch(() => undefined) : undefined;
  if (!content) return new Response("Nicht gefunden", { status: 404 });

  const type = { "Content-Type": contentType(file), "X-Content-Type-Options": "nosniff", "Accept-Ranges": "bytes" };
  const range = readRange(headers.get("range") ?? undefined, content.length);
  if (range === "outside") return new Response(null, { status: 416, headers: { "Content-Range": `bytes */${content.length}` } });
  if (range) {
    const { first, last } = range;
    return new Response(content.subarray(first, last + 1), { status: 206, headers: { ...type, "Content-Range": `bytes ${first}-${last}/${content.length}` } });
  }
  return new Response(content, { headers: file.endsWith(".html") ? { ...type, "Content-Security-Policy": policy } : type });
}
