import { readFile } from "node:fs/promises";
import { join, normalize, sep } from "node:path";
import { readRange } from "../src/core/byteRange";
import { contentType } from "../src/core/contentType";

/** Answers with a file of this folder, and with nothing that lies outside. Pages may do what the policy allows. */
export async function answerFile(
  folder: string,
  { url, headers }: Pick<Request, "url" | "headers">,
  policy: string,
): Promise<Response> {
  const { pathname } = new URL(url);
  const file = normalize(join(folder, pathname === "/" ? "index.html" : decodeURIComponent(pathname)));
  // Also reads what is packed into the program's archive.
  const content = file.startsWith(normalize(folder) + sep) ? await readFile(file).catch(() => undefined) : undefined;
  if (!content) return new Response("Nicht gefunden", { status: 404 });

  const range = readRange(headers.get("range") ?? undefined, content.length);
  if (range === "outside")
    return new Response(null, { status: 416, headers: { "Content-Range": `bytes */${content.length}` } });
  const part = range ? content.subarray(range.first, range.last + 1) : content;
  const answer = new Response(part, { status: range ? 206 : 200 });
  // Without a length, audio and video players in the page can't seek.
  const facts = {
    "Content-Type": contentType(file),
    "Content-Length": String(part.length),
    "Accept-Ranges": "bytes",
    "X-Content-Type-Options": "nosniff",
  };
  for (const [name, value] of Object.entries(facts)) answer.headers.set(name, value);
  if (range) answer.headers.set("Content-Range", `bytes ${range.first}-${range.last}/${content.length}`);
  if (file.endsWith(".html")) answer.headers.set("Content-Security-Policy", policy);
  return answer;
}
