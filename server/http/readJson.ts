import { randomInt } from "node:crypto";
import type { IncomingMessage } from "node:http";
import { badRequest, tooLarge, type Reply } from "./route";

/**
 * How deeply lists and records may be nested. Riders' own data has a few levels; reading thousands would hold up
 * everybody else.
 */
const deepest = 20;
/**
 * Most lists and records in one request. The 8 MB that riders may store have a quarter of that; reading millions takes
 * seconds.
 */
const mostParts = 400_000;
/**
 * How many different beginnings records may have, by the names in them. A new one takes the parser even longer than
 * another record. Riders' own data has one for each ride.
 */
const mostShapes = 100_000;
/** Random, so that nobody can work out different names with the same hash. */
const seed = randomInt(2 ** 31);

/** Takes a request's JSON body. Answers as soon as the body is over the limit; the rest of it is never kept. */
export async function readJson(
  request: IncomingMessage,
  limit: number,
): Promise<{ body: unknown } | { refused: Reply }> {
  const bytes = await readBytes(request, limit);
  if (bytes === "too large") return { refused: tooLarge };
  if (bytes === "broken off") return { refused: badRequest };
  if (bytes.length === 0) return { body: undefined };
  // Other pages can send a rider's browser here with forms and plain text, but not with this type.
  if (!/^application\/json *(;|$)/i.test(request.headers["content-type"] ?? "")) return { refused: badRequest };
  if (isTooMuch(bytes)) return { refused: badRequest };
  try {
    return { body: JSON.parse(new TextDecoder("utf-8", { fatal: true }).decode(bytes)) };
  } catch {
    return { refused: badRequest };
  }
}

function readBytes(request: IncomingMessage, limit: number): Promise<Buffer | "too large" | "broken off"> {
  return new Promise((resolve) => {
    // A client that has left already causes no more events.
    if (request.destroyed) resolve("broken off");
    // One buffer for all parts: a list of parts would take hundreds of times the memory when they have a single byte
    // each.
    let bytes = Buffer.alloc(0);
    let size = 0;
    request.on("data", (part: Buffer) => {
      if (bytes.length === 0) bytes = Buffer.allocUnsafe(limit);
      if (size + part.length <= limit) size += part.copy(bytes, size);
      else resolve("too large");
    });
    request.on("end", () => resolve(bytes.subarray(0, size)));
    request.on("close", () => resolve("broken off"));
  });
}

/**
 * Whether the JSON would take too long to parse. Counts outside of texts; whether brackets match shows when it is
 * parsed.
 */
function isTooMuch(json: Uint8Array): boolean {
  const shapes = new Set<number>();
  /** Hash of the names so far in the record that is open at each depth. */
  const shapeAt = new Int32Array(deepest + 1);
  let depth = 0;
  let parts = 0;
  let isInText = false;
  /** Hash of the text that was read last. A colon makes it a name. */
  let text = 0;
  for (let i = 0; i < json.length; i++) {
    const sign = json[i];
    if (sign === 0x22 /* " */) {
      isInText = !isInText;
      if (isInText) text = seed;
    } else if (isInText) {
      text = mix(text, sign);
      if (sign === 0x5c /* \ */) text = mix(text, json[++i]);
    } else if (sign === 0x3a /* : */) {
      shapeAt[depth] = mix(shapeAt[depth], text);
      shapes.add(shapeAt[depth]);
      if (shapes.size > mostShapes) return true;
    } else if (sign === 0x5b /* [ */ || sign === 0x7b /* { */) {
      if (++depth > deepest || ++parts > mostParts) return true;
      shapeAt[depth] = 0;
    } else if (sign === 0x5d /* ] */ || sign === 0x7d /* } */) depth--;
  }
  return false;
}

const mix = (hash: number, value: number): number => Math.imul(hash ^ value, 0x01000193);
