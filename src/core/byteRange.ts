export interface ByteRange {
  first: number;
  last: number;
}

/**
 * The part of a file that a Range header asks for. Undefined means the whole file, also when several parts are asked
 * for.
 */
export function readRange(header: string | undefined, sizeBytes: number): ByteRange | "outside" | undefined {
  const [, from, to] = /^bytes=(\d*)-(\d*)$/.exec(header ?? "") ?? [];
  if (!from && !to) return undefined;
  // Without a start, the number counts from the end.
  const first = from ? Number(from) : Math.max(0, sizeBytes - Number(to));
  const last = from && to ? Math.min(Number(to), sizeBytes - 1) : sizeBytes - 1;
  if (from && to && Number(to) < first) return undefined;
  return first <= last ? { first, last } : "outside";
}
