import { createReadStream } from "node:fs";
import type { IncomingMessage, RequestListener, ServerResponse } from "node:http";
import { pipeline } from "node:stream";
import { splitAddress } from "../http/address";
import { contentType } from "./contentType";
import { fileAt, findFile, isPage, type SiteFile } from "./findFile";
import { pageHeaders } from "./mailPages";
import { readRange, type ByteRange } from "./range";

/** Answers with the files of a folder, and with nothing else. */
export function serveSite(folder: string): RequestListener {
  // Whatever goes wrong harms this one answer only.
  return (request, response) => { answer(folder, request, response).catch(() => { response.destroy(); }); };
}

async function answer(folder: string, request: IncomingMessage, response: ServerResponse): Promise<void> {
  response.setHeader("X-Content-Type-Options", "nosniff");
  response.setHeader("Cache-Control", "no-cache");
  if (request.method !== "GET" && request.method !== "HEAD") {
    end(response, 405, { Allow: "GET, HEAD" });
    return;
  }
  const { path, query } = splitAddress(request.url);
  const found = await findFile(folder, path);
  if (found === "folder") end(response, 301, { Location: `${path}/${query && `?${query}`}` });
  else if (found) sendFile(request, response, found);
  else await sendMissing(folder, isPage(path), request, response);
}

function sendFile(request: IncomingMessage, response: ServerResponse, file: SiteFile): void {
  const { range: wanted, "if-range": knownPart, "if-none-match": known = "" } = request.headers;
  const tag = `"${file.sizeBytes.toString(36)}-${Math.round(file.changedMs).toString(36)}"`;
  response.setHeader("ETag", tag);
  // The build puts a fingerprint into these names.
  if (/^(app\/)?bundle\//.test(file.name)) response.setHeader("Cache-Control", "public, max-age=31536000, immutable");
  if (known === "*" || known.includes(tag)) {
    end(response, 304);
    return;
  }
  response.setHeader("Accept-Ranges", "bytes");
  const sameFile = knownPart === undefined || knownPart === tag;
  const range = request.method === "GET" && sameFile ? readRange(wanted, file.sizeBytes) : undefined;
  if (range === "outside") {
    end(response, 416, { "Content-Range": `bytes */${file.sizeBytes}` });
    return;
  }
  if (range) response.setHeader("Content-Range", `bytes ${range.first}-${range.last}/${file.sizeBytes}`);
  stream(request, response, range ? 206 : 200, file, range);
}

async function sendMissing(folder: string, page: boolean, request: IncomingMessage, response: ServerResponse): Promise<void> {
  const text = page ? await fileAt(folder, "404.html") : undefined;
  if (text) stream(request, response, 404, text);
  else end(response, 404, { "Content-Type": "text/plain" }, "Not found\n");
}

function stream(request: IncomingMessage, response: ServerResponse, status: number, file: SiteFile, part?: ByteRange): void {
  const { first, last } = part ?? { first: 0, last: file.sizeBytes - 1 };
  response.writeHead(status, { ...pageHeaders(file.name), "Content-Type": contentType(file.name), "Content-Length": last - first + 1 });
  if (request.method === "HEAD" || last < first) response.end();
  // A reader who leaves early, as players do when they seek, is no fault.
  else pipeline(createReadStream(file.path, { start: first, end: last }), response, () => {});
}

function end(response: ServerResponse, status: number, headers: Record<string, string> = {}, text = ""): void {
  response.statusCode = status;
  for (const [name, value] of Object.entries(headers)) response.setHeader(name, value);
  response.end(text);
}
