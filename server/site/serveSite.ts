import { createHash } from "node:crypto";
import { createReadStream } from "node:fs";
import type { IncomingMessage, RequestListener, ServerResponse } from "node:http";
import { pipeline } from "node:stream";
import { promisify } from "node:util";
import { brotliCompress, constants } from "node:zlib";
import { readRange, type ByteRange } from "../../src/core/byteRange";
import { contentPolicy } from "../../src/core/contentPolicy";
import { contentType } from "../../src/core/contentType";
import { splitAddress } from "../http/address";
import { accepts, smallestCopy, type SentFile } from "./compressedCopy";
import { filledFile, type PageFacts } from "./fillPage";
import { fileAt, findFile, isPage } from "./findFile";
import { pageHeaders } from "./mailPages";
import { pageFacts } from "./pageFacts";

/**
 * Answers with the files of a folder, and with nothing else. An empty policy lets pages do everything; `facts` are what
 * pages say about this installation.
 */
export function serveSite(
  folder: string,
  policy = contentPolicy(),
  facts: () => PageFacts = pageFacts,
): RequestListener {
  return (request, response) => {
    // Whatever goes wrong harms this one answer only.
    answer(folder, policy, facts, request, response).catch(() => {
      response.destroy();
    });
  };
}

async function answer(
  folder: string,
  policy: string,
  facts: () => PageFacts,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  response.setHeader("X-Content-Type-Options", "nosniff");
  response.setHeader("Cache-Control", "no-cache");
  response.setHeader("Vary", "Accept-Encoding");
  if (request.method !== "GET" && request.method !== "HEAD") {
    end(response, 405, { Allow: "GET, HEAD" });
    return;
  }
  const { path, query } = splitAddress(request.url);
  const found = await findFile(folder, path);
  // Whoever opens an address wants to see a page, also where nothing is.
  const asksForPage = isPage(path) || (!found && /\btext\/html\b/.test(request.headers.accept ?? ""));
  if (policy && asksForPage) response.setHeader("Content-Security-Policy", policy);
  if (found === "folder") {
    end(response, 301, { Location: `${path}/${query && `?${query}`}` });
    return;
  }
  const filled = found && (await filledFile(found, facts));
  if (found && filled !== undefined) await sendText(request, response, found.name, filled);
  else if (found) sendFile(request, response, await smallestCopy(found, request.headers["accept-encoding"]));
  else await sendMissing(folder, asksForPage, request, response);
}

/** Sends a page whose facts were filled in, so that no compressed copy on the disk can stand for it. */
async function sendText(request: IncomingMessage, response: ServerResponse, name: string, text: string): Promise<void> {
  const tag = `"${createHash("sha256").update(text).digest("base64url").slice(0, 16)}"`;
  response.setHeader("ETag", tag);
  const known = request.headers["if-none-match"] ?? "";
  if (known === "*" || known.includes(tag)) {
    end(response, 304);
    return;
  }
  const isPacked = accepts(request.headers["accept-encoding"] ?? "", "br");
  const body = isPacked
    ? await promisify(brotliCompress)(text, { params: { [constants.BROTLI_PARAM_QUALITY]: 5 } })
    : Buffer.from(text);
  if (isPacked) response.setHeader("Content-Encoding", "br");
  response.writeHead(200, { ...pageHeaders(name), "Content-Type": contentType(name), "Content-Length": body.length });
  response.end(request.method === "HEAD" ? undefined : body);
}

function sendFile(request: IncomingMessage, response: ServerResponse, file: SentFile): void {
  const { range: wanted, "if-range": knownPart, "if-none-match": known = "" } = request.headers;
  const tag = `"${file.sizeBytes.toString(36)}-${Math.round(file.changedMs).toString(36)}${file.encoding ?? ""}"`;
  response.setHeader("ETag", tag);
  // The build puts a fingerprint into these names.
  if (/^(app\/)?bundle\//.test(file.name)) response.setHeader("Cache-Control", "public, max-age=31536000, immutable");
  if (known === "*" || known.includes(tag)) {
    end(response, 304);
    return;
  }
  if (file.encoding) {
    stream(request, response, 200, file);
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

async function sendMissing(
  folder: string,
  page: boolean,
  request: IncomingMessage,
  response: ServerResponse,
): Promise<void> {
  const text = page ? await fileAt(folder, "404.html") : undefined;
  if (text) stream(request, response, 404, await smallestCopy(text, request.headers["accept-encoding"]));
  else end(response, 404, { "Content-Type": "text/plain" }, "Not found\n");
}

function stream(
  request: IncomingMessage,
  response: ServerResponse,
  status: number,
  file: SentFile,
  part?: ByteRange,
): void {
  const { first, last } = part ?? { first: 0, last: file.sizeBytes - 1 };
  if (file.encoding) response.setHeader("Content-Encoding", file.encoding);
  response.writeHead(status, {
    ...pageHeaders(file.name),
    "Content-Type": contentType(file.name),
    "Content-Length": last - first + 1,
  });
  if (request.method === "HEAD" || last < first) response.end();
  // A reader who leaves early, as players do when they seek, is no fault.
  else pipeline(createReadStream(file.path, { start: first, end: last }), response, () => {});
}

function end(response: ServerResponse, status: number, headers: Record<string, string> = {}, text = ""): void {
  response.statusCode = status;
  for (const [name, value] of Object.entries(headers)) response.setHeader(name, value);
  response.end(text);
}
